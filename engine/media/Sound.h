#pragma once

#include <string>

namespace engine {

// One track of music and any number of effects. Without a device everything is silent and answers as usual.
class Sound {
public:
    static void playMusic(const std::string& file, bool loop);  // from its beginning
    static void stopMusic();
    static void setMusicVolume(float volume);  // 0 to 1; kept for the next track

    static unsigned playEffect(const std::string& file, bool loop = false);  // an id to stop it by
    static void stopEffect(unsigned id);                                     // 0: there was no such file
    static void stopAllEffects();

    static void pauseAll();  // background
    static void resumeAll();
};

}  // namespace engine
