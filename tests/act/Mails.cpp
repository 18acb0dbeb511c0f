/*
 * Tests the mails of the activities window. Mails come in through answer(), a claim is made by
 * tapping a row and its button, and the reply to it goes in as a whole frame through RecvPkg().
 * MailData is the store behind the list, so the tests compare its size with the rows. The ids and
 * the text are static and aren't reset: TheListFollowsItsStore needs a process in which no mail
 * has come before it.
 */
#include "ActScreen.h"
#include "game/user/MailData.h"
#include "server/Frames.h"

using testing::ElementsAre;

namespace {

class Mails : public ActScreen {
protected:
    Mails() { connect(); }

    // Ids go on from 1.
    static void receive(const std::vector<std::string>& attachments) {
        answer([&](pelko::S2ClientMsg& reply) {
            auto& mails = *reply.mutable_getmail_resp();
            mails.set_newmail(true);
            for (const std::string& attachment : attachments) {
                pelko::CSMailInfo& mail = *mails.add_mailinfo();
                mail.set_id(++lastId);
                mail.set_title("Mail " + std::to_string(lastId));
                mail.set_content(content);
                mail.set_plugin(attachment);
                mail.set_sendtime(1577880000);
                // TheListFollowsItsStore sets the server's time one second past this to let them
                // expire.
                mail.set_outdate(4000000000);
            }
            mails.set_mailno(lastId);
        });
    }
    // The reply names no mail, so the game itself has to know which claim it belongs to.
    static void answerClaim(const std::vector<uint32_t>& codes) {
        pelko::S2ClientMsg reply;
        reply.mutable_delmail_resp()->mutable_ret()->Add(codes.begin(), codes.end());
        const std::string frame = Frames::write(pelko::CMD_DELMAIL, reply);
        net().RecvPkg(frame.data(), static_cast<int>(frame.size()));
        run(0.1f);
    }

    static engine::ListView* list() {
        const ActLayout* const page = control().getActPanel()->getActLayout(ACT_MAIL);
        return engine::findBelow<engine::ListView>(page, "ListView_1");
    }
    static std::vector<int> rows() {
        std::vector<int> ids;
        for (const auto& row : list()->container()->childrenInOrder()) ids.push_back(row->tag());
        return ids;
    }
    void claim(int row) {
        tap(list()->item(row));
        // The first tap unfolds the mail; its button is looked for one step later.
        step();
        tap(list()->item(row)->findDeep("Button_7"));
        run(8);  // the spinner gives up
    }
    std::vector<int> things() const {  // of those that the mails below hold
        return {player().getProp(5), player().getProp(6), player().getProp(7), player().getGoldCoin()};
    }

    static inline uint32_t lastId = 0;
    static inline std::string content = "Dear cook";
};

// Pairs of id and count. As things() shows, 20001 is paid out in coins, while 5, 6 and 7 are
// props.
const std::string threeThings = "{7:2,20001:30,5:1}", oneThing = "{6:4}";

TEST_F(Mails, AClaimGivesWhatThatMailHeldWhateverThePlayerDoesMeanwhile) {
    player().setGoldCoin(0, false);
    open().setTypeIdx(ACT_MAIL);
    // Between claim and answer the player does nothing, opens the other mail, tries to claim that
    // one too, changes the tab or closes the window.
    const std::function<void()> meanwhile[] = {
        [] {},
        [] { tap(list()->item(1)); },
        [this] { list()->jumpToBottom(), claim(1); },
        [] { control().getActPanel()->setTypeIdx(ACT_SIGN_IN); },
        [] { control().getActPanel()->setShow(false); },
    };
    for (const auto& doSomething : meanwhile) {
        SCOPED_TRACE(&doSomething - meanwhile);
        receive({threeThings, oneThing});
        for (const int prop : {5, 6, 7}) player().setProp(prop, 0, false);
        player().setGoldCoin(0, false);
        claim(0);
        doSomething();
        answerClaim({0});
        // This second answer belongs to no claim and may give nothing, even where the other mail
        // was tapped for a claim meanwhile.
        answerClaim({0});
        EXPECT_THAT(things(), ElementsAre(1, 0, 2, 30));
        // The claimed mail is gone, and the one left is the newest.
        EXPECT_THAT(rows(), ElementsAre(lastId));

        open().setTypeIdx(ACT_MAIL);
        Window::find("GiftAwardNode.csb")->setShow(false);
        // Claiming the other mail empties the store, so the next round begins with two mails again
        // and the same rows.
        claim(0);
        answerClaim({0});
        EXPECT_EQ(player().getProp(6), 4);
        EXPECT_EQ(Singleton<MailData>::Get()->getMailSize(), 0);
        Window::find("GiftAwardNode.csb")->setShow(false);
    }
}

TEST_F(Mails, ACodeWithholdsTheThingAtItsPlace) {
    // The codes go by ascending id and not by the order in the text. Of "{7:2,20001:30,5:1}" the
    // first code is for 5, the second for 7 and the third for 20001, so {0, 5} withholds the two
    // of 7. Things without a code are given, and codes beyond the last thing do nothing.
    const struct {
        std::string attachment;
        std::vector<uint32_t> codes;
        std::vector<int> things;
    } cases[] = {
        {threeThings, {}, {1, 0, 2, 30}},     {threeThings, {5}, {0, 0, 2, 30}},
        {threeThings, {0, 5}, {1, 0, 0, 30}}, {threeThings, {5, 5, 5, 5}, {0, 0, 0, 0}},
        {oneThing, {0}, {0, 4, 0, 0}},        {oneThing, {5}, {0, 0, 0, 0}},
        {"{20003:9}", {}, {0, 0, 0, 0}},  // energy for matches
    };
    const int energy = player().getPvpPower();
    for (const auto& [attachment, codes, expected] : cases) {
        SCOPED_TRACE(&codes - &cases[0].codes);
        receive({attachment});
        open().setTypeIdx(ACT_MAIL);
        for (const int prop : {5, 6, 7}) player().setProp(prop, 0, false);
        player().setGoldCoin(0, false);
        claim(0);
        answerClaim(codes);
        EXPECT_EQ(things(), expected);
        EXPECT_EQ(Singleton<MailData>::Get()->getMailSize(), 0);
        Window::find("GiftAwardNode.csb")->setShow(false);
    }
    // Energy isn't among things(), so it is checked here: of the cases only the last one adds to
    // it.
    EXPECT_EQ(player().getPvpPower(), energy + 9);
}

// The store drops the oldest ones by itself.
TEST_F(Mails, TheListFollowsItsStore) {
    open().setTypeIdx(ACT_MAIL);
    EXPECT_EQ(textOf(control().getActPanel()->getActLayout(ACT_MAIL), "Text_1"), "You have no mail.");
    EXPECT_FALSE(control().checkCurrActCanGet());
    receive(std::vector<std::string>(150, oneThing));
    EXPECT_TRUE(control().checkActCanGetByType(ACT_MAIL));
    // One row is unfolded while the store drops mails from the front, so the list has to take out
    // rows above an open one.
    tap(list()->item(3));
    EXPECT_EQ(list()->item(3)->size().height, 470);
    receive({oneThing, oneThing, oneThing});
    // 150 and 3 make 153 mails, of which 151 stay: 1 and 2 have been dropped, and the list now
    // runs from 3 to 153.
    EXPECT_EQ(list()->itemCount(), 151);
    EXPECT_EQ(rows().front(), 3);
    EXPECT_EQ(rows().back(), 153);
    tap(list()->item(2));
    EXPECT_EQ(list()->item(2)->size().height, 470);
    login().setServerTime(4000000001);  // they have all expired
    Singleton<MailData>::Get()->removeOldMail();
    EXPECT_EQ(list()->itemCount(), 0);
}

TEST_F(Mails, APreviewEndsAfterAWholeCharacter) {
    // Both characters of the text take three bytes in UTF-8, so 28 of them end at byte 84. A cut
    // at a number that three doesn't divide would leave a broken character.
    constexpr size_t shown = 28, bytes = 3;
    open().setTypeIdx(ACT_MAIL);
    content.clear();
    for (int i = 0; i < 100; ++i) content += "米饭";
    receive({oneThing});
    EXPECT_EQ(textOf(list()->item(0), "Text_1_0"), content.substr(0, shown * bytes));
}

TEST_F(Mails, ALongTextMakesItsMailHigher) {
    open().setTypeIdx(ACT_MAIL);
    for (int i = 0; i < 200; ++i) content += " and cook";
    receive({oneThing, oneThing});
    std::vector<float> heights;
    // The first mail is opened twice, with the other one between, to see that its height comes out
    // the same and doesn't add up.
    for (const int row : {0, 1, 0}) {
        // A row is brought into view before it is tapped.
        row == 0 ? list()->jumpToTop() : list()->jumpToBottom();
        tap(list()->item(row));
        step();
        const engine::Node* const mail = list()->item(row)->findName("ScrollView_1");
        heights.push_back(list()->item(row)->size().height);
        EXPECT_GT(heights.back(), mail->findName("Text_1_0_1")->size().height + 240);
    }
    EXPECT_THAT(heights, ElementsAre(heights[0], heights[0], heights[0]));
}

}  // namespace
