#pragma once

#include <pthread.h>

#include <memory>

namespace GameCom {

class ThreadBase;

// What a thread object does when it is started or stopped, depending on what it is doing now.
class ThreadState {
public:
    using Entry = void* (*)(void*);

    virtual ~ThreadState() = default;
    virtual int start(Entry, void* /*argument*/, ThreadBase&) { return 0; }
    virtual int stop(ThreadBase&) { return 0; }
};

class ThreadStateStoped : public ThreadState {
public:
    static std::unique_ptr<ThreadState> instance() { return std::make_unique<ThreadStateStoped>(); }
    int start(Entry entry, void* argument, ThreadBase& thread) override;  // -1: no thread could be made
};

class ThreadStateRunning : public ThreadState {
public:
    static std::unique_ptr<ThreadState> instance() { return std::make_unique<ThreadStateRunning>(); }
    int stop(ThreadBase& thread) override;
};

// A detached thread that can be started again. Stopping it only forgets it: it goes on until its entry
// returns.
class ThreadBase {
public:
    virtual ~ThreadBase() = default;

    virtual int start(ThreadState::Entry entry, void* argument) {
        return mState->start(entry, argument, *this);
    }
    virtual int stop() { return mState->stop(*this); }
    virtual void setState(std::unique_ptr<ThreadState> state) { mState = std::move(state); }

    pthread_t mThreadId = 0;  // 0: none, or stopped

private:
    std::unique_ptr<ThreadState> mState = ThreadStateStoped::instance();
};

}  // namespace GameCom
