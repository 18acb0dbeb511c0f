#pragma once

#include <map>

#include "game/balance/BaseStar.h"
#include "game/basic/MessageHandler.h"

class BaseMode;

// The rules of a level: how it is won and which stars it gives.
class BalanceControl : public MessageHandler {
public:
    void startCheckPoint(int checkPointId);
    void update();  // every frame of a battle that has begun
    void doCheckPtEnd(bool success, bool quit);
    void clean();
    void onReceiveMassage(GameMessage* message) override;

    float getTimeLeft() const;  // seconds; -1: no limit
    BaseMode* getCurMode() const { return mCurMode; }

    void initCheckPtStarList(int checkPointId);
    const std::map<int, BaseStar*>& getStarList() const { return stars; }  // by star tag
    BaseStar* getTargetStar(int tag) const;
    int getStarNum() const;  // achieved

private:
    BaseMode* mCurMode = nullptr;
    std::map<int, BaseStar*> stars;
};
