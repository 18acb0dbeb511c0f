#pragma once

// Announcements: on a board when the player comes to the hub, and as a line that runs over every page.
// Not built yet: the announcements; there are none to show
class NoticeControl {
public:
    void requestNotice() {}  // launch: fetches the board's file
    bool showNotice(bool /*force*/) {
        return false;
    }                        // force: also one that was seen; false: nothing to show
    void showNoticeTip() {}  // starts the running line
};
