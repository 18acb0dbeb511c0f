/*
 * Plays whole battles in simulated time and checks who wins, how long it takes and which stars are
 * earned. play() seeds the random numbers, enters a level, lets one of four kinds of player move
 * at fixed intervals and collects the result from the end message. It leaves the battle again, so
 * one test can play many in a row. The match maps are run by computer players instead, and their
 * orders are counted.
 */
#include <gmock/gmock.h>

#include "battle/BattleStage.h"
#include "game/balance/BalanceControl.h"
#include "game/basic/BattleMessages.h"
#include "game/basic/ResManager.h"
#include "game/user/StoreFile.h"
#include "game/user/SyncControl.h"
#include "game/user/UserObj.h"
#include "host/Beginner.h"
#include "levels/Expert.h"

// The levels that ship with the game, played from beginning to end by the real code and without pictures.

namespace {

// Left out where a beginner is expected to win; it has a test of its own.
constexpr int forExperts = 1160;

enum class Play { idle, stubborn, beginner, expert };

struct Style {
    float interval = 2;          // seconds between two moves
    int percent = 75;            // a beginner's share of soldiers
    std::vector<int> plan = {};  // an expert's first targets
    float late = 0;              // whole seconds until the first move
};

struct Outcome {
    int result = -1;      // 1 won, 0 lost, -1 no end
    std::set<int> stars;  // their tags
    float seconds = 0;
    std::string people;  // of every building at the end
    // Compares result, stars, time and the final soldiers at once, which is what makes two runs
    // equal.
    bool operator==(const Outcome&) const = default;
};

class Levels : public BattleStage {
protected:
    // The resource root has to be set before the tables are loaded from it.
    Levels() {
        engine::Files::setResourceRoot(RESOURCES);
        engine::Files::setSearchPaths({""});
        Singleton<ResManager>::Get()->setResourcePath();
        loadTables();
        Singleton<UserObj>::Get()->setSaveDataOffLine(true);
    }

    // The outcome stays at -1 if no end comes within 600 s. The time counts from the entry,
    // includes a late start and grows by whole intervals, so an end is noticed up to one interval
    // late.
    Outcome play(int level, Play how, unsigned seed = 1, const Style& style = {}) {
        constexpr float longest = 600;
        Outcome outcome;
        Listener end({MSG_CHECK_POINT_END});
        end.react = [&](GameMessage* message) {
            outcome.result = static_cast<MessageCheckPointEnd*>(message)->Result;
            // The stars are read while the end message is delivered, before leave() ends the game.
            for (const auto& [tag, star] : Singleton<BalanceControl>::Get()->getStarList()) {
                if (star->getEndTag() == BaseStar::achieved) outcome.stars.insert(tag);
            }
        };
        // Comes before the entry, so that whatever is random while the level is set up repeats as
        // well.
        engine::Random::seed(seed);
        enter(level);
        // Lets the battle run without a move; 5 means five steps of one second.
        for (; outcome.seconds < style.late; ++outcome.seconds) step(1);
        for (; outcome.result < 0 && outcome.seconds < longest; outcome.seconds += style.interval) {
            // The two buildings belong to level 1010, so this way of playing fits that level
            // alone.
            if (how == Play::stubborn) send(101001, 101004);
            if (how == Play::beginner) {
                const Moves moves = moveAsABeginner(style.percent);
                for (const int from : moves.from) send(from, moves.to, style.percent);
            }
            if (how == Play::expert) moveAsAnExpert(style.plan);
            step(style.interval);
        }
        // Writes camp and soldiers of each building, such as "1:35 ", and must come before
        // leave().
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

// A beginner wins every level but one, also when he looks around first, and nobody wins by waiting.
TEST_F(Levels, AreWonByPlayingOnly) {
    for (const auto& [level, row] : Singleton<TableManager>::Get()->getCheckPoint()) {
        if (level == forExperts || row->mapName.starts_with("pvp_")) continue;
        SCOPED_TRACE(level);
        // Waiting may end in defeat or in no end at all, but not in a win.
        EXPECT_NE(play(level, Play::idle).result, 1);
        for (const float late : {0.0f, 5.0f}) {
            const Outcome played = play(level, Play::beginner, 1, {.late = late});
            EXPECT_EQ(played.result, 1) << late;
            EXPECT_FALSE(played.stars.empty());
            EXPECT_GE(played.seconds, 30);
            EXPECT_LE(played.seconds, 240);
        }
    }
}

// A child drags at the rival's house again and again.
TEST_F(Levels, BeginWithOneForTheStubborn) {
    // Six starts, from 0 to 5 seconds late, so that the win does not hang on one lucky moment.
    for (float late = 0; late < 6; ++late) {
        EXPECT_EQ(play(1010, Play::stubborn, 1, {.interval = 1, .late = late}).result, 1) << late;
    }
}

// It takes upgrades, props and well-chosen shares to win it more often than not.
TEST_F(Levels, EndWithOneForExperts) {
    int beginners = 0, experts = 0;
    // The same ten seeds for both, so the figures repeat: a beginner may win at most 4 of 10, an
    // expert must win at least 8.
    for (unsigned seed = 1; seed <= 10; ++seed) {
        beginners += play(forExperts, Play::beginner, seed).result == 1;
        experts += play(forExperts, Play::expert, seed, {.interval = 4}).result == 1;
    }
    EXPECT_LT(beginners, 5);
    EXPECT_GT(experts, 7);
    // Here waiting has to end in a real defeat, not just in the time limit.
    EXPECT_EQ(play(forExperts, Play::idle).result, 0);
}

// Each star can be won, if not always all of them at once.
TEST_F(Levels, GrantEveryStar) {
    // Extra games for stars that call for a certain pace or order of targets. Level 1100 appears
    // with two plans, as its stars need not fall in one game.
    const struct {
        int level;
        Play how;
        Style style;
    } attempts[] = {
        {1040, Play::beginner, {.interval = 4, .percent = 60}},
        {1100, Play::expert, {.plan = {110003, 110004}}},
        {1100, Play::expert, {.plan = {110005, 110007, 110006}}},
        {1130, Play::expert, {.plan = {113007}}},
        {1150, Play::expert, {.plan = {115004}}},
        {1160, Play::expert, {.interval = 4}},
    };
    std::map<int, std::set<int>> won;
    for (const auto& [id, level] : Singleton<TableManager>::Get()->getCheckPoint()) {
        if (level->mapName.starts_with("pvp_")) continue;
        // Gathers the tags of several games in one set, so a star won twice still counts once.
        for (const Play how : {Play::beginner, Play::expert}) won[id].merge(play(id, how).stars);
    }
    for (const auto& [level, how, style] : attempts) won[level].merge(play(level, how, 1, style).stars);
    for (const auto& [level, stars] : won) {
        const int all = Singleton<TableManager>::Get()->getCheckPointByID(level)->getStarCount();
        EXPECT_EQ(static_cast<int>(stars.size()), all) << level;
    }
}

TEST_F(Levels, RepeatToTheLastSoldier) {
    for (const int level : {1050, 1080, 1150}) {
        // Both games run in the same process. Anything the first leaves behind would change the
        // second, although the seed is the same.
        const Outcome first = play(level, Play::beginner);
        EXPECT_EQ(play(level, Play::beginner), first) << level;
    }
}

TEST_F(Levels, AreRecordedWhenTheyAreWon) {
    const UserObj& user = *Singleton<UserObj>::Get();
    Singleton<SyncControl>::Get()->init();
    const Outcome first = play(1010, Play::beginner);
    EXPECT_EQ(user.getCheckPointState(1010), 2);
    EXPECT_EQ(user.getCheckPointStar(1010), static_cast<int>(first.stars.size()));
    // The follower is open, and the one after it is still locked.
    EXPECT_EQ(user.getCheckPointState(1020), 1);
    EXPECT_EQ(user.getCheckPointState(1030), 0);
    EXPECT_NE(StoreFile::read("sync_savedata.db"), "") << "the server is still to hear of it";
    // A game without a win must leave the level open and not mark it as passed.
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
                // Orders between buildings of one camp are help, the others attacks. The camps are
                // read when the order is given, since a building can change hands later.
                const bool own = build(move->getFromBuild()).getCamp() == build(move->getToBuild()).getCamp();
                ++(own ? help : attacks);
            } else {
                // The listener hears three kinds of message, so what is neither a move nor an
                // upgrade is the end.
                ++(message->getMessageType() == MSG_UPGRADE ? upgrades : ends);
            }
        };
        // The player's own camp gets a computer too, so nobody stands idle.
        for (const auto& [type, each] : battle.getCampList()) {
            if (type >= ECAMP_TYPE_Pvp1 && type <= ECAMP_TYPE_Pvp4) each->addAi();
        }
        // Stops at the first end message, or after 400 s, when the count of ends fails the test.
        for (int seconds = 0; ends == 0 && seconds < 400; ++seconds) step(1);
        EXPECT_EQ(ends, 1);
        EXPECT_GT(attacks, 10);
        EXPECT_GT(help, 0);
        EXPECT_GT(upgrades, 0);
        leave();
    }
}

}  // namespace
