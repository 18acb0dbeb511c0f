/*
 * Tests how the player's record and the mail box are kept on the disk, and how power, month cards,
 * spending limits and the server's copy are reckoned on top of them. A test plants files or
 * changes one UserObj, then calls start() for a fresh object on the same folder, which stands for
 * the next run of the game. Time is moved by hand through engine::Clock, and the server's time is
 * set in LoginProxy, a singleton that the tested objects read too. The mail tests use the same
 * fixture and folder.
 */
#include "game/user/UserObj.h"

#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

#include "ClientSvrMsg.pb.h"
#include "MailData.pb.h"
#include "SaveData.pb.h"
#include "app/TestGame.h"
#include "game/app/ChannelApi.h"
#include "game/basic/TimeCalculator.h"
#include "game/login/LoginProxy.h"
#include "game/user/MailData.h"
#include "game/user/StoreFile.h"

using testing::ElementsAre;

namespace {

constexpr double noon = 1577880000;  // 2020-01-01 12:00 UTC

class Player : public TestGame {
protected:
    // Writes the bytes as they are, without the steps of a real save, so a test can leave files
    // that are broken or cut short.
    static void put(const std::string& name, const std::string& bytes) {
        std::ofstream(StoreFile::path(name), std::ios::binary) << bytes;
    }

    // What the next start of the game reads.
    static std::unique_ptr<UserObj> start() {
        auto user = std::make_unique<UserObj>();
        user->initUserObj();
        return user;
    }
    // The profile now belongs to the player, so changes are written; a new one that start()
    // returns is kept in memory only.
    static std::unique_ptr<UserObj> startOffline() {
        auto user = start();
        user->setSaveDataOffLine(true);
        return user;
    }
};

TEST_F(Player, NewProfileIsNotSavedBeforeItBecomesThePlayers) {
    UserObj().saveToFile();  // the start broke off before anything was loaded
    EXPECT_FALSE(std::filesystem::exists(StoreFile::path("userdata.db")));

    auto user = start();
    EXPECT_TRUE(user->checkNoSavaData());
    EXPECT_EQ(user->getPvePower(), 50);
    EXPECT_EQ(user->getCheckPointState(1010), 1);
    EXPECT_EQ(user->getPlayerDataStr(), "");
    user->addGoldCoin(5);
    EXPECT_FALSE(std::filesystem::exists(StoreFile::path("userdata.db")));

    // The 5 from before were not written, but they weren't lost either: the first save takes them
    // along, which makes 10.
    user->setSaveDataOffLine(true);
    user->addGoldCoin(5);
    EXPECT_EQ(start()->getGoldCoin(), 10);
}

TEST_F(Player, FullSaveWritesTheMapsBack) {
    {
        auto user = startOffline();
        user->setProp(3, 7, false);
        user->setPropItem(2, 3);
        user->setAchieveTip(9);
        user->updateLostPointData(2020, true, false);
        user->updateCheckPoint(1010, 2, 3);
        // A worse result on the same level must not take away stars: 3 stay 3.
        user->updateCheckPoint(1010, 2, 1);
        // This level belongs to world 2, whose total is therefore 2, without the three stars of
        // 1010.
        user->updateCheckPoint(2010, 1, 2);
        user->saveToFile();
    }
    auto user = start();
    EXPECT_FALSE(user->checkNoSavaData());
    EXPECT_EQ(user->getProp(3), 7);
    EXPECT_EQ(user->getPropItem(2), 3);
    EXPECT_TRUE(user->isAchieveTip(9));
    EXPECT_EQ(user->getOneLostPointData(2020), 1);
    EXPECT_EQ(user->getOneLostPointData(1), -1);
    EXPECT_EQ(user->getCheckPointStar(1010), 3);
    EXPECT_EQ(user->getTotalStars(eWorldType(2)), 2);
}

TEST_F(Player, ReadsWhatCanBeReadOfDamagedFiles) {
    pelko::UserData old;
    old.set_gold(80);
    old.mutable_logindata()->set_gameserverdir("host:1");  // lacks its required fields
    // The tag of field 30 with a length is 30 * 8 + 2 = 242, written as f2 01; then come the
    // length 3 and three bytes.
    const std::string whole = old.SerializePartialAsString() + std::string("\xf2\x01\x03new", 6);  // field 30

    put("userdata.db", whole);
    auto user = start();
    EXPECT_EQ(user->getGoldCoin(), 80);
    EXPECT_EQ(user->getGameServerName(), "gamed0");
    user->savePlayerData();
    EXPECT_NE(StoreFile::read("userdata.db").find("\xf2\x01\x03new"), std::string::npos)
        << "fields of a later version travel on";

    // The last field still announces three bytes but has two. If the next save carried it along,
    // it would swallow the first byte of what follows.
    put("userdata.db", whole.substr(0, whole.size() - 1));  // a field breaks off
    user = startOffline();
    EXPECT_EQ(user->getGoldCoin(), 80);
    user->setProp(1, 2, true);
    EXPECT_EQ(start()->getProp(1), 2) << "the broken piece must not hide what is saved behind it";

    put("userdata.db", std::string(200, '\0'));  // what a power cut can leave
    // With the save unreadable, the whole temporary file takes its place.
    put("temp_userdata.db", whole);
    EXPECT_EQ(start()->getGoldCoin(), 80);

    // The start before has used up the temporary file, so now there is nothing to fall back on.
    put("userdata.db", std::string(200, '\0'));
    EXPECT_TRUE(start()->checkNoSavaData());
}

// Also between two fields, where all that is left can be read.
TEST_F(Player, ASaveIsDamagedWhereverItBreaksOff) {
    auto user = start();
    user->setGameServerDir("host:1");
    user->setSaveDataOnLine(true);
    user->addProp(1, 2);
    user->addGoldCoin(80);
    pelko::UserData record;
    ASSERT_TRUE(record.ParseFromString(user->getPlayerDataStr()));
    record.clear_newrecords();  // the version is the last field that is always there
    const std::string whole = record.SerializeAsString();
    put("userdata.db", whole);
    EXPECT_FALSE(start()->isNew());
    // Each cut lacks at least the end of the version, which is how a broken save is told from a
    // whole one. Where the cut falls between two fields the parser itself finds nothing wrong.
    for (size_t length = 1; length < whole.size(); ++length) {
        put("userdata.db", whole.substr(0, length));
        EXPECT_TRUE(start()->isNew()) << length;
    }
}

TEST_F(Player, SavesInTroubleAreNeitherLostNorInTheWay) {
    pelko::UserData record;
    record.set_gold(80);
    record.set_playername("Bao");
    record.set_version(1);
    const std::string whole = record.SerializeAsString(), half = whole.substr(0, whole.size() - 2);
    const std::string save = "userdata.db", temporary = "temp_userdata.db";
    // The inner folder keeps the outer one from being empty, so that a plain remove fails on it as
    // well.
    const auto block = [](const std::string& name) {  // root may read any file, but not a folder
        std::filesystem::create_directories(StoreFile::path(name) + "/inside");
    };
    // diamonds is what the first start must find, with 0 for no save at all. isKeptAside tells
    // whether the bad file must turn up under its damaged_ name, and canSave whether 5 more
    // diamonds reach the next start.
    struct Case {
        const char* what;
        std::function<void()> prepare;
        int diamonds;
        bool isKeptAside;
        bool canSave = true;
    };
    for (const Case& c : {
             Case{"damaged", [&] { put(save, half); }, 80, true},
             Case{"unreadable", [&] { block(save); }, 0, true},
             Case{"unreadable, and the next one broke off",
                  [&] {
                      block(save);
                      put(temporary, whole);
                  },
                  80, true},
             Case{"the first one broke off at its end", [&] { put(temporary, whole); }, 80, false},
             Case{"the first one broke off on its way", [&] { put(temporary, half); }, 80, true},
             Case{"unwritable",
                  [&] {
                      put(save, whole);
                      block(temporary);
                  },
                  80, false, false},
         }) {
        SCOPED_TRACE(c.what);
        // The case before may have left folders that are not empty, so the whole tree has to go.
        std::filesystem::remove_all(directory + "saves");
        std::filesystem::create_directories(directory + "saves");
        c.prepare();
        auto user = start();
        EXPECT_EQ(user->getGoldCoin(), c.diamonds);
        EXPECT_EQ(user->checkNoSavaData(), c.diamonds == 0);
        EXPECT_EQ(std::filesystem::exists(StoreFile::path("damaged_userdata.db")), c.isKeptAside);
        user->setSaveDataOffLine(true);
        user->addGoldCoin(5);
        // Damaged: 80 + 5 = 85. Unreadable: 0 + 5 = 5. Unwritable: the old save must stay whole,
        // with its 80.
        EXPECT_EQ(start()->getGoldCoin(), c.diamonds + (c.canSave ? 5 : 0));
    }
}

// One wrong byte hides all that stands behind it, and the next save is without it.
TEST_F(Player, KeepsDamagedFilesAside) {
    pelko::UserData old;
    old.set_gold(80);
    for (int id = 1; id <= 5000; ++id) {
        pelko::PropSaveData& prop = *old.add_propdata();
        prop.set_id(id);
        prop.set_count(1);
    }
    std::string bytes = old.SerializePartialAsString();
    bytes[bytes.size() / 2] = '\xff';
    put("userdata.db", bytes);
    auto user = start();
    // The wrong byte falls near the middle of 5000 entries: 2000 stands before it and is read,
    // 4000 behind it and is lost.
    EXPECT_TRUE(user->getProp(2000) == 1 && user->getProp(4000) == 0);
    user->savePlayerData();
    EXPECT_EQ(StoreFile::read("damaged_userdata.db"), bytes);
    // This start reads the sound file saved above and must not put it over the copy kept aside.
    start();
    EXPECT_EQ(StoreFile::read("damaged_userdata.db"), bytes);

    put("maildata.db", "\xff\xff\xff\xff");
    const MailData mails;
    EXPECT_EQ(StoreFile::read("damaged_maildata.db"), "\xff\xff\xff\xff");
}

TEST_F(Player, EnergyRecoversWhileTheGameIsClosedAndWhileItRuns) {
    struct Case {
        const char* what;
        int power;
        double seconds;
        int expected;
    };
    // A point comes every 300 seconds: 299 give none, 1000 give three, and 3000 would give ten but
    // stop at 50. Power above the maximum is neither cut nor raised, and a clock set back takes
    // nothing away.
    for (const Case& c : {Case{"less than a period", 45, 299, 45}, Case{"some periods", 40, 1000, 43},
                          Case{"up to the maximum", 45, 3000, 50}, Case{"a gift stays", 70, 3000, 70},
                          Case{"clock set back", 45, -3600, 45}}) {
        SCOPED_TRACE(c.what);
        auto user = startOffline();
        user->setPvePower(c.power);
        engine::Clock::advance(c.seconds);
        user->resetPower();
        EXPECT_EQ(user->getPvePower(), c.expected);
    }

    auto user = startOffline();
    user->setPvePower(40);
    countdowns().update();
    user->update(0);
    // The count must begin anew at the earlier time. Measured from the old one, the next point
    // would be a day away.
    engine::Clock::advance(-86400);  // the clock is set right in the background
    user->resetPower();
    engine::Clock::advance(300);
    countdowns().update();
    user->update(0);
    EXPECT_EQ(user->getPvePower(), 41) << "in the running game";
    engine::Clock::advance(600);
    user->resetPower();
    EXPECT_EQ(user->getPvePower(), 43) << "and while it is closed";

    user->setPvePower(48);
    // The updates see 29 minutes pass, which is five whole periods; 48 + 5 would go past the
    // maximum of 50.
    for (int minute = 0; minute < 30; ++minute) {
        countdowns().update();
        user->update(0);
        engine::Clock::advance(60);
    }
    EXPECT_EQ(user->getPvePower(), 50);
    user->addPvePower(-60, false);
    EXPECT_EQ(user->getPvePower(), 0);
    EXPECT_EQ(start()->getPvePower(), 0) << "also at the next start";
}

TEST_F(Player, CountsStayWithinWhatTheyCanHold) {
    auto user = startOffline();
    user->setGoldCoin(30, true);
    user->addGoldCoin(-50);
    EXPECT_EQ(user->getGoldCoin(), 0);
    user->addProp(1, INT32_MAX);
    // The sum would overflow an int, so the count has to stop at the largest value.
    user->addProp(1, 2);
    EXPECT_EQ(user->getProp(1), INT32_MAX);
}

TEST_F(Player, GiftIsGivenWholeAndSaved) {
    // Row 7 gives 10 diamonds, 5 power, two of prop 1 and four of prop 3. There is no row 8, so
    // that gift is refused.
    resource("Gift.csv", "\n\n7,10,5,0,1+2,3+4\n");
    loadTables();
    auto user = startOffline();
    Listener notices({MSG_MONEY_CHANGE, MSG_POWER_CHANGED, MSG_ENERGY_CHANGE});
    EXPECT_FALSE(user->receveGift(8));
    EXPECT_TRUE(user->receveGift(7));
    Listener::bus().update();
    EXPECT_THAT(notices.received, ElementsAre(MSG_MONEY_CHANGE, MSG_POWER_CHANGED, MSG_POWER_CHANGED));
    user = start();
    EXPECT_EQ(user->getGoldCoin(), 10);
    EXPECT_EQ(user->getPvePower(), 55);
    EXPECT_EQ(user->getPropList(), (std::map<int, int>{{1, 2}, {3, 4}}));
}

TEST_F(Player, MonthCardsAddUp) {
    auto user = startOffline();
    constexpr double day = 86400;
    user->buyMonthCard();
    engine::Clock::advance(10 * day);
    // A card lasts 30 days and a second one is added to what is left: 20 + 30 = 50. The last
    // moment still counts, a second later it is over, and the next card starts from 30 again.
    user->buyMonthCard();
    EXPECT_EQ(user->getMonthCardLeft(), 50);
    engine::Clock::advance(50 * day);
    EXPECT_TRUE(user->isCanGetMonthCard());
    engine::Clock::advance(1);
    EXPECT_FALSE(user->isCanGetMonthCard());
    user->buyMonthCard();
    EXPECT_EQ(user->getMonthCardLeft(), 30);

    // The device's clock is behind, and the server hasn't told its time yet in this run.
    LoginProxy& login = *Singleton<LoginProxy>::Get();
    const auto serverTime = static_cast<uint64_t>(engine::Clock::now() + 100 * day);
    login.setServerTime(serverTime);
    user->setGameServerId("gamed0");
    user->update(0);
    // With 0 the server's time is unknown again, and the purchase has to go by the time stored in
    // the update above. By the device's clock, 100 days behind, the card would have run out
    // already.
    login.setServerTime(0);
    user->buyMonthCard();
    login.setServerTime(serverTime);
    EXPECT_EQ(user->getMonthCardLeft(), 30);
}

TEST_F(Player, PaymentsKeepToTheLimitsOfTheOperator) {
    // 50 is the limit for a day and 60 for a month. After 30, another 20 just fit the day; on the
    // next day 30 more just fit the month. Reaching a limit is allowed, passing it isn't.
    resource("PayLimit.csv", "\n\n1,1,50,60\n");
    loadTables();
    ChannelApi& channel = *Singleton<ChannelApi>::Get();
    channel.setChannelInfo(1, 1);
    auto user = startOffline();
    EXPECT_FALSE(user->isCostMax(100)) << "the first one is never refused";
    user->addCostMoney(30);
    EXPECT_FALSE(user->isCostMax(20));
    EXPECT_TRUE(user->isCostMax(21));
    engine::Clock::advance(86400);
    EXPECT_FALSE(user->isCostMax(30));
    EXPECT_TRUE(user->isCostMax(31)) << "the month's limit";
    // No row fits these numbers, so no limit holds.
    channel.setChannelInfo(1, 999);
    EXPECT_FALSE(user->isCostMax(1000));
}

TEST_F(Player, SpendingCountsByDateNotByDayNumber) {
    auto user = startOffline();
    const auto pay = [&](double day, int amount) {
        // Days are counted from 1 January 2020. As 2020 has 366 days, 31 is 1 February and 366 +
        // 31 is 1 February 2021, so day and month agree while the year differs.
        engine::Clock::takeOver(noon + day * 86400);
        user->addCostMoney(amount);
        pelko::UserData record;
        record.ParseFromString(user->getPlayerDataStr());
        return std::pair(record.mcostdata().costmoney(), record.mcostdata().costmonthmoney());
    };
    EXPECT_EQ(pay(0, 30), std::pair(30u, 30u));
    EXPECT_EQ(pay(1, 10), std::pair(10u, 40u));
    EXPECT_EQ(pay(31, 10), std::pair(10u, 10u)) << "1 February is another day than 1 January";
    EXPECT_EQ(pay(366 + 31, 10), std::pair(10u, 10u)) << "so is February of the next year another month";
}

TEST_F(Player, NewerServerRecordIsMergedByDiamondsAndByLevel) {
    auto user = start();
    user->setSaveDataOnLine(true);
    user->setGoldCoin(80, true);
    user->setMaxOpenCheckPoint(1030);
    user->updateCheckPoint(1030, 2, 3);
    user->setProp(1, 1, true);

    pelko::UserData server;
    server.set_gold(100);
    server.set_maxopencheckpoint(1020);
    pelko::PropSaveData& prop = *server.add_propdata();
    prop.set_id(2);
    prop.set_count(5);
    EXPECT_TRUE(user->syncSaveDataServer(server));
    EXPECT_EQ(user->getGoldCoin(), 80) << "without a version it is ignored";

    // The server has more diamonds, 100 against 80, so its props replace the player's own. The
    // player has come further, 1030 against 1020, so his levels stay. The version afterwards is 2,
    // not the server's 5.
    server.set_version(5);
    EXPECT_TRUE(user->syncSaveDataServer(server));
    EXPECT_EQ(user->getGoldCoin(), 100);
    EXPECT_EQ(user->getProp(1), 0);
    EXPECT_EQ(user->getProp(2), 5);
    EXPECT_EQ(user->getCheckPointStar(1030), 3);
    EXPECT_EQ(user->getCurSaveDataVersion(), 2u);
    EXPECT_EQ(start()->getProp(2), 5);
}

TEST_F(Player, KeepsWhatFollowsACrashRightAfterTheUpload) {
    auto user = startOffline();
    user->addGoldCoin(50);
    pelko::UserData copy;
    // The copy is the player's own upload, then he plays on: 50 becomes 80, and 80 becomes 70. At
    // the last sync the copy has 80 and he has 70, but the copy is older and must not win by its
    // diamonds.
    for (const int change : {30, -10}) {
        user->syncSaveDataServer(copy);
        ASSERT_TRUE(copy.ParseFromString(user->getPlayerDataStr()));
        // Nothing is saved by hand before this, so the new object knows what the sync itself left
        // on the disk.
        user = start();
        user->addGoldCoin(change);
    }
    user->syncSaveDataServer(copy);
    EXPECT_EQ(user->getGoldCoin(), 50 + 30 - 10);
}

TEST_F(Player, NewDeviceTakesTheServersRecordWhole) {
    pelko::UserData server;
    server.set_gold(30);
    server.mutable_logindata()->set_gameserverdir("host:1");
    pelko::CheckPtSaveData& level = *server.add_checkpoint();
    level.set_id(1020);
    level.set_stars(2);
    // Two entries have the same id, which shows below which one is changed and which one is read.
    for (const uint32_t state : {1, 2}) {
        pelko::MissionState& mission = *server.mutable_missiondata()->add_missionstates();
        mission.set_missionid(7);
        mission.set_state(state);
    }
    auto user = start();
    Listener notices({MSG_MONEY_CHANGE, MSG_CHANGE_NAME});
    user->setPlayerDataStr(server.SerializePartialAsString());
    Listener::bus().update();
    EXPECT_THAT(notices.received, ElementsAre(MSG_MONEY_CHANGE, MSG_CHANGE_NAME));
    // A new profile has 1 here. The 0 shows that the server's list took its place and wasn't mixed
    // with it.
    EXPECT_EQ(user->getCheckPointState(1010), 0);
    user->updateCheckPoint(1020, 2, 3);
    user->updateMissionInfo(7, 0);  // changes the first entry,
    user->updateMissinValue(8, 3);
    user->saveToFile();

    user = start();
    EXPECT_EQ(user->getGoldCoin(), 30);
    EXPECT_EQ(user->getCheckPointStar(1020), 3);
    EXPECT_EQ(user->getMissionStateById(7), 2);  // while the last one is read
    EXPECT_EQ(user->getMissionValueById(8), 3);
}

// Else the next list would take for yesterday's what he has done since.
TEST_F(Player, ARecordWithoutMissionsKeepsTheDayOfTheFirstList) {
    pelko::UserData server;
    server.set_gold(30);
    const auto user = start();
    user->setPlayerDataStr(server.SerializePartialAsString());
    user->setMissionUpdateTime(5);
    EXPECT_EQ(user->getMissionUpdateTime(), 5);
}

TEST_F(Player, GameServerAloneBringsNoLoginAddress) {
    auto user = startOffline();
    user->setGameServerDir("host:1");
    EXPECT_EQ(user->getLoginServerDir(), "");
    user->savePlayerData();
    EXPECT_EQ(start()->getGameServerDir(), "host:1");
}

TEST_F(Player, ServerTimeIsStoredWhenTheLoginEnds) {
    auto user = startOffline();
    user->setGameServerId("gamed3");
    Singleton<LoginProxy>::Get()->setServerTime(1600000000);
    user->update(0);
    // No delayed save is waiting any more, so the time must already be in the file that the next
    // start reads.
    EXPECT_FALSE(countdowns().hasKey("save_lastserver"));
    user = start();
    EXPECT_EQ(user->getLastServerTime(), 1600000000u);
    EXPECT_EQ(user->getGameServerName(), "gamed3");
}

// The program is killed while it saves again and again. What it reported as saved must be there.
TEST_F(Player, SavesSurviveBeingKilled) {
    // A fixed seed gives the same waiting times on each run.
    srand(1);
    uint32_t saved = 0;
    for (int round = 0; round < 40; ++round) {
        int report[2];
        ASSERT_EQ(pipe(report), 0);
        const pid_t child = fork();
        if (child == 0) {
            auto user = startOffline();
            MailData mails;
            pelko::CSGetMailResp reply;
            for (uint32_t count = saved + 1;; ++count) {
                reply.set_mailno(count);
                // The mail goes first, then the diamonds, then the report. So the mail's number is
                // not behind the diamonds at any kill, and both have reached each number that is
                // reported.
                mails.addNewMail(reply);
                user->setGoldCoin(static_cast<int>(count), true);
                if (write(report[1], &count, sizeof count) != sizeof count) _exit(1);
            }
        }
        // The parent has to give up its writing end, or the reading loop below would wait forever
        // after the child is dead.
        close(report[1]);
        uint32_t count;
        // Odd rounds wait for a first report, so the kill falls among the saves; even ones may
        // kill while the child is still starting.
        if (round % 2 == 1 && read(report[0], &count, sizeof count) == sizeof count) saved = count;
        usleep(static_cast<useconds_t>(rand() % 60000));
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        while (read(report[0], &count, sizeof count) == sizeof count) saved = count;
        close(report[0]);

        auto user = start();
        ASSERT_GE(static_cast<uint32_t>(user->getGoldCoin()), saved);
        ASSERT_GE(MailData().getMailNo(), saved);
        // The child may die between a save and its report, so the file can be ahead of the last
        // number read. The next child counts on from what is really there.
        saved = static_cast<uint32_t>(user->getGoldCoin());
    }
    EXPECT_GT(saved, 10u) << "the children must have come to saving";
}

class Mails : public Player {};

TEST_F(Mails, FileIsFramedAndPadded) {
    // Building the object is enough to write the file, even without a mail.
    MailData();
    EXPECT_EQ(StoreFile::read("maildata.db").substr(0, 9), std::string("\x10\0\0\0\x07\x08\0\x10\0", 9));
    EXPECT_EQ(StoreFile::read("maildata.db").size(), 16u);
}

TEST_F(Mails, KeepsTheNewestAndDropsTheExpired) {
    MailData mails;
    pelko::CSGetMailResp reply;
    const auto add = [&](uint32_t id, double outdate) {
        pelko::CSMailInfo& mail = *reply.add_mailinfo();
        mail.set_id(id);
        mail.set_title("t");
        mail.set_content("c");
        mail.set_plugin("");
        mail.set_sendtime(0);
        mail.set_outdate(static_cast<uint32_t>(outdate));
    };
    // Mails 1 to 152 expire at noon and 153 a second before. Of the 153, the two oldest are
    // dropped, so the box begins with 3. At noon by the server's time 153 goes too, and the 150
    // that expire just then stay.
    for (uint32_t id = 1; id <= 153; ++id) add(id, noon + (id == 153 ? -1 : 0));
    reply.set_mailno(7);
    mails.addNewMail(reply);
    EXPECT_EQ(mails.getMailSize(), 151);
    EXPECT_EQ(mails.getMailInfo(0).id(), 3u);

    engine::Clock::advance(40 * 86400);
    EXPECT_EQ(MailData().getMailSize(), 151) << "the device's clock may be wrong";
    Singleton<LoginProxy>::Get()->setServerTime(noon);
    const MailData nextStart;
    EXPECT_EQ(nextStart.getMailSize(), 150);
    EXPECT_EQ(nextStart.getMailNo(), 7u);
}

// The server sends what comes after the number that it is told.
TEST_F(Mails, AreAskedForFromTheFirstAfterDamage) {
    pelko::DataMail record;
    record.set_newmail(true);
    record.set_mailno(7);
    const std::string whole = record.SerializeAsString();
    put("maildata.db", StoreFile::pack(whole));
    EXPECT_EQ(MailData().getMailNo(), 7u);

    record.mutable_mailinfovec()->add_mailinfo()->set_id(5);  // its texts are lost
    // Whatever the damage, the number falls back to 0 and no mail is kept, so that the server
    // sends them all again. The strings with zero bytes need their lengths given, or they would
    // end at the first zero.
    for (const std::string& file :
         {StoreFile::pack(record.SerializePartialAsString()), StoreFile::pack(whole + "\x1a\x09part"),
          std::string("\xff\xff\xff\xff\0abc", 8), std::string("\x03\0\0\0\x08", 5), std::string("x")}) {
        put("maildata.db", file);
        const MailData mails;
        EXPECT_EQ(mails.getMailNo(), 0u);
        EXPECT_EQ(mails.getMailSize(), 0);
        EXPECT_EQ(StoreFile::read("damaged_maildata.db"), file);
    }
}

TEST_F(Mails, AttachmentsAreReadAsWritten) {
    using Award = std::map<int, int>;
    // Reading starts at the first opening brace and stops at the next brace of either kind. A
    // thing without a colon counts once, and an empty count is 0. The first of two equal ids wins,
    // and ids that aren't positive numbers are left out. Text without braces gives nothing.
    const std::pair<const char*, Award> cases[] = {
        {"{1001:2,20001:50}", {{1001, 2}, {20001, 50}}},
        {"abc{5:1}xyz", {{5, 1}}},
        {"{20002}", {{20002, 1}}},
        {"{7:}", {{7, 0}}},
        {"{5:1,5:9}", {{5, 1}}},
        {"{1:2{3:4}", {{1, 2}}},
        {"{0:4,-3:2,x:1}", {}},
        {"{}", {}},
        {"5:1", {}},
        {"", {}},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(MailData::getAward(text), expected) << text;
}

}  // namespace
