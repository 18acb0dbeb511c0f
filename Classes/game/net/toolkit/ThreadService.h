#pragma once

#include <condition_variable>

#include "game/net/toolkit/Mutex.h"
#include "game/net/toolkit/ThreadBase.h"
#include "game/net/toolkit/ThreadExecuter.h"

namespace GameCom {

// Runs one task on a thread of its own; the next one only once that has ended.
class ThreadService : public ThreadExecuter {
public:
    ~ThreadService() override;

    int execute(ThreadTask* task) override;  // 1: there is no task, -1: no thread could be made
    void shutdown() override;
    ThreadTask* fetchWork() override { return mWork; }
    void resetWork() { mWork = nullptr; }

private:
    static void* entrance(void* service);
    void work();

    Mutex mLock;  // for all below, also around every change of the thread's state
    std::condition_variable_any mEnded;
    ThreadTask* mWork = nullptr;
    int mWorkers = 0;  // threads that haven't ended yet
    ThreadBase mThread;
};

}  // namespace GameCom
