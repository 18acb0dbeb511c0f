// The tables that the game is played with: what one row names exists in the other tables.

#include <SDL_mixer.h>
#include <gmock/gmock.h>
#include <stdlib.h>

#include <algorithm>
#include <filesystem>
#include <set>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "game/app/HelperFunc.h"
#include "game/app/splitStr.h"
#include "game/basic/SoundManager.h"
#include "game/battle/eBuffType.h"
#include "game/table/TableManager.h"

namespace {

// The constructor runs anew for each test, so every test reads the tables again and starts from
// the same rows. The root is set first because the loads after it take their files from there.
class Resources : public testing::Test {
protected:
    Resources() {
        engine::Files::setResourceRoot(RESOURCES "/");
        tables.loadErrorCodeTables();
        tables.loadAllTablesNow();
    }
    TableManager tables;
};

TEST_F(Resources, EveryTableHasRows) {
    EXPECT_TRUE(tables.getErrorCodeByID(3002));
    EXPECT_EQ(tables.getPlatformName(1), "desktop");
    EXPECT_TRUE(tables.getInsistuteAddAttr(1));
    EXPECT_TRUE(tables.getActLogin(7));
    EXPECT_TRUE(tables.getPowerBuy(50));
    EXPECT_TRUE(tables.getPvpChat(101));
    EXPECT_TRUE(tables.getMoraleDefenceDataByRange(100));
    EXPECT_TRUE(tables.getAchievePointAwardById(1));
    EXPECT_GE(tables.getDayTaskList().size(), 7u);
    EXPECT_EQ(tables.getPvpChatMap().size(), 5u);  // four buttons and the fixed phrases
    // The number returned here must itself be the id of a row, as it is when ids run from 1
    // without a gap.
    EXPECT_EQ(tables.getWinnerData(tables.getWinnerDataNum())->getID(), tables.getWinnerDataNum());
    EXPECT_FALSE(tables.getNoticeDataVec().empty());
    EXPECT_FALSE(tables.getGuideDataVec().empty());
}

// The last column tells whether a row was read to its end: a blank or a comma inside a cell shifts it.
TEST_F(Resources, NoCellIsCutOff) {
    for (const auto& [id, level] : tables.getCheckPoint()) EXPECT_FALSE(level->desc.empty()) << id;
    for (const auto& [id, prop] : tables.getPropInfoList()) EXPECT_FALSE(prop->useHint.empty()) << id;
    for (const auto& [id, pack] : tables.getItemBuyList()) EXPECT_FALSE(pack->desc.empty()) << id;
    for (const auto& [id, mission] : tables.getDayTaskList()) EXPECT_FALSE(mission->getDesc().empty()) << id;
    for (const GuideData* step : tables.getGuideDataVec())
        EXPECT_EQ(step->getEnableFocus(), 1) << step->getID();
    for (const auto& file : std::filesystem::directory_iterator(RESOURCES)) {
        if (file.path().extension() != ".csv") continue;
        const std::string text = engine::Files::read(file.path());
        const size_t names = text.find('\n');
        // rfind with position 0 tests for a prefix. A file that opens with just these two names
        // has one header line; the others have a second one, so their data starts at index 2.
        const bool oneHeader = text.rfind("id,name\n", 0) == 0 || text.rfind("id,path\n", 0) == 0;
        const auto columns = std::count(text.begin(), text.begin() + names, ',');
        const std::vector<std::string> lines = splitStr(text, "\n");
        // Runs from the first data row and stops before the last piece of the split. Adding 1 on
        // the left, not subtracting it from the unsigned size, keeps the comparison right for an
        // empty list too.
        for (size_t line = oneHeader ? 1 : 2; line + 1 < lines.size(); ++line) {
            EXPECT_EQ(std::count(lines[line].begin(), lines[line].end(), ','), columns)
                << file << lines[line];
            // Reading a string stops at white space, so a blank would push the rest of the cell
            // into the next field. The split is at line feeds alone, so a file with CRLF line ends
            // would leave a carriage return on each row.
            EXPECT_EQ(lines[line].find_first_of(" \t\r"), std::string::npos) << file << lines[line];
        }
    }
}

TEST_F(Resources, LevelsNameWhatExists) {
    std::set<int> winRules;
    int totalStars = 0;
    for (const auto& [id, level] : tables.getCheckPoint()) {
        // Maps with this prefix are held to three valid props and then leave the loop body: their
        // rules, predecessors and stars take no part in the checks below.
        const bool match = level->mapName.rfind("pvp_", 0) == 0;
        // The text for a check type has an id 100 above it: type 3 needs text 103.
        EXPECT_FALSE(tables.getText(level->checkType + 100).empty()) << id;
        EXPECT_TRUE(tables.getMusicInfoByID(level->id)) << id;
        EXPECT_TRUE(level->giftId == 0 || tables.getGiftAward(level->giftId)) << id;
        if (match) {
            for (const unsigned slot : {level->propSlot1, level->propSlot2, level->propSlot3}) {
                EXPECT_TRUE(tables.getPropInfoById(slot)) << id;
            }
            continue;
        }
        winRules.insert(level->checkType);
        EXPECT_TRUE(id == 1010 || tables.getCheckPointByID(level->preCheckPoint)) << id;
        // The sum covers just the levels that came earlier in the loop, so it is raised after this
        // check. If those give 6 stars together, a level that asks for 7 fails.
        EXPECT_LE(static_cast<int>(level->needStars), totalStars) << id;  // can be reached
        totalStars += level->getStarCount();
        for (const std::string& star : {level->star1, level->star2, level->star3}) {
            // A star of 0 is no condition. Otherwise atoi reads up to the first character that is
            // no digit, so 2#1 gives 2 and needs text 202.
            EXPECT_TRUE(star == "0" || tables.getTextHelperByID(200 + std::atoi(star.c_str()))) << id;
        }
    }
    EXPECT_THAT(winRules, testing::IsSupersetOf({1, 2, 3, 4, 5}));
    for (const char* map : {"pvp_1_1", "pvp_2_1", "pvp_4_1"}) {
        EXPECT_TRUE(tables.getMapCPoint(map[4] - '0', map[6] - '0')) << map;
    }
}

TEST_F(Resources, BuildingsNameWhatExists) {
    struct AllBuildings : BuildInsTable {
        using BuildInsTable::list;
    } buildings;
    buildings.init();
    for (const auto& [id, building] : buildings.list()) {
        EXPECT_TRUE(tables.getBuildAttr(building->attrId)) << id;
        EXPECT_TRUE(tables.getCheckPointByID(building->gateId)) << id;
        for (const int rule : HelperFunc::tokenize_2int(building->aiList, "+")) {
            EXPECT_TRUE(rule == 0 || tables.getStateActionByID(rule)) << id;
        }
        // Integer division leaves the thousands: 4001 gives 4 and goes on to the creeps, 3001
        // gives 3 and is done.
        if (building->attrId / 1000 != 4) continue;
        const CreepsPoint* point = tables.getCreepsPoint(building->creepsPointId);
        ASSERT_TRUE(point) << id;
        for (const int creeps : point->getCreepsList()) {
            // ASSERT ends the test here, where EXPECT would go on and dereference a null pointer
            // in the next line.
            ASSERT_TRUE(tables.getCreeps(creeps)) << id;
            const BuffData* buff = tables.getBuffDataByID(tables.getCreeps(creeps)->getBuffId());
            ASSERT_TRUE(buff) << creeps;
            EXPECT_NE(buff->type, EBUFF_TYPE_FillPeople) << "would fill buildings again and again";
            EXPECT_EQ(buff->rate, 0) << "would replace the shares of others, not add to them";
        }
    }
    // Upgrades, captures and exchanges lead to these.
    for (const int attr : {1001, 1002, 1003, 1004, 1005, 2001, 2002, 2003, 2004, 2005, 3000, 3001, 4001}) {
        EXPECT_TRUE(tables.getBuildAttr(attr));
    }
    for (const int morale : {30, 60, 90, 100}) {
        // A band includes its lower end but not its upper one, so a morale of 60 belongs to a band
        // that starts at 60, not to one that ends there.
        for (const MoraleBuffData* band : tables.getMoraleBuffDataVecByRange(morale)) {
            const BuffData* buff = tables.getBuffDataByID(band->getBuffID());
            ASSERT_TRUE(buff) << morale;
            EXPECT_EQ(buff->rate, 0) << "would replace the shares of others, not add to them";
        }
    }
    EXPECT_TRUE(tables.getBuffDataByID(1020));  // ends the buffs of morale
}

// A longer play time is silence, a shorter one cuts the tune off.
TEST_F(Resources, TracksPlayForTheirLength) {
    struct AllSounds : MusicTable {
        using MusicTable::list;
    } sounds;
    ASSERT_TRUE(sounds.init());
    // Has to come before the audio is opened, because SDL picks its driver then. The dummy driver
    // lets the test run on a machine without a sound device.
    setenv("SDL_AUDIODRIVER", "dummy", true);
    ASSERT_EQ(Mix_OpenAudio(22050, AUDIO_S16SYS, 1, 1024), 0);
    for (const auto& [id, track] : sounds.list()) {
        if (track->id < MUSIC_WORLD) continue;  // an effect
        Mix_Music* music = Mix_LoadMUS(engine::Files::fullPath(track->fileName).c_str());
        EXPECT_NEAR(Mix_MusicDuration(music), track->playTime, 0.1) << track->fileName;
        Mix_FreeMusic(music);
    }
    Mix_CloseAudio();
}

TEST_F(Resources, RewardsAndPacksNameWhatExists) {
    int points = 0;
    for (const int kind : {ACHIEVE_CheckPoint, ACHIEVE_Star, ACHIEVE_AddUp}) {
        for (int place = 0; place < tables.getAchievementAwardCount(kind); ++place) {
            points += tables.getAchievementAwardByID(kind, place)->point;
        }
    }
    // A set, so that a gift given in several places is checked once.
    std::set<int> gifts;
    // Asks for levels from 1 upwards until one has no award, so the ids are expected to run on
    // without a gap.
    for (int level = 1; const AchievePointAward* award = tables.getAchievePointAwardById(level); ++level) {
        gifts.insert(award->giftId);
        EXPECT_LE(award->needPoint, points) << "more than all achievements give";
    }
    for (int day = 1; day <= 7; ++day) {
        gifts.insert({tables.getActLogin(day)->newbieGiftId, tables.getActLogin(day)->giftId});
    }
    for (const auto& [id, row] : tables.getRechargeList()) gifts.insert(row->getReward());
    // This lookup considers the row with the lowest id alone, so that row must have type 1.
    gifts.insert(tables.getNewPlayGiftDataByType(1)->giftId);
    for (const int id : gifts) {
        const GiftAward* gift = tables.getGiftAward(id);
        ASSERT_TRUE(gift) << id;
        EXPECT_TRUE(gift->diamond || gift->pvePower || gift->pvpPower || !gift->items.empty()) << id;
        for (const auto& [prop, count] : gift->items) EXPECT_TRUE(tables.getPropInfoById(prop)) << id;
    }
    for (const auto& [id, pack] : tables.getItemBuyList())
        EXPECT_TRUE(tables.getPropInfoById(pack->propId)) << id;
    std::set<int> types;
    for (const auto& [id, prop] : tables.getPropInfoList()) {
        EXPECT_TRUE(types.insert(prop->type).second)
            << id << ": wait and cost go to the first prop of a type";
    }
    EXPECT_THAT(types, testing::IsSupersetOf({1, 2, 3, 4, 5, 6, 7}));
    for (const int prop : {7, 10001}) EXPECT_TRUE(tables.getPropInfoById(prop));
    EXPECT_GE(tables.getShopList().size(), 6u);
}

}  // namespace
