#pragma once

#include <ctime>

// One point in time and its calendar fields in the device's time zone.
class CVTime {
public:
    explicit CVTime(time_t secondsSince1970) : time(secondsSince1970) {}

    time_t GetTime() const { return time; }
    // Null gives the C library's shared record, valid until the next conversion anywhere. Null again for a
    // time that can't be converted.
    tm* GetLocalTm(tm* record) const;
    int GetYear() const;   // four digits
    int GetMonth() const;  // 1 to 12
    int GetDay() const;    // 1 to 31; all three are 0 for a time that can't be converted

private:
    time_t time;
};
