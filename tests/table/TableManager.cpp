/*
 * Runs the table manager on small tables that the tests write themselves, and checks how it loads
 * and replaces tables and what its lookups answer. Tests that need rows write the files first and
 * then load them, either at once or frame by frame through the scheduler. The fixture keeps the
 * last logged line, so a failed lookup can be checked by its message as well as its result.
 */
#include "game/table/TableManager.h"

#include "app/TestGame.h"
#include "engine/core/Log.h"
#include "engine/stage/Scheduler.h"
#include "game/basic/SoundManager.h"
#include "game/user/UserObj.h"

namespace {

class TableManagerTest : public TestGame {
protected:
    TableManagerTest() {
        engine::setLogListener([this](const std::string& line) { lastLine = line; });
    }
    // The listener holds a pointer to this fixture, so it must be gone before the fixture is.
    ~TableManagerTest() override { engine::setLogListener(nullptr); }

    void file(const std::string& name, const std::string& rows) { resource(name, "names\nremarks\n" + rows); }

    std::string lastLine;
    TableManager tables;
};

TEST_F(TableManagerTest, LoadsOneTablePerFrame) {
    file("BuildAttr.csv", "1001\n");
    file("PayLimit.csv", "1,0,10,100\n");
    tables.loadAllTables();
    EXPECT_EQ(tables.getLoadState(), TableManager::notStarted);
    EXPECT_EQ(tables.getBuildAttr(1001), nullptr);
    EXPECT_EQ(lastLine, "[error] TableManager::getBuildAttr not find build:1001!");

    // BuildAttr is there after step 1, PayLimit only after step 30. The state is still loading
    // then and turns to loaded in step 31, so a change in the number of tables changes this count.
    for (int frame = 1; frame <= 30; ++frame) {
        EXPECT_EQ(tables.getPayLimit(), nullptr);  // the last one
        engine::Scheduler::get().step(0);
        EXPECT_EQ(tables.getLoadState(), TableManager::loading);
        EXPECT_NE(tables.getBuildAttr(1001), nullptr);
    }
    EXPECT_NE(tables.getPayLimit(), nullptr);
    engine::Scheduler::get().step(0);
    EXPECT_EQ(tables.getLoadState(), TableManager::loaded);
    // If the loading were still scheduled, the next step would change this state again.
    tables.setLoadState(TableManager::notStarted);
    engine::Scheduler::get().step(0);
    EXPECT_EQ(tables.getLoadState(), TableManager::notStarted);  // it no longer runs
}

// Callers may hold a pointer to a row across a reload, so the old rows must outlive the table they
// came from.
TEST_F(TableManagerTest, KeepsTheRowsOfAReplacedTable) {
    EXPECT_TRUE(tables.getGuideDataVec().empty());
    file("Guide.csv", "1,2,3\n");
    tables.loadGuideTable();
    const GuideData* step = tables.getGuideDataVec().at(0);
    file("Guide.csv", "9,2,3\n");
    tables.loadGuideTable();
    EXPECT_EQ(tables.getGuideDataVec().at(0)->getID(), 9);
    EXPECT_EQ(step->getID(), 1);
}

TEST_F(TableManagerTest, KnowsTheTrackOfTheUpdateWhileItLoads) {
    file("Music.csv", "-96,x\n");
    tables.loadErrorCodeTables();
    EXPECT_TRUE(tables.getMusicInfoByID(MUSIC_UPDATE));
    tables.loadAllTables();
    EXPECT_TRUE(tables.getMusicInfoByID(MUSIC_UPDATE)) << "until its table is read anew";
}

TEST_F(TableManagerTest, OpensTheLevelsAfterAResult) {
    const auto level = [](int id, int before, int stars, const char* star2) {
        return std::to_string(id) + ",n,1,1,1#9," + star2 + ",3#1,0,0,0,0,0,0,0,bg,m" + std::to_string(id) +
               "," + std::to_string(before) + "," + std::to_string(stars) + "\n";
    };
    file("CheckPoint.csv",
         level(1010, 0, 0, "0") + level(1011, 1000, 0, "2#1") + level(1012, 1000, 4, "2#1") +
             level(1013, 1020, 3, "2#1") + level(1020, 1010, 3, "2#1") + level(1030, 1010, 4, "2#1") +
             level(1040, 1000, 0, "2#1") + level(2000, 1010, 1, "2#1") + level(2010, 2000, 1, "2#1"));
    tables.loadAllTablesNow();
    Singleton<UserObj>::Get()->setMaxOpenCheckPoint(1020);
    // A level opens when its stars are reached and its predecessor is the level just played, as
    // for 1020 and 2000. Those with predecessor 1000 open after either level, like 1011, but 1040
    // stays out: it lies beyond the highest open level, 1020.
    EXPECT_EQ(tables.getNextCheckPoints(1010, 3), (std::vector{1011, 1020, 2000}));
    EXPECT_EQ(tables.getNextCheckPoints(1020, 9), (std::vector{1011, 1012, 1013}));

    // One of the three stars of 1010 is 0 and doesn't count.
    EXPECT_EQ(tables.getCheckPointStars(1010), 2);
    EXPECT_EQ(tables.getCheckPointStars(9999), 0);
    // World 2 holds the levels 2000 and 2010, with three stars each.
    EXPECT_EQ(tables.getWolrdAllStar(2), 6);
}

TEST_F(TableManagerTest, FindsAPropByItsType) {
    file("PropAttr.csv", "9,4\n3,4\n5,1\n");
    tables.loadAllTablesNow();
    // Both 9 and 3 have type 4; the lower id wins, although its row comes later.
    EXPECT_EQ(tables.getPropIdByType(4), 3);
    EXPECT_EQ(tables.getPropIdByType(2), -1);
    EXPECT_EQ(lastLine, "[error] TableManager::getPropIdByType can't find this type :2!");
}

TEST_F(TableManagerTest, NamesTheAnimationsOfCampsAndLooks) {
    EXPECT_EQ(tables.getAnimationNameByCamp(5), "pvp_fla_baozi");
    EXPECT_EQ(tables.getAnimationNameByCamp(10), "");
    EXPECT_EQ(tables.getAnimationNameByCamp(12), "fla_zongzi");
    EXPECT_EQ(tables.getFlagNameByCamp(0), "fla_QiZhiShengJi");
    EXPECT_EQ(tables.getFlagNameByCamp(8), "fla_QiZhiShengJiHuang");
    EXPECT_EQ(tables.getAnimationNameByExpress(14), "fla_xiami");
    EXPECT_EQ(tables.getAnimationNameByExpress(15), "");
}

}  // namespace
