/*
 * Tests three ways to run work beside the caller: an executer that queues tasks for one worker, a
 * service that gives each task a thread, and a bare ThreadBase. Tasks are passed by pointer, and
 * promises and atomics tell the tests how far the threads have come.
 */
#include <gmock/gmock.h>
#include <pthread.h>

#include <atomic>
#include <functional>
#include <future>
#include <vector>

#include "game/net/toolkit/SingleThreadExecuter.h"
#include "game/net/toolkit/ThreadService.h"
#include "game/net/toolkit/ThreadTask.h"

using namespace GameCom;
using namespace std::chrono_literals;

namespace {

struct Work : ThreadTask {
    explicit Work(std::function<void()> work) : work(std::move(work)) {}
    int run() override {
        work();
        return 0;
    }
    std::function<void()> work;
};

// While it lives no thread can be made: each would ask for more memory than there is.
struct NoMoreThreads {
    NoMoreThreads() {
        pthread_getattr_default_np(&usual);
        pthread_attr_t greedy = usual;
        // 2^46 bytes are 64 TiB for each stack. The default counts for the whole process, so the
        // destructor has to put the usual one back.
        pthread_attr_setstacksize(&greedy, size_t(1) << 46);
        pthread_setattr_default_np(&greedy);
    }
    ~NoMoreThreads() { pthread_setattr_default_np(&usual); }
    pthread_attr_t usual;
};

}  // namespace

TEST(Threads, oneWorkerRunsTasksInTheirOrder) {
    std::vector<int> order;
    std::promise<void> last;
    SingleThreadExecuter executer;
    // Only the worker writes order, and the promise is set after the last write, so the test can
    // read it after the wait without a lock.
    Work third([&] { order.push_back(3), last.set_value(); });
    Work second([&] { order.push_back(2), executer.execute(&third); });  // no lock is held meanwhile
    Work first([&] { std::this_thread::sleep_for(5ms), order.push_back(1); });
    EXPECT_EQ(executer.execute(nullptr), 0);
    EXPECT_TRUE(executer.isRunning());
    executer.execute(&first);
    executer.execute(&second);
    last.get_future().wait();
    EXPECT_THAT(order, testing::ElementsAre(1, 2, 3));
}

TEST(Threads, anExecuterWaitsForItsTaskAndForgetsTheRest) {
    for (int i = 0; i < 50; ++i) {
        std::promise<void> begun, mayEnd;
        std::atomic<bool> isOver = false;
        Work running([&] { begun.set_value(), mayEnd.get_future().wait(), isOver = true; });
        // Queued behind a task that still runs, it has to be forgotten at the shutdown.
        Work waiting([] { ADD_FAILURE(); });
        {
            SingleThreadExecuter executer;
            executer.execute(&running);
            begun.get_future().wait();
            executer.execute(&waiting);
            executer.shutdown();
            // Set only after shutdown, which therefore must not wait for the running task; the
            // destructor does.
            mayEnd.set_value();
        }
        EXPECT_TRUE(isOver);
    }
}

TEST(Threads, theNextTaskTriesAgainWhenNoWorkerCouldBeMade) {
    std::promise<void> hasRun;
    Work work([&] { hasRun.set_value(); });
    SingleThreadExecuter executer;
    ThreadService service;
    {
        const NoMoreThreads noMore;
        // The task counts as accepted, because it stays queued without a worker. The service
        // reports -1 instead.
        EXPECT_EQ(executer.execute(&work), 0);
        EXPECT_FALSE(executer.isRunning());
        EXPECT_EQ(service.execute(&work), -1);
    }
    // Adds no task, but makes the worker, which then runs the one still queued.
    executer.execute(nullptr);
    EXPECT_EQ(hasRun.get_future().wait_for(5s), std::future_status::ready);
}

TEST(Threads, aServiceRunsEachTaskOnAThreadOfItsOwn) {
    std::atomic<int> runs = 0;
    Work work([&] { ++runs; });
    {
        ThreadService service;
        EXPECT_EQ(service.execute(nullptr), 1);
        for (int i = 1; i <= 20; ++i) {
            EXPECT_EQ(service.execute(&work), 0);
            while (runs < i) std::this_thread::yield();
        }
    }
    EXPECT_EQ(runs, 20);
}

TEST(Threads, aThreadStartsOnceAndIsForgottenWhenStopped) {
    // Static, so that entry needs no capture and can be passed as a plain function pointer.
    static std::atomic<int> runs;
    const auto entry = [](void*) -> void* { return ++runs, nullptr; };
    ThreadBase thread;
    EXPECT_EQ(thread.stop(), 0);
    EXPECT_EQ(thread.start(entry, nullptr), 0);
    EXPECT_NE(thread.mThreadId, 0u);
    EXPECT_EQ(thread.start(entry, nullptr), 0) << "it runs already";
    EXPECT_EQ(thread.stop(), 0);
    EXPECT_EQ(thread.mThreadId, 0u);
    EXPECT_EQ(thread.start(entry, nullptr), 0);
    while (runs < 2) std::this_thread::yield();
    // Gives a third run, from the start that should do nothing, the time to show.
    std::this_thread::sleep_for(5ms);
    EXPECT_EQ(runs, 2);
}
