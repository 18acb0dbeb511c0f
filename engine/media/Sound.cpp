/*
 * Plays one music track and a limited number of effects at once through SDL_mixer. All calls share
 * one State, and making it on first use opens the device. Effects are decoded once and kept, while
 * music is read from bytes in memory as it plays. Each effect gets an id that is noted with its
 * channel, which is how it can be stopped later. The paused flag holds back sounds that begin
 * during a pause until resumeAll().
 */
#include "engine/media/Sound.h"

#include <SDL_mixer.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <utility>

#include "engine/core/Clock.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"

namespace engine {

namespace {

constexpr int channelCount = 32;                       // effects heard at once; further ones are left out
// In whole numbers: 128 * 7 / 10 = 89.
constexpr int effectVolume = MIX_MAX_VOLUME * 7 / 10;  // leaves room for several at once
constexpr double shortestGap = 0.05;  // seconds; an effect that begins again sooner is only louder

struct Effect {
    Mix_Chunk* chunk = nullptr;  // null: not readable
    // Below zero so that a first play at time 0 doesn't look like a repeat: 0 - (-1) is a whole
    // second.
    double heard = -1;           // when it last began, but for loops
};

struct State {
    bool hasDevice = false;
    bool paused = false;

    std::string musicBytes;  // read from while the track plays
    Mix_Music* music = nullptr;

    std::map<std::string, Effect> effects;         // decoded, by full path
    // Zero for a channel not used yet. An id stays after its sound has ended, until the channel
    // plays another.
    std::array<unsigned, channelCount> playing{};  // the id that each channel played last
    unsigned lastId = 0;

    State() {
        hasDevice = Mix_OpenAudio(44100, AUDIO_S16SYS, 2, 1024) == 0;
        if (hasDevice) {
            Mix_AllocateChannels(channelCount);
            Mix_Volume(-1, effectVolume);
        } else {
            log("No sound: %s", Mix_GetError());
        }
    }
};

State& state() {
    static State& state = *new State;  // the device opens with the first sound
    return state;
}

// Doesn't copy: the bytes must stay unchanged for as long as the reader is in use.
SDL_RWops* reader(const std::string& bytes) {
    return SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size()));
}

Effect& decodedEffect(const std::string& path) {
    // The entry stays even when decoding fails, so a broken file is read and logged only once.
    const auto [entry, isNew] = state().effects.try_emplace(path);
    Effect& effect = entry->second;
    if (isNew) {
        // The temporary bytes live until the end of this statement, which is enough because the
        // sound is decoded completely here. The 1 lets SDL_mixer close the reader.
        effect.chunk = Mix_LoadWAV_RW(reader(Files::read(path)), 1);
        if (!effect.chunk) log("[warn]The sound \"%s\" can't be played: %s", path.c_str(), Mix_GetError());
    }
    return effect;
}

}  // namespace

void Sound::playMusic(const std::string& file, bool loop) {
    // Has to come first: the old track still reads from musicBytes, which is overwritten below.
    stopMusic();
    State& sound = state();
    if (!sound.hasDevice) return;
    sound.musicBytes = Files::read(file);
    sound.music = Mix_LoadMUS_RW(reader(sound.musicBytes), 1);
    if (!sound.music) return logOnce("The music \"" + file + "\" can't be played: " + Mix_GetError());
    // Music counts plays, so 1 is once; effects count repeats, so there 0 is once. In both, -1
    // goes on without end.
    Mix_PlayMusic(sound.music, loop ? -1 : 1);
    if (sound.paused) Mix_PauseMusic();
}

void Sound::stopMusic() {
    // Clears the pointer as it takes it, so a second call doesn't free the track again.
    if (Mix_Music* music = std::exchange(state().music, nullptr)) Mix_FreeMusic(music);
}

void Sound::setMusicVolume(float volume) {
    if (!std::isfinite(volume) || !state().hasDevice) return;
    Mix_VolumeMusic(static_cast<int>(std::lround(std::clamp(volume, 0.0f, 1.0f) * MIX_MAX_VOLUME)));
}

unsigned Sound::playEffect(const std::string& file, bool loop) {
    const std::string path = Files::fullPath(file);
    if (path.empty()) {
        logOnce("There is no sound \"" + file + "\"");
        return 0;
    }
    State& sound = state();
    // Zero means that there is no such sound, so it is skipped when the counter wraps round.
    if (++sound.lastId == 0) ++sound.lastId;
    if (!sound.hasDevice) return sound.lastId;

    Effect& effect = decodedEffect(path);
    const double now = Clock::running();
    // A start 0.03 seconds after the last one is left out. The caller still gets an id, but no
    // channel carries it, and stopping it does nothing.
    if (!loop && now - effect.heard < shortestGap) return sound.lastId;
    const int channel = effect.chunk ? Mix_PlayChannel(-1, effect.chunk, loop ? -1 : 0) : -1;
    if (channel < 0) return sound.lastId;
    if (!loop) effect.heard = now;
    // Replaces the id of the channel's earlier sound, so a late stop for that one can't hit this
    // one.
    sound.playing[channel] = sound.lastId;
    if (sound.paused) Mix_Pause(channel);
    return sound.lastId;
}

void Sound::stopEffect(unsigned id) {
    const auto& playing = state().playing;
    const auto channel = std::find(playing.begin(), playing.end(), id);
    // Without the test for 0, that id would match the first channel not used yet.
    if (id != 0 && channel != playing.end()) Mix_HaltChannel(static_cast<int>(channel - playing.begin()));
}

void Sound::stopAllEffects() {
    if (state().hasDevice) Mix_HaltChannel(-1);
}

void Sound::pauseAll() {
    state().paused = true;
    Mix_Pause(-1);
    Mix_PauseMusic();
}

void Sound::resumeAll() {
    state().paused = false;
    Mix_Resume(-1);
    Mix_ResumeMusic();
}

}  // namespace engine
