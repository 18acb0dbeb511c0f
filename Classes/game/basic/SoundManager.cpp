/*
 * Runs background music as a cycle of stages and plays effects, at once or after a delay.
 * playMusicBg() only loads a track's settings; repeated calls of update() then start and stop it.
 * Delayed effects wait on countdowns() instead of the seconds passed in, so a battle's resume()
 * gives them the paused time back.
 */
#include "game/basic/SoundManager.h"

#include "engine/core/Log.h"
#include "engine/media/Sound.h"
#include "game/app/Singleton.h"
#include "game/basic/TimeCalculator.h"
#include "game/table/TableManager.h"

namespace {

constexpr const char* marchTimer = "soldier_walk_sound";
constexpr float marchInterval = 3;

}  // namespace

void SoundManager::update(float seconds) {
    updateTrack(seconds);
    updateDelayedEffects();
}

void SoundManager::playMusicBg(eMusicType id, int) {
    engine::Sound::stopMusic();
    if (!mIsPlayMusicBg) return;
    const MusicInfo* track = Singleton<TableManager>::Get()->getMusicInfoByID(id);
    if (!track) {
        engine::log("[ERROR]GamePrecedure::playMusicBg checkPoint:%d no bg music!", id);
        return;
    }
    mPlayTime = track->playTime;
    mPauseTime = track->pauseTime;
    mTrackFile = track->fileName;
    // With a startDelay of 2, a playTime of 60 and a pauseTime of 10, the track sounds from second
    // 2 to 62 and again from 72.
    mCountdown = static_cast<float>(track->startDelay);
    engine::Sound::setMusicVolume(track->volume);
    mWaiting = true;
    mPlaying = false;
}

void SoundManager::stopMusicBg() {
    engine::Sound::stopMusic();
}

void SoundManager::setBackgroundMusicVolume(float volume) {
    engine::Sound::setMusicVolume(volume);
}

void SoundManager::setIsPlayMusicBg(bool on) {
    mIsPlayMusicBg = on;
    if (!on) mPlaying = mWaiting = false;
}

void SoundManager::updateTrack(float seconds) {
    if (!mWaiting && !mPlaying) return;
    mCountdown -= seconds;
    if (mCountdown > 0) return;
    if (mWaiting) {
        engine::Sound::playMusic(mTrackFile, false);
        mCountdown = static_cast<float>(mPlayTime);
    } else {
        engine::Sound::stopMusic();
        mCountdown = static_cast<float>(mPauseTime);
    }
    // Past the check at the top just one of the two is set, so the swap turns waiting into playing
    // and back.
    std::swap(mWaiting, mPlaying);
}

unsigned SoundManager::playMusicEffect(eMusicType id, bool loop) {
    if (!mIsPlayMusicEffect) return 0;
    const MusicInfo* effect = Singleton<TableManager>::Get()->getMusicInfoByID(id);
    return effect ? engine::Sound::playEffect(effect->fileName, loop) : 0;
}

void SoundManager::delayPlayEffect(eMusicType id, float seconds) {
    // The number gives each request a key of its own; with a shared key, a second request would
    // restart the first one's countdown.
    mDelayEffects.push_back({id, "delayEffect" + std::to_string(mNextDelay++)});
    countdowns().createTimeCalcultor(mDelayEffects.back().timer, seconds);
}

void SoundManager::stopMusicEffect(unsigned effect) {
    engine::Sound::stopEffect(effect);
}

void SoundManager::stopAllMusicEffects() {
    engine::Sound::stopAllEffects();
}

void SoundManager::updateDelayedEffects() {
    std::erase_if(mDelayEffects, [this](const delayEffectData& effect) {
        const float left = countdowns().getTimeLeft(effect.timer);
        // getTimeLeft() stops at 0, so 0 means that the time ran out, and -1 that cleanData() took
        // the countdown away.
        if (left > 0) return false;
        if (left == 0) playDelayedEffect(effect.id);  // else its battle is over
        countdowns().removeTimeCalcultor(effect.timer);
        return true;
    });
}

// However many formations set off, marching is heard once in three seconds.
void SoundManager::playDelayedEffect(eMusicType id) {
    // A march due 1 second after the last one finds 2 seconds left and is dropped, not put off. A
    // timer reading 0 or -1 lets it through.
    if (id >= EFFECT_MARCH1 && id <= EFFECT_MARCH3) {
        if (countdowns().getTimeLeft(marchTimer) > 0) return;
        countdowns().createTimeCalcultor(marchTimer, marchInterval);
    }
    playMusicEffect(id, false);
}
