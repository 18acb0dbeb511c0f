/*
 * Checks the buildings of a battle: how they breed, rise, shoot, change their kind or owner, and
 * what they accept from another device. A test may replace the fixture's tables, then puts the
 * battle up, which reads them, and gives orders as messages that take effect in the next step().
 * Snapshots are applied by direct calls and act at once, without a frame in between. The last two
 * tests look at the mood of a building's soldiers and need no battle.
 */
#include <SDL_mixer.h>
#include <gmock/gmock.h>

#include <climits>

#include "BattleStage.h"
#include "game/basic/TimeCalculator.h"
#include "game/battle/CreepsBuild.h"
#include "game/ui/PropsControl.h"
#include "game/user/UserObj.h"

namespace {

constexpr auto neutral = ECAMP_TYPE_Neutral;
constexpr auto player = ECAMP_TYPE_Player, computer = ECAMP_TYPE_Computer1;

class Buildings : public BattleStage {
protected:
    // The constructor just writes the files, and putUp() reads them, so a test can replace a table
    // by calling table() before putUp(). The fifth column of BuildAttr is what the building adds
    // to the number of soldiers its camp can hold, for example 10 for a barracks of level 1 and 5
    // for a turret of level 1.
    Buildings() {
        // Barracks breed one soldier per second at level 1 and two at level 2, none at level 3. Turrets shoot
        // once per second from level 2 on.
        table("BuildAttr.csv",
              "1001,0,0,1,10,50,0,0,0,5,2.9,0,0,0\n"
              "1002,0,0,0.5,20,50,0,0,0,5,2,0,0,0\n"
              "1003,0,0,0,30,50,0,0,0,0,0,0,0,0\n"
              "2001,0,0,0,5,50,0,100,0,1,1,0,0,0\n"
              "2002,0,0,0,5,50,0,100,1,1,1,0,0,0\n"
              "3000,0,0,0,0,50,0,0,0,0,0,0,0,0\n"
              "4001,0,0,0,0,50,0,0,0,0,0,0,0,0\n");
        table("PropAttr.csv", "7,3,x,5,10,x,0,0,0,0,x,x,x\n");
        table("Creeps.csv", "5,3,1,77,wind\n");
    }
};

TEST_F(Buildings, BreedUntilTheyAreFull) {
    putUp({{.key = 1, .camp = player, .people = 7},
           {.key = 2, .camp = neutral, .people = 3},
           {.key = 3, .camp = computer, .people = 4},
           {.key = 4, .attr = 2001, .camp = computer, .people = 9}});
    // Two soldiers come in 2.1 seconds, 7 + 2 = 9. The odd tenth keeps the check away from the
    // very moment in which one is bred.
    step(2.1f);
    EXPECT_EQ(build(1).getOwnPeople(), 9);
    step(5);
    EXPECT_EQ(build(1).getOwnPeople(), 10);
    EXPECT_EQ(camp(player).getProductPeople(), 3);
    EXPECT_EQ(build(2).getOwnPeople(), 3);
    // The barracks and the turret allow 10 + 5 soldiers. The turret's 9 count as well, so the
    // barracks stops at 6 and not at 10.
    EXPECT_EQ(build(3).getOwnPeople(), 6);  // the camp holds 15 at most
    EXPECT_EQ(camp(computer).getAllUnit(), 15);

    // The camp was full, so the barracks has waited long enough for its next soldier and replaces
    // this one without another second.
    build(1).requestPeople(1);
    // Subtracting -0.5 adds half a soldier. It is kept, but getOwnPeople() tells whole ones.
    build(2).addMinusOwnPeople(-0.5f);
    step();
    EXPECT_EQ(build(1).getOwnPeople(), 10);  // at once
    EXPECT_EQ(build(2).getOwnPeople(), 3);   // 3.5
    // The message names the camp it is meant for. Building 1 goes far beyond the camp's limit of
    // 10, while building 3 belongs to the computer and ignores it.
    postMessage(MSG_FULL_PEOPEL, 1, player);
    postMessage(MSG_FULL_PEOPEL, 3, player);
    step();
    EXPECT_EQ(build(1).getOwnPeople(), 60);
    EXPECT_EQ(build(3).getOwnPeople(), 6);
}

TEST_F(Buildings, RiseForSoldiersAndTime) {
    putUp(
        {{.key = 1, .camp = player, .people = 10, .maxLevel = 2}, {.key = 2, .camp = computer, .people = 4}});
    // The upgrade costs 5 soldiers, which are taken when it starts: 10 - 5 = 5. The 4 of building
    // 2 aren't enough.
    upgrade(1);
    upgrade(2);  // can't pay
    step();
    EXPECT_EQ(build(1).getOwnPeople(), 5);
    EXPECT_FALSE(build(2).isCurUpgrade());
    // The table says 2.9 seconds, of which 2 count. So the level is still 1 a little before that
    // and 2 a little after.
    step(1.9f);  // whole seconds count
    EXPECT_EQ(build(1).getLevel(), 1u);
    step(0.2f);
    EXPECT_EQ(build(1).getLevel(), 2u);
    EXPECT_EQ(camp(player).getUnitContent(), 20);
    const int before = build(1).getOwnPeople();
    step(2);
    EXPECT_EQ(build(1).getOwnPeople(), before + 4);
    // There are enough soldiers for another upgrade, but .maxLevel is 2.
    upgrade(1);
    step();
    EXPECT_FALSE(build(1).isCurUpgrade());
}

// Level 1 of a turret and level 3 of a barracks do nothing, and go on where they left off.
TEST_F(Buildings, RestAtLevelsThatNeitherShootNorBreed) {
    putUp({{.key = 1, .attr = 2002, .camp = player, .people = 9}, {.key = 2, .attr = 1002, .camp = player}});
    Listener shots({MSG_BUILD_ATTACT});
    step(2.1f);
    EXPECT_EQ(shots.received.size(), 2u);
    EXPECT_EQ(build(2).getOwnPeople(), 4);

    // Both buildings now have a 0 where the table tells how fast they shoot or breed. That means
    // not at all, and must not be taken for an interval of no length.
    build(1).doDegrade();
    build(2).s2cLevel(3);
    step(3);
    EXPECT_EQ(shots.received.size(), 2u);
    EXPECT_EQ(build(2).getOwnPeople(), 4);

    upgrade(1);
    build(2).s2cLevel(2);
    step(3.1f);
    EXPECT_EQ(shots.received.size(), 5u);
    // 3.1 seconds at two soldiers per second give 4 + 6 = 10. The 3 seconds of rest aren't made up
    // for.
    EXPECT_EQ(build(2).getOwnPeople(), 10);
}

TEST_F(Buildings, ChangeTheirKindAndStayThemselves) {
    putUp({{.key = 1, .attr = 1002, .camp = player, .people = 8, .ai = "3+7"},
           {.key = 2, .camp = computer, .people = 3}});
    const auto exchange = [](int key, eBulidType type, eCampType camp) {
        postMessage(MSG_BUILD_CHANGE, key, type, camp);
    };
    Singleton<PropsControl>::Get()->setProp(7, true);
    exchange(1, EBUILD_TYPE_Turret, player);
    exchange(2, EBUILD_TYPE_Turret, player);  // somebody else's
    // An upgrade that is asked for during an exchange is not carried out, and the new building
    // starts at level 1.
    upgrade(1);
    step(4);
    EXPECT_EQ(build(1).getBuildType(), EBUILD_TYPE_Barracks);
    const int people = build(1).getOwnPeople();
    step(2);
    EXPECT_EQ(build(1).getBuildType(), EBUILD_TYPE_Turret);
    EXPECT_EQ(build(1).getAttrID(), 2001);
    EXPECT_EQ(build(1).getLevel(), 1u);
    EXPECT_GE(build(1).getOwnPeople(), people);
    EXPECT_EQ(build(2).getBuildType(), EBUILD_TYPE_Barracks);
    // The building is still the same object in its camp, so pointers to it stay valid through an
    // exchange. What it adds to the camp's limit does change, from 20 to 5.
    EXPECT_EQ(camp(player).getBuild(1), &build(1));
    EXPECT_EQ(camp(player).getUnitContent(), 5);

    exchange(1, EBUILD_TYPE_Institute, player);
    step(6);
    EXPECT_EQ(build(1).getAttrID(), 3000);
    EXPECT_EQ(battle.getInstituteNum(player), 1);
    // Nobody can exchange a building for creeps, so it is still an institute when the time of an
    // exchange has passed.
    exchange(1, EBUILD_TYPE_Creeps, player);
    step(6);
    EXPECT_EQ(build(1).getBuildType(), EBUILD_TYPE_Institute);

    // It is captured in the frame in which the exchange ends.
    exchange(1, EBUILD_TYPE_Turret, player);
    step();
    Listener end({MSG_BUILD_CHANGE_OK});
    end.react = [this](GameMessage*) { EXPECT_EQ(build(1).getCamp(), computer); };
    while (build(1).getChangeType() == EBUILD_TYPE_Turret && end.received.empty()) {
        // One and a half frames lie midway between one frame and two, so small errors of rounding
        // can't make the loop miss the last frame or take the one before for it.
        const bool isLast = countdowns().getTimeLeft("change_1") < 1.5f * engine::frameInterval;
        // The 999 soldiers take the building in the frame in which its countdown ends. The
        // exchange was the old owner's, so the new one must get the institute as it was.
        if (isLast) postMessage(MSG_FIGHT, computer, player, 999, 1, 2, 0, 1);
        step();
    }
    step();
    EXPECT_EQ(build(1).getCamp(), computer);
    EXPECT_EQ(build(1).getBuildType(), EBUILD_TYPE_Institute);
}

// Its picture answers a new level with the sound of an upgrade.
TEST_F(Buildings, ReportALevelOnlyWhenItIsANewOne) {
    putUp({{.key = 1, .camp = player, .people = 9}, {.key = 2, .camp = computer}});
    // The cases run one after the other in the same battle. A new owner or a new kind at level 1
    // leaves the level as it was, so just the step to level 2 may be reported.
    const std::vector<std::pair<std::function<void()>, bool>> cases = {
        {[&] { camp(player).occupyBuild(&build(2), true); }, false},
        {[&] { battle.doChangeBuildType(1, EBUILD_TYPE_Turret); }, false},
        {[&] { build(1).s2cLevel(2); }, true},
    };
    for (const auto& [change, isNew] : cases) {
        // The marks of the earlier cases would otherwise still be there and count for this one.
        for (const int key : {1, 2}) build(key).clearDirtyTag();
        change();
        EXPECT_EQ(build(1).getIsDirty(EBUILD_DIRTY_Level) || build(2).getIsDirty(EBUILD_DIRTY_Level), isNew);
    }
}

// A table may say anything.
TEST_F(Buildings, BreedNoBillions) {
    table("BuildAttr.csv", "1001,0,0,1,4000000000,50,0,0,0,5,2.9,0,0,0\n");
    putUp({{.key = 1, .camp = player, .people = 7},
           {.key = 2, .camp = player, .people = 7},
           {.key = 3, .camp = computer}});
    // 4000000000 doesn't fit into a signed 32-bit number. The camp's limit is cut to 2000000, also
    // with two such barracks, and has to stay positive, or breeding would stop.
    EXPECT_EQ(camp(player).getUnitContent(), 2000000);
    step(2);
    EXPECT_GT(build(1).getOwnPeople(), 7);
}

TEST_F(Buildings, TakeOverOnlyWhatTheyCanBeFromAnotherDevice) {
    // The first four values are what the snapshot says, the last two what the building must be
    // afterwards.
    struct Snapshot {
        int key, level, type, people;
        int attr, left;
    };
    // The rows build on each other. The second makes a turret, so the third, with a kind and a
    // level that can't be, still finds 2002, and the unknown kind 77 changes just the level.
    // Numbers of soldiers are held between 0 and 1000000. Building 3 takes the number but remains
    // creeps.
    const std::vector<Snapshot> cases = {
        {1, 2, EBUILD_TYPE_Barracks, 7, 1002, 7},           {1, 2, EBUILD_TYPE_Turret, -4, 2002, 0},
        {1, 9, EBUILD_TYPE_Creeps, INT_MAX, 2002, 1000000}, {1, 1, 77, INT_MIN, 2001, 0},
        {1, 3, EBUILD_TYPE_Institute, 5, 3000, 5},          {3, 1, EBUILD_TYPE_Barracks, 5, 4001, 5},
    };
    putUp({{.key = 1, .camp = player, .people = 3},
           {.key = 2, .camp = computer},
           {.key = 3, .attr = 4001, .camp = ECAMP_TYPE_Creeps, .people = 9}});
    for (const Snapshot& shot : cases) {
        battle.s2cUpdateBuild(shot.level, shot.key, static_cast<eBulidType>(shot.type),
                              build(shot.key).getCamp(), shot.people, {}, false);
        const BaseBuild& building = build(shot.key);
        EXPECT_EQ(building.getAttrID(), shot.attr) << shot.people;
        EXPECT_EQ(building.getOwnPeople(), shot.left) << shot.people;
    }
    // It still fights as creeps after the snapshot called it a barracks: 5 - 3 = 2.
    postMessage(MSG_FIGHT, 1, 9, 3, 3, 1, 0, 1);  // still creeps
    step();
    EXPECT_EQ(build(3).getOwnPeople(), 2);
}

// Another device has heard of an exchange or an upgrade, and this one hasn't, or only later.
TEST_F(Buildings, ActAsWhatASnapshotMakesThem) {
    table("BuildAttr.csv",
          "1001,0,0,1,10,50,0,0,0,5,2,0,0,0\n"
          "1002,0,0,1,20,50,0,0,0,5,2,0,0,0\n"
          "2001,0,0,0,5,50,0,100,1,1,1,0,0,0\n");
    putUp({{.key = 1, .camp = player},
           {.key = 2, .attr = 2001, .camp = player},
           {.key = 3, .camp = player, .people = 5},
           {.key = 4, .camp = player, .people = 5}});
    const auto snapshot = [this](int level, int key, eBulidType type) {
        battle.s2cUpdateBuild(level, key, type, player, 4, {}, false);
    };
    UserObj& user = *Singleton<UserObj>::Get();
    user.setProp(7, 2, false);
    Singleton<PropsControl>::Get()->setProp(7, true);
    // These two orders are running when the snapshots come, one for an exchange and one for an
    // upgrade.
    postMessage(MSG_BUILD_CHANGE, 3, EBUILD_TYPE_Turret, player);
    upgrade(4);
    step();
    Listener shots({MSG_BUILD_ATTACT});
    snapshot(1, 1, EBUILD_TYPE_Turret);
    snapshot(1, 2, EBUILD_TYPE_Barracks);
    snapshot(1, 3, EBUILD_TYPE_Turret);
    // The other device has already finished this upgrade, so building 4 has level 2 without
    // waiting for its own.
    snapshot(2, 4, EBUILD_TYPE_Barracks);
    step(3.1f);
    // The three shots are those of building 1. If the snapshot had made a turret of building 3
    // too, there would be more. Building 2 breeds instead of shooting, 4 + 3 = 7.
    EXPECT_EQ(shots.received.size(), 3u);
    EXPECT_EQ(build(2).getOwnPeople(), 7);
    EXPECT_EQ(build(3).getBuildType(), EBUILD_TYPE_Barracks) << "its own exchange goes on";
    EXPECT_EQ(user.getProp(7), 2);
    EXPECT_EQ(build(4).getLevel(), 2u);
    step(2);
    EXPECT_EQ(build(3).getBuildType(), EBUILD_TYPE_Turret);
    // The prop is used up when the exchange is completed, not when it is ordered: there were still
    // 2 while it was running.
    EXPECT_EQ(user.getProp(7), 1);
}

TEST_F(Buildings, ChangeOwnerBySnapshotWhenNobodyIsOnTheWay) {
    putUp({{.key = 1, .camp = player, .people = 5}, {.key = 2, .camp = computer, .people = 3}});
    const auto snapshot = [this](const std::set<int>& formations) {
        battle.s2cUpdateBuild(1, 1, EBUILD_TYPE_Barracks, computer, 8, formations, false);
    };
    // Formation 5 is on its way to the building here, and the snapshot knows nothing of it. The
    // two devices see different moments, so the owner stays.
    build(1).insertComeInFormationId(5);
    snapshot({});
    EXPECT_EQ(build(1).getCamp(), player);
    build(1).removeComeInFormationId(5);
    upgrade(1);
    step();
    ASSERT_TRUE(build(1).isCurUpgrade());
    snapshot({});  // from before the upgrade
    step(1);
    // The snapshot names a formation that this device doesn't know, so the change of owner is put
    // off at first. It can't be put off for ever, or the devices would never agree again.
    for (int i = 0; i < 4; ++i) snapshot({6});  // the fourth time we believe in it
    EXPECT_EQ(build(1).getCamp(), player);
    snapshot({6});
    EXPECT_EQ(build(1).getCamp(), computer);
    EXPECT_FALSE(build(1).isCurUpgrade()) << "it was the other owner's";
    // 3 soldiers and one that was bred in building 2, and the 8 of the snapshot.
    EXPECT_EQ(camp(computer).getCampCurProduct(), 12);  // it has bred one
    EXPECT_FALSE(camp(player).isHasBuild());
    for (const eCampType owner : {player, computer}) {  // several at once, after a silence of the line
        // No frame passes between these two, so a change of owner has to be complete when the call
        // returns.
        battle.s2cUpdateBuild(1, 1, EBUILD_TYPE_Barracks, owner, 8, {6}, false);
        EXPECT_EQ(build(1).getCamp(), owner);
    }

    battle.changeToNeutral(computer);
    EXPECT_EQ(camp(neutral).getBuildList().size(), 2u);
    EXPECT_EQ(camp(computer).getAllUnit(), 0);
}

// On a slow line it shows a building as it was. But one where something happens all the time mustn't stay
// wrong for ever.
TEST_F(Buildings, KeepWhatIsNewsToASnapshot) {
    // Turrets don't breed, so in those buildings the number of soldiers changes through the tested
    // event and not by itself.
    putUp({{.key = 1, .attr = 2001, .camp = player, .people = 20},
           {.key = 2, .attr = 2001, .camp = neutral, .people = 3},
           {.key = 3, .attr = 2001, .camp = player, .people = 5},
           {.key = 4, .attr = 4001, .camp = ECAMP_TYPE_Creeps, .people = 5},
           {.key = 5, .attr = 2001, .camp = computer, .people = 5},
           {.key = 6, .attr = 4001, .camp = ECAMP_TYPE_Creeps, .people = 5}});
    build(6).s2cNum(0);  // beaten before
    // The values are copied, so the state before a change can still be compared and sent after it.
    const auto look = [this](int key) {
        return std::tuple(build(key).getCamp(), build(key).getBuildType(), build(key).getOwnPeople());
    };
    const std::vector<std::pair<int, std::function<void()>>> changes = {
        {1, [] { postMessage(MSG_FULL_PEOPEL, 1, player); }},
        {2, [] { postMessage(MSG_FIGHT, player, neutral, 9, 2, 1, 0, 1); }},
        {3, [this] { battle.doChangeBuildType(3, EBUILD_TYPE_Barracks); }},
        {4, [] { postMessage(MSG_FIGHT, player, ECAMP_TYPE_Creeps, 9, 4, 1, 0, 1); }},
        {5, [this] { battle.changeToNeutral(computer); }},
        {6,
         [this] {
             dynamic_cast<CreepsBuild&>(build(6)).doOpen(Singleton<TableManager>::Get()->getCreeps(5));
         }},
    };
    for (const auto& [key, change] : changes) {
        SCOPED_TRACE(key);
        const auto before = look(key);
        change();
        step();
        const auto after = look(key);
        EXPECT_NE(after, before);
        // The same old state is offered four times. What has happened here outweighs it three
        // times, and the fourth time it is accepted, so a building that is really wrong gets
        // corrected in the end.
        for (const auto& expected : {after, after, after, before}) {
            const auto& [camp, type, people] = before;
            battle.s2cUpdateBuild(1, key, type, camp, people, {}, false);
            EXPECT_EQ(look(key), expected);
        }
    }
}

// The noise is counted in frames of the battle, also for a building that has just been hidden.
TEST_F(Buildings, AreQuietAfterAFightAndDuringAPause) {
    // SDL reads this variable when it opens the audio, so it must be set before the first sound.
    // The dummy driver needs no sound device.
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    table("Music.csv", "-195,fight,0,0,0,1,fight.wav\n");
    // The length of 44 is given because the header contains zero bytes, where a string made from
    // the literal alone would end.
    resource("fight.wav",
             std::string(
                 "RIFF\x24\x7d\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x40\x1f\0\0\x40\x1f\0\0\1\0\x08\0data\0\x7d\0\0",
                 44) +
                 std::string(32000, '\x80'));
    putUp({{.key = 1, .camp = player, .people = 20}, {.key = 3, .camp = computer, .people = 10}});
    const auto fight = [this] {
        postMessage(MSG_FIGHT, player, computer, 1, 3, 1, 0, 42);
        step();
        // Mix_Playing(-1) counts the channels that are playing. The comparison expects exactly one
        // while the game runs and none while it is paused.
        EXPECT_EQ(Mix_Playing(-1), game.getGameIng());
    };
    fight();
    build(3).setVisible(false);
    step(1.1f);
    EXPECT_EQ(Mix_Playing(-1), 0);
    fight();
    battle.setCurPause(true);
    // No frame has passed since the call, so the pause itself must silence the noise and can't
    // leave that to the next update.
    EXPECT_EQ(Mix_Playing(-1), 0);
    fight();
    game.setGameIng(false);
    EXPECT_EQ(Mix_Playing(-1), 0);
    fight();  // a row that arrives in the same frame
}

TEST_F(Buildings, OfCreepsSendTheirConquerorsHome) {
    // The home of the soldiers has a breeding time of 0, so its 20 change only when somebody
    // arrives.
    putUp({{.key = 1, .attr = 1003, .camp = player, .people = 20},
           {.key = 3, .attr = 4001, .camp = ECAMP_TYPE_Creeps, .people = 10}});
    auto& creeps = dynamic_cast<CreepsBuild&>(build(3));
    EXPECT_FALSE(creeps.isEnable());
    ASSERT_TRUE(creeps.doOpen(Singleton<TableManager>::Get()->getCreeps(5)));
    EXPECT_EQ(creeps.getExpress(), 11);
    creeps.recordOnWayFormation(42, player, 1);
    const auto arrive = [](int soldiers) { postMessage(MSG_FIGHT, 1, 9, soldiers, 3, 1, 0, 42); };

    Listener story({MSG_BUFF, MSG_BUILD_DESTROY});
    // 11 soldiers beat the 10 creeps but don't conquer the place. It stays empty, nothing is told,
    // and after 20 seconds the 10 are back.
    arrive(11);
    step();
    EXPECT_EQ(creeps.getOwnPeople(), 0);
    step(19);
    EXPECT_EQ(creeps.getOwnPeople(), 0);
    step(1.1f);
    EXPECT_EQ(creeps.getOwnPeople(), 10);
    EXPECT_THAT(story.received, testing::IsEmpty());

    // One more than getExpress() is enough to conquer it. 12 - 10 leaves 2, who fly back to
    // building 1, where they arrive later and make 22 of the 20.
    arrive(12);
    step(0.4f);
    EXPECT_THAT(story.received, testing::ElementsAre(MSG_BUFF, MSG_BUILD_DESTROY));
    EXPECT_EQ(creeps.getCamp(), ECAMP_TYPE_Creeps);
    EXPECT_TRUE(creeps.isVisible());
    EXPECT_EQ(build(1).getOwnPeople(), 20);  // they are in the air
    step(0.3f);
    EXPECT_EQ(build(1).getOwnPeople(), 22);
    // The creeps stay visible until the formation that beat them is reported as over.
    postMessage(MSG_FORMATION_OVER, 42, 1, 9, 1, 3, 0);
    step();
    EXPECT_FALSE(creeps.isVisible());
}

TEST(Mood, FollowsTheSoldiersThatAreLeft) {
    struct Step {
        eCampType camp;
        int people;
        eActionStatus mood;
    };
    // The mood depends on what came before, so the order of the rows matters: 10 soldiers of the
    // player are Calm in the first row and Loss in the fourth.
    const std::vector<Step> steps = {
        {player, 10, EACTION_STATUS_Calm},    {computer, 10, EACTION_STATUS_Alarmed},
        {player, 12, EACTION_STATUS_Alarmed}, {player, 10, EACTION_STATUS_Loss},
        {player, 5, EACTION_STATUS_Loss},     {computer, 4, EACTION_STATUS_HeavyLoss},
        {player, 5, EACTION_STATUS_Loss},     {player, 11, EACTION_STATUS_Calm},
    };
    const auto mood = ActionStatus::create(player, 1);
    mood->update(20, player);
    for (const Step& step : steps) {
        mood->change(step.camp, step.people);
        EXPECT_EQ(mood->getCurStatus(), step.mood) << step.people;
    }
}

TEST(Mood, CalmsDownAfterSixPeriods) {
    engine::Clock::takeOver(1000);
    // The shared countdowns must take on the new time before the mood starts one, or it would
    // begin at the time of an earlier test.
    countdowns().update();
    const auto mood = ActionStatus::create(player, 1);
    mood->update(20, player);
    mood->change(computer, 20);
    int seconds = 0;
    do {
        // The mood is asked before the second passes, so round n sees n - 1 seconds. Six periods
        // of 3 seconds are thus noticed in round 19. The limit of 100 ends the loop if the mood
        // doesn't calm down.
        mood->update(8, player);
        engine::Clock::advance(1);
        countdowns().update();
        ++seconds;
    } while (mood->getCurStatus() != EACTION_STATUS_Calm && seconds < 100);
    EXPECT_EQ(seconds, 6 * 3 + 1);

    mood->change(computer, 20);
    mood->update(3, computer);  // taken: a new beginning
    EXPECT_EQ(mood->getCurStatus(), EACTION_STATUS_Calm);
}

}  // namespace
