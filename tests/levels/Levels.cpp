#include <gmock/gmock.h>

#include "battle/BattleStage.h"
#include "game/balance/BalanceControl.h"
#include "game/basic/BattleMessages.h"
#include "game/basic/ResManager.h"
#include "game/user/UserObj.h"
#include "host/Beginner.h"
#include "levels/Expert.h"

// The levels that ship with the game, played from beginning to end by the real code and without pictures.

namespace {

enum class Play { idle, beginner, expert };

struct Outcome {
    int result = -1;  // 1 won, 0 lost, -1 no end
    int stars = 0;
    float seconds = 0;
    std::string people;  // of every building at the end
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

    Outcome play(int level, Play how, unsigned seed = 1) {
        constexpr float interval = 2, longest = 600;
        constexpr int percent = 75;
        Outcome outcome;
        Listener end({MSG_CHECK_POINT_END});
        end.react = [&](GameMessage* message) {
            outcome.result = static_cast<MessageCheckPointEnd*>(message)->Result;
            outcome.stars = Singleton<BalanceControl>::Get()->getStarNum();
        };
        engine::Random::seed(seed);
        enter(level);
        for (; outcome.result < 0 && outcome.seconds < longest; outcome.seconds += interval) {
            if (how == Play::beginner) {
                const Moves moves = moveAsABeginner(percent);
                for (const int from : moves.from) send(from, moves.to, percent);
            }
            if (how == Play::expert) moveAsAnExpert();
            step(interval);
        }
        for (const auto& [key, each] : battle.getBuildList()) {
            outcome.people += text("%d:%d ", each->getCamp(), each->getOwnPeople());
        }
        leave();
        return outcome;
    }

    void leave() {
        game.preEndGame();
        scene->removeAll(false);
    }
};

// A beginner wins every level but the last one, and nobody wins by waiting.
TEST_F(Levels, AreWonByPlayingOnly) {
    for (const int level : {1010, 1020, 1021, 1030, 1040, 1050, 1052, 1060, 1070, 1080, 1090, 1100, 1110,
                            1120, 1130, 1140, 1150}) {
        SCOPED_TRACE(level);
        EXPECT_NE(play(level, Play::idle).result, 1);
        const Outcome played = play(level, Play::beginner);
        EXPECT_EQ(played.result, 1);
        EXPECT_GE(played.stars, 1);
        EXPECT_GE(played.seconds, 30);
        EXPECT_LE(played.seconds, 240);
    }
}

// It takes upgrades, props and well-chosen shares.
TEST_F(Levels, EndWithOneForExperts) {
    for (const unsigned seed : {1u, 2u, 3u}) {
        EXPECT_EQ(play(1160, Play::beginner, seed).result, 0) << seed;
        EXPECT_EQ(play(1160, Play::expert, seed).result, 1) << seed;
    }
    EXPECT_EQ(play(1160, Play::idle).result, 0);
}

TEST_F(Levels, RepeatToTheLastSoldier) {
    for (const int level : {1050, 1080}) {
        const Outcome first = play(level, Play::beginner);
        EXPECT_EQ(play(level, Play::beginner), first) << level;
    }
}

TEST_F(Levels, AreRecordedWhenTheyAreWon) {
    const UserObj& user = *Singleton<UserObj>::Get();
    const Outcome first = play(1010, Play::beginner);
    EXPECT_EQ(user.getCheckPointState(1010), 2);
    EXPECT_EQ(user.getCheckPointStar(1010), first.stars);
    EXPECT_EQ(user.getCheckPointState(1020), 1);
    EXPECT_EQ(user.getCheckPointState(1030), 0);
    play(1020, Play::idle);
    EXPECT_EQ(user.getCheckPointState(1020), 1);
}

// Computers on the maps of the matches: they attack, help and upgrade, until one side is gone.
TEST_F(Levels, ComputersFightItOut) {
    for (const int map : {9010, 9040}) {
        SCOPED_TRACE(map);
        enter(map);
        battle.setOwnCamp(ECAMP_TYPE_Pvp1);
        int attacks = 0, help = 0, upgrades = 0, ends = 0;
        Listener orders({MSG_MOVE, MSG_UPGRADE, MSG_CHECK_POINT_END});
        orders.react = [&](GameMessage* message) {
            if (const auto* move = dynamic_cast<MessageMove*>(message)) {
                const bool own = build(move->getFromBuild()).getCamp() == build(move->getToBuild()).getCamp();
                ++(own ? help : attacks);
            } else {
                ++(message->getMessageType() == MSG_UPGRADE ? upgrades : ends);
            }
        };
        for (const auto& [type, each] : battle.getCampList()) {
            if (type >= ECAMP_TYPE_Pvp1 && type <= ECAMP_TYPE_Pvp4) each->addAi();
        }
        for (int seconds = 0; ends == 0 && seconds < 400; ++seconds) step(1);
        EXPECT_EQ(ends, 1);
        EXPECT_GT(attacks, 10);
        EXPECT_GT(help, 0);
        EXPECT_GT(upgrades, 0);
        leave();
    }
}

}  // namespace
