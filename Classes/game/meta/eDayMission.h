#pragma once

// The missions of the day, as their table numbers them.
enum eDayMission : int {
    MISSION_MONTH_CARD = 1,  // done while the card runs
    MISSION_LEVEL,           // win one
    MISSION_SNACK,           // take the free one
    MISSION_RANDOM_MATCH,    // start one
    MISSION_ROOM_MATCH,      // start one
    MISSION_WIN,             // a match
    MISSION_STREAK,          // so many in a row
};
