#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "game/basic/MessageHandler.h"
#include "game/meta/DayMission.h"
#include "game/meta/DayTaskProxy.h"

class DayTaskDialog;
namespace pelko {
class CSMission;
class CSMissionListResp;
}  // namespace pelko

// The missions of the day. The game notes what the player does; the server says when a new day begins and
// which rewards were taken.
class DayTaskControl : public MessageHandler {
public:
    DayTaskControl();
    void onReceiveMassage(GameMessage* message) override;  // something was done that a mission asks for

    DayTaskProxy* getProxy() { return &mProxy; }
    const std::vector<DayMission>& getMissions() const { return mMissions; }  // in the order to show them
    DayMission* getMissionById(int id);                                       // null: there is none
    void goMission(int id);                                                   // to where it is done

    // From the server
    void syncMissionFromServer(const pelko::CSMissionListResp& reply);
    void updateMission(const pelko::CSMission& claimed);
    void backpayMission(int id, int value);  // 0: with the rewards of the table

    // Random matches won in a row, up to the number that a mission asks for
    bool getIsRand() const { return mIsRand; }  // the player has asked for a random match
    void setIsRand(bool asked) { mIsRand = asked; }
    int getWinningNum() const { return 3; }
    int getWinCount() const { return mWinCount; }
    void setWinCount(int count);

    void checkShowTip();  // tells the hub whether a reward waits
    void setDialog(DayTaskDialog* dialog) { mDialog = dialog; }

private:
    using Award = std::map<int32_t, int32_t>;  // item ids and counts, as the reward dialog takes them

    void loadMissionResData();
    void updateMissionState();  // from the player's record
    void resetMissionRecord(int day);
    void missionComplete(int id);
    void markTaken(int id);
    void sortMission();
    void hideDialog();
    static void addPower(int amount, Award& award);
    static void addEnergy(int amount, Award& award);
    static void addDiamonds(int amount, const char* reason, Award& award);
    static void addProp(int id, int count, Award& award);
    static void enter(int item, int count, Award& award);
    void finish();

    DayTaskProxy mProxy;
    std::vector<DayMission> mMissions;
    DayTaskDialog* mDialog = nullptr;  // once it was made
    int mWinCount = 0;
    bool mIsRand = false;
};
