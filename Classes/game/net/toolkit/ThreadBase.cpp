/*
 * Moves a thread object between stopped and running; a new thread is detached, so nobody joins it.
 */
#include "game/net/toolkit/ThreadBase.h"

namespace GameCom {

int ThreadStateStoped::start(Entry entry, void* argument, ThreadBase& thread) {
    if (pthread_create(&thread.mThreadId, nullptr, entry, argument) != 0) {
        thread.mThreadId = 0;
        return -1;
    }
    pthread_detach(thread.mThreadId);
    // This destroys the very state object whose method is running, so nothing of it may be touched
    // afterwards.
    thread.setState(ThreadStateRunning::instance());
    return 0;
}

int ThreadStateRunning::stop(ThreadBase& thread) {
    thread.mThreadId = 0;
    thread.setState(ThreadStateStoped::instance());
    return 0;
}

}  // namespace GameCom
