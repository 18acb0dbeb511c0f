#pragma once

#include "game/balance/eBalanceTag.h"
#include "game/basic/MessageHandler.h"

// A way to win a level: watches the battle and decides it, once. In a match a decision goes to the server.
class BaseMode : public MessageHandler {
public:
    void onReceiveMassage(GameMessage* message) override;
    virtual bool init();
    virtual void update();  // the time is up
    virtual eBalanceTag getModeType() const = 0;
    virtual void start(int checkPointId);
    virtual void doFail();
    virtual void doSuccess();
    virtual bool doPvpFail();  // false: the match goes on
    virtual bool doPvpSuccess();

    int getCheckPointIndex() const { return checkPointIndex; }
    void clearData();  // hears nothing more
    bool hasTimeLimit() const;
    float getTimeLeft() const;  // seconds
    void getBuildListSize();    // count anew
    void getFormationListSize();

protected:
    int enemyBuilds = 0, enemyFormations = 0;
    int ownBuilds = 0, ownFormations = 0;

private:
    int checkPointIndex = 0;
};
