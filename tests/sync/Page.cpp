#include <gmock/gmock.h>

#include "SaveData.pb.h"
#include "SyncData.pb.h"
#include "engine/core/Random.h"
#include "game/user/StoreFile.h"
#include "game/user/SyncPage.h"
#include "login/OnlineGame.h"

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
    if (save.version) record.set_version(save.version);
    record.set_gold(static_cast<uint32_t>(save.diamonds));
    record.set_maxopencheckpoint(static_cast<uint32_t>(save.highestLevel));
    record.mutable_re_energy()->set_limit(50);
    record.mutable_re_power()->set_limit(50);
    pelko::CheckPtSaveData& level = *record.add_checkpoint();
    level.set_id(static_cast<uint32_t>(save.highestLevel));
    level.set_pass(1);
    level.set_stars(0);
    return record;
}

class DownloadPage : public OnlineGame {
protected:
    void open() {
        opened.clear();
        navigator().setCurrentUIType(PAGE_NONE);
        navigator().gotoFunction(PAGE_SYNC);
        step();
    }
    bool isOver() const { return std::find(opened.begin(), opened.end(), PAGE_SELECT_WORLD) != opened.end(); }
    static bool hasFailed() { return part("GetDataFiledDialog")->isVisible(); }
    static engine::Node* part(const char* name) {
        return GameScene::Create("SyncPage.csb")->getUIRoot()->findDeep(name);
    }
};

TEST_F(DownloadPage, DecidesWhoseRecordCounts) {
    struct Case {
        const char* what;
        std::optional<Save> device, server;
        Save result;
        bool isUploaded;
    };
    for (const Case& c : {
             Case{"a new device takes the server's", {}, Save{7, 90, 2030}, {7, 90, 2030}, false},
             Case{"nobody has one", {}, {}, {1, 0, 0}, false},
             Case{"the server has none", Save{5, 30, 1040}, {}, {5, 30, 1040}, true},
             Case{"the server's is older", Save{5, 30, 1040}, Save{3, 90, 2030}, {6, 30, 1040}, true},
             Case{"newer and further", Save{3, 120, 1040}, Save{5, 100, 2030}, {4, 120, 2030}, true},
             Case{"newer and richer", Save{3, 120, 2030}, Save{5, 150, 1040}, {4, 150, 2030}, true},
             Case{"newer and both", Save{3, 1, 1040}, Save{5, 2, 2030}, {4, 2, 2030}, true},
             Case{"without a version", Save{0, 1, 1040}, Save{5, 2, 1040}, {0, 2, 1040}, true},
         }) {
        SCOPED_TRACE(c.what);
        net().DisConnect();
        std::filesystem::remove(StoreFile::path("userdata.db"));
        player().initPlayerData();
        player().initUserObj();
        if (c.device) player().setPlayerDataStr(recordOf(*c.device).SerializePartialAsString());
        player().setOpenID("me");
        ASSERT_EQ(player().checkNoSavaData(), !c.device);
        control().init();
        const int uploads = server.count(802);
        server.setPlayer({1001, "me", "", c.server ? recordOf(*c.server).SerializePartialAsString() : ""});

        enter();
        open();
        ASSERT_TRUE(stepUntil([this] { return isOver(); }));
        EXPECT_FALSE(player().checkNoSavaData());
        EXPECT_EQ(player().getGoldCoin(), c.result.diamonds);
        EXPECT_EQ(player().getMaxOpenCheckPoint(), c.result.highestLevel);
        EXPECT_EQ(player().getCurSaveDataVersion(), std::max(c.result.version, 1u));
        stepUntil([] { return false; }, engine::frameInterval, 20);
        EXPECT_EQ(server.count(802) - uploads, c.isUploaded);
        if (!c.isUploaded) continue;
        pelko::UserData uploaded;
        ASSERT_TRUE(uploaded.ParseFromString(server.player(1001).record));
        EXPECT_EQ(uploaded.gold(), static_cast<uint32_t>(c.result.diamonds));
        EXPECT_EQ(uploaded.version(), c.result.version);
    }
}

TEST_F(DownloadPage, OffersToAskAgainOrToPlayOffline) {
    enter();
    server.add({.command = 803, .times = 2, .isSilent = true});
    open();
    stepUntil([] { return false; }, 0.1f, 48);
    EXPECT_FALSE(hasFailed());
    stepUntil([] { return false; }, 0.1f, 4);
    EXPECT_TRUE(hasFailed());
    EXPECT_FALSE(part("LoadingSp")->isVisible());

    tap(part("ReGetBtn"));
    EXPECT_FALSE(hasFailed());
    EXPECT_TRUE(part("GetDataDialog")->isVisible());
    stepUntil([] { return false; }, 0.1f, 52);
    EXPECT_TRUE(hasFailed());
    EXPECT_EQ(server.count(803), 2);
    EXPECT_FALSE(isOver());

    control().setSyncSaveDataOver(false);
    tap(part("EnterGameBtn"));
    ASSERT_TRUE(stepUntil([this] { return isOver(); }));
    EXPECT_TRUE(control().checkSyncSaveDataOver());
}

TEST_F(DownloadPage, ALateAnswerStillLeadsOn) {
    enter();
    server.add({.command = 803, .delay = 0.3});
    open();
    stepUntil([] { return false; }, 0.1f, 52);
    EXPECT_TRUE(hasFailed());
    EXPECT_TRUE(stepUntil([this] { return isOver(); }));
}

TEST_F(DownloadPage, ALargeRecordArrivesInPieces) {
    pelko::UserData record = recordOf({1, 5, 1010});
    while (record.ByteSizeLong() < 60000) {
        record.add_awarddata()->set_id(1000000);
        record.mutable_awarddata()->rbegin()->set_receive(1);
    }
    player().initUserObj();  // a new device
    server.setPlayer({1001, "me", "", record.SerializePartialAsString()});
    std::vector<size_t> pieces;
    for (int i = 0; i < 40; ++i) pieces.push_back(static_cast<size_t>(engine::Random::integer(1, 2500)));
    server.add({.command = 803, .pieces = pieces, .gap = 0.003});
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
        level.set_pointid(1010 + i % 20 * 10);
        level.set_star(3);
        level.set_battletime(200);
        level.set_recordtime(1577880000 + i);
        pelko::ItemData& prop = *open.mutable_usepropmsg()->add_data();
        prop.set_itemid(i % 10);
        prop.set_count(UINT32_MAX);
    }
    std::ofstream(StoreFile::path("sync_savedata.db")) << StoreFile::pack(open.SerializePartialAsString());
    control().init();
    control().addSyncGetDiamondData("paid", 1, 1);
    control().addSyncUseDiamondData(1, 1, 1);

    enter();
    const auto isEmpty = [] { return StoreFile::read("sync_savedata.db").size() < 64; };
    EXPECT_TRUE(stepUntil(isEmpty));
    size_t levels = 0;
    for (const auto& request : server.requests()) levels += request.message.sycpoint_req().data_size();
    EXPECT_EQ(levels, 5000u);
    EXPECT_EQ(server.count(702), 2);
    EXPECT_EQ(server.count(701), 1);
    EXPECT_EQ(server.count(703), 1);
    EXPECT_EQ(server.count(705), 1);
}

}  // namespace
