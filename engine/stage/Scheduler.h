#pragma once

#include <functional>
#include <string>

#include "engine/stage/Node.h"

namespace engine {

// Calls targets every frame, or every so many seconds. A target is a node, a counted object or any plain
// object; plain ones unschedule themselves before they die. A node's calls wait until it is on stage.
class Scheduler {
public:
    static Scheduler& get();

    // The target's update(seconds) in every frame, lower priorities first, equal ones in the order of
    // scheduling. Scheduled during the updates: first call in the next frame. Twice with the same priority:
    // no change.
    template <class T>
    void everyFrame(T* target, int priority = 0) {
        addUpdate(Target(target), priority, [target](float seconds) { target->update(seconds); });
    }
    template <class T>
    void stopEveryFrame(T* target) {
        removeUpdate(Target(target));
    }

    // Timers have a key per target. The first run comes one interval after the delay; repeats + 1 runs at
    // most, one per frame at most, each with the seconds since the last one. A running timer scheduled again
    // gets the new interval and waits anew; its count of runs goes on. Only a timer that runs once may start
    // itself afresh from its own callback.
    template <class T>
    void every(T* target, const std::string& key, float interval, std::function<void(float seconds)> callback,
               int repeats = forever, float delay = 0) {
        addTimer(Target(target), key, interval, std::move(callback), repeats, delay);
    }
    // Once; see Node::scheduleAfterTouch().
    template <class T>
    void onceAfterTouch(T* target, const std::string& key, float delay,
                        std::function<void(float seconds)> callback) {
        const auto wait = [=, this](float) { every(target, key, delay, callback, 0); };
        every(target, key, 0, wait, 0);
    }
    template <class T>
    void cancel(T* target, const std::string& key) {
        removeTimer(Target(target), key);
    }
    template <class T>
    bool hasTimer(T* target, const std::string& key) const {
        return findTimer(Target(target), key);
    }

    // Updates and timers.
    template <class T>
    void cancelAll(T* target) {
        removeTarget(Target(target));
    }

    void step(float seconds);
    bool isStepping() const;  // inside an update or timer

private:
    // Counted objects are known by their Object part, so that any of their bases names the same target.
    struct Target {
        template <class T>
        explicit Target(T* target) {
            if constexpr (std::is_base_of_v<Object, T>) {
                object = target;
                id = object;
            } else {
                id = target;
            }
        }
        const void* id;
        Object* object = nullptr;
    };

    Scheduler();
    friend class Object;
    void addUpdate(Target target, int priority, std::function<void(float)> call);
    void removeUpdate(Target target);
    void addTimer(Target target, const std::string& key, float interval, std::function<void(float)> call,
                  int repeats, float delay);
    void removeTimer(Target target, const std::string& key);
    bool findTimer(Target target, const std::string& key) const;
    void removeTarget(Target target);

    struct State;
    State* state;
};

}  // namespace engine
