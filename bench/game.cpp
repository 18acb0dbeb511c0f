/*
 * Plays the game from its start through hub, map, battle and match, and prints for each place how
 * long the frames take and how often they allocate. main measures the stress battle in a child
 * process first, then starts the server in another and prepares the folders that Visitor needs.
 * Visitor's methods follow the player's way, so they build on each other's order. measure splits a
 * frame between Picture's fill and show: before it lies the game's work, after it the driver's.
 * The allocation functions at the end raise the counter that measure reads.
 */
#include <malloc.h>
#include <signal.h>
#include <stdlib.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <time.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <functional>
#include <string>
#include <thread>
#include <vector>

#include "StressBattle.h"
#include "UnseenWindow.h"
#include "engine/core/LogFile.h"
#include "engine/draw/Renderer.h"
#include "game/app/GameApp.h"
#include "game/app/StartLevel.h"
#include "game/basic/ui/PageFunction.h"
#include "game/basic/ui/Screen.h"
#include "game/basic/ui/Window.h"
#include "game/guide/GuideManager.h"
#include "game/pvp/PvpControl.h"
#include "game/user/UserObj.h"
#include "host/Beginner.h"
#include "host/JavaMachine.h"
#include "host/JavaSide.h"
#include "server/LocalServer.h"

// The speed of the whole game, as its players have it: against the small server, with the software GL driver.
// Then the node tree beside a bare loop.
//
//     bench_game [MINUTES]     of game time for the long play at the end, 60 by default
//
// The game's share of a frame is the work of its own thread: updates, and all vertices of the picture. The
// driver's share is real time, so it is right on a quiet machine only.

namespace {

// One counter for each thread, so measure sees the allocations of its own thread alone, and
// counting needs no lock.
thread_local size_t allocations = 0;

double now() {  // milliseconds; the game's clock is taken over
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now().time_since_epoch())
        .count();
}

// Processor time and not real time: waiting, other threads and other processes don't count.
double ownWork() {  // milliseconds of this thread
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

// Reorders the values, which mustn't be empty. With an even number it takes the upper one of the
// middle two: index 1500 of 3000.
double median(std::vector<double>& values) {
    const auto middle = values.begin() + static_cast<std::ptrdiff_t>(values.size() / 2);
    std::nth_element(values.begin(), middle, values.end());
    return *middle;
}

double worst(const std::vector<double>& values) {
    return *std::max_element(values.begin(), values.end());
}

class Picture {
public:
    void draw() {
        fill();
        show();
    }
    void fill() {
        painter->begin();
        Stage::get().draw(*painter);
    }
    void show() {
        painter->end();
        // Without this, the driver's work could slip into a later frame and be missing from the
        // time of this one.
        window.finishFrame();
    }

private:
    // Has to be declared before the painter, which is made from it and has to be destroyed first.
    const UnseenWindow window;
    const std::unique_ptr<Renderer> painter = Renderer::create(window.window, window.renderer);
};

void measure(const char* place, Picture& picture, const std::function<void()>& step, int frames = 3000) {
    std::vector<double> game, driver, allocated;
    for (int i = 0; i < frames; ++i) {
        const size_t before = allocations;
        const double start = ownWork();
        step();
        picture.fill();
        const double work = ownWork() - start;
        // Taken before the results are stored, so the growth of these vectors isn't charged to the
        // game; nor are allocations in show.
        const size_t count = allocations - before;
        const double filled = now();
        picture.show();
        driver.push_back(now() - filled);
        game.push_back(work);
        allocated.push_back(static_cast<double>(count));
    }
    // Frames without a single allocation: 2940 of 3000 are printed as 98.0%.
    const auto quiet = std::count(allocated.begin(), allocated.end(), 0);
    std::printf("%-16s %8.2f %8.2f %8.2f %8.2f %8.0f %8.0f %7.1f%%\n", place, median(game), worst(game),
                median(driver), worst(driver), median(allocated), worst(allocated),
                100.0 * static_cast<double>(quiet) / frames);
    std::fflush(stdout);
}

// ---- beside the game, in processes of their own

pid_t inOwnProcess(const std::function<void()>& work) {
    // Text that still waits in the buffer would otherwise be copied by fork and printed by both
    // processes.
    std::fflush(stdout);
    const pid_t process = fork();
    if (process != 0) return process;
    // The child goes when its parent does. That ends the server, which otherwise waits in pause
    // for good.
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    work();
    std::fflush(stdout);
    // Leaves without the exit handlers and static destructors that were copied from the parent.
    // That skips the flushing of stdout too, hence the line above.
    _exit(0);
}

void measureStressBattle() {  // with tables of its own
    Picture picture;
    StressBattle battle(true);
    measure(
        "3,000 soldiers", picture, [&] { battle.step(); }, 600);  // the driver takes its time
}

std::string startServer() {  // one player finds a match against the computer
    int answer[2];
    if (pipe(answer) != 0) return "";
    inOwnProcess([&] {
        LocalServer server(
            [](const std::string& complaint) { std::fprintf(stderr, "%s\n", complaint.c_str()); });
        server.setMatches(1);
        const std::string address = server.address();
        // Waiting here keeps the server object alive; a return would destroy it.
        if (write(answer[1], address.data(), address.size()) > 0) pause();
    });
    char address[100];
    // Blocks until the child has written its address, so the caller goes on with a server that is
    // already there.
    const ssize_t length = read(answer[0], address, sizeof address);
    return std::string(address, length > 0 ? static_cast<size_t>(length) : 0);
}

// ---- the game

class Visitor {
public:
    explicit Visitor(const std::string& program)
        : settings(Settings::read(program + "settings.json")), javaSide(startJavaMachine(program), settings) {
        app.launched();
    }

    void reachHub() {  // at a player's pace
        while (!isAt(PAGE_SELECT_WORLD)) {
            // The end of the frame is fixed before its work begins, so the work is part of the
            // 16.667 ms and doesn't lengthen them. The arrival time that main prints is thus real
            // time at 60 frames a second.
            const auto next = std::chrono::steady_clock::now() + std::chrono::microseconds(16667);
            step();
            picture.draw();
            std::this_thread::sleep_until(next);
        }
    }
    void skipTutorial() {
        for (const GuideData* row : Singleton<TableManager>::Get()->getGuideDataVec()) {
            player().setGuideFinish(row->getGuideID());
        }
        // Comes after the loop, so that the guide is set up with its steps finished.
        Singleton<GuideManager>::Get()->initGuideData();
    }
    void measureHub() {
        // Gives the news time to open; hidden any earlier, it could still come up during the
        // measurement.
        rest(3);
        Window::setAllWindowHide();  // the news of the day
        rest(1);
        measure("hub", picture, [this] { step(); });
    }
    void measureMap() {
        go(PAGE_SELECT_LEVEL);
        measure("map", picture, [this] { step(); });
    }
    void measureBattle() {
        enter(1160);
        measure("battle", picture, [this] { fight(); });
        go(PAGE_SELECT_WORLD);
    }
    void measureMatch() {
        Singleton<PvpControl>::Get()->getPvPProxy()->sendMatchRqst(0);
        while (!battle().getIsPvp() || !battle().isBorning()) step(), picture.draw();
        measure("match", picture, [this] { fight(); });
        go(PAGE_SELECT_WORLD);
    }

    // Level after level, with a look at the dialogs that the player has met so far.
    void playFor(int minutes) {
        constexpr int levels[] = {1010, 1030, 1060, 1080, 1120, 1160};
        // Minutes here are game time. They pass as fast as the frames can be worked out, because
        // step moves the clock.
        const double begin = Clock::now();
        double nextReport = begin;
        for (int round = 0; Clock::now() < begin + 60 * minutes; ++round) {
            if (Clock::now() >= nextReport) {
                reportMemory((Clock::now() - begin) / 60);
                // Counts from the time the report was due, so the reports don't drift apart. They
                // come between two levels, and thus may be a little late.
                nextReport += 600;
            }
            // Starts over after the sixth level: round 7 plays levels[1], which is 1030.
            enter(levels[round % std::size(levels)]);
            // After 300 seconds of game time the level is left even without a result, so a battle
            // that nobody wins can't hold up the run.
            const double end = Clock::now() + 300;
            while (!Window::isOpen("ResultDialog.csb") && !Window::isOpen("FailDialog.csb") &&
                   Clock::now() < end) {
                fight();
            }
            go(PAGE_SELECT_WORLD);
            for (const Screen& screen : allScreens()) {
                // Leaves out the screens that are pages, and dialogs that don't exist so far.
                if (Singleton<PageFunction>::Get()->isSence(screen.page) || !Window::find(screen.key))
                    continue;
                Window::Create(screen.key)->setShow(true);
                rest(1);
                Window::setAllWindowHide();
                rest(1);
            }
        }
        reportMemory((Clock::now() - begin) / 60);
    }

private:
    static UserObj& player() { return *Singleton<UserObj>::Get(); }
    static BattleControl& battle() { return *Singleton<BattleControl>::Get(); }
    static bool isAt(ePageType page) { return Singleton<PageFunction>::Get()->getCurrentUIType() == page; }

    void step() {
        // The clock moves first, so that the Java side and the stage both work with the time of
        // the new frame.
        Clock::advance(frameInterval);
        javaSide.answer();
        Stage::get().step(frameInterval);
    }
    void rest(double seconds) {
        for (const double end = Clock::now() + seconds; Clock::now() < end;) step();
        // One picture for the whole rest: the steps before it aren't drawn.
        picture.draw();
    }
    void go(ePageType page) {
        Singleton<PageFunction>::Get()->gotoFunction(page);
        rest(2);
    }
    void enter(int level) {
        startLevel(level);
        while (!battle().isBorning()) step();
        picture.draw();
    }
    void fight() {  // an order every two seconds
        if (Clock::now() >= nextOrder) {
            nextOrder = Clock::now() + 2;
            const Moves moves = moveAsABeginner();
            // If the beginner has no building to send from, the list is empty and no order goes
            // out.
            for (const int from : moves.from)
                postMessage(MSG_MOVE, from, moves.to, FormationV2::NewId(), 0, 75);
        }
        step();
    }
    static void reportMemory(double minutes) {
        long pages = 0, resident = 0;
        // The first two numbers in statm are the total and the resident size, in pages. With pages
        // of 4096 bytes, 51200 resident ones make 200 MB.
        std::ifstream("/proc/self/statm") >> pages >> resident;
        // Large blocks are mapped outside the heap and are counted in hblkhd, so the sum below
        // needs both fields.
        const struct mallinfo2 heap = mallinfo2();
        std::printf("memory after %2.0f minutes: %ld MB, %.1f MB of them in use on the heap\n", minutes,
                    resident * sysconf(_SC_PAGESIZE) >> 20,
                    static_cast<double>(heap.uordblks + heap.hblkhd) / (1 << 20));
        std::fflush(stdout);
    }

    // Members are made in the order of their declaration: the settings before javaSide, which gets
    // them, and the window before the app. The constructor's body calls launched when they are all
    // there.
    const Settings settings;
    Picture picture;
    GameApp app;
    JavaSide javaSide;
    double nextOrder = 0;
};

}  // namespace

// Every allocation of the program passes here, also those of operator new.
extern "C" {
// The C library's own functions under their inner names. Calling malloc from the replacement below
// would lead back into it without end.
void* __libc_malloc(size_t size);
void* __libc_calloc(size_t count, size_t size);
void* __libc_realloc(void* memory, size_t size);

void* malloc(size_t size) {
    ++allocations;
    return __libc_malloc(size);
}
void* calloc(size_t count, size_t size) {
    ++allocations;
    return __libc_calloc(count, size);
}
void* realloc(void* memory, size_t size) {
    // Counts the call, even if the block stays where it is.
    ++allocations;
    return __libc_realloc(memory, size);
}
}

int main(int count, char** arguments) {
    // An argument that isn't a number gives 0: then no level is played, and playFor prints just
    // its closing memory report.
    const int minutes = count > 1 ? std::atoi(arguments[1]) : 60;
    std::printf("%-16s %17s %17s %17s %8s\n", "a frame", "game's ms", "driver's ms", "allocations", "frames");
    std::printf("%-16s %8s %8s %8s %8s %8s %8s %8s\n", "", "median", "worst", "median", "worst", "median",
                "worst", "without");
    // Waits for the end of the stress battle, so that it doesn't compete with the measurements
    // that follow.
    waitpid(inOwnProcess(measureStressBattle), nullptr, 0);

    char name[] = "/tmp/bench-game-XXXXXX";
    const std::string saves = std::string(mkdtemp(name)) + "/", resources = saves + "data/Resources/";
    std::filesystem::create_directories(resources);
    // The empty last part leaves a slash at the end, so file names can simply be appended.
    const std::string program = std::filesystem::canonical("/proc/self/exe").parent_path() / "";
    Files::setResourceRoot(program + "Resources/");
    Files::setWritableDirectory(saves);
    writeLogTo(saves + "log.txt");
    // The stream is a temporary that closes at the end of the statement, so the file is complete
    // before Visitor starts the game.
    std::ofstream(resources + "dir_url.json") << R"({"default": ")" << startServer() << "\"}";
    Clock::takeOver(1577880000);
    Random::seed(1);
    {
        // The block ends the life of Visitor, and with it the app and the window, before the
        // folder with the saves is removed.
        const double start = now();
        Visitor player(program);
        player.reachHub();
        const double arrival = now();
        player.skipTutorial();
        player.measureHub();
        player.measureMap();
        player.measureBattle();
        player.measureMatch();
        std::printf("from the start to the hub: %.1f s\n", (arrival - start) / 1000);
        player.playFor(minutes);
    }
    std::filesystem::remove_all(saves);
    // What has been printed so far has to be out before bench_sprites writes to the same output,
    // and _exit wouldn't flush it.
    std::fflush(stdout);
    const int result = std::system((program + "bench_sprites").c_str());
    _exit(result != 0);  // the Java machine would outlast the window
}
