#pragma once

#include <cstdint>

namespace engine {

struct Calendar {
    int year, month, day;  // month 1 to 12
    int hour, minute, second;
};

// The one source of time. It follows the system's clock until a test, or a run with fixed steps, takes it
// over and steps it by hand.
class Clock {
public:
    static double now();       // seconds since 1970, to the microsecond
    static int64_t seconds();  // the same in whole seconds
    static uint64_t milliseconds();
    static Calendar calendar(int64_t secondsSince1970);  // in the device's time zone
    static Calendar today() { return calendar(seconds()); }

    // For measuring: seconds since some moment, never backwards, whatever happens to the device's clock.
    static double running();

    static void takeOver(double secondsSince1970);  // from now on only advance() moves it
    static void advance(double seconds);
    static void giveBack();
};

}  // namespace engine
