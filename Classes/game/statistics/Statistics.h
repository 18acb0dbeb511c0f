#pragma once

#include <map>
#include <memory>
#include <string>

#include "game/basic/MessageHandler.h"

class DataEyeAgent;
class TalkingDataAgent;
class MessageChannelLogin;
class MessageChannelLogout;
class MessageCheckPointEnd;
class MessageCheckPointStart;
class MessageGuideStepOver;
class MessageItemOperation;
class MessageMoneyChange;
class MessageOpenUI;
class MessagePVPInfo;
class MessageShopPayComplent;

// Tells two analytics services what happens in the game. It only listens to the bus: nothing in the game
// waits for it or asks it.
//
// The first steps of a new player are told once in his life, and marked as told in his record.
class Statistics : public MessageHandler {
public:
    Statistics();
    ~Statistics() override;

    bool init();  // launch
    void onReceiveMassage(GameMessage* message) override;

private:
    using Parameters = std::map<std::string, std::string>;

    void doCheckPointStart(const MessageCheckPointStart* message);
    void doCheckPointOver(const MessageCheckPointEnd* message);
    void doGuideStepOver(const MessageGuideStepOver* message);
    void doOpenUI(const MessageOpenUI* message);
    void doChannelLogin(const MessageChannelLogin* message);
    void doChannelLogout(const MessageChannelLogout*) {}
    void doMoneyChange(const MessageMoneyChange* message);
    void doRMBBuy(const MessageShopPayComplent* message);
    void doItemOperation(const MessageItemOperation* message);
    void doPVPInfo(const MessagePVPInfo* message);

    void report(const std::string& event, const Parameters& parameters);  // to both
    void reportStep(int key, const std::string& step, bool reached = true);

    std::unique_ptr<DataEyeAgent> mDataEye;
    std::unique_ptr<TalkingDataAgent> mTalkingData;
};
