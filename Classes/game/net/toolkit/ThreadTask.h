#pragma once

namespace GameCom {

// A piece of work for a thread.
class ThreadTask {
public:
    virtual ~ThreadTask() = default;
    virtual int run() { return 0; }
};

}  // namespace GameCom
