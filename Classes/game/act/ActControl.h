#pragma once

#include <map>
#include <vector>

#include "engine/core/Object.h"
#include "game/act/ActProxy.h"
#include "game/app/Value.h"

class ActLoginPanel;
class ActPanel;

// The kinds of activities, as the server numbers them. All but the last one are tabs of the window.
enum ACTTYPE : int {
    ACT_SIGN_IN = 0,
    ACT_FIRST_CHARGE = 1,
    ACT_DAILY_CHARGE = 2,
    ACT_RECHARGE = 3,
    ACT_MAIL = 4,
    ACT_NEWER_PACKS = 5,
};

// How the player stands with a stage of a recharge activity.
enum eStageStatus : int { STAGE_TAKEN, STAGE_READY, STAGE_NOT_REACHED };

// The activities behind the hub's gift button: sign-in days, rewards for recharging, and mail. Knows which
// are open, where a reward waits, and how far the player is.
class ActControl {
public:
    ActControl();
    ~ActControl();

    ActPanel* getActPanel();            // the window; made when first asked for. Null: it has no layout
    ActLoginPanel* getActLoginPanel();  // the same with the sign-in days alone
    ActProxy* getActProxy() { return &mProxy; }
    void showIfOpen(int type);  // refreshes the window, if the player looks at this kind

    // The open kinds, and whether a reward waits there.
    std::map<int, bool>& getActTypeEff() { return mActTypeEff; }
    bool checkCurrActCanGet() const;  // anywhere
    bool checkActCanGetByType(int type) const;
    void setActCanGetByType(int type, bool ready);  // counts for open kinds only

    // The sign-in list is asked for once a day, and after each claim.
    bool isSameDay(int day) const;  // of the month
    void sendQueryActLogin();
    bool isSendQueryActLogin();                     // false: the list is of today
    void sendGetActLogin();                         // claims a day; the server knows which
    void sendGetMail(int mailNo);                   // those after this number
    bool sendDelMail(const std::vector<int>& ids);  // false: not sent

    // What the server answers.
    void doRueryActLogin();
    void doGetActLogin(const pelko::CSSevenDaySignResp& reply);
    void doRechargeCheck();              // finds the stage that each recharge activity shows
    bool getCurrRechargeData(int type);  // goes on to its next stage; false: that was the last one
    void doGetMail(const pelko::CSGetMailResp& reply);
    void doDeleMail(const pelko::CSDelMailResp& reply);
    void doNoticeMail();

    VALUE(bool, isCanAutoShow, true);
    VALUE(int, RechargeCount, 0);  // recharged in all
    VALUE(int, RechargeId, 2);     // the stage on show, a row of the recharge table
    VALUE(int, DailyCount, 0);     // recharged today
    VALUE(int, DailyId, 0);
    VALUE(int, FirstId, 1);
    VALUE(bool, IsNewerGiftOpened, false);  // the newcomer's pack is on sale

private:
    engine::Ptr<ActPanel> mPanel;
    engine::Ptr<ActLoginPanel> mLoginPanel;
    ActProxy mProxy;
    std::map<int, bool> mActTypeEff;
    int mSignDay = 0;  // day of the month of the sign-in list; 0: ask anew
};
