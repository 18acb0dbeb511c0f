/*
 * Measures named countdowns against a frame clock that update() moves on. A countdown is just a
 * duration and a start, and the time left is worked out when asked for, so nothing has to tick.
 * pause() notes the frame clock, and resume() moves the starts forward by the time that was lost.
 */
#include "game/basic/TimeCalculator.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "game/app/Singleton.h"

double TimeCalculator::getSystemTime() {
    return engine::Clock::now();
}

uint64_t TimeCalculator::getCurrentTime() {
    return engine::Clock::milliseconds();
}

void TimeCalculator::init() {
    mFrameClock = getSystemTime();
    mPauseClock = 0;
}

void TimeCalculator::update() {
    mFrameClock = getSystemTime();
}

void TimeCalculator::pause() {
    mPauseClock = mFrameClock;
    engine::log("[trace] TimeCalculator::pause()");
}

void TimeCalculator::resume() {
    engine::log("[trace] TimeCalculator::resume1()");
    if (mPauseClock <= 0) return;
    mFrameClock = getSystemTime();
    // One that was started during the pause gets only the time since then.
    for (auto& [key, countdown] : mCountdowns) {
        // Started at 100, paused at 110 and resumed at 130, a countdown has its start moved by 20
        // to 120, so 10 seconds count as used, as before the pause. One started at 115 moves by 15
        // and begins afresh at 130.
        countdown.start += mFrameClock - std::max(mPauseClock, countdown.start);
    }
    mPauseClock = 0;
    engine::log("[trace] TimeCalculator::resume2()");
}

void TimeCalculator::cleanData() {
    // SoundManager's delayed effects and marching timer go as well; it then reads -1 for them.
    std::erase_if(mCountdowns, [](const auto& countdown) {
        const std::string& key = countdown.first;
        return key != "pvp_ping" && key != "save_energy" && key != "save_power" && key != "sync_syncDataOT";
    });
}

void TimeCalculator::createTimeCalcultor(std::string_view key, float seconds) {
    const TIME_INFO countdown = {seconds, mFrameClock};
    const auto known = mCountdowns.find(key);
    if (known != mCountdowns.end()) {
        known->second = countdown;
    } else {
        mCountdowns.emplace(key, countdown);
    }
}

void TimeCalculator::removeTimeCalcultor(std::string_view key) {
    const auto countdown = mCountdowns.find(key);
    if (countdown != mCountdowns.end()) mCountdowns.erase(countdown);
}

void TimeCalculator::resetTimeCalcultor(std::string_view key) {
    const auto countdown = mCountdowns.find(key);
    // The duration stays as it is, including what addTimeByKey() has added to it.
    if (countdown != mCountdowns.end()) countdown->second.start = getSystemTime();
}

void TimeCalculator::addTimeByKey(std::string_view key, float seconds) {
    const auto countdown = mCountdowns.find(key);
    if (countdown != mCountdowns.end()) countdown->second.duration += seconds;
}

float TimeCalculator::getTimeLeft(std::string_view key) const {
    float seconds;
    return getTimeLeft(key, seconds) ? std::max(seconds, 0.0f) : -1;
}

bool TimeCalculator::getTimeLeft(std::string_view key, float& seconds) const {
    const auto countdown = mCountdowns.find(key);
    if (countdown == mCountdowns.end()) return false;
    const auto& [duration, start] = countdown->second;
    // Subtracted as doubles before narrowing, because a float holding seconds since 1970 is too
    // coarse for this. With 3 seconds from 100, a frame at 101.5 gives 1.5 and one at 105 gives
    // -2, which the other overload reports as 0.
    seconds = static_cast<float>(duration - (mFrameClock - start));
    return true;
}

TimeCalculator& countdowns() {
    return *Singleton<TimeCalculator>::Get();
}
