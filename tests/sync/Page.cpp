/*
 * Checks the page on which the record of the device meets the copy of the server. meet() starts
 * the device with one save, gives the server another, logs in, opens the page and steps until it
 * leads on to the world map; the tests then compare the player with what the server holds. Other
 * tests make the answer slow, silent, large or broken, or take the player elsewhere before it
 * comes. The player, the sync control and the list of opened pages last through a whole test, so
 * each round resets them before it opens the page.
 */
#include <gmock/gmock.h>

#include "SaveData.pb.h"
#include "SyncData.pb.h"
#include "engine/core/Random.h"
#include "game/basic/postMessage.h"
#include "game/basic/ui/GenerlDialog.h"
#include "game/user/StoreFile.h"
#include "game/user/SyncPage.h"
#include "login/OnlineGame.h"

using namespace std::string_view_literals;
using testing::Contains;
using testing::Not;

namespace {

struct Save {
    unsigned version;  // 0: a record without one
    int diamonds;
    int highestLevel;
};

pelko::UserData recordOf(const Save& save) {
    pelko::UserData record;
    // Version 0 leaves the field out, as in a record that breaks off before it.
    if (save.version) record.set_version(save.version);
    record.set_gold(static_cast<uint32_t>(save.diamonds));
    record.set_maxopencheckpoint(static_cast<uint32_t>(save.highestLevel));
    record.mutable_re_energy()->set_limit(50);
    record.mutable_re_power()->set_limit(50);
    pelko::CheckPtSaveData& level = *record.add_checkpoint();
    level.set_id(static_cast<uint32_t>(save.highestLevel));
    level.set_pass(1);
    level.set_stars(0);
    pelko::LoginData& login = *record.mutable_logindata();  // has been at a server
    login.set_lastservertime(1);
    login.set_gameservername("gamed0");
    login.set_loginserverdir("");
    return record;
}

class DownloadPage : public OnlineGame {
protected:
    // The flag turns true when the page's work is done, so a test that waits for it has to begin
    // with false.
    DownloadPage() { control().setSyncSaveDataOver(false); }

    // A device with this save, or none, starts and asks a server that has that copy.
    void meet(const std::string& save, const std::string& copy) {
        // The old line goes first, so that the save is exchanged while nobody is logged in. The
        // control is set up again only after the player has been read from the new file.
        net().DisConnect();
        startWith(save);
        player().setGameServerDir("");
        player().setOpenID("me");
        control().init();
        control().setSyncSaveDataOver(false);
        server.setPlayer({1001, "me", "", copy});
        // Counted before the login, because the server keeps its count through all rounds and only
        // a new request may end the wait below.
        const int told = server.count(pelko::CMD_SYCPLAYERINFO);
        enter();
        open();
        ASSERT_TRUE(stepUntil([this] { return isOver(); }));
        // It goes out behind the upload, if there is one.
        ASSERT_TRUE(await([=, this] { return server.count(pelko::CMD_SYCPLAYERINFO) > told; }));
    }
    static void startWith(const std::string& save) {
        // The old file is always removed, so an empty save means a device without any.
        std::filesystem::remove(StoreFile::path("userdata.db"));
        if (!save.empty()) std::ofstream(StoreFile::path("userdata.db"), std::ios::binary) << save;
        player().initPlayerData();
        player().initUserObj();
    }
    pelko::UserData copyOfServer() const {
        pelko::UserData record;
        EXPECT_TRUE(record.ParseFromString(server.player(1001).record));
        return record;
    }

    void open() {
        // Without this isOver() would find the world map of an earlier round and end the wait at
        // once.
        opened.clear();
        navigator().setCurrentUIType(PAGE_NONE);
        navigator().gotoFunction(PAGE_SYNC);
        step();
    }
    bool isOver() const { return std::find(opened.begin(), opened.end(), PAGE_SELECT_WORLD) != opened.end(); }
    static bool hasFailed() { return part("GetDataFiledDialog")->isVisible(); }
    // The tests look at parts and tap them between steps, so they rely on Create() handing out the
    // page that is already open.
    static engine::Node* part(const char* name) {
        return GameScene::Create("SyncPage.csb")->getUIRoot()->findDeep(name);
    }
};

TEST_F(DownloadPage, DecidesWhoseRecordCounts) {
    struct Case {
        const char* what;
        // Left empty where that side has no record at all.
        std::optional<Save> device, server;
        Save result;
        bool isUploaded;
    };
    // A newer copy is merged, each figure at its higher value: 120 diamonds and level 1040 here,
    // 100 and level 2030 there, give 120 and level 2030, with version 3 + 1 = 4. An older copy
    // adds nothing, even where it is richer: 30 diamonds and level 1040 stand against 90 and 2030.
    // A device record without a version is merged as well and goes above the server's version, 5 +
    // 1 = 6.
    for (const Case& c : {
             Case{"a new device takes the server's", {}, Save{7, 90, 2030}, {7, 90, 2030}, false},
             Case{"so does one without anything of its own",
                  Save{1, 0, 0},
                  Save{1, 90, 2030},
                  {1, 90, 2030},
                  true},
             Case{"nobody has one", {}, {}, {1, 0, 0}, false},
             Case{"the server has none", Save{5, 30, 1040}, {}, {5, 30, 1040}, true},
             Case{"the server's is older", Save{5, 30, 1040}, Save{3, 90, 2030}, {6, 30, 1040}, true},
             Case{"newer and further", Save{3, 120, 1040}, Save{5, 100, 2030}, {4, 120, 2030}, true},
             Case{"newer and richer", Save{3, 120, 2030}, Save{5, 150, 1040}, {4, 150, 2030}, true},
             Case{"newer and both", Save{3, 1, 1040}, Save{5, 2, 2030}, {4, 2, 2030}, true},
             Case{"cut off before its version", Save{0, 1, 1050}, Save{5, 2, 1040}, {6, 2, 1050}, true},
         }) {
        SCOPED_TRACE(c.what);
        const int uploads = server.count(pelko::CMD_SYNCPLAYERDATA);
        // A missing record becomes an empty string, which startWith() takes as no save.
        const auto bytesOf = [](const auto& save) { return save ? recordOf(*save).SerializeAsString() : ""; };
        meet(bytesOf(c.device), bytesOf(c.server));
        EXPECT_FALSE(player().checkNoSavaData());
        EXPECT_EQ(player().getGoldCoin(), c.result.diamonds);
        EXPECT_EQ(player().getMaxOpenCheckPoint(), c.result.highestLevel);
        EXPECT_EQ(player().getCurSaveDataVersion(), std::max(c.result.version, 1u));
        // The flag counts as 0 or 1, so a second upload in the same round fails the test too.
        EXPECT_EQ(server.count(pelko::CMD_SYNCPLAYERDATA) - uploads, c.isUploaded);
        // Without an upload the server still holds what it was given, or nothing, so there is no
        // result to compare.
        if (!c.isUploaded) continue;
        EXPECT_EQ(copyOfServer().gold(), static_cast<uint32_t>(c.result.diamonds));
        EXPECT_EQ(copyOfServer().version(), c.result.version);
    }
}

// The higher pack count and the later end of the month card win, on whichever side they are and
// whether the server's version is older (1) or newer (9) than the device's 5. Counts aren't summed
// here: 1 and 4 give 4. The second meeting swaps the sides.
TEST_F(DownloadPage, WhatWasPaidForStaysWhoeverHasIt) {
    const auto customer = [](unsigned version, uint32_t packs, uint64_t card) {
        pelko::UserData record = recordOf({version, 30, 1040});
        record.set_monthcardendtime(card);
        pelko::ShopBuyHisData& bought = *record.add_shopbuyhisdata();
        bought.set_id(3);
        bought.set_count(packs);
        return record.SerializeAsString();
    };
    constexpr uint64_t sooner = 1580000000, later = 1590000000;
    for (const unsigned version : {1, 9}) {
        meet(customer(5, 1, later), customer(version, 4, sooner));
        EXPECT_EQ(player().getBuyHisCountByID(3), 4);
        EXPECT_EQ(copyOfServer().shopbuyhisdata(0).count(), 4u);
        EXPECT_EQ(copyOfServer().monthcardendtime(), later);
        meet(customer(5, 4, sooner), customer(version, 1, later));
        EXPECT_EQ(copyOfServer().shopbuyhisdata(0).count(), 4u);
        EXPECT_EQ(copyOfServer().monthcardendtime(), later);
    }
}

// A phone that has never met the server adds what it has to the copy, but a gift that both sides
// have received counts once. Of its 50 diamonds 20 are the level's gift, so 5000 + 30 = 5030
// remain after the first phone and 5060 after the second. Of its three baskets two are added.
TEST_F(DownloadPage, WhatEachNewPhoneHasComesOnTopOnce) {
    constexpr int basket = 10001, level = 1010, pack = 3;  // the level's gift: 20 diamonds and a basket
    constexpr double day = 86400;
    startWith("");
    player().setSaveDataOffLine(true);
    player().addGoldCoin(20 + 30);
    player().addProp(basket, 1 + 2);
    player().setReceiveAward(level);
    player().addBuyHisData(pack, 1);
    player().addPvePower(50, false);
    player().buyMonthCard();
    pelko::UserData phone;
    ASSERT_TRUE(phone.ParseFromString(StoreFile::read("userdata.db")));
    // The same save without these two fields must be treated alike.
    pelko::UserData ofAnOlderBuild = phone;
    ofAnOlderBuild.clear_isnew();
    ofAnOlderBuild.clear_newrecords();

    pelko::UserData copy = recordOf({12, 5000, 1160});
    copy.add_awarddata()->set_id(level);
    copy.mutable_awarddata(0)->set_receive(1);
    copy.add_shopbuyhisdata()->set_id(pack);
    copy.mutable_shopbuyhisdata(0)->set_count(1);
    copy.mutable_re_power()->set_limit(60);
    // The half day keeps the whole days left at 10 while the test runs; each phone's card adds 30,
    // which makes 40 and then 70.
    copy.set_monthcardendtime(static_cast<uint64_t>(engine::Clock::now() + 10.5 * day));
    std::string theirs = copy.SerializeAsString();
    int phones = 0;
    for (const pelko::UserData& save : {phone, ofAnOlderBuild}) {
        ++phones;
        // The second pass brings the same save again, while the server already holds the result of
        // the first. The expected figures don't change, because phones counts saves and not
        // passes.
        for (const char* what : {"the first time", "an old backup"}) {
            SCOPED_TRACE(what);
            meet(save.SerializeAsString(), theirs);
            EXPECT_EQ(player().getGoldCoin(), 5000 + 30 * phones);
            EXPECT_EQ(player().getProp(basket), 2 * phones);
            EXPECT_EQ(player().getBuyHisCountByID(pack), 1 + phones);
            EXPECT_EQ(player().getMonthCardLeft(), 10 + 30 * phones);
            EXPECT_EQ(player().getPvePower(), 50 + 50 * phones);
            EXPECT_EQ(player().getPvePowerLimit(), 60);
            EXPECT_EQ(player().getPvpPower(), 50) << "it has recovered since the upload";
            // What the server holds now is the copy that the next meeting starts from. With the
            // old one, adding twice would go unnoticed.
            theirs = server.player(1001).record;
        }
    }
}

TEST_F(DownloadPage, HalfARecordTakesNothingFromAWholeOne) {
    constexpr int prop = 10001, owned = 140, paid = 130;
    pelko::UserData record = recordOf({3, 500, 1160});
    pelko::PropSaveData& props = *record.add_propdata();
    props.set_id(prop);
    props.set_count(owned);
    const std::string whole = record.SerializeAsString();
    // The cut comes one byte into the prop entry. The fields written before it, such as the
    // diamonds, are still readable, and the entry itself is lost.
    const std::string half = whole.substr(0, whole.find(props.SerializeAsString()) + 1);

    meet(half, whole);
    EXPECT_EQ(player().getProp(prop), owned);
    EXPECT_EQ(copyOfServer().propdata(0).count(), uint32_t{owned});

    // Now the device plays on with the half record and saves it, so the file is complete in form
    // but lacks the props. The server's 140 must come back, and what was gained offline must stay:
    // 500 + 130 = 630 diamonds, three of the other prop, and level 1170 with its stars and its
    // gift.
    startWith(half);
    player().setSaveDataOffLine(true);  // no network
    EXPECT_EQ(player().getGoldCoin(), 500);
    player().addGoldCoin(paid);
    player().addProp(prop + 1, 3);
    player().updateCheckPoint(1170, 2, 3);
    player().setReceiveAward(1170);
    meet(StoreFile::read("userdata.db"), whole);
    EXPECT_EQ(player().getProp(prop), owned);
    EXPECT_EQ(player().getGoldCoin(), 500 + paid);
    EXPECT_EQ(copyOfServer().propdata(0).count(), uint32_t{owned});
    EXPECT_EQ(copyOfServer().gold(), uint32_t{500 + paid});
    EXPECT_EQ(player().getProp(prop + 1), 3);
    EXPECT_EQ(player().getCheckPointStar(1170), 3);
    EXPECT_TRUE(player().getReceiveAward(1170)) << "else it could be taken again";

    meet(half, "");
    EXPECT_EQ(player().getGoldCoin(), 500) << "the server has none";
}

TEST_F(DownloadPage, OffersToAskAgainOrToPlayOffline) {
    player().setSaveDataOnLine(true);  // no newcomer
    enter();
    server.add({.command = pelko::CMD_GETPLAYERDATA, .times = 2, .isSilent = true});
    engine::Stage::get().show(engine::Scene::create());  // the loading page
    step();
    open();
    // A condition that is never true just lets time pass. 5 steps of 0.1 show no button yet, 43
    // more (4.8 seconds) show it without a failure, and after another 4 (5.2 seconds) the page has
    // given up.
    stepUntil([] { return false; }, 0.1f, 5);
    EXPECT_FALSE(part("CancelBtn")->isOnStage()) << "it would flash";
    stepUntil([] { return false; }, 0.1f, 43);
    EXPECT_TRUE(part("CancelBtn")->isOnStage());
    EXPECT_FALSE(hasFailed());
    stepUntil([] { return false; }, 0.1f, 4);
    EXPECT_TRUE(hasFailed());
    EXPECT_FALSE(part("LoadingSp")->isVisible());

    tap(part("ReGetBtn"));
    EXPECT_FALSE(hasFailed());
    EXPECT_TRUE(part("GetDataDialog")->isVisible());
    // The second try gets the full time again, 5.2 seconds from the tap.
    stepUntil([] { return false; }, 0.1f, 52);
    EXPECT_TRUE(hasFailed());
    // One request from opening the page and one from the button; waiting alone sends no more.
    EXPECT_EQ(server.count(pelko::CMD_GETPLAYERDATA), 2);
    EXPECT_FALSE(isOver());

    // Set back so that the check below proves that playing offline ends the sync by itself.
    control().setSyncSaveDataOver(false);
    tap(part("EnterGameBtn"));
    ASSERT_TRUE(stepUntil([this] { return isOver(); }));
    EXPECT_TRUE(control().checkSyncSaveDataOver());
    EXPECT_TRUE(stepUntil([this] { return server.count(pelko::CMD_MISSIONLIST) == 1; })) << "in the hub";
}

TEST_F(DownloadPage, TakesTheBoxesOfTheLoadingAlong) {
    engine::Stage::get().show(engine::Scene::create());
    enter();
    // A box opened before the page must not be left over when the page has moved on.
    GenerlDialog::tell("");
    open();
    ASSERT_TRUE(stepUntil([this] { return isOver(); }));
    EXPECT_TRUE(stepUntil([] { return !Window::isOpen("GenerlDialog.csb"); }));
}

// The heartbeat has given up meanwhile.
TEST_F(DownloadPage, LogsInFirstWhoHasLostHisLogin) {
    // enter() isn't called here, so the page first fails for want of a login, and the button has
    // to bring the login about before the record can be asked for.
    server.setQueue(10);
    open();
    ASSERT_TRUE(stepUntil(hasFailed, 0.1f));
    tap(part("ReGetBtn"));
    EXPECT_TRUE(stepUntil([this] { return isOver(); }));
    EXPECT_EQ(server.count(pelko::CMD_ENTERSERVER), 1) << "he keeps his place in the queue";
}

TEST_F(DownloadPage, ALateAnswerStillLeadsOn) {
    enter();
    // The answer comes after the page has reported the failure, and must still be used without a
    // tap.
    server.add({.command = pelko::CMD_GETPLAYERDATA, .delay = 1});
    open();
    EXPECT_TRUE(stepUntil(hasFailed, 1, 10));  // few steps, so that the answer isn't there before
    EXPECT_TRUE(stepUntil([this] { return isOver(); }));
}

// The server may have brought him back into his match.
TEST_F(DownloadPage, LeavesWhoeverIsElsewhereByThen) {
    enter();
    for (const char* record : {"late", "never", "with the start"}) {
        SCOPED_TRACE(record);
        // The comparison with a string_view looks at the text; two plain pointers would be
        // compared by address. Both other cases get no answer from the server, the last one having
        // its result message posted by hand.
        server.add({.command = pelko::CMD_GETPLAYERDATA, .isSilent = record != "late"sv, .delay = 0.3});
        engine::Stage::get().show(engine::Scene::create());  // the loading page
        step();
        control().setSyncSaveDataOver(false);
        open();
        if (record == "with the start"sv) postMessage(MSG_RQST_RESULT, pelko::CMD_GETPLAYERDATA, 0);
        // The match begins before the page has had a chance to act. From here on neither a slow
        // frame nor a late or missing record may take the scene away from the battle, yet the sync
        // has to come to its end.
        ASSERT_TRUE(Singleton<GamePrecedure>::Get()->selectPvpMap(1, 1));
        navigator().gotoFunction(PAGE_GAME);
        step(0.7f);  // a slow frame, in which this page was to be seen
        const engine::Scene* const battle = GameScene::Create("GamePage.csb")->getScene();
        EXPECT_EQ(engine::Stage::get().scene(), battle);
        EXPECT_TRUE(stepUntil([] { return control().checkSyncSaveDataOver(); }));
        run(0.1f);
        EXPECT_EQ(engine::Stage::get().scene(), battle);
        // Ends the match, so that the next round can choose a map again. The silent rule has no
        // limit and would otherwise last into that round.
        Singleton<GamePrecedure>::Get()->preEndGame();
        server.clearFaults();
    }
}

TEST_F(DownloadPage, ALargeRecordArrivesInPieces) {
    pelko::UserData record = recordOf({1, 5, 1010});
    // Entries are added until the record has at least 60000 bytes, so it can't arrive in a single
    // piece.
    while (record.ByteSizeLong() < 60000) {
        record.add_awarddata()->set_id(1000000);
        record.mutable_awarddata()->rbegin()->set_receive(1);
    }
    player().initUserObj();  // a new device
    server.setPlayer({1001, "me", "", record.SerializePartialAsString()});
    std::vector<size_t> pieces;
    // Pieces of 1 to 2500 bytes cut the stream at random places, so the reader has to put together
    // whatever it gets. The last check shows that the long list came through whole, not just the
    // diamonds at its beginning.
    for (int i = 0; i < 40; ++i) pieces.push_back(static_cast<size_t>(engine::Random::integer(1, 2500)));
    server.add({.command = pelko::CMD_GETPLAYERDATA, .pieces = pieces, .gap = 0.003});
    enter();
    open();
    ASSERT_TRUE(stepUntil([this] { return isOver(); }));
    EXPECT_EQ(player().getGoldCoin(), 5);
    EXPECT_GT(player().getPlayerDataStr().size(), 60000u);
}

// Longer lists than a frame holds, as months of offline play leave them.
TEST_F(DownloadPage, OpenRecordsGoOutInBatches) {
    pelko::Sync_SyncInfoMsg open;
    for (uint32_t i = 0; i < 5000; ++i) {
        pelko::PointData& level = *open.mutable_checkpointmsg()->add_data();
        // The ids run from 1010 to 1200 and repeat after 20 entries: i = 25 gives 1010 + 5 * 10 =
        // 1060. Equal levels are separate entries, told apart by their time, and none may be
        // merged or dropped.
        level.set_pointid(1010 + i % 20 * 10);
        level.set_star(3);
        level.set_battletime(200);
        level.set_recordtime(1577880000 + i);
        pelko::ItemData& prop = *open.mutable_usepropmsg()->add_data();
        prop.set_itemid(i % 10);
        prop.set_count(UINT32_MAX);
    }
    // Written to the disk directly, so that init() finds the lists as after a start.
    std::ofstream(StoreFile::path("sync_savedata.db")) << StoreFile::pack(open.SerializePartialAsString());
    control().init();
    control().setSyncSaveDataOver(true);
    player().setSaveDataOnLine(true);  // no newcomer, who would ask for the server's record first
    control().addSyncGetDiamondData("paid", 1, 1);
    control().addSyncUseDiamondData(1, 1, 1);

    enter();
    // The file keeps a few bytes when all lists are empty, so it is its size that tells, not
    // whether it exists.
    const auto isEmpty = [] { return StoreFile::read("sync_savedata.db").size() < 64; };
    EXPECT_TRUE(stepUntil(isEmpty));
    size_t levels = 0;
    // A request of another kind has an empty list here and adds 0, so the sum covers just the
    // levels. Two requests must carry all 5000.
    for (const auto& request : server.requests()) levels += request.message.sycpoint_req().data_size();
    EXPECT_EQ(levels, 5000u);
    EXPECT_EQ(server.count(pelko::CMD_SYCPOINT), 2);
    EXPECT_EQ(server.count(pelko::CMD_SYCITEM), 1);
    EXPECT_EQ(server.count(pelko::CMD_SYCRECHARGE), 1);
    EXPECT_EQ(server.count(pelko::CMD_CONSUMEDIAMONDDATA), 1);
}

}  // namespace
