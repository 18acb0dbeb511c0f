#pragma once

// Asks the server about activities, sign-in days and mail.
// Not built yet: the requests; offline nothing is asked
class ActProxy {
public:
    void sendGetOpenActivity() {}  // which activities there are
    void sendGetActivityData() {}  // how far the player is with each recharge activity
};
