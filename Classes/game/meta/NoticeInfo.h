#pragma once

#include <cstdint>
#include <string>

#include "engine/core/Object.h"

// An announcement, with the markup of a PowerString in its text.
class NoticeInfo : public engine::Object {
public:
#define NOTICE_VALUE(type, name, start)  \
public:                                  \
    virtual type get##name() const {     \
        return m##name;                  \
    }                                    \
    virtual void set##name(type value) { \
        m##name = value;                 \
    }                                    \
                                         \
private:                                 \
    type m##name = start

    NOTICE_VALUE(uint16_t, NoticeCount, 1);  // showings that are left, of a running line
    NOTICE_VALUE(std::string, NoticeContent, "");
    NOTICE_VALUE(uint8_t, IsUrgent, 0);  // 2: a player in a match gets a message box, too
    NOTICE_VALUE(uint16_t, TimeGap, 0);  // seconds between two showings
    NOTICE_VALUE(std::string, Title, "");
    NOTICE_VALUE(uint16_t, DeyTime, 0);  // seconds since the last showing
#undef NOTICE_VALUE
};
