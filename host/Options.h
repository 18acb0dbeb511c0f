#pragma once

#include <cstdint>
#include <optional>
#include <string>

// How the program was called. The game knows none of this.
struct Options {
    bool headless = false;           // no window; draws all the same
    bool fixedStep = false;          // each frame counts as 1/60 s, as fast as the machine allows
    int speed = 1;                   // game time runs so many times as fast, one frame in so many is drawn
    int frames = 0;                  // ends after so many; 0: never
    int level = 0;                   // opens that battle directly; 0: begins as on the phone
    int width = 1280, height = 720;  // of the window
    std::optional<uint32_t> seed;
    std::string picture;  // where the last frame is written
    std::string touches;  // script of touches to play
    std::string data;     // folder of the saves; empty: the user's own

    static std::optional<Options> read(int count, char** arguments);  // nothing: says why on stderr
};
