#pragma once

// The room in which friends gather for a match.
// Not built yet: the room; the player is in none
class PvpRoomControl {
public:
    int getPlayerNum() const { return 0; }  // 0: not in a room
};
