#pragma once

#include <cstdint>
#include <string>

#include "engine/core/Object.h"
#include "game/table/TableField.h"

// An announcement, with the markup of a PowerString in its text.
class NoticeInfo : public engine::Object {
    TABLE_FIELD(uint16_t, NoticeCount, 1);  // showings that are left, of a running line
    TABLE_FIELD(std::string, NoticeContent);
    TABLE_FIELD(uint8_t, IsUrgent);  // 2: a player in a match gets a message box, too
    TABLE_FIELD(uint16_t, TimeGap);  // seconds between two showings
    TABLE_FIELD(std::string, Title);
    TABLE_FIELD(uint16_t, DeyTime);  // seconds since the last showing
};
