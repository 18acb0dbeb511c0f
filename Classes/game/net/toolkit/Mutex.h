/*
 * Wraps std::mutex as a lockable type whose destructor first waits for the present holder.
 */
#pragma once

#include <mutex>

namespace GameCom {

class Mutex {
public:
    virtual ~Mutex() { std::lock_guard waitForHolder(mMutex); }

    virtual void lock() { mMutex.lock(); }
    virtual void unlock() { mMutex.unlock(); }

private:
    std::mutex mMutex;
};

}  // namespace GameCom
