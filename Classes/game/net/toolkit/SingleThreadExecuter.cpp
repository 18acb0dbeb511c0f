/*
 * Feeds a queue of tasks to one worker thread, which the first execute starts. The worker takes
 * the front task and runs it unlocked, or sleeps on mChanged until there is work or a shutdown.
 * Destruction empties the queue and then blocks until the worker has left its loop, so a task that
 * is running finishes first.
 */
#include "game/net/toolkit/SingleThreadExecuter.h"

#include "game/net/toolkit/ThreadTask.h"

namespace GameCom {

SingleThreadExecuter::~SingleThreadExecuter() {
    shutdown();
    std::unique_lock lock(mLock);
    mChanged.wait(lock, [this] { return !mWorkerAlive; });
}

int SingleThreadExecuter::execute(ThreadTask* task) {
    std::lock_guard lock(mLock);
    if (task) mWorkQueue.push_back(task);
    // If no thread could be made, the task stays queued and the next call tries again.
    if (!mRunning) mRunning = mWorkerAlive = mThread.start(entrance, this) == 0;
    mChanged.notify_all();
    return 0;
}

void SingleThreadExecuter::shutdown() {
    std::lock_guard lock(mLock);
    mWorkQueue.clear();
    mRunning = false;
    mChanged.notify_all();
}

ThreadTask* SingleThreadExecuter::fetchWork() {
    std::lock_guard lock(mLock);
    if (mWorkQueue.empty()) return nullptr;
    ThreadTask* task = mWorkQueue.front();
    mWorkQueue.pop_front();
    return task;
}

bool SingleThreadExecuter::isRunning() {
    std::lock_guard lock(mLock);
    return mRunning;
}

void* SingleThreadExecuter::entrance(void* executer) {
    if (executer) static_cast<SingleThreadExecuter*>(executer)->work();
    return nullptr;
}

void SingleThreadExecuter::work() {
    while (isRunning()) {
        if (ThreadTask* task = fetchWork()) {
            task->run();
        } else {
            std::unique_lock lock(mLock);
            mChanged.wait(lock, [this] { return !mRunning || !mWorkQueue.empty(); });
        }
    }
    std::lock_guard lock(mLock);
    mWorkerAlive = false;
    mChanged.notify_all();  // the destructor may go on once the lock is free
}

}  // namespace GameCom
