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
    std::function<void(float)> call;
    double elapsed;  // since the last call; below 0 during the delay
    float interval;
    int repeats;
    int runs = 0;
    unsigned since;  // the step in which it was scheduled: that one's time does not count
};

bool isWaiting(const Object* object) {
    return object && !object->isActive();
}

}  // namespace

struct Scheduler::State {
    std::vector<Update> updates;   // by priority, equal ones in the order of scheduling
    std::vector<Update> arrivals;  // scheduled during a step
    std::vector<std::unique_ptr<Timer>> timers;
    std::unordered_map<const void*, std::vector<Timer*>> timersOf;
    unsigned steps = 0;
    bool stepping = false;
    bool someStopped = false;

    Update* findUpdate(const void* target) {
        for (auto* list : {&updates, &arrivals}) {
            for (Update& update : *list) {
                if (update.target == target) return &update;
            }
        }
        return nullptr;
    }

    void stop(Update& update) {
        update.target = nullptr;
        someStopped = true;
    }

    void insert(Update update) {
        const auto place =
            std::upper_bound(updates.begin(), updates.end(), update.priority,
                             [](int priority, const Update& u) { return priority < u.priority; });
        updates.insert(place, std::move(update));
    }

    Timer* find(const void* target, const std::string& key) const {
        const auto timers = timersOf.find(target);
        if (timers == timersOf.end()) return nullptr;
        for (Timer* timer : timers->second) {
            if (timer->key == key) return timer;
        }
        return nullptr;
    }

    // What the callback holds may die with it, and stop others: everything is in order before.
    void end(Timer* timer) {
        const auto all = timersOf.find(timer->target);
        std::erase(all->second, timer);
        if (all->second.empty()) timersOf.erase(all);
        timer->target = nullptr;
        someStopped = true;
        const auto call = std::exchange(timer->call, nullptr);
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
    if (Update* known = state->findUpdate(target.id)) {
        if (known->priority == priority) return;
        state->stop(*known);
    }
    if (target.object) target.object->scheduled = true;
    Update update = {target.id, target.object, priority, std::move(call)};
    if (state->stepping) {
        state->arrivals.push_back(std::move(update));
    } else {
        state->insert(std::move(update));
    }
}

void Scheduler::removeUpdate(Target target) {
    if (!target.id) return;
    if (Update* update = state->findUpdate(target.id)) state->stop(*update);
}

void Scheduler::addTimer(Target target, const std::string& key, float interval,
                         std::function<void(float)> call, int repeats, float delay) {
    if (!target.id) return;
    Timer* timer = state->find(target.id, key);
    if (!timer) {
        if (target.object) target.object->scheduled = true;
        state->timers.push_back(std::make_unique<Timer>());
        timer = state->timers.back().get();
        timer->target = target.id;
        timer->object = target.object;
        timer->key = key;
        state->timersOf[target.id].push_back(timer);
    }
    timer->interval = std::isfinite(interval) ? std::max(interval, 0.0f) : 0;
    timer->elapsed = std::isfinite(delay) ? -std::max(delay, 0.0f) : 0;
    timer->repeats = repeats;
    timer->since = state->steps;
    const auto old = std::exchange(timer->call, std::move(call));
}

void Scheduler::removeTimer(Target target, const std::string& key) {
    if (Timer* timer = state->find(target.id, key)) state->end(timer);
}

bool Scheduler::findTimer(Target target, const std::string& key) const {
    return state->find(target.id, key) != nullptr;
}

void Scheduler::removeTarget(Target target) {
    if (target.object && !target.object->scheduled) return;
    if (target.object) target.object->scheduled = false;
    removeUpdate(target);
    for (auto timers = state->timersOf.find(target.id); timers != state->timersOf.end();
         timers = state->timersOf.find(target.id)) {
        state->end(timers->second.back());
    }
}

void Scheduler::step(float seconds) {
    state->stepping = true;
    ++state->steps;
    for (size_t i = 0; i < state->updates.size(); ++i) {
        Update& update = state->updates[i];
        if (!update.target || isWaiting(update.object)) continue;
        const Ptr<Object> held = update.object;
        update.call(seconds);
    }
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
    if (timer.elapsed + tolerance < timer.interval) return;

    const Ptr<Object> held = timer.object;
    const float passed = std::max(static_cast<float>(timer.elapsed), timer.interval);
    const bool once = timer.repeats == 0;
    timer.elapsed = 0;
    ++timer.runs;
    auto call = std::exchange(timer.call, nullptr);  // the callback may cancel the timer or replace itself
    if (call) call(passed);
    if (!timer.target) return;

    const bool again = timer.call != nullptr;
    if (!again) timer.call = std::move(call);
    if (again && once) timer.runs = 0;
    if (timer.repeats != forever && timer.runs > timer.repeats) end(&timer);
}

void Scheduler::State::sweep() {
    if (std::exchange(someStopped, false)) {
        std::erase_if(updates, [](const Update& update) { return !update.target; });
        std::erase_if(timers, [](const auto& timer) { return !timer->target; });
    }
    for (Update& update : arrivals) {
        if (update.target) insert(std::move(update));
    }
    arrivals.clear();
}

}  // namespace engine
