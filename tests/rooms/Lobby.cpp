/*
 * Drives the lobby dialog by its callback names and checks what the player sees and what reaches
 * the local server. The fixture goes to the PvP page while still offline; a test that needs the
 * server calls enter() itself. Checks on the server count commands since the start of the test, so
 * later expectations include the earlier requests.
 */
#include <algorithm>

#include "engine/draw/Sprite.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "game/ui/dialogs/PvpDialog.h"
#include "login/OnlineGame.h"

using namespace pelko;

namespace {

class Lobby : public OnlineGame {
protected:
    Lobby() {
        go(PAGE_SELECT_WORLD);
        go(PAGE_PVP);
        lobby = Window::Create("PVPDialog.csb");
    }
    // Hides the base class's enter() and waits longer than it does: it scans the log for the
    // receipt of command 801, because purchases and searches depend on those confirmed amounts.
    void enter() {  // until the server has confirmed the player's diamonds and energy
        OnlineGame::enter();
        ASSERT_TRUE(await([this] {
            return std::any_of(logged.begin(), logged.end(), [](const std::string& line) {
                return line.find("recv packet. cmd:801!") != std::string::npos;
            });
        }));
    }
    void press(const char* callback) {
        lobby->onMenuItemAction(callback, nullptr);
        step();
    }
    bool isSearching() const { return find(lobby, "Panel_1")->isVisible(); }
    bool hears(int command, int times) {
        return await([=, this] { return server.count(command) == times; });
    }
    static bool isAsked(const char* box) { return Window::isOpen(box); }

    static constexpr const char *buyEnergy = "GenerlDialog.csb", *openRoom = "GenerlDialog2.csb";
    Window* lobby;
};

TEST_F(Lobby, SearchesAndStopsOnce) {
    enter();
    press("onRand");
    EXPECT_TRUE(isSearching());
    press("onRand");
    // No frame passes between the two cancels, so both fall before any answer. The four taps so
    // far may cost one search and one stop, which is why the totals below are 2 and not 3 or more.
    lobby->onMenuItemAction("onCancelRand", nullptr);
    press("onCancelRand");  // before the answer
    EXPECT_TRUE(await([this] { return !isSearching(); }));
    press("onRand");
    EXPECT_TRUE(hears(CMD_MATCH, 2));
    press("onCancelRand");
    EXPECT_TRUE(hears(CMD_STOPMATCH, 2));
}

TEST_F(Lobby, GivesUpAfterTwelveSecondsAndTellsWhy) {
    enter();
    auto* const advice = dynamic_cast<engine::Text*>(find(lobby, "Text_Tips"));
    advice->setText("");
    press("onRand");
    run(6);
    press("onRand");  // the wait starts anew
    // 17.5 seconds after the first tap but only 11.5 after the second, so he still searches; 0.6
    // more makes 12.1 and ends it.
    run(11.5f);
    EXPECT_TRUE(isSearching());
    run(0.6f);
    EXPECT_FALSE(isSearching());
    EXPECT_EQ(advice->text(), text(1051));
    // The client gives up by itself and sends no stop request for it.
    EXPECT_EQ(server.count(CMD_STOPMATCH), 0);
}

TEST_F(Lobby, AsksForEnergyAndDiamondsFirst) {
    enter();
    // Tries one button with the given energy and diamonds and names what came up. The two parts
    // are joined, so a search or energy box together with the room box would give a text that
    // matches no expectation.
    const auto offer = [this](int energy, int diamonds, const char* button) {
        player().setPvpPower(energy);
        player().setGoldCoin(diamonds, false);
        press(button);
        const std::string box = isSearching() ? "search" : isAsked(buyEnergy) ? "energy" : "";
        const std::string other = isAsked(openRoom) ? "room" : "";
        if (isSearching()) press("onCancelRand");
        // Puts both boxes away and waits until they are gone, or the next offer would find them
        // still open.
        Window::Create(buyEnergy)->setShow(false);
        Window::Create(openRoom)->setShow(false);
        await([this] { return !isSearching() && !isAsked(buyEnergy) && !isAsked(openRoom); });
        return box + other;
    };
    EXPECT_EQ(offer(4, 100, "onRand"), "energy");
    // A random search needs 5 energy but no diamonds.
    EXPECT_EQ(offer(5, 0, "onRand"), "search");
    EXPECT_EQ(offer(4, 100, "onRoom"), "energy");
    EXPECT_EQ(offer(5, 8, "onRoom"), "room");
}

TEST_F(Lobby, SellsEnergyUpToALimit) {
    enter();
    const auto buy = [this](int energy, int diamonds) {
        player().setPvpPower(energy);
        player().setGoldCoin(diamonds, false);
        dynamic_cast<PvpDialog*>(lobby)->onClickBuyEngerCallBack(nullptr);
    };
    // Each of the first two misses by one: 949 is too much energy, 19 too few diamonds. Only the
    // third may send a request.
    buy(949, 20);
    buy(948, 19);
    buy(948, 20);
    EXPECT_TRUE(await([this] { return server.count(CMD_BUYITEM) > 0; }));
    EXPECT_EQ(server.count(CMD_BUYITEM), 1);
}

TEST_F(Lobby, SaysThatItIsOffline) {
    EXPECT_TRUE(find(lobby, "mOffline")->isVisible());
    press("onRand");
    EXPECT_FALSE(isSearching());
    EXPECT_TRUE(isAsked("GenerlDialog.csb"));
    enter();
    run(1.1f);
    EXPECT_FALSE(find(lobby, "mOffline")->isVisible());
}

TEST_F(Lobby, StandingsComeAsSoonAsTheServerTellsThem) {
    // The first round runs with the door closed, so both windows must show the unranked text; the
    // door is opened at its end, and the second round waits for the place to arrive by itself.
    server.setDoor(LocalServer::isClosed);
    server.setPlayer({.uin = 1001, .openId = "me", .score = 5, .matches = 1});
    Window* const card = Window::Create("InfoPanel.csb");
    card->init();
    go(PAGE_RANKING);
    run(0.5f);
    for (const char* place : {"Not ranked", "Dish Washers: place 1"}) {
        const auto isShownOn = [place](const Window* window) {
            return dynamic_cast<engine::Text*>(window->findDeep("Rank_Info_1"))->text() == place;
        };
        EXPECT_TRUE(await([&] { return isShownOn(lobby) && isShownOn(card); })) << place;
        server.setDoor(LocalServer::isOpen);
        if (!login().checkLogin(false)) enter();
    }
    const auto* const list =
        dynamic_cast<engine::ListView*>(Window::Create("RankingDialog.csb")->findDeep("RankListView"));
    EXPECT_TRUE(await([=] { return list->itemCount() == 1; }));
}

TEST_F(Lobby, ShowsATitleAsLongAsThePlayerHasIt) {
    const auto* const badge = dynamic_cast<engine::Sprite*>(find(lobby, "Sprite_1"));
    for (const auto& [title, picture] :
         {std::pair(titleWinner, "ui/general/PlayerTitle_1.png"), {0, "ui/general/PlayerTitle_1_0.png"}}) {
        player().setPlayerTitle(title);
        // Setting the title alone is not relied on to redraw the badge; the message and a frame
        // follow it.
        bus().sendMessage(MSG_CHANGE_NAME, "1");
        step();
        EXPECT_EQ(badge->frame()->name(), picture);
    }
}

}  // namespace
