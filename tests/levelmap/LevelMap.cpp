/*
 * Plays through the level map and its dialogs by taps and frames, then looks at the open windows,
 * the current scene and the user's record. The fixture puts a hub page behind the map and finds
 * pages and nodes by their layout names. A second fixture starts with the dialog of level 1070
 * open and compares the recorded prop places with what is drawn. A third, with parameters, buys
 * missing power from three different windows. Windows, user and tables are singletons, so steps
 * within a test build on each other.
 */
#include <gmock/gmock.h>

#include "game/basic/ui/GenerlDialog.h"
#include "game/battle/BattleControl.h"
#include "game/meta/PropOffer.h"
#include "game/ui/PropsControl.h"
#include "game/ui/SelectLevelPage.h"
#include "game/ui/dialogs/LevelDialog.h"
#include "screens/GameScreen.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// The level map and the dialogs around a level, with the data that ships.
class LevelMap : public GameScreen {
protected:
    LevelMap() { hub = addPage<GameScene>("SelectWorldPage.csb"); }

    // Does what a won battle leaves behind: the level is recorded, the highest open level goes up
    // but never down, and the followers are opened. Tests that need the followers still closed
    // call updateCheckPoint directly instead.
    void win(int level, int stars) {
        user.updateCheckPoint(level, LEVEL_PASSED, stars);
        user.setMaxOpenCheckPoint(std::max(level, user.getMaxOpenCheckPoint()));
        user.openLevelsAfter(level);
    }
    // Waits 1.5 s after the page change, so that taps and positions refer to a map at rest.
    void openMap() {
        go(PAGE_SELECT_LEVEL);
        run(1.5f);
    }
    // Create is asked each time and no pointer is kept; the comparison with CurGameScene further
    // down relies on getting the page that is already there.
    static SelectLevelPage* map() {
        return dynamic_cast<SelectLevelPage*>(GameScene::Create("SelectLevelPage.csb"));
    }
    static engine::Node* point(int level) {
        return map()->getUIRoot()->findDeep("mMap" + std::to_string(level));
    }
    // Finds a node of any kind in a window, not just buttons; texts and prop holders are fetched
    // this way too.
    static engine::Node* button(const std::string& window, const std::string& name) {
        return Window::Create(window)->getUIRoot()->findDeep(name);
    }
    int currentLevel() const { return Singleton<GamePrecedure>::Get()->getCurMapInfo()->checkPointId; }

    UserObj& user = *Singleton<UserObj>::Get();
    GameScene* hub;
};

TEST_F(LevelMap, OpensTheLevelWhereTheBunHasLanded) {
    openMap();
    EXPECT_FALSE(Window::isOpen("LevelDialog.csb"));
    tap(point(1010));
    step();
    // This tap falls into the jump towards 1010. The box about the locked level may appear, but
    // the jump has to go on and open 1010.
    tap(point(1020));  // locked
    run(0.1f);
    EXPECT_TRUE(Window::isOpen("GenerlDialog.csb"));
    run(1);
    EXPECT_TRUE(Window::isOpen("LevelDialog.csb"));
    EXPECT_EQ(currentLevel(), 1010);
}

TEST_F(LevelMap, ForgetsAJumpThatNobodyWaitedFor) {
    openMap();
    tap(point(1010));
    int landing = 0;
    // Counts the frames from the tap to the dialog, so that the cases below follow the real length
    // of the jump. If it takes 40 steps, back is tapped after 0, 38 and 39 of them.
    for (; !Window::isOpen("LevelDialog.csb"); ++landing) step();
    for (const int frame : {0, landing - 2, landing - 1}) {  // the page changes in the next one
        SCOPED_TRACE(frame);
        Window::setAllWindowHide();
        openMap();
        tap(point(1010));
        for (int i = 0; i < frame; ++i) step();
        tap(find(map(), "BtnBack"));
        // Long enough for a jump that was not forgotten to land and show its dialog.
        run(1);
        EXPECT_EQ(GameScene::CurGameScene, hub);
        EXPECT_FALSE(Window::isOpen("LevelDialog.csb"));
        // A target that was merely kept for later would open its dialog now, on the next visit.
        openMap();
        EXPECT_FALSE(Window::isOpen("LevelDialog.csb"));
    }
}

// Two thumbs have opened both in one frame.
TEST_F(LevelMap, LeadsBackAfterALobbyWasClosedAboveIt) {
    // No frame passes between this request and the next, so the lobby is asked for before the map
    // has had a frame of its own.
    navigator().gotoFunction(PAGE_SELECT_LEVEL);
    go(PAGE_PVP);
    Window::Create("PVPDialog.csb")->onMenuItemAction("onBack", nullptr);
    EXPECT_FALSE(Window::isOpen("PVPDialog.csb"));
    run(0.6f);
    // Back on the map has to lead to the hub, not to the lobby that was closed.
    tap(find(map(), "BtnBack"));
    step();
    EXPECT_EQ(GameScene::CurGameScene, hub);
}

TEST_F(LevelMap, AThumbThatRestsBelowADialogPressesNothing) {
    win(1010, 3);
    openMap();
    // Winning 1010 has opened 1020, so a press that counted here would show in currentLevel().
    const engine::Vec2 next = middleOf(point(1020));
    engine::Touches::get().dispatch(engine::TouchPhase::began, 1, next);
    tap(point(1010));
    run(1);
    ASSERT_TRUE(Window::isOpen("LevelDialog.csb"));
    // The finger went down on the map and is lifted when the dialog already covers it. The two
    // halves must not add up to a tap on 1020.
    engine::Touches::get().dispatch(engine::TouchPhase::ended, 1, next);
    run(1);
    EXPECT_EQ(currentLevel(), 1010);
}

TEST_F(LevelMap, ADragScrollsAndChoosesNothing) {
    win(1010, 2);
    openMap();
    const engine::Vec2 start = middleOf(point(1010));
    engine::Touches& touches = engine::Touches::get();
    touches.dispatch(engine::TouchPhase::began, 0, start);
    // 21 moves, from 0 to -400 in steps of 20, with a frame after each, so that the map sees a
    // slow drag and not one leap.
    for (float way = 0; way >= -400; way -= 20) {
        touches.dispatch(engine::TouchPhase::moved, 0, start + engine::Vec2{way, 0});
        step();
    }
    touches.dispatch(engine::TouchPhase::ended, 0, start - engine::Vec2{400, 0});
    run(1.5f);
    // The map has to follow for more than 300 of the 400, which leaves room for the way before a
    // press becomes a drag and for settling.
    EXPECT_LT(middleOf(point(1010)).x, start.x - 300);
    EXPECT_FALSE(Window::isOpen("LevelDialog.csb"));
}

TEST_F(LevelMap, ShowsTheLevelToPlayNextWhateverTheScreen) {
    engine::Stage::get().setFrameSize({2400, 1080});
    for (int level = 1010; level < 1080; level += 10) {
        // Leaves the map first, so that openMap() has to choose the scroll position again.
        go(PAGE_SELECT_WORLD);
        openMap();
        const engine::Vec2 place = middleOf(point(level));
        EXPECT_GT(place.x, 100) << level;
        EXPECT_LT(place.x, 1180) << level;
        // A point may lie in the right place and still belong to a hidden part of the map, so its
        // grandparent is checked as well.
        EXPECT_TRUE(point(level)->parent()->parent()->isVisible());
        // Comes after the checks: it opens the next level, which is the one to look for in the
        // next round.
        win(level, 3);
    }
}

TEST_F(LevelMap, SaysWhyASideLevelIsLocked) {
    // Taps the side level, reads the box and hides it again, so that it can be asked twice in one
    // test.
    const auto reason = [] {
        tap(point(1021));
        run(0.5f);
        const auto* text = dynamic_cast<engine::Text*>(button("GenerlDialog.csb", "mContentLabel"));
        GenerlDialog::hide();
        run(0.5f);
        return text->text();
    };
    openMap();
    EXPECT_THAT(reason(), HasSubstr("Side levels also need stars"));
    // Two levels with 3 stars each make 6, which the text must call 1 more than are needed. The
    // followers are not opened here, so 1021 is still locked and still gives a reason.
    for (const int level : {1010, 1020}) user.updateCheckPoint(level, LEVEL_PASSED, 3);
    user.setMaxOpenCheckPoint(1030);
    EXPECT_THAT(reason(), HasSubstr("You have enough stars: 1 more than"));
}

// As when an update brings them.
TEST_F(LevelMap, OpensLevelsThatFollowOneWonLongAgo) {
    // Records the wins without opening what follows; that is left to the map when it opens. The 6
    // stars are also enough for the side level 1021.
    for (const int level : {1010, 1020, 1030}) user.updateCheckPoint(level, LEVEL_PASSED, 2);
    user.setMaxOpenCheckPoint(1030);
    openMap();
    for (const int level : {1040, 1021}) EXPECT_EQ(user.getCheckPointState(level), LEVEL_OPEN) << level;
    // Follows 1040, which is open but not won, so the opening must stop before it.
    EXPECT_EQ(user.getCheckPointState(1050), LEVEL_LOCKED);
    EXPECT_EQ(user.getCheckPointState(1020), LEVEL_PASSED) << "won long ago itself";
}

// An award may lead to another level while the window of the first one is open.
TEST_F(LevelMap, StartsTheLevelThatItsWindowShows) {
    win(1010, 2);
    openMap();
    tap(point(1010));
    run(1);
    ASSERT_TRUE(Window::isOpen("LevelDialog.csb"));
    // Chooses 1020 while the window still belongs to 1010. The start button is tapped one frame
    // later and must not begin a battle: the map stays, with the window open for 1020.
    bus().sendMessage(MSG_ACHIEVE_GOTO, "1020");
    step();
    tap(button("LevelDialog.csb", "mStart"));
    run(1);
    EXPECT_EQ(GameScene::CurGameScene, map());
    EXPECT_TRUE(Window::isOpen("LevelDialog.csb"));
    EXPECT_EQ(currentLevel(), 1020);

    Singleton<BattleControl>::Get()->setIsPvp(true);  // a match begins in this frame
    // Once a match has begun, the same message may not change the level any more.
    bus().sendMessage(MSG_ACHIEVE_GOTO, "1010");
    step();
    EXPECT_EQ(currentLevel(), 1020);
}

TEST_F(LevelMap, GivesEachPresentOnce) {
    win(1010, 3);  // an update has taken one of its stars
    user.updateCheckPoint(1030, LEVEL_PASSED, 3);
    openMap();
    EXPECT_TRUE(point(1030)->findDeep("mGift")->isVisible()) << "for just as many stars as there are";
    const int diamonds = user.getGoldCoin();
    engine::Node* const gift = point(1010)->findDeep("mGift");
    auto* row = const_cast<CheckPoint*>(Singleton<TableManager>::Get()->getCheckPointByID(1010));
    // Puts an id without a gift into the shared table and keeps the real one. A tap that finds
    // nothing to give must not mark the present as received, or the player would lose it.
    const unsigned giftId = std::exchange(row->giftId, 999999);  // there is none
    tap(gift);
    EXPECT_FALSE(user.getReceiveAward(1010));
    // The row belongs to a singleton, so the real id has to come back for the next tap and for
    // whoever reads the table later.
    row->giftId = giftId;
    tap(gift);
    EXPECT_EQ(user.getGoldCoin(), diamonds + 20);
    EXPECT_EQ(user.getProp(10001), 1);
    EXPECT_FALSE(gift->isVisible());

    // Reads the record again, so the received present and the three stars must have been saved and
    // not just held in memory.
    user.initUserObj();  // the next start
    EXPECT_TRUE(user.getReceiveAward(1010));
    EXPECT_EQ(user.getCheckPointStar(1010), 3);
}

TEST_F(LevelMap, SellsPowerOnceHoweverQuickThePlayerTaps) {
    // Enough for three purchases at 50. If each of the three quick taps counted, the first round
    // would leave 0 diamonds; instead the rounds leave 100 and 50.
    user.setGoldCoin(150, false);
    const int power = user.getPvePower();
    openMap();
    for (const int bought : {50, 100}) {
        tap(map()->getUIRoot()->findDeep("mBuyPower"));
        run(0.5f);
        for (int i = 0; i < 3; ++i) tap(button("GenerlDialog.csb", "m_sure"));
        EXPECT_EQ(user.getPvePower(), power + bought);
        EXPECT_EQ(user.getGoldCoin(), 150 - bought);
        run(4);  // the power flies to its counter
    }
}

// ---- the dialog before a level

class LevelProps : public LevelMap {
protected:
    // Two of each of three props, set before the dialog opens, so that its list and fill button
    // start from this stock.
    LevelProps() {
        for (const int prop : {10001, 7, 3}) user.setProp(prop, 2, false);
        openMap();
        open();
    }
    void open() {
        Singleton<GamePrecedure>::Get()->selectLevel(1070);
        go(PAGE_LEVEL);
        run(1);
    }
    void close() {
        tap(button("LevelDialog.csb", "mClose"));
        run(1);
    }
    // The props as they are recorded for the three places, with 0 for an empty one.
    static std::vector<int> bar() {
        const PropsControl& props = *Singleton<PropsControl>::Get();
        return {props.getPosPropId(EPROP_POS_1), props.getPosPropId(EPROP_POS_2),
                props.getPosPropId(EPROP_POS_3)};
    }
    // Counts the props that are drawn in the three holders. Compared with bar(), it tells when
    // picture and record have drifted apart.
    static int shown() {
        int count = 0;
        for (const char* holder : {"prop_node1", "prop_node2", "prop_node3"}) {
            count += button("LevelDialog.csb", holder)->childCount();
        }
        return count;
    }
    // The cells of the list carry the prop id as their tag.
    static engine::Node* cell(int prop) { return button("LevelDialog.csb", "mListView")->findTag(prop); }
};

TEST_F(LevelProps, FillEveryPlaceThatIsFree) {
    // A prop that no longer exists must not block its place: filling has to use all three.
    user.setPropItem(EPROP_POS_2, 4711);  // an update has dropped it
    Singleton<PropsControl>::Get()->initSaveProp();
    engine::Node* const fill = button("LevelDialog.csb", "mAutoSelect");
    tap(fill);
    EXPECT_THAT(bar(), ElementsAre(10001, 7, 3)) << "in the order of the table's own column";
    EXPECT_FALSE(fill->isVisible());

    tap(button("LevelDialog.csb", "Panel_2"));  // gives its prop back
    run(1);
    // The others move up: without the first, 10001, 7, 3 becomes 7, 3 and an empty place.
    EXPECT_THAT(bar(), ElementsAre(7, 3, 0));
    close();
    open();
    EXPECT_EQ(shown(), 2);
    tap(fill);
    // Filling adds what is missing at the end and leaves the order of the chosen ones alone.
    EXPECT_THAT(bar(), ElementsAre(7, 3, 10001));
    EXPECT_EQ(shown(), 3);

    user.initUserObj();  // the next start
    const auto dialog = LevelDialog::create();
    EXPECT_THAT(bar(), ElementsAre(7, 3, 10001));
}

TEST_F(LevelProps, ComeFromTheListByATap) {
    // The second place is tapped, yet the prop lands in the first: places are filled from the
    // left.
    tap(button("LevelDialog.csb", "Panel_2_0"));
    run(1);
    tap(cell(3));
    run(0.5f);
    EXPECT_THAT(bar(), ElementsAre(3, 0, 0));

    touch(engine::TouchPhase::began, cell(1));
    run(0.6f);
    EXPECT_TRUE(button("LevelDialog.csb", "mDesDialog")->isVisible()) << "held: read, not taken";
    touch(engine::TouchPhase::ended, cell(1));
    // A second tap on a chosen prop puts it back.
    tap(cell(3));
    run(0.5f);
    EXPECT_THAT(bar(), ElementsAre(0, 0, 0));
    tap(cell(1));  // there is none of it
    ASSERT_TRUE(Window::isOpen("ShopDetailed.csb"));
    Window::find("ShopDetailed.csb")->setShow(false);

    const auto* list =
        dynamic_cast<PropViewList*>(button("LevelDialog.csb", "mPropViewNode")->childrenInOrder()[0].get());
    EXPECT_TRUE(list->getisShow());
    // A touch beside the list closes it.
    engine::Touches::get().dispatch(engine::TouchPhase::began, 0, {640, 640});
    engine::Touches::get().dispatch(engine::TouchPhase::ended, 0, {640, 640});
    EXPECT_FALSE(list->getisShow());
}

TEST_F(LevelProps, AreCountedAgainWhenMoreAreBought) {
    const engine::Node* const fill = button("LevelDialog.csb", "mAutoSelect");
    // With none of prop 3, filling ends after 10001 and 7. The button hides although a place is
    // free, because nothing is left to put there.
    user.setProp(3, 0, false);
    tap(fill);
    const auto count = [] {
        return dynamic_cast<engine::Text*>(button("LevelDialog.csb", "prop_node2")->findDeep("mPropNum"))
            ->text();
    };
    EXPECT_EQ(count(), "x2");
    EXPECT_FALSE(fill->isVisible());
    // Each offer brings 10: prop 7 goes from 2 to 12 in its place, and prop 3 can now fill the
    // last one.
    for (const int prop : {7, 3}) buyPropOffline(*findPropOffer(prop), "");
    step();
    EXPECT_EQ(count(), "x12");
    EXPECT_TRUE(fill->isVisible()) << "one more place can be filled";
}

TEST_F(LevelProps, FollowARecordThatComesLate) {
    tap(button("LevelDialog.csb", "mAutoSelect"));
    user.setProp(10001, 5, false);
    user.setProp(7, 0, false);
    bus().sendMessage(MSG_PROP_USER_DATA, "");
    step();
    // Prop 7 is used up in the new record, so it leaves its place and 3 moves up.
    EXPECT_THAT(bar(), ElementsAre(10001, 3, 0));
    EXPECT_EQ(shown(), 2);
    for (const auto& [prop, count] : {std::pair(10001, "x5"), {7, "x0"}}) {
        EXPECT_EQ(dynamic_cast<engine::Text*>(cell(prop)->findDeep("mPropNum"))->text(), count);
    }
}

TEST_F(LevelProps, KeepTheirPlacesWhenATapIsQuickerThanTheList) {
    constexpr float halfOpen = 0.2f;  // of the 0.3 s that it slides
    tap(button("LevelDialog.csb", "Panel_2"));
    run(halfOpen);
    tap(cell(3));
    run(1);
    EXPECT_THAT(bar(), ElementsAre(3, 0, 0));
    EXPECT_EQ(shown(), 1);
    close();
    open();

    // Now 1 is in stock too, but three other props fill the places. The first place is still being
    // given back when the early tap on 1 arrives, so it takes nothing; the second tap does.
    user.setProp(1, 2, false);
    tap(button("LevelDialog.csb", "mAutoSelect"));
    tap(button("LevelDialog.csb", "Panel_2"));
    run(halfOpen);
    tap(cell(1));  // no place is free yet
    run(1);
    EXPECT_EQ(shown(), 2);
    tap(cell(1));
    run(1);
    EXPECT_EQ(shown(), 3);
    EXPECT_THAT(bar(), Contains(1));
}

TEST_F(LevelProps, GiveWayToThoseOfAMatch) {
    tap(button("LevelDialog.csb", "mAutoSelect"));
    Singleton<GamePrecedure>::Get()->selectPvpMap(1, 1);
    go(PAGE_GAME);
    // The last place changes from 3 to 6 for the match, while 10001 and 7 stay.
    EXPECT_THAT(bar(), ElementsAre(10001, 7, 6));
}

TEST_F(LevelProps, AreAskedForBeforeTheStart) {
    tap(button("LevelDialog.csb", "mStart"));
    run(0.5f);
    ASSERT_TRUE(Window::isOpen("PropNoSetDilog.csb"));
    tap(button("PropNoSetDilog.csb", "mSet"));
    run(1);
    ASSERT_TRUE(Window::isOpen("LevelDialog.csb"));
    tap(button("LevelDialog.csb", "mAutoSelect"));
    tap(button("LevelDialog.csb", "mStart"));
    run(0.5f);
    EXPECT_EQ(navigator().getCurrentUIType(), PAGE_GAME);
}

// ---- power for a level

struct Offer {
    ePageType page;
    const char *window, *start;
    // Lets the test framework name the window in its messages instead of printing the bytes of the
    // struct.
    friend void PrintTo(const Offer& offer, std::ostream* out) { *out << offer.window; }
};
class PowerOffer : public LevelMap, public testing::WithParamInterface<Offer> {};

TEST_P(PowerOffer, LeadsIntoTheBattleOrToTheShop) {
    const auto [page, window, start] = GetParam();
    GameScene* const battle = addPage<GameScene>("GamePage.csb");
    openMap();
    Singleton<GamePrecedure>::Get()->selectLevel(1010);
    // The pause and fail windows belong to a battle, so the game page comes first; the level
    // dialog opens right above the map.
    if (page != PAGE_LEVEL) go(PAGE_GAME);
    go(page);
    run(1);
    // Sets too little power, presses the start button and agrees to the purchase. The names from
    // the structured binding get copies in the capture, as not every compiler can capture them
    // directly.
    const auto answer = [&, window = window, start = start](int diamonds) {
        user.setPvePower(4);
        user.setGoldCoin(diamonds, false);
        tap(button(window, start));
        run(0.5f);
        tap(button("GenerlDialog.csb", "m_sure"));
        run(0.5f);
    };
    // One diamond short of the price of 50: nothing is taken, and the box asks about getting more.
    answer(49);
    EXPECT_EQ(user.getGoldCoin(), 49);
    EXPECT_THAT(dynamic_cast<engine::Text*>(button("GenerlDialog.csb", "mContentLabel"))->text(),
                HasSubstr("Get more?"));
    GenerlDialog::hide();
    run(0.5f);

    // For two of the windows the battle is current already. Clearing the pointer proves that the
    // page was really entered again.
    GameScene::CurGameScene = nullptr;
    answer(50);
    EXPECT_EQ(user.getGoldCoin(), 0);
    // The 4 from before and the 50 just bought.
    EXPECT_EQ(user.getPvePower(), 54);
    EXPECT_EQ(GameScene::CurGameScene, battle);
    EXPECT_FALSE(Window::isOpen(window));
}

INSTANTIATE_TEST_SUITE_P(From, PowerOffer,
                         testing::Values(Offer{PAGE_LEVEL, "LevelDialog.csb", "mStart"},
                                         Offer{PAGE_PAUSE, "PauseDialog.csb", "mRegame"},
                                         Offer{PAGE_FAIL, "FailDialog.csb", "mAgain"}),
                         [](const auto& info) {
                             // Test names may hold only letters, digits and underscores, so the
                             // page number is used and not the window name with its dot.
                             return std::string("Page") + std::to_string(info.param.page);
                         });

// Slips in a layout, a table or a figure are told in the log.
TEST_F(LevelMap, FindsAllThatItNeeds) {
    win(1010, 2);
    // The second visit meets windows and pages that exist already, which the first one had to
    // build.
    for (int visit = 0; visit < 2; ++visit) {
        openMap();
        for (const int level : {1010, 1021, 1030, 1070, 1080}) {
            Singleton<GamePrecedure>::Get()->selectLevel(level);
            for (const ePageType dialog : {PAGE_LEVEL, PAGE_PROP_NO_SET}) {
                go(dialog);
                run(0.6f);
                Window::setAllWindowHide();
                run(0.6f);
            }
        }
        go(PAGE_SELECT_WORLD);
    }
    // Traces and absent sounds are expected here; any line that remains is a slip.
    std::erase_if(logged, [](const std::string& line) {
        return line.starts_with("[trace]") || line.starts_with("No sound");
    });
    EXPECT_THAT(logged, IsEmpty());
}

}  // namespace
