#pragma once

#include <string>

// What the channel's SDK tells the game: the Java side calls the exported functions of ChannelCallbacks.cpp
// on the render thread, and each raises an engine event with one of these records, which lives only as long
// as the event.

struct ChannelLoginCallbackInfo {  // "Channel Login"; an empty one with "Channel ACCOUNT"
    bool success = false;
    std::string openId;
    std::string session;
    int channelId = 0;
    std::string pushToken;
    int operatorId = 0;
    std::string version;
    std::string imei;
};

struct ChannelLogoutCallbackInfo {  // "Channel Logout"
    bool flag = false;
    std::string message;
};

struct ChannelQuitCallbackInfo {  // "Channel Quit"
    bool flag = false;
    std::string message;
};

struct ChannelPayCallbackInfo {  // "Channel Pay"
    int productId = 0;
    bool success = false;
    int state = 0;  // the purchase is credited here only when it is 0
    std::string orderId;
    int channelId = 0;
};
