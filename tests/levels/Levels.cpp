#include <map>
#include <tuple>

#include "battle/BattleStage.h"
#include "game/balance/BalanceControl.h"
#include "game/basic/BattleMessages.h"
#include "game/basic/ResManager.h"
#include "game/user/UserObj.h"

// The levels that ship with the game, played from beginning to end by the real code and without pictures.

namespace {

enum class Play { idle, beginner };

struct Outcome {
    int result = -1;  // 1 won, 0 lost, -1 no end
    int stars = 0;
    float seconds = 0;
    int people = 0;
    bool operator==(const Outcome&) const = default;
};

class Levels : public BattleStage {
protected:
    Levels() {
        engine::Files::setResourceRoot(RESOURCES);
        engine::Files::setSearchPaths({""});
        Singleton<ResManager>::Get()->setResourcePath();
        loadTables();
        Singleton<UserObj>::Get()->setSaveDataOffLine(true);
    }

    Outcome play(int level, Play how, float longest = 600, unsigned seed = 1) {
        Outcome outcome;
        Listener end({MSG_CHECK_POINT_END});
        end.react = [&](GameMessage* message) {
            outcome.result = static_cast<MessageCheckPointEnd*>(message)->Result;
            outcome.stars = Singleton<BalanceControl>::Get()->getStarNum();
        };
        engine::Random::seed(seed);
        enter(level);
        for (; outcome.result < 0 && outcome.seconds < longest; outcome.seconds += 2) {
            if (how == Play::beginner) moveAsABeginner();
            step(2);
        }
        const Camp* player = battle.getTargetCamp(ECAMP_TYPE_Player);
        outcome.people = player ? player->getAllUnit() : 0;
        game.preEndGame();
        scene->removeAll(false);
        return outcome;
    }

    // No plan, no upgrades, no props: every two seconds the fullest building goes for the weakest one that it
    // can take. A building to be guarded keeps its soldiers.
    void moveAsABeginner() {
        const BaseBuild *fullest = nullptr, *weakest = nullptr;
        for (const auto& [key, build] : battle.getBuildList()) {
            if (!build->isEnable()) continue;
            const bool own = build->getCamp() == ECAMP_TYPE_Player;
            const bool guarded = Singleton<TableManager>::Get()->getBuildIns(key)->guardTarget;
            if (own && !guarded && (!fullest || build->getOwnPeople() > fullest->getOwnPeople()))
                fullest = build;
            if (!own && (!weakest || build->getOwnPeople() < weakest->getOwnPeople())) weakest = build;
        }
        if (!fullest || !weakest || fullest->checkCurBeAttack()) return;
        if (fullest->getOwnPeople() > weakest->getOwnPeople() + 8) {
            send(static_cast<int>(fullest->getKeyID()), static_cast<int>(weakest->getKeyID()), 75);
        }
    }
};

// A beginner wins every level, and nobody wins by waiting.
TEST_F(Levels, AreWonByPlayingOnly) {
    for (const int level : {1010, 1020, 1030, 1040, 1050, 1060, 1070, 1080}) {
        SCOPED_TRACE(level);
        const Outcome waited = play(level, Play::idle), played = play(level, Play::beginner);
        EXPECT_NE(waited.result, 1);
        EXPECT_EQ(played.result, 1);
        EXPECT_GE(played.stars, 1);
        printf("%d: %s; played %d, %d stars, %g s\n", level,
               waited.result == 0 ? "lost by waiting" : "no end", played.result, played.stars,
               played.seconds);
    }
}

TEST_F(Levels, RepeatToTheLastSoldier) {
    for (const int level : {1050, 1080})
        EXPECT_EQ(play(level, Play::beginner), play(level, Play::beginner)) << level;
}

}  // namespace
