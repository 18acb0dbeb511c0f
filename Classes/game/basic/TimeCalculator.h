#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>

// Named countdowns: the delays, cooldowns and time limits that stand still with a paused battle. Each is
// started under a text key and polled by its owner. One that has run out stays, reading 0, until its owner
// removes or restarts it.
class TimeCalculator {
public:
    static double getSystemTime();     // seconds since 1970, read from the clock
    static uint64_t getCurrentTime();  // the same in milliseconds

    TimeCalculator() { init(); }
    void init();

    void update();                                     // once per frame, so that a frame sees one time
    void pause();                                      // readings go on running down
    void resume();                                     // gives the paused time back to every countdown
    void cleanData();                                  // end of a battle: all but the four that outlive it
    double getCurTime() const { return mFrameClock; }  // the time that this frame sees

    void createTimeCalcultor(std::string_view key, float seconds);  // an existing one starts afresh
    void removeTimeCalcultor(std::string_view key);
    void resetTimeCalcultor(std::string_view key);           // restarts with its old duration
    void addTimeByKey(std::string_view key, float seconds);  // negative: shortens it

    bool hasKey(std::string_view key) const { return mCountdowns.contains(key); }
    float getTimeLeft(std::string_view key) const;                 // 0: has run out, -1: there is none
    bool getTimeLeft(std::string_view key, float& seconds) const;  // below 0 once it has run out

private:
    struct TIME_INFO {
        float duration;
        double start;
    };

    double mFrameClock = 0;
    double mPauseClock = 0;  // 0 while not paused
    std::map<std::string, TIME_INFO, std::less<>> mCountdowns;
};

TimeCalculator& countdowns();  // all of them
