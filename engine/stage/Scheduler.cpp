/*
 * Calls functions once per step: first the updates by priority, then the timers that are due. The
 * lists own the entries, and a map leads from a target to its own. Callbacks may schedule and
 * cancel freely, because nothing is erased during a step: an entry that ends loses its target, is
 * skipped from then on and goes in the sweep after the step. New updates wait in a list of their
 * own until then, while new timers are appended at once.
 */
#include "engine/stage/Scheduler.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <unordered_map>
#include <vector>

namespace engine {

namespace {

struct Update {
    const void* target;  // null: stopped, swept out after the step
    Object* object;      // the same, when it is counted
    int priority;
    std::function<void(float)> call;
};

struct Timer {
    const void* target;  // null: over, swept out after the step
    Object* object;
    std::string key;
    // Empty while it runs. If one is found here afterwards, the callback has scheduled its timer
    // again.
    std::function<void(float)> call;
    double elapsed;  // since the last call; below 0 during the delay
    float interval;
    int repeats;
    int runs = 0;
    unsigned since;  // the step in which it was scheduled: that one's time does not count
};

struct Calls {  // of one target
    Update* update = nullptr;
    std::vector<Timer*> timers;
};

bool isWaiting(const Object* object) {
    // Plain objects have no object pointer and so never wait.
    return object && !object->isActive();
}

}  // namespace

struct Scheduler::State {
    std::vector<std::unique_ptr<Update>> updates;   // by priority, equal ones in the order of scheduling
    std::vector<std::unique_ptr<Update>> arrivals;  // scheduled during a step
    std::vector<std::unique_ptr<Timer>> timers;
    // A target is listed only while it has an update or a timer. The pointers inside stay good
    // when the lists grow, as each entry is allocated by itself.
    std::unordered_map<const void*, Calls> targets;
    unsigned steps = 0;
    bool stepping = false;
    bool someStopped = false;

    Calls* find(const void* target) {
        const auto known = targets.find(target);
        return known == targets.end() ? nullptr : &known->second;
    }

    Timer* findTimer(const void* target, const std::string& key) {
        const Calls* calls = find(target);
        if (!calls) return nullptr;
        for (Timer* timer : calls->timers) {
            if (timer->key == key) return timer;
        }
        return nullptr;
    }

    void insert(std::unique_ptr<Update> update) {
        // Behind its equals: in 0, 0, 5 a new 0 takes the third place.
        const auto place =
            std::upper_bound(updates.begin(), updates.end(), update->priority,
                             [](int priority, const auto& u) { return priority < u->priority; });
        updates.insert(place, std::move(update));
    }

    void end(Update* update) {
        // The function is left alone until the sweep, since it may be the one that is running.
        find(update->target)->update = nullptr;
        forget(update->target);
    }

    // What the callback holds may die with it, and stop others: everything is in order before.
    void end(Timer* timer) {
        std::erase(find(timer->target)->timers, timer);
        forget(timer->target);
        const auto call = std::exchange(timer->call, nullptr);
    }

    // Of an update or timer that is over.
    void forget(const void*& target) {
        const Calls* calls = find(target);
        if (!calls->update && calls->timers.empty()) targets.erase(target);
        // This is the entry's own field: it has served as the key above, so it can be cleared only
        // now.
        target = nullptr;
        someStopped = true;
    }

    void run(Timer& timer, float seconds);
    void sweep();
};

Scheduler::Scheduler() : state(new State) {}

Scheduler& Scheduler::get() {
    static Scheduler& scheduler = *new Scheduler;
    return scheduler;
}

bool Scheduler::isStepping() const {
    return state->stepping;
}

void Scheduler::addUpdate(Target target, int priority, std::function<void(float)> call) {
    if (!target.id) return;
    if (const Calls* calls = state->find(target.id); calls && calls->update) {
        if (calls->update->priority == priority) return;
        state->end(calls->update);
    }
    if (target.object) target.object->scheduled = true;
    std::unique_ptr<Update> update(new Update{target.id, target.object, priority, std::move(call)});
    state->targets[target.id].update = update.get();
    // Inserting now would shift the list under the index of step(), and an update could run twice.
    if (state->stepping) {
        state->arrivals.push_back(std::move(update));
    } else {
        state->insert(std::move(update));
    }
}

void Scheduler::removeUpdate(Target target) {
    const Calls* calls = state->find(target.id);
    if (calls && calls->update) state->end(calls->update);
}

void Scheduler::addTimer(Target target, const std::string& key, float interval,
                         std::function<void(float)> call, int repeats, float delay) {
    if (!target.id) return;
    Timer* timer = state->findTimer(target.id, key);
    if (!timer) {
        if (target.object) target.object->scheduled = true;
        state->timers.push_back(std::make_unique<Timer>());
        timer = state->timers.back().get();
        timer->target = target.id;
        timer->object = target.object;
        timer->key = key;
        state->targets[target.id].timers.push_back(timer);
    }
    timer->interval = std::isfinite(interval) ? std::max(interval, 0.0f) : 0;
    // With a delay of 3 and an interval of 2, elapsed starts at -3 and the first run comes after 5
    // seconds.
    timer->elapsed = std::isfinite(delay) ? -std::max(delay, 0.0f) : 0;
    timer->repeats = repeats;
    timer->since = state->steps;
    // The old function dies on return, after the timer is complete, because what it holds may
    // reach the scheduler as it goes.
    const auto old = std::exchange(timer->call, std::move(call));
}

void Scheduler::removeTimer(Target target, const std::string& key) {
    if (Timer* timer = state->findTimer(target.id, key)) state->end(timer);
}

bool Scheduler::findTimer(Target target, const std::string& key) const {
    return state->findTimer(target.id, key) != nullptr;
}

void Scheduler::removeTarget(Target target) {
    // Spares objects that were never scheduled the search. The flag may outlast the last entry,
    // which costs one search in vain.
    if (target.object && !target.object->scheduled) return;
    if (target.object) target.object->scheduled = false;
    while (const Calls* calls = state->find(target.id)) {
        // Looked up anew each turn, since ending an entry may remove the target from the map.
        calls->update ? state->end(calls->update) : state->end(calls->timers.back());
    }
}

void Scheduler::step(float seconds) {
    state->stepping = true;
    ++state->steps;
    for (size_t i = 0; i < state->updates.size(); ++i) {
        const Update& update = *state->updates[i];
        if (!update.target || isWaiting(update.object)) continue;
        // Keeps a counted target alive if its own update drops the last other Ptr to it.
        const Ptr<Object> held = update.object;
        update.call(seconds);
    }
    // Callbacks may append timers during the walk, and those are left out. Ones added by the
    // updates above are counted here, but their since holds them back.
    const size_t count = state->timers.size();
    for (size_t i = 0; i < count; ++i) {
        Timer& timer = *state->timers[i];
        if (timer.target && timer.since != state->steps && !isWaiting(timer.object))
            state->run(timer, seconds);
    }
    state->stepping = false;
    state->sweep();
}

void Scheduler::State::run(Timer& timer, float seconds) {
    constexpr double tolerance = 1e-5;  // frame times are rounded: no frame more because of that
    timer.elapsed += seconds;
    // At an interval of 1, an elapsed 0.999995 is enough, and the callback is then told 1.
    if (timer.elapsed + tolerance < timer.interval) return;

    const Ptr<Object> held = timer.object;
    const float passed = std::max(static_cast<float>(timer.elapsed), timer.interval);
    const bool once = timer.repeats == 0;
    // What is left over is dropped: at an interval of 1, a run after 1.3 seconds reports 1.3 and
    // the next waits a full second.
    timer.elapsed = 0;
    ++timer.runs;
    auto call = std::exchange(timer.call, nullptr);  // the callback may cancel the timer or replace itself
    if (call) call(passed);
    // Cancelled by its own callback. The entry can still be read, as only the sweep frees it.
    if (!timer.target) return;

    const bool again = timer.call != nullptr;
    if (!again) timer.call = std::move(call);
    // A timer that ran once and started itself afresh counts from 0, or it would end below. Others
    // keep their count: with 2 repeats the third run is the last.
    if (again && once) timer.runs = 0;
    if (timer.repeats != forever && timer.runs > timer.repeats) end(&timer);
}

void Scheduler::State::sweep() {
    if (std::exchange(someStopped, false)) {
        std::erase_if(updates, [](const auto& update) { return !update->target; });
        std::erase_if(timers, [](const auto& timer) { return !timer->target; });
    }
    // Those stopped in the step that scheduled them have no target and are dropped with the list.
    for (std::unique_ptr<Update>& update : arrivals) {
        if (update->target) insert(std::move(update));
    }
    arrivals.clear();
}

}  // namespace engine
