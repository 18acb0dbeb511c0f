/*
 * Plays moments in which the player is already in the game while the server's answers are late,
 * missing or replaced. The rules given to server.add() decide what becomes of an answer, so they
 * are set before the request they are meant for. The tests change the player locally, let the
 * answers in and check that nothing paid is lost and that open pages follow. A changed name or
 * title serves as the sign that an answer was taken in.
 */
#include "SaveData.pb.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/Text.h"
#include "game/act/ActControl.h"
#include "game/basic/ui/FriendSystem.h"
#include "game/net/NetPack.h"
#include "game/ui/PropsControl.h"
#include "game/user/MailData.h"
#include "login/OnlineGame.h"
#include "server/Frames.h"

namespace {

// The player is in the hub, and the server comes late.
class Latecomer : public OnlineGame {
protected:
    static constexpr int playerInfo = pelko::CMD_SYCPLAYERINFO;

    static pelko::S2ClientMsg richInfo() {
        pelko::S2ClientMsg message;
        message.mutable_sycplayerinfo_resp()->set_playertitle(1);
        message.mutable_sycplayerinfo_resp()->set_energy(1);
        message.mutable_sycplayerinfo_resp()->set_diamond(5000);
        return message;
    }
};

// The first request is answered late and the later ones never, so the answer that comes doesn't
// know of all that was paid since. Taken as it stands it would wipe that out; the balance must be
// 500 + 240 + 230 = 970.
TEST_F(Latecomer, AnAnswerTakesNothingBackThatWasPaidMeanwhile) {
    player().setGoldCoin(500, true);
    server.add({.command = playerInfo, .times = 1, .delay = 0.2});
    server.add({.command = playerInfo, .isSilent = true});
    enter();
    for (const int pack : {240, 230}) {
        player().addGoldCoin(pack);
        control().sendSyncPlayerInfoRqst();
    }
    ASSERT_TRUE(await([] { return player().getPlayerName() == "Player 1001"; })) << "the first answer";
    EXPECT_EQ(player().getGoldCoin(), 970);

    server.clearFaults();
    net().DisConnect();
    // Emptied so that the wait below can only end with the answer of the second login, not with
    // the name left from the first.
    player().setPlayerName("");
    enter();
    ASSERT_TRUE(await([] { return player().getPlayerName() == "Player 1001"; }));
    EXPECT_EQ(player().getGoldCoin(), 970);
}

// Without a line the two requests can't reach the server. If they were still counted as open, the
// answer to the next login would pass for an early one and its 5000 diamonds would be left out.
TEST_F(Latecomer, PaymentsWithoutALineLeaveNoAnswerToWaitFor) {
    player().setSaveDataOnLine(true);  // no newcomer
    enter();
    login().enterAgain();
    for (int payment = 0; payment < 2; ++payment) control().sendSyncPlayerInfoRqst();
    server.add({.command = playerInfo, .bytes = Frames::write(playerInfo, richInfo())});
    EXPECT_TRUE(stepUntil([] { return player().getGoldCoin() == 5000; }));
}

TEST_F(Latecomer, ANewcomerAsksForHisRecordFirst) {
    server.add({.command = pelko::CMD_GETPLAYERDATA, .isSilent = true});
    enter();
    ASSERT_TRUE(await([this] { return server.count(pelko::CMD_GETPLAYERDATA) == 1; }));
    // Long enough for the first request to be given up and sent again.
    run(7.1f);
    EXPECT_TRUE(await([this] { return server.count(pelko::CMD_GETPLAYERDATA) == 2; })) << "and again";
    EXPECT_EQ(server.count(playerInfo), 0);

    // The silent server won't answer, so the refusal is handed to the proxy directly. It ends the
    // wait for the record, and the login moves on to the player info.
    pelko::CSErrorMsg refusal;
    refusal.set_errcode(1);
    control().getSyncProxy()->fault(refusal);
    ASSERT_TRUE(await([this] { return server.count(playerInfo) == 1; })) << "and goes on without it";

    server.send(1001, playerInfo, richInfo());
    ASSERT_TRUE(await([] { return player().getPlayerTitle() == 1; }));
    EXPECT_EQ(player().getGoldCoin(), 0) << "they are in the record as well, which is still to come";
}

// The server tells of a payment as soon as the player is in, and keeps his record for a moment.
TEST_F(Latecomer, WhatIsPaidBeforeTheRecordComesIsAddedToIt) {
    // The first request for the record stays unanswered and the second login brings it. What was
    // paid in between is added to the copy: 5000 + 130 = 5130 diamonds and 140 + 2 = 142 props.
    // The highest level, 1160, comes from the copy alone.
    constexpr int prop = 10001;
    pelko::UserData copy;
    copy.set_version(1);
    copy.set_gold(5000);
    copy.set_maxopencheckpoint(1160);
    copy.add_propdata()->set_id(prop);
    copy.mutable_propdata(0)->set_count(140);
    server.setPlayer({1001, "me", "", copy.SerializeAsString()});
    server.add({.command = pelko::CMD_GETPLAYERDATA, .times = 1, .isSilent = true});
    enter();
    ASSERT_TRUE(await([this] { return server.count(pelko::CMD_GETPLAYERDATA) == 1; }));
    player().addGoldCoin(130);
    player().addProp(prop, 2);
    control().sendSyncPlayerInfoRqst();

    net().DisConnect();
    enter();
    ASSERT_TRUE(await([] { return player().getPlayerName() == "Player 1001"; }));
    EXPECT_EQ(player().getGoldCoin(), 5130);
    EXPECT_EQ(player().getProp(prop), 142);
    EXPECT_EQ(player().getMaxOpenCheckPoint(), 1160);
}

// First it takes the place of a new record, then another phone has played on.
TEST_F(Latecomer, PagesThatStandShowTheRecord) {
    constexpr int lesson = 1, prop = 1, wonHere = 1050;
    player().setGuideFinish(lesson);
    go(PAGE_SELECT_WORLD);
    go(PAGE_SELECT_LEVEL);
    // These nodes are made once, before any record comes, and read in both rounds. New values must
    // therefore reach pages that already stand.
    const engine::Node* const map = GameScene::CurGameScene->getUIRoot();
    const engine::Node* const bag = Window::Create("backpackDialog.csb");
    const engine::Node* const lobby = Window::Create("PVPDialog.csb");
    PropItem* const inBar = Singleton<PropsControl>::Get()->getPropItem(EPROP_POS_1);
    inBar->updateUI(prop);
    const auto isLocked = [map](int level) {
        return map->findDeep("mMap" + std::to_string(level))->findDeep("Sprite_1")->isVisible();
    };
    // Either sign is enough, so a level counts as not won only when both are gone.
    const auto looksWon = [map](int level) {
        const engine::Node* const button = map->findDeep("mMap" + std::to_string(level));
        return button->findDeep("mStar_3_1")->isVisible() ||
               dynamic_cast<const engine::Widget*>(button->findDeep("mBg"))->isHighlighted();
    };
    const auto textOf = [](const engine::Node* root, const char* label) {
        return dynamic_cast<engine::Text*>(root->findDeep(label))->text();
    };
    // Each round uses its level as version, diamonds, power and prop count too, so one figure can
    // be looked for everywhere, and the second copy (1030) is newer than the first (1020). The
    // first arrives with a login, the second on request.
    for (const int level : {1020, 1030}) {
        SCOPED_TRACE(level);
        EXPECT_TRUE(isLocked(level));
        // Won only on this phone. The copy doesn't hold it, so the page has to take it off again;
        // the check below makes sure that it was shown at all.
        player().updateCheckPoint(wonHere, LEVEL_PASSED, 3);
        bus().sendMessage(MSG_REFRESH_STAR, "");
        step();
        ASSERT_TRUE(looksWon(wonHere));
        pelko::UserData copy;
        copy.set_version(level);
        copy.set_gold(level);
        copy.set_power(level);
        copy.set_playericon(7);
        copy.set_maxopencheckpoint(level);
        copy.add_checkpoint()->set_id(level);
        copy.mutable_checkpoint(0)->set_pass(1);
        copy.add_propdata()->set_id(1);
        copy.mutable_propdata(0)->set_count(level);
        server.setPlayer({1001, "me", "", copy.SerializeAsString()});
        level == 1020 ? enter() : control().sendSyncSaveDataRqst();
        EXPECT_TRUE(await([=] { return !isLocked(level); }));
        EXPECT_EQ(textOf(map->findDeep("mScroceBuy_0"), "Text_1"), std::to_string(level));
        for (const auto& [place, label] : {std::pair(bag, "ItemCount"), {inBar, "Text_19"}}) {
            EXPECT_EQ(textOf(place, label), std::to_string(level)) << label;
        }
        EXPECT_FALSE(looksWon(wonHere));
        EXPECT_TRUE(player().getGuideFinish(lesson));
        const auto isUploaded = [this] { return server.count(pelko::CMD_SYNCPLAYERDATA) == 1; };
        ASSERT_TRUE(await(isUploaded)) << "or it takes the place of the next copy";
    }
    const auto* const head = dynamic_cast<engine::Sprite*>(lobby->findDeep("Player_Icon"));
    EXPECT_EQ(head->frame()->name(), FriendSystem::GetPlayerIconNameFromId(7));
}

TEST_F(Latecomer, HearsOfEachPropThatALevelTakes) {
    constexpr int timer = 5, freezer = 7;  // they take effect at once
    const auto use = [](int prop) {
        player().setProp(prop, 1, false);
        Singleton<PropsControl>::Get()->setProp(prop, false);
    };
    player().setSaveDataOnLine(true);  // no newcomer
    go(PAGE_GAME);
    // Used before the login, so it is reported afterwards with CMD_SYCITEM. The freezer, used when
    // the line is up, goes out with CMD_USEITEM.
    use(timer);
    enter();
    EXPECT_TRUE(await([this] { return server.count(pelko::CMD_SYCITEM) == 1; }));
    use(freezer);
    EXPECT_TRUE(await([this] { return server.count(pelko::CMD_USEITEM) == 1; }));
}

TEST_F(Latecomer, MailsExpireOnceTheServersTimeIsKnown) {
    constexpr double month = 31 * 86400;
    // The server's clock is 31 days ahead. The mail is accepted at first and leaves when that time
    // is applied, and the mark for waiting mail has to go with it.
    server.setClockOffset(month);
    MailData& mails = *Singleton<MailData>::Get();
    enter();
    ASSERT_TRUE(await([&] { return mails.getMailSize() == 1; }));
    EXPECT_TRUE(stepUntil([&] { return mails.getMailSize() == 0; }));
    EXPECT_TRUE(await([] { return !Singleton<ActControl>::Get()->checkActCanGetByType(ACT_MAIL); }));
    EXPECT_GT(login().getServerTime(), engine::Clock::seconds());
}

}  // namespace
