/*
 * Tests how notices come in and how they are shown. Those for the board come as a file over HTTP,
 * with an HttpServer in the test as the other end, or as a packet through NetManager; lines that
 * run over the screen come as packets. Both meet in NoticeControl, whose lists the tests read
 * beside the title of the open window. Where to ask is written in update.json, which request()
 * puts in the saves' folder, ahead of other folders on the search path.
 */
#include <gmock/gmock.h>
#include <unistd.h>

#include <fstream>

#include "engine/ui/Find.h"
#include "engine/ui/Text.h"
#include "game/battle/BattleControl.h"
#include "game/meta/NoticeControl.h"
#include "game/meta/NoticeDialog.h"
#include "game/net/NetManager.h"
#include "game/net/NetPack.h"
#include "host/HttpServer.h"
#include "screens/GameScreen.h"

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The two values of noticetype: a line joins the lamp array, a board notice opens NoticeDialog.
constexpr int line = 1, board = 2;

class Notices : public GameScreen {
protected:
    Notices() {
        engine::Files::addSearchPathInFront(saves.path);
        control();  // it listens from now on, as from the logo on
    }

    void request(const std::string& settings) {
        // The stream is a temporary and closes at the end of this statement, so the file is
        // complete before requestNotice() reads it.
        std::ofstream(saves.path + "/update.json") << settings;
        control().requestNotice();
    }
    void waitForBoard() {
        // The download runs in real time, so the loop sleeps a millisecond between the steps and
        // gives up after about three seconds. It reports nothing by itself; the expectations after
        // it do.
        for (int i = 0; i < 3000 && control().getNoticeArray().empty(); ++i) {
            usleep(1000);
            step();
        }
    }
    static void push(int type, const std::string& text, int urgent = 0, int count = 1, int gap = 0) {
        NetPack pack;
        // DoOneCmd() gets the packet with its command set, unlike the replies that go straight to
        // a proxy.
        pack.getMsgHead().command = pelko::CMD_NOTICE;
        pelko::CSNoticeReq& notice = *pack.getS2CMsg().mutable_notice_req();
        notice.set_noticetype(uint32_t(type));
        notice.set_serious(uint32_t(urgent));
        notice.set_title(text);
        notice.set_content(text);
        notice.set_count(uint32_t(count));
        notice.set_timegap(uint32_t(gap));
        Singleton<NetManager>::Get()->DoOneCmd(pack);
    }
    static std::vector<std::string> textsOf(const NoticeControl::NoticeList& notices) {
        std::vector<std::string> texts;
        for (const auto& notice : notices) texts.push_back(notice->getNoticeContent());
        return texts;
    }
    static std::string shownTitle() {
        return engine::findBelow<engine::Text>(Window::find("NoticeDialog.csb"), "Text_Title")->text();
    }

    static NoticeControl& control() { return *Singleton<NoticeControl>::Get(); }
};

TEST_F(Notices, ComeFromTheNetElseFromTheLastFile) {
    HttpServer server;
    const std::string settings = R"({"config": {"url": ")" + server.url("/news/") + R"("}})";
    const std::string unreachable = R"({"config": {"url": "http://127.0.0.1:1/"}})";
    const auto fetch = [&](const std::string& from) {
        // An old board would end waitForBoard() at once, and an old mark would hide that this
        // notice hasn't set one.
        control().getNoticeArray().clear();
        control().setNewNotice(false);
        request(from);
        waitForBoard();
        EXPECT_TRUE(control().getNewNotice());
        return textsOf(control().getNoticeArray());
    };
    const auto packaged = testing::StartsWith("Welcome to the food fight!");

    // The failures come first: once a file has been fetched it is what later failures fall back
    // on, and the packaged notices would no longer show. The body "none" mustn't be taken for a
    // file.
    server.answer("/news/Notice.csv", "HTTP/1.1 404 Not Found\r\nContent-Length: 4\r\n\r\nnone");
    EXPECT_THAT(fetch(settings), Contains(packaged));
    EXPECT_THAT(fetch(unreachable), Contains(packaged));
    // The first two rows are headings. "#" in a text stands for a space, and the row that begins
    // with 2 stays out, which leaves "Two words" and "Three".
    server.answer("/news/Notice.csv", HttpServer::file("ID\nremarks\n"
                                                       "1,0,0,0,1,0,First,Two#words,0,0,0\n"
                                                       "2,0,0,0,1,0,Second,No,0,0,0\n"
                                                       "1,0,0,0,1,0,Third,Three,0,0,0\n"));
    EXPECT_THAT(fetch(settings), ElementsAre("Two words", "Three"));
    EXPECT_THAT(fetch(unreachable), ElementsAre("Two words", "Three"));
    // Four fetches, but two of them went to the unreachable address.
    EXPECT_THAT(server.asked(), ElementsAre("/news/Notice.csv", "/news/Notice.csv"));
}

TEST_F(Notices, SettingsWithoutAnAddressAskNobody) {
    HttpServer server;
    const std::string url = '"' + server.url("/") + '"';
    // In turn: JSON that breaks off, an address outside of "config", a list in place of the
    // object, a number as address, a list as the whole and an empty file.
    for (const std::string& settings :
         {R"({"config": {"url": )" + url, "{\"url\": " + url + "}", "{\"config\": [" + url + "]}",
          std::string(R"({"config": {"url": 7}})"), std::string("[]"), std::string()}) {
        request(settings);
    }
    server.answer("/Notice.csv", HttpServer::file("ID\nremarks\n1,0,0,0,1,0,First,One,0,0,0\n"));
    request(R"({"config": {"url": )" + url + "}}");
    waitForBoard();
    // The one request is that of the good settings, so the six before asked nobody.
    EXPECT_EQ(server.asked().size(), 1u);
    EXPECT_THAT(textsOf(control().getNoticeArray()), ElementsAre("One"));
}

TEST_F(Notices, ALineRunsAsOftenAsItShould) {
    // Three showings with a gap of 20 seconds fit into the 70 seconds that are watched.
    push(line, "Soup is ready", 0, 3, 20);
    int showings = 0;
    bool wasRunning = false;
    for (int second = 0; second < 70; ++second) {
        const bool isRunning = !control().getNoticeLampArray().empty();
        // Counts the change from no line to a line, so a showing that lasts several seconds counts
        // once.
        showings += isRunning && !wasRunning;
        wasRunning = isRunning;
        run(1);
    }
    EXPECT_EQ(showings, 3);
    EXPECT_THAT(control().getNoticeLampGap(), IsEmpty());
    EXPECT_THAT(control().getNoticeLampArray(), IsEmpty());
}

TEST_F(Notices, AnUrgentLineIsTheNextOne) {
    // An urgent line goes right behind the one that is running, ahead of earlier urgent ones too.
    // That is why "the server closes" ends up second and pushes the other urgent line to the third
    // place.
    push(line, "first");
    push(line, "urgent, but alone behind the first", 2);
    push(line, "third");
    BattleControl& battle = *Singleton<BattleControl>::Get();
    battle.setIsPvp(true);
    // The urgent line above came outside of a match and opened no dialog; the one below comes
    // during a match and does.
    EXPECT_FALSE(Window::isOpen("GenerlDialog.csb"));
    push(line, "the server closes", 2);
    EXPECT_THAT(textsOf(control().getNoticeLampArray()),
                ElementsAre("first", "the server closes", "urgent, but alone behind the first", "third"));
    EXPECT_TRUE(Window::isOpen("GenerlDialog.csb"));
}

TEST_F(Notices, AnUrgentOneBeforeTheHubIsSeenThereAgain) {
    push(board, "Danger", 1);
    EXPECT_EQ(shownTitle(), "Danger");
    EXPECT_TRUE(control().getNewNotice());
    // Closing the window before the hub doesn't count as having seen the notice, so it opens once
    // more there.
    Window::setAllWindowHide();
    run(1);
    go(PAGE_SELECT_WORLD);
    run(0.5f);
    EXPECT_TRUE(Window::isOpen("NoticeDialog.csb"));
    EXPECT_EQ(shownTitle(), "Danger");
    EXPECT_FALSE(control().showNotice(false)) << "it was seen";

    // Without urgency the window keeps what it shows; the news waits until showNotice() is called.
    push(board, "News");
    EXPECT_EQ(shownTitle(), "Danger");
    EXPECT_TRUE(control().showNotice(false));
    EXPECT_EQ(shownTitle(), "News");
}

}  // namespace
