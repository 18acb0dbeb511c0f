#pragma once

#include <vector>

#include "ClientSvrMsg.pb.h"
#include "game/net/BaseProxy.h"

// Asks the server about activities, sign-in days and mail.
class ActProxy : public BaseProxy {
public:
    ActProxy();
    void DoRsp(NetPack& pack) override;

    void sendQueryActLogin();
    void sendGetActLogin();
    void sendGetOpenActivity();                // which activities there are
    void sendGetActivityData();                // how far the player is with each recharge activity
    void sendReceiveActivityReward(int type);  // claims the stage on show
    void sendBuyActNewerGift(int id);
    void sendGetMail(int mailNo);
    bool sendDelMail(const std::vector<int>& ids);  // false: not sent

    const pelko::CSSevenDaySignListResp& getSevenDaySiginList() const { return mSevenDaySignList; }

private:
    void doOpenActivity(const pelko::CSGetOpenActivityResp& reply);
    void doActivityData(const pelko::CSGetActivityDataResp& reply);
    void doActivityReward(const pelko::CSReceiveActivityRewardResp& reply);
    void doBuyNewerGift(const pelko::CSBuyNewbieGiftResp& reply);

    pelko::CSSevenDaySignListResp mSevenDaySignList;  // the last one
};
