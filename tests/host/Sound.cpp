/*
 * Checks effects and music twice, once on SDL's silent dummy device and once with a driver that
 * doesn't exist. Without a device nothing plays, but the calls must still return the same kind of
 * ids and not fail. The mixer itself is asked what is really playing.
 */
#include "engine/media/Sound.h"

#include <SDL_mixer.h>
#include <gtest/gtest.h>
#include <stdlib.h>

#include "TestFolder.h"
#include "engine/core/Clock.h"
#include "engine/core/Files.h"

using engine::Sound;

namespace {

// A second of silence: head, then 8-bit samples.
std::string wave() {
    const auto number = [](uint32_t value, int bytes) {
        return std::string(reinterpret_cast<const char*>(&value), bytes);
    };
    constexpr int rate = 8000;
    // The size after "RIFF" leaves out the first 8 bytes: 36 of remaining head plus 8000 samples
    // make 8036. With one channel of one byte per sample, the byte rate equals the sample rate.
    // Unsigned 8-bit samples rest at 0x80, not at 0.
    return "RIFF" + number(36 + rate, 4) + "WAVEfmt " + number(16, 4) + number(1, 2) + number(1, 2) +
           number(rate, 4) + number(rate, 4) + number(1, 2) + number(8, 2) + "data" + number(rate, 4) +
           std::string(rate, '\x80');
}

class Sounds : public testing::TestWithParam<const char*> {
protected:
    Sounds() {
        // SDL reads this when it opens the audio device, so it must be set before the first sound.
        setenv("SDL_AUDIODRIVER", GetParam(), true);
        engine::Files::setResourceRoot(folder.path);
        folder.write("horn.wav", wave());
        folder.write("broken.wav", "no sound");
    }

    TestFolder folder;
};

INSTANTIATE_TEST_SUITE_P(Device, Sounds, testing::Values("dummy", "missing"),
                         [](const auto& info) { return std::string(info.param); });

TEST_P(Sounds, EffectsAnswerWithIdsAndStopByThem) {
    const bool heard = GetParam() == std::string("dummy");
    // Only a file that isn't there gives 0; one that exists but can't be decoded still gets an id.
    EXPECT_EQ(Sound::playEffect("nowhere.wav"), 0u);
    EXPECT_NE(Sound::playEffect("broken.wav"), 0u);

    const unsigned first = Sound::playEffect("horn.wav", true), second = Sound::playEffect("horn.wav", true);
    EXPECT_NE(first, 0u);
    EXPECT_NE(first, second);
    EXPECT_EQ(Mix_Playing(-1), heard ? 2 : 0);
    Sound::stopEffect(first);
    // Stopping an effect again, or an id never given, must leave the second effect playing.
    Sound::stopEffect(first);
    Sound::stopEffect(12345);
    EXPECT_EQ(Mix_Playing(-1), heard ? 1 : 0);
    for (int i = 0; i < 100; ++i) EXPECT_NE(Sound::playEffect("horn.wav", true), 0u);
    Sound::stopAllEffects();
    EXPECT_EQ(Mix_Playing(-1), 0);
}

TEST_P(Sounds, AnEffectThatBeginsTwiceAtOnceIsHeardOnce) {
    const bool heard = GetParam() == std::string("dummy");
    // From here on time moves only by advance(), so the distances between the starts are exact.
    engine::Clock::takeOver(0);
    for (int i = 0; i < 10; ++i) {
        // The starts at 20 and 40 ms are too close to the one at 0 to be heard, yet they get ids.
        // A horn lasts a second, so all four that were heard are still playing at the check.
        EXPECT_NE(Sound::playEffect("horn.wav"), 0u);
        engine::Clock::advance(0.02);  // at 0, 60, 120 and 180 milliseconds
    }
    EXPECT_EQ(Mix_Playing(-1), heard ? 4 : 0);
}

TEST_P(Sounds, MusicKeepsItsVolumeAndStandsStillInTheBackground) {
    const bool heard = GetParam() == std::string("dummy");
    Sound::setMusicVolume(0.5f);
    Sound::pauseAll();
    Sound::playMusic("horn.wav", true);
    // Music that begins while all is paused is loaded but held. The mixer counts paused music as
    // playing, so both are asked.
    EXPECT_EQ(Mix_PlayingMusic() && Mix_PausedMusic(), heard);
    Sound::resumeAll();
    EXPECT_FALSE(Mix_PausedMusic());
    if (heard) {
        // An argument of -1 only asks for the volume. It was set before any music began and must
        // hold for this piece.
        EXPECT_EQ(Mix_VolumeMusic(-1), MIX_MAX_VOLUME / 2);
    }

    // A piece that can't be found still ends the one before it.
    Sound::playMusic("nowhere.wav", true);
    EXPECT_FALSE(Mix_PlayingMusic());
    Sound::stopMusic();
}

}  // namespace
