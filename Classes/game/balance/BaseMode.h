#pragma once

#include "game/balance/eBalanceTag.h"
#include "game/basic/MessageHandler.h"
#include "game/battle/eCampType.h"

class BaseBuild;
class MessageBuildDestroy;
struct BuildIns;

// A way to win a level: watches the battle and decides it, once. In a match the host's decision goes to the
// server, which ends the match for everybody.
class BaseMode : public MessageHandler {
public:
    void start(int checkPointId);
    virtual void init();
    virtual void update();  // by default the time running out is a defeat
    void onReceiveMassage(GameMessage* message) final;
    virtual eBalanceTag getModeType() const = 0;

    void doSuccess();
    virtual void doFail();

    int getCheckPointIndex() const { return checkPointIndex; }
    void clearData();  // it is over: hears and decides nothing more
    bool isOver() const { return over; }
    bool hasTimeLimit() const;
    float getTimeLeft() const;  // seconds

protected:
    virtual void onFight() {}
    virtual void onTimeAdded() {}
    virtual void onOwnerChange(const MessageBuildDestroy& change) = 0;

    // Counted anew when asked for.
    void getBuildListSize();
    void getFormationListSize();
    bool isTimeOut() const { return hasTimeLimit() && getTimeLeft() <= 0; }
    void decideByBuildings();  // a side without buildings has lost
    bool canDecide() const;
    static const BuildIns* rowOf(const BaseBuild& build);

    int enemyBuilds = 0, enemyFormations = 0;
    int ownBuilds = 0, ownFormations = 0;
    eCampType winner = ECAMP_TYPE_None;  // of a match, as soon as the rule knows him

private:
    void doPvpFail();
    int checkPointIndex = 0;
    bool over = true;
};
