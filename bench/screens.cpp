/*
 * Starts the game in a SoftWindow, under a clock that moves only with the frames, and prints how
 * long its slowest frames take. Player brings the game to the hub in its constructor; main then
 * opens and closes each screen twice and prints both figures in one row. An opening counts as the
 * work of creating the screen plus one frame, or as the longest frame while it settles if that is
 * more. Folders, clock and seed are set before Player exists, because its constructor already uses
 * them.
 */
#include <stdlib.h>
#include <time.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <string>

#include "SoftWindow.h"
#include "engine/core/Clock.h"
#include "engine/core/Files.h"
#include "engine/core/Random.h"
#include "engine/draw/Renderer.h"
#include "engine/stage/Stage.h"
#include "game/app/GameApp.h"
#include "game/app/GamePrecedure.h"
#include "game/app/Singleton.h"
#include "game/basic/ResManager.h"
#include "game/basic/ui/PageFunction.h"
#include "game/basic/ui/Screen.h"
#include "game/basic/ui/Window.h"
#include "game/user/UserObj.h"

// Opens every page and dialog twice, as a player would, and prints the longest frame of each opening in
// milliseconds. The first one should stay below 100, the second below 20.
//
//     bench_screens [FOLDER]     also writes a picture of each one there

namespace {

constexpr float settled = 0.8f;  // seconds until every board has come in

double now() {  // milliseconds of work, so that a busy machine gives the same
    timespec time;
    // Counts this thread's processor time only, not waiting or other threads. 2 s and 500,000,000
    // ns give 2,500 ms.
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

class Player {
public:
    Player() : painter(engine::Renderer::create(window.window, window.renderer)) {
        Singleton<UserObj>::Get()->initUserObj();
        Singleton<ResManager>::Get()->setResourcePath();
        Singleton<GamePrecedure>::Get()->init();
        Singleton<ResManager>::Get()->asyncLoadCsvData();
        Singleton<ResManager>::Get()->syncLoadData();
        while (navigator().getCurrentUIType() != PAGE_SELECT_WORLD) arrival = frame();
        // The loop before kept only its last frame, the one in which the hub became current.
        // Slower frames during loading don't count.
        arrival = std::max(arrival, run(settled));
        Singleton<GamePrecedure>::Get()->selectLevel(1010);
    }

    double arrivalInHub() const { return arrival; }  // the longest frame
    double open(const Screen& screen) {              // likewise
        const double start = now();
        // Pages skip Window::Create. A key for which it returns null goes the way of a page as
        // well.
        if (Window* const dialog = isPage(screen) ? nullptr : Window::Create(screen.key)) {
            dialog->setShow(true);
        } else {
            // Clears the current page, so that the one asked for is a change even if it is the hub
            // already showing.
            navigator().setCurrentUIType(PAGE_NONE);
            navigator().gotoFunction(screen.page);
        }
        const double opening = now() - start;
        // The player waits for both the creation and a frame: 30 ms and 12 ms count as 42, unless
        // a settling frame took longer.
        return std::max(opening + frame(), run(settled));
    }
    void close(const Screen& screen) {
        if (isPage(screen)) {
            navigator().gotoFunction(PAGE_SELECT_WORLD);
        } else {
            Window::setAllWindowHide();
        }
        // Lets the closing run out, so that its frames don't fall into the next opening.
        run(settled);
    }
    void save(const std::string& file) { painter->savePicture(file); }

private:
    static PageFunction& navigator() { return *Singleton<PageFunction>::Get(); }
    // PAGE_SYNC is treated as a page whatever isSence says of it.
    static bool isPage(const Screen& screen) {
        return screen.page == PAGE_SYNC || navigator().isSence(screen.page);
    }
    double frame() {  // without the drawing itself, which is the graphics card's
        const double start = now();
        engine::Clock::advance(engine::frameInterval);
        engine::Stage::get().step(engine::frameInterval);
        painter->begin();
        engine::Stage::get().draw(*painter);
        // Taken before painter->end(), which is thereby left out of the figure.
        const double passed = now() - start;
        painter->end();
        return passed;
    }
    double run(float seconds) {
        double longest = 0;
        // Runs until the time is used up, so a positive duration gives at least one frame and zero
        // gives none.
        for (; seconds > 0; seconds -= engine::frameInterval) longest = std::max(longest, frame());
        return longest;
    }

    GameApp app;
    // Members are built from top to bottom and destroyed in reverse: the window must exist before
    // the painter is made from it, and must outlast it.
    const SoftWindow window;
    const std::unique_ptr<engine::Renderer> painter;
    double arrival = 0;
};

}  // namespace

int main(int count, char** arguments) {
    char saves[] = "/tmp/bench-screens-XXXXXX";
    // An empty folder of its own, so that saves from earlier runs don't change the result and none
    // are overwritten.
    engine::Files::setWritableDirectory(std::string(mkdtemp(saves)) + "/");
    engine::Files::setResourceRoot(std::string(RESOURCES) + "/");
    engine::Clock::takeOver(1577880000);
    engine::Random::seed(1);
    if (!std::freopen("/dev/null", "w", stderr)) return 1;  // the game's log
    {
        // The inner block ends the player before the folder with its saves is removed.
        Player player;
        std::printf("%-24s %8s %8s\n", "longest frame, ms", "first", "again");
        std::printf("%-24s %8.1f\n", "the hub after the start", player.arrivalInHub());
        for (const Screen& screen : allScreens()) {
            if (!screen.make) continue;
            const double first = player.open(screen);
            // Written between the two measurements, so that storing the picture counts in neither.
            if (count > 1) player.save(std::string(arguments[1]) + "/" + screen.key + ".png");
            player.close(screen);
            const double again = player.open(screen);
            player.close(screen);
            std::printf("%-24s %8.1f %8.1f\n", screen.key, first, again);
        }
    }
    std::filesystem::remove_all(saves);
}
