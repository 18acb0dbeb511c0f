/*
 * Tests the file of payments, spendings, levels and props that the server hasn't confirmed yet.
 * The tests add entries through the sync control and read them back from the disk, and they pass
 * the server's answers straight to the proxy, without a network. Calling init() again stands for
 * the next start of the game. Entries leave when an answer names them, and a whole entry must
 * survive damage to the file or a killed process.
 */
#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <random>

#include "ClientSvrMsg.pb.h"
#include "SyncData.pb.h"
#include "app/TestGame.h"
#include "engine/stage/Events.h"
#include "game/app/ChannelApi.h"
#include "game/app/ChannelCallbacks.h"
#include "game/meta/EarlyPayments.h"
#include "game/net/NetPack.h"
#include "game/user/StoreFile.h"
#include "game/user/SyncControl.h"
#include "game/user/UserObj.h"

using testing::ElementsAre;

namespace {

const std::string fileName = "sync_savedata.db";

// What the server must hear of, as it lies on the disk.
class OpenRecords : public TestGame {
protected:
    OpenRecords() {
        Singleton<UserObj>::Get()->initUserObj();
        Singleton<UserObj>::Get()->setSaveDataOnLine(true);
        control.init();
    }

    // Reads the disk and not the control's memory, so each check also proves that the entry was
    // saved.
    static pelko::Sync_SyncInfoMsg stored() {
        std::string bytes;
        pelko::Sync_SyncInfoMsg record;
        EXPECT_TRUE(StoreFile::unpack(StoreFile::read(fileName), bytes));
        EXPECT_TRUE(record.ParseFromString(bytes));
        return record;
    }
    static std::vector<uint32_t> levels() {
        std::vector<uint32_t> ids;
        // Kept in a variable, because the loop would otherwise walk through a list whose temporary
        // record is already gone.
        const pelko::Sync_SyncInfoMsg record = stored();
        for (const auto& entry : record.checkpointmsg().data()) ids.push_back(entry.pointid());
        return ids;
    }
    static std::vector<uint32_t> spendings() {
        std::vector<uint32_t> ids;
        const pelko::Sync_SyncInfoMsg record = stored();
        for (const auto& entry : record.diamondusemsg().data()) ids.push_back(entry.id());
        return ids;
    }
    static std::vector<std::string> orders() {
        std::vector<std::string> ids;
        const pelko::Sync_SyncInfoMsg record = stored();
        for (const auto& entry : record.diamondgetmsg().data()) ids.push_back(entry.order());
        return ids;
    }
    static std::vector<uint32_t> props() {
        std::vector<uint32_t> ids;
        const pelko::Sync_SyncInfoMsg record = stored();
        for (const auto& entry : record.usepropmsg().data()) ids.push_back(entry.itemid());
        return ids;
    }

    // The server's answer under any of the commands.
    template <class Fill>
    void answer(const Fill& fill) {
        // The answer goes through the same DoRsp() for every command; which part of the message is
        // filled decides what it means.
        NetPack pack;
        fill(pack.getS2CMsg());
        control.getSyncProxy()->DoRsp(pack);
    }
    // Replaces the whole file and loads it at once. An empty string starts the lists afresh.
    void put(const std::string& bytes) {
        std::ofstream(StoreFile::path(fileName), std::ios::binary) << bytes;
        control.init();
    }

    SyncControl& control = *Singleton<SyncControl>::Get();
};

TEST_F(OpenRecords, EachKindIsKeptAcrossStarts) {
    resource("shop.csv", "\n\n7,60,$6,600,a,0,0,0,0,x,1#1#1\n");
    loadTables();
    Singleton<UserObj>::Get()->setGoldCoin(40, false);
    // Channel -1 is widened to 64 bits and so reads as UINT64_MAX below. The second telling of
    // order-b, with channel 1, must neither add an entry nor change the first.
    control.addSyncGetDiamondData("order-b", 7, -1);
    control.addSyncUseDiamondData(1002, 50, 10);
    control.addSyncGetDiamondData("order-a", 99, 1);  // the shop doesn't know it
    control.addSyncGetDiamondData("order-b", 7, 1);   // told twice
    control.addSyncCheckPointData(1010, 3, 61);
    control.addSyncUsePropData(12, -3);

    const std::string file = StoreFile::read(fileName);
    // The file is filled up to a multiple of 16 and begins with its own size, lowest byte first.
    // Only one byte of the size is compared, so the lists here must stay small.
    EXPECT_EQ(file.size() % 16, 0u);
    EXPECT_EQ(file.substr(0, 4), std::string({char(file.size()), 0, 0, 0}));

    const pelko::Sync_SyncInfoMsg record = stored();
    // Payments and spendings draw their ids from one counter: order-b has 1 and the spending 2.
    EXPECT_EQ(record.startid(), 4u);
    ASSERT_THAT(orders(), ElementsAre("order-a", "order-b"));
    const auto& known = record.diamondgetmsg().data(1);
    EXPECT_EQ(known.id(), 1u);
    EXPECT_EQ(known.money(), 60u);
    EXPECT_EQ(known.diamond(), 600u);
    EXPECT_EQ(known.rettime(), 1577880000u);
    EXPECT_EQ(known.channelid(), UINT64_MAX);
    // An unknown pack is kept with a price of 0, so the payment isn't lost.
    EXPECT_EQ(record.diamondgetmsg().data(0).money(), 0u);
    EXPECT_EQ(record.diamondusemsg().data(0).currency(), 40u);
    EXPECT_EQ(record.checkpointmsg().data(0).battletime(), 61u);
    // The count is unsigned, so -3 is stored as 4294967296 - 3 = 4294967293.
    EXPECT_EQ(record.usepropmsg().data(0).count(), 4294967293u);

    // With these lists emptied no entry shows which ids were used. The stored startid of 4 does,
    // so the next spending gets 5 even after a new start.
    control.clearDiamondGetData({"order-a", "order-b"});
    control.clearDiamondUseData({2});
    control.init();  // the next start
    control.addSyncUseDiamondData(1, 1, 1);
    EXPECT_THAT(spendings(), ElementsAre(5)) << "no id is given twice";
    EXPECT_THAT(levels(), ElementsAre(1010));
}

// Right after the channel's login the tables aren't loaded yet.
TEST_F(OpenRecords, KnowThePriceOfAnEarlyPayment) {
    // The payment comes in before the shop table does. Booked at once it would have a price of 0,
    // like an unknown pack, so it has to wait for openShop().
    Singleton<ChannelApi>::Get()->init();
    ChannelPayCallbackInfo payment{7, true, 0, "early", 1};
    engine::raiseEvent("Channel Pay", &payment);
    resource("shop.csv", "\n\n7,60,$6,600,a,0,0,0,0,x,1#1#1\n");
    loadTables();
    Singleton<EarlyPayments>::Get()->openShop();
    ASSERT_THAT(orders(), ElementsAre("early"));
    EXPECT_EQ(stored().diamondgetmsg().data(0).money(), 60u);
}

TEST_F(OpenRecords, LeaveWhenTheServerNamesThem) {
    struct Case {
        const char* list;
        std::vector<uint32_t> levels;     // left of 10, 20, 10, 30, 10, 0
        std::vector<uint32_t> spendings;  // left of 1 to 5
        uint32_t ret = 0;
    };
    const std::vector<uint32_t> allLevels = {10, 20, 10, 30, 10, 0}, all = {1, 2, 3, 4, 5};
    // Every name in the list takes away one entry, the first that fits: 10,30,10 leaves 20, 10, 0,
    // and a name too many has no effect. A number may have a blank before it and other signs after
    // it, and an empty place reads as 0. Numbers beyond 32 bits must not wrap round: 4294967306
    // would otherwise become 10, and 4294967297 would become 1. An answer whose ret isn't 0
    // removes nothing.
    for (const Case& c : {
             Case{"10", {20, 10, 30, 10, 0}, all},
             Case{"10,30,10", {20, 10, 0}, all},
             Case{"10,10,10,10", {20, 30, 0}, all},
             Case{"3,5", allLevels, {1, 2, 4}},
             Case{"3,3", allLevels, {1, 2, 4, 5}},
             Case{"", {10, 20, 10, 30, 10}, all},  // reads as 0
             Case{"20,", {10, 10, 30, 10}, all},
             Case{" 20x,,+1", {10, 10, 30, 10}, {2, 3, 4, 5}},
             Case{"4294967306,4294967297,99999999999999999999,-1,77", allLevels, all},
             Case{"10,1", allLevels, all, 3},
         }) {
        SCOPED_TRACE(c.list);
        // With an empty file the ids begin at 1 again, which the expected spendings rely on.
        put("");
        for (const uint32_t level : allLevels) control.addSyncCheckPointData(static_cast<int>(level), 1, 1);
        for (int i = 0; i < 5; ++i) control.addSyncUseDiamondData(1, 1, 1);
        answer([&](auto& reply) {
            reply.mutable_sycpoint_resp()->set_ret(c.ret);
            reply.mutable_sycpoint_resp()->set_points(c.list);
        });
        answer([&](auto& reply) {
            reply.mutable_consumediamonddata_resp()->set_ret(c.ret);
            reply.mutable_consumediamonddata_resp()->set_idlist(c.list);
        });
        EXPECT_EQ(levels(), c.levels);
        EXPECT_EQ(spendings(), c.spendings);
    }

    // Orders are compared as exact text, unlike numbers. The list falls apart at its commas, so
    // neither the order with a comma in it nor " c" with its blank fits anything, and only a
    // leaves.
    control.addSyncGetDiamondData("a", 1, 1);
    control.addSyncGetDiamondData("a,b", 1, 1);  // no list can name it
    control.addSyncGetDiamondData("c", 1, 1);
    for (const int prop : {12, 13, 12, 12}) control.addSyncUsePropData(prop, 1);
    answer([](auto& reply) {
        reply.mutable_sycrecharge_resp()->set_ret(0);
        reply.mutable_sycrecharge_resp()->set_idlist("a,b, c,");
    });
    answer([](auto& reply) {
        reply.mutable_sycitem_resp()->set_ret(0);
        reply.mutable_sycitem_resp()->set_idlist("12,12");
    });
    EXPECT_THAT(orders(), ElementsAre("a,b", "c"));
    EXPECT_THAT(props(), ElementsAre(13, 12));
}

// A payment must come out of a damaged file, and the file must be good again after the next save.
TEST_F(OpenRecords, SurviveADamagedFile) {
    // The spending gets id 1 and the payment id 2, so the next one after the damage must get 3.
    control.addSyncUseDiamondData(1, 1, 1);
    control.addSyncGetDiamondData("paid", 1, 1);
    control.addSyncCheckPointData(1010, 3, 61);
    control.addSyncCheckPointData(1020, 3, 61);
    const std::string whole = StoreFile::read(fileName);
    std::string record;
    ASSERT_TRUE(StoreFile::unpack(whole, record));

    // The cut takes the last 8 bytes of the record and with them level 1020. Everything before it
    // has to be read.
    put(whole.substr(0, 5 + record.size() - 8));  // breaks off in the last level
    control.addSyncUseDiamondData(2, 1, 1);
    EXPECT_THAT(orders(), ElementsAre("paid"));
    EXPECT_THAT(levels(), ElementsAre(1010));
    EXPECT_THAT(spendings(), ElementsAre(1, 3));

    // Two entries lack most of their fields, and a whole one with id 3 stands beside them. The two
    // must go, and the dropped 9 must not raise the counter: the next spending gets 4.
    pelko::Sync_SyncInfoMsg parts;
    parts.mutable_diamondgetmsg()->add_data()->set_order("half");
    parts.mutable_diamondusemsg()->add_data()->set_id(9);
    *parts.mutable_diamondusemsg()->add_data() = stored().diamondusemsg().data(1);
    put(StoreFile::pack(parts.SerializePartialAsString() +
                        "\x9a\x06\x03new"));  // field 99 of a later version
    control.addSyncUseDiamondData(2, 1, 1);
    EXPECT_THAT(spendings(), ElementsAre(3, 4)) << "half an entry goes, its list's highest id counts";
    EXPECT_THAT(orders(), ElementsAre());
    // A field that this build doesn't know has to be carried along when the file is written again.
    EXPECT_NE(StoreFile::read(fileName).find("\x9a\x06\x03new"), std::string::npos);

    // Whatever lies there, the next payment is kept.
    std::mt19937 random(1);
    // The generator has a fixed seed, so a failing round can be repeated. Each round changes up to
    // five bytes, and about one in three cuts the file short as well.
    for (int round = 0; round < 200; ++round) {
        std::string file = whole;
        for (unsigned changes = random() % 6; changes > 0; --changes) {
            file[random() % file.size()] = static_cast<char>(random());
        }
        file.resize(random() % 3 ? file.size() : random() % file.size());
        put(file);
        control.addSyncGetDiamondData("next", 1, 1);
        ASSERT_THAT(orders(), testing::Contains("next")) << "round " << round;
    }
}

// Killed while it saves again and again: what was reported as kept must be there.
TEST_F(OpenRecords, SurviveBeingKilled) {
    srand(1);
    // The number of orders known to be on the disk; it may never go down.
    size_t kept = 0;
    for (int round = 0; round < 40; ++round) {
        int report[2];
        ASSERT_EQ(pipe(report), 0);
        // The child goes on with a copy of the control and of the open file list. It never returns
        // into the test, but saves until it is killed.
        const pid_t child = fork();
        if (child == 0) {
            for (;;) {
                control.addSyncGetDiamondData("order" + std::to_string(rand()), 1, 1);
                // The mark is written after the save has returned, so each mark stands for an
                // order that must be found later.
                if (write(report[1], "+", 1) != 1) _exit(1);
            }
        }
        // As long as the parent holds this end open, reading the rest of the marks would never
        // come to an end.
        close(report[1]);
        char mark;
        // Every other round waits for the first mark and so kills a child that is surely saving.
        // The rest may strike it even earlier.
        if (round % 2 == 1 && read(report[0], &mark, 1) == 1) ++kept;  // it has begun
        usleep(static_cast<useconds_t>(rand() % 60000));
        kill(child, SIGKILL);
        // The child is gone before the remaining marks are read, so no more can be added.
        waitpid(child, nullptr, 0);
        while (read(report[0], &mark, 1) == 1) ++kept;
        close(report[0]);
        rand();  // the next child has other orders
        // The child inherits the state of the generator. With the same seed it would repeat the
        // order numbers, and a known order adds no entry.
        srand(static_cast<unsigned>(round) + 2);

        control.init();
        // Before the first save there may be no file, which stored() would report as an error.
        const size_t found = StoreFile::read(fileName).empty() ? 0 : orders().size();
        // More may be found than was reported, since the child can die between saving and writing
        // its mark. The number found is the least for the next round.
        ASSERT_GE(found, kept) << "round " << round;
        kept = found;
    }
    EXPECT_GT(kept, 10u) << "the children must have come to saving";
}

TEST_F(OpenRecords, GiftsOfTheServerAreBooked) {
    UserObj& player = *Singleton<UserObj>::Get();
    player.setGoldCoin(10, false);
    const int power = player.getPvePower(), energy = player.getPvpPower();
    for (const uint32_t kind : {1, 2, 3, 4}) {
        answer([&](auto& push) {
            push.mutable_gmcmd_req()->set_gmtype(kind);
            // UINT32_MAX stands for -1, so a gift can also take away: the power falls by one. The
            // other kinds bring 5, and energy and diamonds may each grow by it just once.
            push.mutable_gmcmd_req()->set_value(kind == 1 ? UINT32_MAX : 5);
        });
    }
    EXPECT_EQ(player.getPvePower(), power - 1);
    EXPECT_EQ(player.getPvpPower(), energy + 5);
    EXPECT_EQ(player.getGoldCoin(), 15);
}

TEST_F(OpenRecords, PlayerInfoChangesOnlyWhatItHolds) {
    UserObj& player = *Singleton<UserObj>::Get();
    player.setGoldCoin(10, false);
    player.setPlayerName("Bao");
    player.setEnergyBuyCount(4);
    player.setChangeNameCount(2);
    // Only the title and the energy are set. Fields that the answer doesn't hold must leave the
    // player's values alone, not reset them to 0 or to an empty name.
    answer([](auto& reply) {
        reply.mutable_sycplayerinfo_resp()->set_playertitle(1);
        reply.mutable_sycplayerinfo_resp()->set_energy(33);
    });
    EXPECT_EQ(player.getPvpPower(), 33);
    EXPECT_EQ(player.getPlayerTitle(), 1);
    EXPECT_EQ(player.getGoldCoin(), 10);
    EXPECT_EQ(player.getPlayerName(), "Bao");
    EXPECT_EQ(player.getEnergyBuyCount(), 4);
    EXPECT_EQ(player.getChangeNameCount(), 2);

    answer([](auto& reply) {
        auto& info = *reply.mutable_sycplayerinfo_resp();
        info.set_playertitle(0);
        info.set_energy(1);
        info.set_name("");
        info.set_energybuycount(0);
        info.set_diamond(7);
    });
    EXPECT_EQ(player.getGoldCoin(), 7);
    // Fields that are present count even when they are empty or 0, but not word for word: a count
    // of 0 becomes 1, and an empty name gives way to the first seven characters of the open id.
    EXPECT_EQ(player.getEnergyBuyCount(), 1);
    EXPECT_EQ(player.getPlayerName(), player.getOpenID().substr(0, 7));
}

TEST_F(OpenRecords, PlayerInfoCountsForTheMomentOfItsRequest) {
    UserObj& player = *Singleton<UserObj>::Get();
    const auto ask = [this] { control.getSyncProxy()->sendSyncPlayerInfoRqst(); };
    const auto tell = [this](uint32_t diamonds, uint32_t energy) {
        answer([=](auto& reply) {
            reply.mutable_sycplayerinfo_resp()->set_playertitle(0);
            reply.mutable_sycplayerinfo_resp()->set_diamond(diamonds);
            reply.mutable_sycplayerinfo_resp()->set_energy(energy);
        });
    };
    player.setGoldCoin(500, false);
    player.setPvpPower(50);
    // The balance is 500 at the first request and 740 at the second; then 100 diamonds and 5
    // energy are spent.
    ask();
    player.addGoldCoin(240);
    ask();
    player.addGoldCoin(-100);
    player.addPvpPower(-5, true);
    tell(500, 50);
    EXPECT_EQ(player.getGoldCoin(), 640) << "another answer is on its way";
    // This answers the second request, so only what happened after that is added: 1740 - 100 =
    // 1640 diamonds and 40 - 5 = 35 energy. The 240 are already in the server's figure.
    tell(1740, 40);  // it knows of a thousand more
    EXPECT_EQ(player.getGoldCoin(), 1640);
    EXPECT_EQ(player.getPvpPower(), 35);
    tell(7, 3);  // nobody has asked
    EXPECT_EQ(player.getGoldCoin(), 7);
    // Such a figure doesn't fit into a signed number. It must stay large and positive, and adding
    // 5 must not make it wrap round.
    tell(UINT32_MAX, UINT32_MAX);
    player.addGoldCoin(5);
    player.addPvpPower(5, true);
    EXPECT_GT(player.getGoldCoin(), 1000000);
    EXPECT_GT(player.getPvpPower(), 1000000);
}

}  // namespace
