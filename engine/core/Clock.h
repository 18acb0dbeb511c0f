#pragma once

#include <cstdint>

namespace engine {

struct Calendar {
    int year, month, day;  // month 1 to 12
    int hour, minute, second;
};

// The one source of time. It goes on steadily from the device's time at the start, or at the last return to
// the game: whoever sets the device's clock meanwhile wins no battle by it. A test, or a run with fixed
// steps, takes it over and steps it by hand.
class Clock {
public:
    static double now();       // seconds since 1970, to the microsecond
    static int64_t seconds();  // the same in whole seconds
    static uint64_t milliseconds();
    static Calendar calendar(int64_t secondsSince1970);  // in the device's time zone
    static Calendar today() { return calendar(seconds()); }

    static void followDevice();  // takes over the device's time as it is now

    // For measuring: seconds since some moment, never backwards; goes on while the device sleeps.
    static double running();

    static void takeOver(double secondsSince1970);  // from now on only advance() moves it
    static void advance(double seconds);
    static void giveBack();
};

}  // namespace engine
