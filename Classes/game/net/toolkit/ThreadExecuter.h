#pragma once

namespace GameCom {

class ThreadTask;

// Runs pieces of work away from the render thread. A task stays with whoever submitted it, who deletes it
// only after its run has returned. An executer that dies waits for the task that it is running.
class ThreadExecuter {
public:
    virtual ~ThreadExecuter() = default;

    virtual int execute(ThreadTask* task) = 0;  // returns at once
    virtual void shutdown() = 0;                // what hasn't begun never runs
    virtual ThreadTask* fetchWork() = 0;        // for the worker: what to run now, or null
};

}  // namespace GameCom
