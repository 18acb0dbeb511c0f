#include "engine/core/Clock.h"

#include <atomic>
#include <chrono>
#include <cmath>
#include <ctime>

namespace engine {

namespace {

std::atomic<bool> taken = false;
std::atomic<double> start = 0;    // seconds since 1970 when it was taken over
std::atomic<double> stepped = 0;  // since then; apart from the start, so that small steps stay exact

int64_t sinceBoot() {  // microseconds, also those that the device has slept
    timespec time{};
    clock_gettime(CLOCK_BOOTTIME, &time);
    return time.tv_sec * 1000000 + time.tv_nsec / 1000;
}

int64_t bootMoment() {  // microseconds since 1970, by the device's clock
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    return std::chrono::duration_cast<std::chrono::microseconds>(now).count() - sinceBoot();
}

std::atomic<int64_t>& boot() {
    static std::atomic<int64_t> boot = bootMoment();
    return boot;
}

int64_t microseconds() {
    return taken ? std::llround((start + stepped) * 1e6) : boot() + sinceBoot();
}

}  // namespace

double Clock::now() {
    return microseconds() / 1e6;
}
int64_t Clock::seconds() {
    return microseconds() / 1000000;
}
uint64_t Clock::milliseconds() {
    return microseconds() / 1000;
}

Calendar Clock::calendar(int64_t secondsSince1970) {
    const time_t time = secondsSince1970;
    tm local{};
    localtime_r(&time, &local);
    return {local.tm_year + 1900, local.tm_mon + 1, local.tm_mday, local.tm_hour, local.tm_min, local.tm_sec};
}

double Clock::running() {
    return taken ? stepped.load() : static_cast<double>(sinceBoot()) / 1e6;
}

void Clock::followDevice() {
    boot() = bootMoment();
}

void Clock::takeOver(double secondsSince1970) {
    start = secondsSince1970;
    stepped = 0;
    taken = true;
}

void Clock::advance(double seconds) {
    stepped = stepped + seconds;
}
void Clock::giveBack() {
    taken = false;
}

}  // namespace engine
