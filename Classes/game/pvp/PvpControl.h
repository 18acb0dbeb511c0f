#pragma once

#include <memory>
#include <set>
#include <string>

#include "game/app/Value.h"
#include "game/battle/eCampType.h"
#include "game/pvp/PvpProxy.h"

namespace pelko {
class CSPvpAppearCreepResp;
class CSPvpEndResp;
class CSPvpFightResp;
class CSPvpLeaveResp;
class CSPvpMapResp;
class CSPvpMatchResp;
class CSPvpPingResp;
class CSPvpStartResp;
class CSPvpStopMatchResp;
class CSPvpUpgradeResp;
class CSPvpUseItemResp;
}  // namespace pelko

enum ePvpStatus : int {
    PVP_STATUS_None = 0,
    PVP_STATUS_EndSent = 3,
    PVP_STATUS_EndReceived = 4,
};

enum ePvpMode : int { randomMatch = 1, roomMatch = 2 };

constexpr int energyPerMatch = 5;                    // taken when the battle begins
constexpr int roomPrice = 8;                         // diamonds
constexpr int nobodyHasCamp = -111;                  // in place of a player's uin
constexpr const char* snapshotTimer = "pvp_update";  // of the host alone: his next snapshot is due

// The way into a match. The server goes on searching when the lobby has given up.
enum eMatchSearch { MATCH_NONE, MATCH_SEARCHED, MATCH_FOUND };

// A match against other players. Each device plays the whole battle; this keeps the battles in step.
//
// What a player does takes effect on the other devices when the server relays it. One device is the host: it
// plays the camps without a player, draws the creeps, and sends a snapshot of all buildings every 3 seconds,
// from which the others correct theirs. Only the host's battle decides who is out and who has won, and he
// tells the server, which ends the match for everybody.
class PvpControl {
public:
    PvpControl();
    ~PvpControl();

    void setSearch(eMatchSearch state);
    eMatchSearch getSearch() const { return mSearch; }
    void endSearch();               // the player has begun something else
    bool failSearch();              // false: none was under way, so nobody has to be told
    void startGame(int matchType);  // opponents are found: asks for the match
    void decline();                 // the match, before its battle
    void update(float seconds);     // every frame of a battle
    void doHeartbeat();             // the server is there: perhaps the end can be told now, or again

    // Whoever loses the connection plays on alone, until he has heard again how the match stands.
    void comeBack();  // over a new connection
    void onMoveSent(int formationId);
    bool isAway() const;      // without a connection, or back without news
    bool mayDecide();         // the end; pings a silent server first. False: the rule will be asked again
    bool maySendOut() const;  // the player, who has lost all, while others fight on
    void loseAll();           // while the match goes on: he may watch
    bool hasJustReturned() const;  // soldiers who set off meanwhile may still be on their way

    PvpProxy* getPvPProxy() { return &mProxy; }
    const pelko::CSPvpStartResp* getStartRsp() const { return mStart.get(); }
    const pelko::CSPvpEndResp* getEndRsp() const { return mEnd.get(); }

    // What the server says
    void doMatchRsp(const pelko::CSPvpMatchResp& reply);
    void doStartRsp(const pelko::CSPvpStartResp& reply);
    void doPingRsp(const pelko::CSPvpPingResp& reply);
    void doMapRsp(const pelko::CSPvpMapResp& reply);
    void doFight(const pelko::CSPvpFightResp& relay);
    void doUpgrade(const pelko::CSPvpUpgradeResp& relay);
    void doUseItem(const pelko::CSPvpUseItemResp& relay);
    void doAppearCreep(const pelko::CSPvpAppearCreepResp& relay);
    void doEnd(const pelko::CSPvpEndResp& reply);
    void doLeave(const pelko::CSPvpLeaveResp& reply);
    void doStopMatch(const pelko::CSPvpStopMatchResp& reply);
    bool doErro(int code);  // true: the player is told

    // Who plays what. Players are known by their uin.
    int getPvpType() const;
    eCampType getMyCampType() const;
    eCampType getCampTypeByUid(int uin) const;  // none: not in the match
    int getWinUidByCamp(eCampType camp) const;  // or nobodyHasCamp
    bool checkIsAI(eCampType camp) const;
    int getPvpPlayerIconId(eCampType camp) const;
    std::string getPvpPlayerName(eCampType camp) const;
    int getKillPeople(int uin) const;
    int getProductPeople(int uin) const;

    // The server's clock and this device's, in seconds
    double getSTime(double local) const { return local + mClockOffset; }
    double getCTime(double server) const { return server - mClockOffset; }

    VALUE(int, PVPMode, 0);         // 1 a random match, 2 one of a room
    VALUE(bool, IsWaiing, false);   // a search is under way
    VALUE(bool, IsDead, false);     // the player has lost everything and only watches
    VALUE(bool, IsEnd, true);       // no match, or it is decided here
    VALUE(int, WinUin, 0);          // as the server was last told
    VALUE(bool, IsReConne, false);  // the line was lost or silent: the next snapshot holds in full
    VALUE(ePvpStatus, PvpStatus, PVP_STATUS_None);
    VALUE(bool, IsHourse, false);  // the player owns the room of the match
    VALUE(bool, LockText, false);

private:
    void restartClock(double relayed);
    void becomeHost();
    void keepInTouch();
    bool isHostGone(double patience) const;
    bool mayCommand(int uin, int building) const;
    void payForRoom();

    PvpProxy mProxy;
    std::unique_ptr<pelko::CSPvpStartResp> mStart;  // of the running match, or the last one
    std::unique_ptr<pelko::CSPvpEndResp> mEnd;
    eMatchSearch mSearch = MATCH_NONE;
    bool mHasDeclined = false;  // the last match that was found, be it by searching again
    int m_ping = 0;
    std::set<int> mMoves;      // formations that the server hasn't relayed back
    std::set<int> mLostMoves;  // and never will: the line had ended
    int mHost = 0;             // his uin
    double mLastWord = 0;      // of the server, by the frame's clock
    double mLastSnapshot = 0;  // of the host; also when he was named, or may have been missed
    double mClockOffset = 0;
};
