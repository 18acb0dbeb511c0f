/*
 * Starts a fresh thread for each task, even while an earlier one still runs, and counts them in
 * mWorkers so that the destructor can wait for the last. A task passes through mWork, a single
 * slot that the worker empties under the lock before it runs the task unlocked.
 */
#include "game/net/toolkit/ThreadService.h"

#include "game/net/toolkit/ThreadTask.h"

namespace GameCom {

ThreadService::~ThreadService() {
    shutdown();
    std::unique_lock lock(mLock);
    mEnded.wait(lock, [this] { return mWorkers == 0; });
}

int ThreadService::execute(ThreadTask* task) {
    if (!task) return 1;
    std::lock_guard lock(mLock);
    // In the running state start would do nothing. The earlier thread itself goes on.
    mThread.stop();
    mWork = task;
    const int result = mThread.start(entrance, this);
    if (result == 0) ++mWorkers;
    return result;
}

void ThreadService::shutdown() {
    std::lock_guard lock(mLock);
    resetWork();
    mThread.stop();
}

void* ThreadService::entrance(void* service) {
    if (service) static_cast<ThreadService*>(service)->work();
    return nullptr;
}

void ThreadService::work() {
    ThreadTask* task;
    {
        std::lock_guard lock(mLock);
        task = fetchWork();
        resetWork();
    }
    if (task) task->run();

    std::lock_guard lock(mLock);
    if (--mWorkers == 0) mThread.setState(ThreadStateStoped::instance());
    mEnded.notify_all();  // the destructor may go on once the lock is free
}

}  // namespace GameCom
