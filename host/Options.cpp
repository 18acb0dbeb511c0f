/*
 * Turns the command line into an Options record with getopt_long. Numbers and sizes are checked as
 * they are read, and a mistake doesn't stop the loop, so that one run reports all of them. Only a
 * line without any mistake gives a result; else the usage goes to stderr and the caller gets
 * nothing.
 */
#include "host/Options.h"

#include <getopt.h>

#include <charconv>
#include <cstdio>
#include <cstring>

namespace {

// Written by hand: a new row in the table of known options, or a new verb in TouchScript::parse,
// has to be added here too.
constexpr const char* usage =
    "options:\n"
    "  --headless       no window; draws all the same\n"
    "  --frames N       ends after N frames\n"
    "  --picture FILE   writes the last frame as PNG\n"
    "  --fixed-step     each frame counts as 1/60 s, as fast as the machine allows;\n"
    "                   the clock starts at 2020-01-01 12:00 UTC\n"
    "  --speed N        game time runs N times as fast as real time, one frame in N is drawn\n"
    "  --seed N         seeds every random source\n"
    "  --touches FILE   plays touches, see below\n"
    "  --level ID       opens that level's battle; 0: begins as on the phone\n"
    "  --window WxH     opens it in another size than 1280x720\n"
    "  --data DIR       where saves are written, and the log: \"log.txt\"; else in\n"
    "                   ~/.local/share/food-camps\n"
    "\n"
    "touches, a line each, done one after the other as soon as they can be:\n"
    "  tap WHAT         the name of a button, of its callback, or the text on it; a building's\n"
    "                   number; a place like 640,360. Of several buttons the first one from the\n"
    "                   top and the left; the next one is WHAT #2\n"
    "  drag FROM TO     the same, from one to the other\n"
    "  type TEXT        into the text field that was tapped, then Return\n"
    "  see TEXT         waits until a text that reads just this is shown, five minutes at most\n"
    "  fight            plays the battle to its end, as a beginner does\n"
    "  wait SECONDS\n"
    "  random SECONDS   touches whatever there is\n"
    "  home             back to the hub by its buttons, and on into a level; a minute at most\n"
    "  picture FILE     writes what is to be seen as PNG\n"
    "  speed N          as --speed N, which must have been given, from there on\n"
    "  SECONDS X Y began|moved|ended\n"
    "                   a bare touch, that long after the start\n"
    "What can't be done within ten seconds ends the program, with its line. Without a window the\n"
    "game ends with its touches, unless --frames says otherwise.\n";

// The whole text has to be the number: for "12x" from_chars stops at the x, so last isn't end. An
// empty or too large number gives an error, and "-1" fails at the latest by the comparison. After
// a failure the number may have been overwritten, so the caller must not use it.
template <class Number>
bool readNumber(const char* text, Number& number) {
    const char* end = text + std::strlen(text);
    const auto [last, error] = std::from_chars(text, end, number);
    return error == std::errc() && last == end && number >= 0;
}

// "1280x720" is cut at the first x into "1280" and "720". The width is copied out because
// readNumber reads up to the terminating zero. "800x600x2" fails, since "600x2" is no number.
bool readSize(const std::string& text, int& width, int& height) {
    const size_t by = text.find('x');
    return by != std::string::npos && readNumber(text.substr(0, by).c_str(), width) &&
           readNumber(text.c_str() + by + 1, height) && width > 0 && height > 0;
}

}  // namespace

std::optional<Options> Options::read(int count, char** arguments) {
    // With a null flag in its row getopt_long returns the row's last value, one of these. Its '?'
    // for an unknown option is 63, far above them, and so ends up in the default case, as help
    // does.
    enum { headless, frames, picture, fixedStep, speed, seed, touches, level, window, data, help };
    static constexpr option known[] = {
        {"headless", no_argument, nullptr, headless},
        {"frames", required_argument, nullptr, frames},
        {"picture", required_argument, nullptr, picture},
        {"fixed-step", no_argument, nullptr, fixedStep},
        {"speed", required_argument, nullptr, speed},
        {"seed", required_argument, nullptr, seed},
        {"touches", required_argument, nullptr, touches},
        {"level", required_argument, nullptr, level},
        {"window", required_argument, nullptr, window},
        {"data", required_argument, nullptr, data},
        {"help", no_argument, nullptr, help},
        {nullptr, 0, nullptr, 0},
    };

    Options options;
    bool understood = true;
    optind = 0;  // begins anew
    for (int which; (which = getopt_long(count, arguments, "", known, nullptr)) != -1;) {
        bool isFine = true;
        switch (which) {
            case headless:
                options.headless = true;
                break;
            case fixedStep:
                options.fixedStep = true;
                break;
            case frames:
                isFine = readNumber(optarg, options.frames);
                break;
            case speed:
                isFine = readNumber(optarg, options.speed) && options.speed > 0;
                break;
            case level:
                isFine = readNumber(optarg, options.level);
                break;
            case seed:
                // emplace makes the seed present before it is read, so "--seed 0" differs from no
                // seed at all.
                isFine = readNumber(optarg, options.seed.emplace());
                break;
            case window:
                isFine = readSize(optarg, options.width, options.height);
                break;
            case picture:
                options.picture = optarg;
                break;
            case touches:
                options.touches = optarg;
                break;
            case data:
                options.data = optarg;
                break;
            default:
                understood = false;
        }
        // Only options that require a value can set isFine to false, so optarg is never null here.
        if (!isFine) std::fprintf(stderr, "\"%s\" is not understood\n", optarg);
        understood = understood && isFine;
    }
    // getopt_long moves words that are no options to the end. With "game foo --headless" optind
    // stops at 2 of 3, and the stray word is refused.
    if (understood && optind == count) return options;
    std::fputs(usage, stderr);
    return std::nullopt;
}
