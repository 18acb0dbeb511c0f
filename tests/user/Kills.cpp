/*
 * Checks that what a player earns, pays or buys comes whole and not twice, even if the game dies
 * at a flush. The fsync defined here takes the place of the library's and ends the process when
 * its countdown runs out. live forks a process for each run of the game, and killAtEachSave
 * repeats a scenario with the kill one flush later each time. The processes share the save folder
 * but no memory, so a later run has to work from the files, and checks inside a child reach the
 * test through its exit code.
 */
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

#include "SaveData.pb.h"
#include "engine/stage/Events.h"
#include "engine/ui/Find.h"
#include "game/act/ActMail.h"
#include "game/app/ChannelApi.h"
#include "game/app/ChannelCallbacks.h"
#include "game/app/shortcuts.h"
#include "game/balance/BalanceControl.h"
#include "game/login/LoginProxy.h"
#include "game/meta/DayTaskControl.h"
#include "game/meta/EarlyPayments.h"
#include "game/meta/ShopDialog.h"
#include "game/net/NetManager.h"
#include "game/net/NetPack.h"
#include "game/net/Session.h"
#include "game/ui/PropsControl.h"
#include "game/ui/SelectLevelPage.h"
#include "game/user/MailData.h"
#include "game/user/StoreFile.h"
#include "game/user/SyncControl.h"
#include "screens/GameScreen.h"

namespace {
constexpr int wrong = 1, killed = 9;
int flushesLeft = 0;  // until the game is killed; 0: it lives
}  // namespace

// Every save ends up here: once before the new file takes the old one's place, and once after it.
extern "C" int fsync(int file) {
    // The process ends before the flush it was counted to: with 3, two flushes get through and the
    // third never happens.
    if (flushesLeft > 0 && --flushesLeft == 0) _exit(killed);
    // The system call is made directly, as a call of fsync would come back to this function.
    return static_cast<int>(syscall(SYS_fsync, file));
}

namespace {

constexpr int steamBasket = 10001, power = 1002;  // as the shop sells them
constexpr int level = 1010;

void takeGift() {
    if (!player().getReceiveAward(level)) SelectLevelPage::create()->getGift(level);
}

void receiveMail() {
    pelko::CSGetMailResp reply;
    reply.set_mailno(1);
    pelko::CSMailInfo& mail = *reply.add_mailinfo();
    mail.set_id(1);
    mail.set_plugin("{10001:2,20001:30,20002:5}");
    mail.set_outdate(4000000000);
    Singleton<MailData>::Get()->addNewMail(reply);
}

// A claim has to be sent. Whoever listens there never says a word.
void enterServer() {
    const int listener = ::socket(AF_INET, SOCK_STREAM, 0);
    ::listen(listener, 1);  // at any free port
    sockaddr_in address = {};
    socklen_t size = sizeof address;
    ::getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
    NetManager& net = *Singleton<NetManager>::Get();
    net.InitNetConnection("127.0.0.1", ntohs(address.sin_port));
    for (; !net.IsConnect(); usleep(1000)) Singleton<Session>::Get()->update();
    NetPack entry;
    // The listener stays silent, so the login's answer is built here and handed over by hand.
    entry.getS2CMsg().mutable_enterserver_resp()->set_overload(0);
    Singleton<LoginProxy>::Get()->DoRsp(entry);
}

void claimMail() {
    // An empty box means that an earlier life has finished the claim, so the same function serves
    // for acting and for going on.
    if (Singleton<MailData>::Get()->getMailSize() == 0) return;
    enterServer();
    const auto page = ActMail::create();
    page->updateInfo();
    page->onGetClickCallBack(engine::findBelow<engine::Widget>(page, "Button_7"));
    page->delCell({0});
}

// Plays the server's answer to a purchase. The price is for the whole lot: ten baskets at 36 take
// 50 diamonds down to 14.
void buy(uint32_t item, uint32_t count, uint32_t price) {
    pelko::CSBuyItemResp reply;
    reply.set_ret(0);
    reply.set_itemid(item);
    reply.set_count(count);
    reply.set_price(price);
    Singleton<PropsControl>::Get()->doBuyPropRsp(reply);
}

// Each life of the game is a process of its own, and finds what the one before has left on the disk.
class Kills : public GameScreen {
protected:
    // Returns 0 if the life's checks held, killed if the countdown ended it, and wrong for a
    // failed check or a crash. The child inherits the failures noted so far, so after one failed
    // check in the parent, a child that runs to its end also returns wrong.
    template <class Life>
    static int live(const Life& life) {
        const pid_t child = fork();
        if (child == 0) {
            player().initUserObj();
            // A new profile isn't written until it belongs to the player; without this there would
            // be no save to kill.
            player().setSaveDataOffLine(true);
            life();
            // Without _exit the child would go back into the test and run the rest of it a second
            // time.
            _exit(HasFailure() ? wrong : 0);
        }
        int status = 0;
        waitpid(child, &status, 0);
        return WIFEXITED(status) ? WEXITSTATUS(status) : wrong;
    }

    static void openShop() {
        const auto shop = ShopDialog::create();
        step();
    }

    // A new player begins and acts. Whenever something is saved, he goes on in another life.
    template <class Begin, class Act, class GoOn>
    void killAtEachSave(const Begin& begin, const Act& act, const GoOn& goOn) const {
        // Round 1 dies at the first flush of act, round 2 at the second, and so on, until act gets
        // through alive. With two flushes in act, round 3 ends the loop.
        int flush = 0, end = killed;
        while (end == killed) {
            SCOPED_TRACE(++flush);
            for (const auto& file : std::filesystem::directory_iterator(saves.path)) {
                std::filesystem::remove(file);
            }
            end = live([&] {
                begin();
                // Armed after begin, so that what begin saves is complete and isn't counted. The
                // parent's copy stays 0, so goOn is not killed.
                flushesLeft = flush;
                act();
                flushesLeft = 0;
            });
            EXPECT_NE(end, wrong);
            EXPECT_EQ(live(goOn), 0);
        }
        // One save flushes twice, so a scenario that saves at all gets to round 3 or later.
        EXPECT_GT(flush, 2) << "nothing was saved";
    }
};

TEST_F(Kills, TheGiftOfALevelIsTakenOnce) {
    killAtEachSave([] {}, takeGift,
                   [] {
                       takeGift();
                       EXPECT_EQ(player().getGoldCoin(), 20);
                       EXPECT_EQ(player().getProp(steamBasket), 1);
                   });
}

TEST_F(Kills, AMailGivesItsThingsOnce) {
    killAtEachSave(receiveMail, claimMail, [] {
        claimMail();
        EXPECT_EQ(Singleton<MailData>::Get()->getMailSize(), 0);
        EXPECT_EQ(player().getProp(steamBasket), 2);
        EXPECT_EQ(player().getGoldCoin(), 30);
        EXPECT_EQ(player().getPvePower(), 55);
    });
}

TEST_F(Kills, WhatIsPaidBeforeTheHubStandsIsCreditedOnce) {
    const auto pay = [] {
        EarlyPayments& payments = *Singleton<EarlyPayments>::Get();
        payments.add(3, "a"), payments.add(2, "b"), payments.add(3, "b");
    };
    killAtEachSave(pay, openShop, [] {
        openShop();
        EXPECT_EQ(player().getGoldCoin(),
                  130 + 60 + 60 + 130);  // the second one gives twice as much at first
        EXPECT_EQ(player().getBuyHisCountByID(3), 2);
    });
}

// Behind the channel's page no frames run.
TEST_F(Kills, APaymentIsKeptFromTheMomentItIsHeard) {
    const auto begin = [] {
        Singleton<SyncControl>::Get()->init();
        openShop();
    };
    // A countdown of 3 lets one whole save through and kills at the first flush of the next; 0
    // lets the process live.
    constexpr int flushesOfASave = 2;
    int paid = 0;
    for (const int flush : {0, flushesOfASave + 1}) {  // the second time the server's list misses it
        const std::string order = "order" + std::to_string(flush);
        live([&] {
            begin();
            Singleton<ChannelApi>::Get()->init();
            ChannelPayCallbackInfo payment{3, true, 0, order, 1};
            flushesLeft = flush;
            // No step follows, so what the next life finds was written during this call.
            engine::raiseEvent("Channel Pay", &payment);
        });
        paid += 130;
        for (int start = 0; start < 2; ++start) {
            EXPECT_EQ(live([&] {
                          begin();
                          EXPECT_EQ(player().getGoldCoin(), paid);
                          EXPECT_NE(StoreFile::read("sync_savedata.db").find(order), std::string::npos);
                      }),
                      0);
        }
    }
}

// The channel gives no order numbers.
TEST_F(Kills, ASecondPaymentThatReadsLikeTheFirstCounts) {
    const auto pay = [] { Singleton<EarlyPayments>::Get()->add(3, "", 1); };
    // The shop credits the first payment. The second, with the same arguments, is left for the
    // next life and must not be taken for the one already counted.
    live([=] { pay(), openShop(), pay(); });
    EXPECT_EQ(live([] {
                  openShop();
                  EXPECT_EQ(player().getGoldCoin(), 130 + 130);
              }),
              0);
}

// Of what is written when goods change hands, each file in its turn can't be: the disk is full, say.
TEST_F(Kills, GoodsComeOnceThoughAFileCantBeWritten) {
    // A folder that stands where the temporary file should go makes the writing fail.
    const auto blocked = [](const char* file) { return StoreFile::temporaryPath(file); };
    EXPECT_EQ(live([&] {
                  receiveMail();
                  Singleton<EarlyPayments>::Get()->add(3, "a");
                  // userdata.db can still be written, but the mail and payment a stay in their
                  // files as if nobody had taken them. A later life must not give them again.
                  for (const char* file : {"maildata.db", "payments.txt"}) {
                      std::filesystem::create_directory(blocked(file));
                  }
                  claimMail();
                  openShop();
                  Singleton<EarlyPayments>::Get()->add(3, "b");
                  openShop();
              }),
              0);
    const auto goOn = [] {
        claimMail();
        openShop();
        EXPECT_EQ(player().getGoldCoin(), 30 + 130 + 130);
    };
    EXPECT_EQ(live(goOn), 0);
    for (const char* file : {"maildata.db", "payments.txt"}) std::filesystem::remove(blocked(file));
    EXPECT_EQ(live(goOn), 0);

    EXPECT_EQ(live([&] {
                  Singleton<EarlyPayments>::Get()->add(2, "c");
                  // Now the credit itself can't be saved, so c has to go on waiting, and the next
                  // life credits both c and d.
                  std::filesystem::create_directory(blocked("userdata.db"));
                  openShop();
                  Singleton<EarlyPayments>::Get()->add(3, "d");
              }),
              0);
    std::filesystem::remove(blocked("userdata.db"));
    // The mail's 30 and the payments a to d, where c gives 60 twice: 540.
    constexpr int afterFour = 30 + 130 + 130 + 60 + 60 + 130;
    EXPECT_EQ(live([&] {
                  openShop();
                  EXPECT_EQ(player().getGoldCoin(), afterFour);

                  std::filesystem::create_directory(blocked("userdata.db"));
                  Singleton<EarlyPayments>::Get()->add(3, "e");
                  // This step credits e in memory, while f comes after it and still waits. The
                  // save below holds e without f, so the next life must add f alone: 540 + 130 +
                  // 130 = 800.
                  step();
                  Singleton<EarlyPayments>::Get()->add(3, "f");
                  std::filesystem::remove(blocked("userdata.db"));
                  player().saveToFile();  // with the first of the two
              }),
              0);
    EXPECT_EQ(live([&] {
                  openShop();
                  EXPECT_EQ(player().getGoldCoin(), afterFour + 130 + 130);
              }),
              0);
}

TEST_F(Kills, WhatIsBoughtAndItsPriceChangeHandsTogether) {
    const auto earn = [] { player().setGoldCoin(50, true); };
    // The kill may come before or after the purchase is stored, so two outcomes are right: 10
    // baskets with 14 diamonds, or 50 diamonds untouched.
    killAtEachSave(
        earn, [] { buy(steamBasket, 10, 36); },
        [] { EXPECT_EQ(player().getGoldCoin(), player().getProp(steamBasket) == 10 ? 14 : 50); });
    // 50 diamonds buy 50 power on top of the first 50, so the sum is 100 with or without the
    // purchase.
    killAtEachSave(
        earn, [] { buy(power, 50, 50); },
        [] { EXPECT_EQ(player().getGoldCoin() + player().getPvePower(), 100); });
}

TEST_F(Kills, ANewPhoneAddsWhatItHasToTheServersCopyOnce) {
    const auto meetCopy = [] {
        pelko::UserData copy;
        copy.set_version(12);
        copy.set_gold(5000);
        player().syncSaveDataServer(copy);
    };
    const auto win = [] { player().addGoldCoin(30); };
    killAtEachSave(win, meetCopy, [&] {
        // The same copy comes again: 5000 + 30 must stay 5030 and not become 5060.
        meetCopy();
        EXPECT_EQ(player().getGoldCoin(), 5030);
    });
}

// The fireworks take their time before the page that tells of it.
TEST_F(Kills, AWonLevelIsKept) {
    live([] {
        Singleton<GamePrecedure>::Get()->selectLevel(level);
        Singleton<BalanceControl>::Get()->startCheckPoint(level);
        for (const auto& [tag, star] : Singleton<BalanceControl>::Get()->getStarList()) {
            star->setEndTag(BaseStar::failed);  // it counts without any of them
        }
        Singleton<BalanceControl>::Get()->doCheckPtEnd(true, false);
        // After this one step the process ends, so the win must be saved by then.
        step();
    });
    EXPECT_EQ(live([] { EXPECT_EQ(player().getCheckPointState(level), 2); }), 0);
}

TEST_F(Kills, TheRewardOfAMissionComesWhole) {
    const auto claim = [] {
        pelko::CSMission mission;
        mission.set_missionid(5);
        mission.set_power(1);
        mission.set_diamond(7);
        mission.add_items()->set_itemid(steamBasket);
        mission.mutable_items(0)->set_count(2);
        Singleton<DayTaskControl>::Get()->updateMission(mission);
    };
    killAtEachSave([] {}, claim,
                   [] {
                       // Nothing is claimed again here, so the mission may be found untaken. Its
                       // state tells which set must be there as a whole: 51, 7 and 2, or 50, 0 and
                       // 0.
                       const bool isTaken = player().getMissionStateById(5) == 2;
                       EXPECT_EQ(player().getPvePower(), isTaken ? 51 : 50);
                       EXPECT_EQ(player().getGoldCoin(), isTaken ? 7 : 0);
                       EXPECT_EQ(player().getProp(steamBasket), isTaken ? 2 : 0);
                   });
}

}  // namespace
