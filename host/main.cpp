/*
 * Starts the game on a desktop and brings it down again. main() reads the options, sets the
 * folders for resources and saves, then the clock, the random seed and the settings, and hands
 * over to play(), which owns the game and its window. The order counts: the log is opened inside
 * the folder that prepareSaves() has set, and with --data the player's id is made from that folder
 * as well. The exit code is 2 for options that can't be read, 1 for a failed start or game, else
 * 0.
 */
#include <SDL.h>
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>

#include "engine/core/Clock.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/LogFile.h"
#include "engine/core/Random.h"
#include "engine/net/Http.h"
#include "engine/stage/Stage.h"
#include "game/app/Decode.h"
#include "game/app/GameApp.h"
#include "game/app/Singleton.h"
#include "game/app/StartLevel.h"
#include "game/login/LoginProxy.h"
#include "game/user/UserObj.h"
#include "host/Desktop.h"
#include "host/JavaMachine.h"

using engine::Files;

namespace {

constexpr double fixedStart = 1577880000;  // 2020-01-01 12:00 UTC

std::string taken(char* text) {  // SDL's answers are ours to free
    const std::string result = text ? text : "";
    SDL_free(text);
    return result;
}

// Two games on one folder would write over each other's record. The lock lasts as long as the program, and
// not into its restart, which takes it anew.
bool isPlayedElsewhere(const std::string& folder) {
    // The lock hangs on this descriptor, so closing it here would give the folder free. O_CLOEXEC
    // closes it at the execv() of a restart.
    const int file = open(folder.c_str(), O_RDONLY | O_CLOEXEC);
    // Another kind of failure, such as a file system without locks, doesn't stop the game: just
    // EWOULDBLOCK means that somebody holds the lock.
    return flock(file, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
}

std::string prepareSaves(const Options& options) {  // what is wrong with them; empty: nothing
    const std::string chosen = options.data.empty() ? taken(SDL_GetPrefPath("", "food-camps")) : options.data;
    if (chosen.empty()) return std::string("There is no folder for the saves: ") + SDL_GetError();
    Files::setWritableDirectory(chosen);
    const std::string folder = Files::writableDirectory();
    if (isPlayedElsewhere(folder)) return "The game is already open with the saves in \"" + folder + "\"";
    if (!engine::writeLogTo(folder + "log.txt")) return "Nothing can be saved in \"" + folder + "\"";
    return "";
}

bool play(const Options& options, JavaSide& javaSide) {
    // Declared before the desktop, which is built on it and so is destroyed first.
    GameApp game;
    Desktop desktop(game, javaSide, options);
    if (!desktop.open() || !desktop.launch()) return false;
    if (options.level != 0 && !startLevel(options.level)) {
        engine::log("[error]Level %d can't be opened", options.level);
        return false;
    }
    return desktop.play();
}

}  // namespace

int main(int count, char** arguments) {
    const std::optional<Options> options = Options::read(count, arguments);
    if (!options) return 2;

    const std::string folder = taken(SDL_GetBasePath());
    Files::setResourceRoot(folder + "Resources/");
    if (const std::string fault = prepareSaves(*options); !fault.empty()) {
        engine::log("[error]%s; --data DIR names another folder", fault.c_str());
        return 1;
    }
    if (options->fixedStep || options->speed > 1) {
        // A fixed step starts from the same moment in each run; a mere speed-up goes on from the
        // present time. With both, the fixed start wins.
        engine::Clock::takeOver(options->fixedStep ? fixedStart : engine::Clock::now());
    }
    if (options->seed) engine::Random::seed(*options->seed);

    Settings settings = Settings::read(folder + "settings.json");
    if (!options->data.empty())
        settings.channel.openId += " " + Files::writableDirectory();  // another player
    setResourceKey(settings.resourceKey);
    if (!settings.servers.login.empty()) UserObj::setDefaultLoginServer(settings.servers.login);
    Singleton<LoginProxy>::Get()->setUp(
        {settings.servers.fallbackLogin, settings.servers.account, settings.servers.password});
    engine::Stage::get().setFrameSize(settings.device.screen);
    JavaSide javaSide(startJavaMachine(folder), settings);

    const bool played = play(*options, javaSide);
    engine::Stage::get().setOverlay(nullptr);
    engine::Http::stop();
    SDL_Quit();
    // execv() returns just on failure, and then the program ends with the exit code below.
    if (javaSide.isRestartWanted()) execv("/proc/self/exe", arguments);
    return played ? 0 : 1;
}
