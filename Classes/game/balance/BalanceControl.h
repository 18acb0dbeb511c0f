#pragma once

#include <cstdint>
#include <map>
#include <memory>

#include "game/balance/BaseMode.h"
#include "game/balance/BaseStar.h"

// The rules of a level: the way in which it is won, the stars that it gives, and what a win opens.
class BalanceControl : public MessageHandler {
public:
    using StarList = std::map<int, std::unique_ptr<BaseStar>>;  // by star tag, a kind occurs once

    BalanceControl();

    void startCheckPoint(int checkPointId);
    void update();  // every frame of a battle that has begun
    void doCheckPtEnd(bool success, bool quit);
    void clean();
    void onReceiveMassage(GameMessage* message) override;

    float getTimeLeft() const;  // seconds; -1: no limit
    BaseMode* getCurMode() const { return mCurMode; }

    void initCheckPtStarList(int checkPointId);  // also for the dialog before the level
    const StarList& getStarList() const { return stars; }
    BaseStar* getTargetStar(int tag) const;
    int getStarNum() const;  // achieved

private:
    void doSaveStars();

    BaseMode* mCurMode = nullptr;
    bool success = false;                                    // of the last end
    std::map<eBalanceTag, std::unique_ptr<BaseMode>> modes;  // each serves every level of its kind
    StarList stars;
    uint64_t startTime = 0;  // milliseconds
};
