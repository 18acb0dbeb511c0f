#pragma once

#include <condition_variable>
#include <deque>

#include "game/net/toolkit/Mutex.h"
#include "game/net/toolkit/ThreadBase.h"
#include "game/net/toolkit/ThreadExecuter.h"

namespace GameCom {

// One long-lived worker that runs tasks one after another, in the order in which they came.
class SingleThreadExecuter : public ThreadExecuter {
public:
    ~SingleThreadExecuter() override;

    int execute(ThreadTask* task) override;  // always 0; null only starts the worker
    void shutdown() override;                // for good
    ThreadTask* fetchWork() override;

    bool isRunning();

private:
    static void* entrance(void* executer);
    void work();

    Mutex mLock;  // for all below, never held while a task runs
    std::condition_variable_any mChanged;
    std::deque<ThreadTask*> mWorkQueue;
    bool mRunning = false;      // from the start of the worker to the shutdown
    bool mWorkerAlive = false;  // until the worker has left its loop
    ThreadBase mThread;
};

}  // namespace GameCom
