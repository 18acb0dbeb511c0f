/*
 * Tests the props a player uses in battle: choosing, aiming, paying and cooling down, and those an
 * opponent uses in a match. Tests of a level go through show() and real taps. Tests of a match use
 * putUpMatch() and call PropsControl directly, with relay() playing the server. That control is
 * one shared object: the chosen prop and the camp using it are set before doProp() and remain
 * afterwards. So the order of these calls matters, and a test sets the player's camp again after
 * an opponent's turn.
 */
#include <algorithm>

#include "battle/BattleStage.h"
#include "hud/BattleScreen.h"

namespace {

// Ids from the first column of the table below.
constexpr int fill = 10001, cook = 6, freeze = 7, toTurret = 3;

class Props : public BattleScreen {
protected:
    Props() {
        // In the row of 10001 the fourth field, 50, is what a building gains, the fifth, 40, is
        // the cooldown in seconds, and "Where?" is the prompt shown while aiming.
        table("PropAttr.csv",
              "3,3,0,2,45,a.png,0,0,1,Where?,Tower,-,Tap\n"
              "5,5,0,30,60,a.png,0,0,0,0,Timer,-,-\n"
              "6,6,0,3050,60,a.png,0,1,0,Where?,Wok,-,Tap\n"
              "7,7,0,6,45,a.png,0,0,0,0,Ice,-,-\n"
              "10001,4,0,50,40,a.png,0,0,1,Where?,Basket,-,Tap\n");
        // Two of each, the stock from which the counts in the tests start.
        for (const int id : {fill, cook, freeze, toTurret}) player.setProp(id, 2, false);
    }

    // Two camps of a match; the player is the first.
    void putUpMatch() {
        putUp({{.key = 1, .camp = ECAMP_TYPE_Pvp1, .people = 20, .at = {200, 300}},
               {.key = 2, .camp = ECAMP_TYPE_Pvp2, .people = 20, .at = {900, 300}}});
        battle.setIsPvp(true);
        battle.setOwnCamp(ECAMP_TYPE_Pvp1);
    }
    // What the server relays, as the match hands it on.
    void relay(int prop, eCampType camp, engine::Vec2 point) {
        // setProp() replaces the prop the player is aiming, so his choice is remembered and set
        // again at the end. The using camp is not restored: it stays at the one given here until
        // the caller changes it.
        const bool aiming = props().isPropIng();
        const int chosen = props().getCurPropId();
        props().setProp(prop, true);
        props().setPropUseCamp(camp);
        props().doProp(point, true);
        if (aiming) props().setProp(chosen, true);
    }
};

TEST_F(Props, AreChosenAimedAppliedAndCoolDown) {
    show({{.key = 1, .camp = ECAMP_TYPE_Player, .people = 5, .at = {300, 300}},
          {.key = 2, .camp = ECAMP_TYPE_Computer1, .people = 5, .at = {900, 300}}});
    props().addPropItem(fill);
    PropItem* item = props().getPropItem(EPROP_POS_1);
    item->setVisible(true);
    tap(item);
    EXPECT_FALSE(props().isPropIng()) << "before the countdown is over";

    begin();
    tap(item);
    EXPECT_TRUE(props().isPropIng());
    EXPECT_TRUE(find("mCancelBtn")->isVisible());
    EXPECT_EQ(textOf("mPropInformText1"), "Where?");
    tap(find("mCancelBtn"));
    EXPECT_FALSE(props().isPropIng());
    EXPECT_FALSE(find("mCancelBtn")->isVisible());

    item->setVisible(true);
    tap(item);
    // The tap lands on building 1: 5 + 50 = 55 people, or more if some were bred meanwhile. One of
    // the two props is spent.
    tap({300, 300});
    EXPECT_GE(build(1).getOwnPeople(), 55);
    EXPECT_EQ(player.getProp(fill), 1);

    item->setVisible(true);
    tap(item);
    EXPECT_FALSE(props().isPropIng()) << "while it cools down";
    // The cooldown from the table; right after it the prop can be chosen again.
    step(40);
    tap(item);
    EXPECT_TRUE(props().isPropIng());
    // No building stands here, so the aim ends and the count stays at 1.
    tap({600, 600});
    EXPECT_FALSE(props().isPropIng()) << "dropped on empty ground";
    EXPECT_EQ(player.getProp(fill), 1);
    // Chooses the prop without the bar. The throw that follows takes the last one, 1 - 1 = 0,
    // which the purchase below needs.
    props().setProp(fill, false);
    tap({300, 300});
    EXPECT_EQ(player.getProp(fill), 0) << "used again";

    player.setGoldCoin(36, false);
    item->setVisible(true);
    // With none left, the tap opens the shop instead of an aim. Buying adds ten and lets the level
    // go on.
    tap(item);
    ASSERT_FALSE(game.getGameIng()) << "the level waits while he buys more";
    tap(Window::find("ShopDetailed.csb")->findDeep("mBuy"));
    EXPECT_EQ(player.getProp(fill), 10);
    EXPECT_TRUE(game.getGameIng());
}

TEST_F(Props, AreKeptWhenTheBattleIsDecided) {
    show({{.key = 1, .camp = ECAMP_TYPE_Player, .people = 5, .at = {300, 300}}});
    begin();
    props().addPropItem(fill);
    PropItem* item = props().getPropItem(EPROP_POS_1);
    item->setVisible(true);
    tap(item);
    EXPECT_TRUE(props().isPropIng());
    // The level is won in the middle of an aim. Neither finishing that throw nor choosing the prop
    // afresh may cost anything, so both are kept.
    postMessage(MSG_CHECK_POINT_END, 1010, 1);
    step(0.1f);
    item->setVisible(true);
    tap({300, 300});
    tap(item);
    tap({300, 300});
    EXPECT_EQ(player.getProp(fill), 2);
}

TEST_F(Props, AreNotThrownAtTheBarByADoubleTap) {
    show({{.key = 1, .camp = ECAMP_TYPE_Player, .people = 5, .at = {300, 300}}});
    begin();
    props().addPropItem(cook);
    PropItem* item = props().getPropItem(EPROP_POS_1);
    item->setVisible(true);
    tap(item);
    // Comes 0.05 seconds after the first tap, the step inside tap(). It must neither throw at what
    // lies under the bar nor cancel; half a second later the same tap does cancel.
    tap(item);
    EXPECT_TRUE(props().isPropIng());
    step(0.5f);
    tap(item);
    EXPECT_FALSE(props().isPropIng());
}

TEST_F(Props, ExchangeOneBuildingEach) {
    const std::vector<Place> places = {{.key = 1, .camp = ECAMP_TYPE_Player, .people = 5, .at = {300, 300}},
                                       {.key = 2, .camp = ECAMP_TYPE_Player, .people = 5, .at = {600, 300}},
                                       {.key = 3, .camp = ECAMP_TYPE_Player, .people = 5, .at = {900, 300}}};
    for (const int kits : {1, 2}) {
        SCOPED_TRACE(kits);
        player.setProp(toTurret, kits, false);
        show(places);
        begin();
        // All three buildings are tried with one or two kits. Payment comes only when an exchange
        // is finished, so the stock alone would allow a third; those under way have to be counted
        // against it.
        for (const Place& place : places) {
            props().setProp(toTurret, false);
            tap(place.at);
        }
        EXPECT_EQ(player.getProp(toTurret), kits) << "paid for when it is done";
        step(3);
        const auto towers = std::count_if(places.begin(), places.end(), [this](const Place& place) {
            return build(place.key).getBuildType() == EBUILD_TYPE_Turret;
        });
        EXPECT_EQ(towers, kits);
        EXPECT_EQ(player.getProp(toTurret), 0);
    }
}

TEST_F(Props, AreNoLongerAimedOnceTheyCoolDown) {
    show({{.key = 1, .camp = ECAMP_TYPE_Player, .people = 5, .at = {300, 300}},
          {.key = 2, .camp = ECAMP_TYPE_Player, .people = 5, .at = {600, 300}}});
    begin();
    props().setProp(toTurret, false);
    tap({300, 300});
    // A second aim is allowed while the first exchange still runs. Its end starts the cooldown,
    // which must also close this aim.
    props().setProp(toTurret, false);
    EXPECT_TRUE(props().isPropIng());
    step(3);  // the first tower stands
    EXPECT_FALSE(props().isPropIng());
}

// The player aims his wok while the opponent's ice and tower arrive.
TEST_F(Props, OfOpponentsKeepTheirOwnValueAndCostNothing) {
    putUpMatch();
    props().setPropUseCamp(ECAMP_TYPE_Pvp1);
    props().setProp(cook, false);
    // The ice takes no target, so the point is left at its default.
    relay(freeze, ECAMP_TYPE_Pvp2, {});
    relay(toTurret, ECAMP_TYPE_Pvp2, {900, 300});
    EXPECT_TRUE(props().isPropIng());
    // The current prop is again the player's, while a lookup by type still finds what the opponent
    // used, so each effect keeps its own row.
    EXPECT_EQ(props().getCurPropId(), cook);
    EXPECT_EQ(props().getCurPropId(EPROP_TYPE_Freeze), freeze);
    EXPECT_EQ(props().getCurPropId(EPROP_TYPE_ToTurret), toTurret);
    EXPECT_EQ(player.getProp(freeze), 2);

    // The exchange ends after the player has used something himself, and the other way round.
    props().setPropUseCamp(ECAMP_TYPE_Pvp1);
    // The camp passed in decides who pays, not the one set as the user. For the opponent the stock
    // stays at 2; for the player it drops to 1 and his cooldown begins.
    props().setCdTime(toTurret, ECAMP_TYPE_Pvp2);
    EXPECT_EQ(player.getProp(toTurret), 2);
    props().setPropUseCamp(ECAMP_TYPE_Pvp2);
    props().setCdTime(toTurret, ECAMP_TYPE_Pvp1);
    EXPECT_EQ(player.getProp(toTurret), 1);
    EXPECT_TRUE(props().checkIsCdTime(toTurret));
}

TEST_F(Props, OfOpponentsWorkWhileThePlayerAims) {
    putUpMatch();
    props().setPropUseCamp(ECAMP_TYPE_Pvp1);
    props().setProp(cook, false);
    relay(toTurret, ECAMP_TYPE_Pvp2, {900, 300});
    props().setPropUseCamp(ECAMP_TYPE_Pvp1);
    // Building 2 must change although the chosen prop and the using camp are the player's again by
    // now.
    step(2.5f);
    EXPECT_EQ(build(2).getBuildType(), EBUILD_TYPE_Turret);
    EXPECT_EQ(player.getProp(toTurret), 2);
}

// They are ready in the same second.
TEST_F(Props, AreTwoWoksThatBothStrike) {
    for (const bool isOwnFirst : {true, false}) {
        SCOPED_TRACE(isOwnFirst);
        putUpMatch();
        // The round before has spent one, so the stock is refilled.
        player.setProp(cook, 2, false);
        const auto strikes = [this] {
            std::vector<float> places;
            for (const auto& child : battle.getBattleView()->childrenInOrder()) {
                // A strike is recognised by the name of its effect, and its x tells whose it is:
                // 200 for the player's throw, 900 for the opponent's.
                if (child->name() == "fla_huidie_ADDITIVE") places.push_back(child->position().x);
            }
            return places;
        };
        const auto throwWok = [this](bool isOwn) {
            relay(cook, isOwn ? ECAMP_TYPE_Pvp1 : ECAMP_TYPE_Pvp2, {isOwn ? 200.0f : 900.0f, 300});
            props().setPropUseCamp(ECAMP_TYPE_Pvp1);
            step(0.1f);
        };
        throwWok(isOwnFirst);
        // Only the player's own throw starts his cooldown.
        EXPECT_EQ(props().checkIsCdTime(cook), isOwnFirst);
        EXPECT_EQ(player.getProp(cook), 2) << "paid for when it strikes";
        throwWok(!isOwnFirst);
        // The second throw makes the wok still in the air strike at once, so its effect is there
        // after 0.2 seconds instead of being lost. The second follows in its own time.
        EXPECT_EQ(strikes(), std::vector{isOwnFirst ? 200.0f : 900.0f});
        step(1.3f);
        EXPECT_EQ(strikes(), std::vector{isOwnFirst ? 900.0f : 200.0f});
        EXPECT_EQ(player.getProp(cook), 1);
        step(2);
        throwWok(false);
        // The counter-check: a throw by itself shows no strike within 0.1 seconds.
        EXPECT_EQ(strikes(), std::vector<float>()) << "none was in the air";
        game.preEndGame();
    }
}

TEST_F(Props, OfTheBarOutliveAMatchAndTheAimDoesNot) {
    putUpMatch();
    player.setPropItem(1, fill);
    player.setPropItem(2, cook);
    props().initPvpProp();
    props().setPropUseCamp(ECAMP_TYPE_Pvp1);
    props().setProp(cook, false);
    // Ending the match drops the aim but leaves the bar as initPvpProp() filled it.
    game.preEndGame();
    EXPECT_FALSE(props().isPropIng());
    EXPECT_EQ(props().getPosPropId(EPROP_POS_1), fill);

    // The dialog before a level empties the bar and fills it from the player's record.
    props().clean();
    props().initSaveProp();
    EXPECT_EQ(props().getPosPropId(EPROP_POS_2), cook);
    // Removing the first prop moves the second up, in the player's record as well: place 1 now
    // holds cook, and 0 marks place 2 as empty.
    props().removePropItem(fill);
    EXPECT_EQ(player.getPropItem(1), cook);
    EXPECT_EQ(player.getPropItem(2), 0);
}

}  // namespace
