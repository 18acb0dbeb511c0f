#pragma once

#include <string>
#include <vector>

// Sounds by their id in the music table: tracks from -100, effects from -200 on.
enum eMusicType : int {
    MUSIC_WORLD = -100,
    MUSIC_LEVELS = -98,
    MUSIC_UPDATE = -96,
    MUSIC_SHOP = -95,
    MUSIC_PVP = -94,

    EFFECT_DRAG_END = -200,
    EFFECT_DRAG_BEGIN = -199,
    EFFECT_BUILD_CHANGED = -198,
    EFFECT_TURRET_SHOT = -197,
    EFFECT_EXPLOSION = -196,
    EFFECT_FIGHT = -195,
    EFFECT_ADD_TIME = -194,
    EFFECT_BACK = -193,
    EFFECT_START = -192,
    EFFECT_CLICK = -191,
    EFFECT_WIN = -190,
    EFFECT_FAIL = -189,
    EFFECT_MARCH1 = -188,
    EFFECT_MARCH2 = -187,
    EFFECT_MARCH3 = -186,
};

// Music and sound effects. A track plays in a cycle of its own: start delay, play, silence, play.
class SoundManager {
public:
    virtual ~SoundManager() = default;
    void update(float seconds);

    void playMusicBg(eMusicType id, int = 0);
    void stopMusicBg();  // the cycle goes on
    void setBackgroundMusicVolume(float volume);

    unsigned playMusicEffect(eMusicType id, bool loop);  // an id to stop it by; 0: nothing plays
    void delayPlayEffect(eMusicType id, float seconds);
    void stopMusicEffect(unsigned effect);
    void stopAllMusicEffects();

    bool getIsPlayMusicEffect() const { return mIsPlayMusicEffect; }
    void setIsPlayMusicEffect(bool on) { mIsPlayMusicEffect = on; }
    bool getIsPlayMusicBg() const { return mIsPlayMusicBg; }
    void setIsPlayMusicBg(bool on);  // off ends the cycle, but not the track that plays

    virtual bool getCanPlayMusic() const { return mCanPlayMusic; }  // the opening video is over
    virtual void setCanPlayMusic(bool can) { mCanPlayMusic = can; }

private:
    struct delayEffectData {
        eMusicType id;
        std::string timer;
    };

    void updateTrack(float seconds);
    void updateDelayedEffects();
    void playDelayedEffect(eMusicType id);

    bool mPlaying = false, mWaiting = false;
    float mCountdown = 0;  // of the present stage
    std::string mTrackFile;
    int mPauseTime = 0, mPlayTime = 0;
    bool mIsPlayMusicEffect = true, mIsPlayMusicBg = true;
    int mNextDelay = 1;
    std::vector<delayEffectData> mDelayEffects;
    bool mCanPlayMusic = false;
};
