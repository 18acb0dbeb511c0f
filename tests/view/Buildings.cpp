/*
 * Puts buildings on a battle layer, changes them and checks what can be seen: figures, range
 * rings, bubbles, signs, crowns, pointers, tips and walk frames. A test usually sets up its
 * buildings, changes the model or calls a view directly, lets time pass with step, and then looks
 * nodes up by name, order or tag. Parts of a building lie either below its own view or straight on
 * the layer, so find searches below a given node while count and inBubble go through the layer's
 * children. After a change of owner or kind the nodes are looked up again, since a pointer from
 * before may belong to a replaced object.
 */
#include <gmock/gmock.h>

#include "ViewStage.h"
#include "engine/draw/FrameAnimation.h"
#include "engine/draw/ProgressDisplay.h"
#include "game/battle/CreepsBuild.h"
#include "game/ui/ItemManager.h"

using engine::TouchPhase;
using testing::ElementsAre;
using testing::SizeIs;

namespace {

class BuildingViews : public ViewStage {
protected:
    // The bubbles lie on the layer, each by its building.
    template <class Kind>
    Kind* inBubble(int key) const {
        // A bubble has no link back to its building, so it is recognised by order 9999 and a
        // distance of at most 100 from the building. Buildings whose bubbles are read must
        // therefore stand well apart.
        for (const auto& child : layer().childrenInOrder()) {
            if (child->order() != 9999 || child->position().distance(build(key).getPosition()) > 100)
                continue;
            for (const auto& part : child->childrenInOrder()) {
                if (auto* found = dynamic_cast<Kind*>(part.get())) return found;
            }
        }
        // The tests use the result without a check, so a missing bubble stops them with a crash
        // and not with a failed expectation.
        return nullptr;
    }

    int count(const std::string& name) const {
        int number = 0;
        // Looks at direct children of the layer only, not deeper as find does. Each comparison
        // adds 0 or 1.
        for (const auto& child : layer().childrenInOrder()) number += child->name() == name;
        return number;
    }
};

TEST_F(BuildingViews, FollowTheirBuilding) {
    putUpFour();
    EXPECT_EQ(find(view(1), "fla_baozi")->scale(), 0.6f);
    EXPECT_TRUE(find(view(1), "fla_QiZhiShengJi_111"));
    EXPECT_TRUE(find(view(1), "fla_dingweiguang"));
    EXPECT_FALSE(find(view(3), "fla_dingweiguang"));

    // One change to the battle and the sight it must produce. The check runs before and after the
    // change, so it has to look its nodes up anew on each call and must not keep pointers.
    struct Case {
        const char* what;
        std::function<void()> change;
        std::function<bool()> isSeen;
    };
    // The cases run on the same battle and build on each other. Building 1 starts with 20 soldiers
    // and loses 13, hence the text 7; it must still be the player's in the first three cases, as
    // these look for fla_baozi, while the fourth gives it to the computer and expects fla_zongzi.
    const std::vector<Case> cases = {
        {"level", [&] { build(1).setLevel(3); },
         [&] {
             return find(view(1), "fla_QiZhiShengJi_333") && find(view(1), "fla_baozi")->scale() == 0.8f;
         }},
        {"soldiers", [&] { build(1).addMinusOwnPeople(-13); },
         [&] { return inBubble<engine::DigitLabel>(1)->text() == "7"; }},
        {"animation", [&] { build(1).setCurentAni(EBUILD_ANI_Loss); },
         [&] { return find(view(1), "fla_baozi")->movement() == "fail_kua"; }},
        {"owner", [&] { camp(computer).occupyBuild(&build(1), true); },
         [&] { return find(view(1), "fla_zongzi") && find(view(1), "fla_zhuanhuanTX")->isVisible(); }},
        {"kind", [&] { battle.doChangeBuildType(2, EBUILD_TYPE_Turret); },
         [&] { return count("fla_range_lv") == 1 && find(view(2), "fla_baozi")->movement() == "paotai"; }}};
    for (const Case& test : cases) {
        // Without this check a case would also pass if its sight had been there from the start.
        EXPECT_FALSE(test.isSeen()) << test.what;
        test.change();
        step();
        EXPECT_TRUE(test.isSeen()) << test.what;
    }
    upgrade(2);
    step(11);
    // Rows 2001 and 2002 of the table in ViewStage differ in their eighth value, 150 against 300,
    // which gives the expected factor of 2.
    EXPECT_EQ(find(layer(), "fla_range_lv")->scale(), 2) << "it reaches twice as far";
    battle.doChangeBuildType(2, EBUILD_TYPE_Barracks);
    step();
    // The ring is a child of the layer and not of the view, so it does not vanish merely because
    // the view is replaced.
    EXPECT_EQ(count("fla_range_lv"), 0);

    build(2).setLevel(3);
    step();
    // Taken before the exchange, because the bubble over the turret is looked up afresh
    // afterwards. The figure shrinks from the level 3 scale to 0.6, yet the bubble must end up at
    // a larger y.
    const float height = inBubble<engine::DigitLabel>(2)->parent()->position().y;
    battle.doChangeBuildType(2, EBUILD_TYPE_Turret);
    step();
    EXPECT_EQ(find(view(2), "fla_baozi")->scale(), 0.6f);
    EXPECT_GT(inBubble<engine::DigitLabel>(2)->parent()->position().y, height);
}

TEST_F(BuildingViews, FillTheirBubble) {
    putUp({{.key = 1, .camp = player, .people = 5, .at = {200, 200}},
           {.key = 2, .camp = player, .people = 20, .at = {200, 600}},
           {.key = 3, .attr = 1002, .camp = player, .people = 1, .at = {600, 200}},
           {.key = 4, .attr = 1002, .camp = player, .people = 0, .at = {600, 600}},
           {.key = 5, .camp = neutral, .people = 20, .at = {1000, 200}}});
    step();
    std::vector<float> fills;
    for (int key = 1; key <= 5; ++key) fills.push_back(inBubble<engine::ProgressDisplay>(key)->percent());
    // In the order of the keys: 5 of 20 soldiers give 25, and a full house of 20 stops at 99.9 and
    // not at 100. Row 1002 has 0 as its fifth value, where 1001 has 20; there one soldier already
    // counts as full and none as empty, without a division by zero showing up. The neutral
    // building stays at 0 although it holds 20.
    EXPECT_THAT(fills, ElementsAre(25, testing::FloatEq(99.9f), testing::FloatEq(99.9f), 0, 0));
}

TEST_F(BuildingViews, CountNobodyOverATomb) {
    putUpFour();
    for (const bool isTomb : {true, false}) {
        view(1).showCreepsTomb(isTomb);
        // A change of the number refreshes the bubble. It must not bring the bubble back over a
        // tomb, but must do so once the tomb is gone.
        build(1).addMinusOwnPeople(-1);
        step();
        EXPECT_EQ(inBubble<engine::DigitLabel>(1)->parent()->isVisible(), !isTomb);
    }
}

TEST_F(BuildingViews, UpgradeByDoubleTap) {
    putUpFour();
    // The listener is never cleared, so the expected sizes below are running totals: 0, then 3,
    // then 5.
    Listener upgrades({MSG_UPGRADE});
    const auto tapTwice = [](engine::Vec2 at, float apart, float framesPerSecond = 60) {
        for (int i = 0; i < 2; ++i) {
            touch(TouchPhase::began, at);
            touch(TouchPhase::ended, at);
            // Time passes in whole frames, so the real gap can be longer than asked for. For 0.2
            // seconds at 8 frames per second, two steps of 0.125 make 0.25; at 12 frames, three
            // steps also make 0.25. The bound of 0.001 keeps a rounding remainder from adding one
            // more frame.
            for (float left = apart; left > 0.001f; left -= 1 / framesPerSecond) step(1 / framesPerSecond);
        }
        // Lets the time for a second tap run out, so that the next call starts afresh.
        step(0.5f);
    };
    // Neither call may send anything: the first pair is too slow, and the second is quick enough
    // but lands on a foreign building.
    tapTwice({200, 200}, 0.3f);
    tapTwice({1000, 200}, 0.2f);
    EXPECT_THAT(upgrades.received, SizeIs(0));
    for (const float framesPerSecond : {60, 12, 8}) tapTwice({200, 200}, 0.2f, framesPerSecond);
    EXPECT_THAT(upgrades.received, SizeIs(3));

    // The time of the first pair is over between the taps of the second one.
    for (const float pause : {0.05f, 0.1f, 0.15f, 0.1f}) {
        touch(TouchPhase::began, {200, 200});
        touch(TouchPhase::ended, {200, 200});
        step(pause);
    }
    // The four taps fall at 0, 0.05, 0.15 and 0.3 seconds. The first two make one upgrade and the
    // last two another, so 3 becomes 5. A timer left over from the first pair would forget the
    // third tap before the fourth arrives.
    EXPECT_THAT(upgrades.received, SizeIs(5));
}

TEST_F(BuildingViews, PlayChainsAndReturnToStanding) {
    putUpFour();
    engine::Skeleton* look = find(view(1), "fla_baozi");
    std::vector<std::string> played;
    view(1).playAni(EBUILD_ANI_RightSkillStart);
    for (int i = 0; i < 120; ++i) {
        // Notes a movement only when it differs from the last one, so the list shows the order of
        // movements and not their length.
        if (played.empty() || played.back() != look->movement()) played.push_back(look->movement());
        step();
    }
    EXPECT_THAT(played, ElementsAre("rc_skill_start", "rc_skill_ing", "rc_skill_end", "stand"));

    // The first blow leaves the effect hidden and the second, with no time in between, shows it.
    // The node exists in both cases, which is why it can be asked for its visibility directly.
    view(1).playAni(EBUILD_ANI_BeHurt);
    EXPECT_FALSE(find(layer(), "fla_beidatexiao")->isVisible());
    view(1).playAni(EBUILD_ANI_BeHurt);
    EXPECT_TRUE(find(layer(), "fla_beidatexiao")->isVisible());
    step(0.1f);
    EXPECT_FALSE(find(layer(), "fla_beidatexiao")->isVisible());
}

// Struck twice, it suffers until it sends out soldiers itself.
TEST_F(BuildingViews, LookAfraidUntilTheyFeelBetter) {
    putUpFour();
    const engine::Skeleton* look = find(view(3), "fla_zongzi");
    std::vector<std::string> played;
    // Runs frame by frame and keeps adding to the same list over all calls, so the final
    // expectation covers the whole story. The first note is taken after a step, so the standing
    // pose before the first blow does not appear.
    const auto watch = [&](float seconds) {
        for (; seconds > 0; seconds -= engine::frameInterval) {
            step();
            if (played.empty() || played.back() != look->movement()) played.push_back(look->movement());
        }
    };
    // The strength of the attack makes no difference to the look: 50 attackers and a single one
    // both lead to behurt_1 and then fail_kua.
    for (const int attackers : {50, 1}) {
        postMessage(MSG_FIGHT, player, computer, attackers, 3, 1, 0, 1);
        watch(0.4f);
        EXPECT_EQ(played.back(), "behurt_1");
        watch(2.5f);
    }
    // Sending soldiers out is what ends fail_kua; until then no return to stand may be noted.
    send(3, 1, 10);
    watch(2);
    EXPECT_THAT(played, ElementsAre("behurt_1", "fail_kua", "behurt_1", "fail_kua", "rc_skill_start",
                                    "rc_skill_ing", "rc_skill_end", "stand"));
}

TEST_F(BuildingViews, CallForHelpUntilTheAttackIsOver) {
    putUpFour();
    const engine::Node* sign = layer().findTag(655123);  // of the first building
    const engine::Node* bubble = inBubble<engine::DigitLabel>(1)->parent();
    send(3, 1, 10);
    step(0.2f);
    EXPECT_FALSE(bubble->isVisible());
    // The offset of 70 and 65 shrinks with the figure's scale of 0.6, which puts the sign at 242,
    // 239.
    EXPECT_EQ(sign->position(), (engine::Vec2{200 + 70 * 0.6f, 200 + 65 * 0.6f}));
    step(0.5f);
    const engine::Vec2 place = sign->position();
    // No step lies between the two calls, so the position must match exactly. A resume that
    // started the sign's movement over would make it jump.
    game.setGameIng(false), game.setGameIng(true);  // a pause
    EXPECT_EQ(sign->position(), place);
    EXPECT_GT(sign->opacity(), 0);
    step(3);
    EXPECT_TRUE(bubble->isVisible());
}

TEST_F(BuildingViews, ShowProgressOfUpgradesAndExchanges) {
    putUpFour();
    const int before = view(1).findDeep("mBuildBgNode")->childCount();
    view(1).updateUpgradePrg(player, 40);
    // Progress adds two nodes at once. At 0 the finishing figure takes over, and shortly
    // afterwards the node must be back to its former number of children, or each upgrade would
    // leave some behind.
    EXPECT_EQ(view(1).findDeep("mBuildBgNode")->childCount(), before + 2);
    view(1).updateUpgradePrg(player, 0);
    EXPECT_TRUE(find(view(1), "fla_shengjizhong_jindudone"));
    step(0.1f);
    EXPECT_EQ(view(1).findDeep("mBuildBgNode")->childCount(), before);

    view(1).playAni(EBUILD_ANI_ExchangeStart);
    EXPECT_TRUE(find(view(1), "fla_gaijian")->isVisible());
    view(1).playAni(EBUILD_ANI_ExchangeEnd);
    EXPECT_FALSE(find(view(1), "fla_gaijian")->isVisible());
}

// Above a building there is room for one sign.
TEST_F(BuildingViews, WearTheirCrownWhileNothingElseStandsThere) {
    putUp({{.key = 1, .camp = player, .people = 50, .at = {200, 200}, .guardTarget = 1},
           {.key = 2, .camp = computer, .people = 50, .at = {900, 200}}});
    step();
    const auto hasCrown = [this] {
        const auto& parts = view(1).findDeep("mBuildBgNode")->childrenInOrder();
        // The crown is known by its order of 1000. The result of the search is used unchecked, so
        // building 1 must have a crown node throughout; guardTarget in the setup provides for it.
        return (*std::ranges::find(parts, 1000, &engine::Node::order))->isVisible();
    };
    const auto improve = [this] { view(1).updateUpgradePrg(player, 40); };
    const auto exchange = [this] { view(1).playAni(EBUILD_ANI_ExchangeStart); };
    const auto aim = [this] { view(1).addPropAimEffect(); };
    const auto changeHands = [this] {
        // Hands the building to whichever side does not own it. Over the last three cases it goes
        // to the computer, back to the player and to the computer again, so the prop is aimed
        // while the player owns it.
        camp(build(1).getCamp() == player ? computer : player).occupyBuild(&build(1), true);
        step();
    };
    struct Case {
        const char* what;
        std::function<void()> begin, end;
    };
    // In the first three cases the sign is ended in its regular way, and the crown must be back
    // without a step. In the last three the conquest alone has to clear the sign.
    const std::vector<Case> cases = {
        {"upgrade", improve, [this] { view(1).updateUpgradePrg(player, 0); }},
        {"exchange", exchange, [this] { battle.doChangeBuildType(1, EBUILD_TYPE_Turret); }},
        {"prop", aim, [this] { view(1).RemovePropAimEffect(); }},
        {"upgrade and conquest", improve, changeHands},
        {"exchange and conquest", exchange, changeHands},
        {"prop and conquest", aim, changeHands}};
    for (const Case& test : cases) {
        EXPECT_TRUE(hasCrown()) << test.what;
        test.begin();
        EXPECT_FALSE(hasCrown()) << test.what;
        test.end();
    }
    EXPECT_TRUE(hasCrown());
}

// The pointer's tag may be the key of another building.
TEST_F(BuildingViews, LoseOnlyThePointerWhenNothingIsAimedAtThem) {
    putUp({{.key = 1, .camp = player, .people = 5, .at = {200, 200}},
           {.key = 3, .camp = computer, .people = 5, .at = {900, 200}},
           {.key = 1001, .camp = player, .people = 5, .at = {600, 200}}});
    view(1).addPropAimEffect();
    view(1).addPropAimEffect();
    // Aiming twice still gives one pointer, and taking it away twice does no harm.
    EXPECT_EQ(count("fla_DaoJuzhizhen"), 1);
    view(1).RemovePropAimEffect();
    view(1).RemovePropAimEffect();
    EXPECT_EQ(count("fla_DaoJuzhizhen"), 0);
    // A removal by tag alone would have taken this view off the layer.
    EXPECT_EQ(view(1001).parent(), &layer());

    view(1).addPropAimEffect();
    // Here nobody calls RemovePropAimEffect; the change of owner must take the pointer away.
    camp(computer).occupyBuild(&build(1), true);
    step();
    EXPECT_EQ(count("fla_DaoJuzhizhen"), 0) << "the prop is for the player's own";
}

TEST_F(BuildingViews, ShareTheTipOfBuffsWonTogether) {
    table("TextHelper.csv", "10007,Your soldiers hit harder\n");
    putUpFour();
    const auto tips = [&] {
        int number = 0;
        for (const auto& child : layer().childrenInOrder()) number += child->order() == 99999;
        // Those two share the order 99999 with the tips and would otherwise be counted.
        return number - 2;  // two texts for developers
    };
    for (int i = 0; i < 3; ++i) layer().addBuffTips(EBUFF_TYPE_Attack, 1);
    EXPECT_EQ(tips(), 1);
    step(0.6f);
    // After 0.6 seconds a further buff gets a tip of its own, while the first one is still up.
    layer().addBuffTips(EBUFF_TYPE_Attack, 1);
    EXPECT_EQ(tips(), 2);
}

TEST_F(BuildingViews, FindTheWalkOfTheirSoldiers) {
    std::string frames;
    // Ten frames are on offer, but the walk takes every second one, starting with the first.
    for (int number = 1; number <= 10; ++number) {
        frames += text("<frame name='soliderAtlas_fla_dangao4%03d.png' picture='a.png'/>", number);
    }
    resource("soliderAtlas.plist", "<sheet>" + frames + "</sheet>");
    resource(
        "a.svg",
        "<svg xmlns='http://www.w3.org/2000/svg' width='4' height='4'><rect width='4' height='4'/></svg>");
    Singleton<ItemManager>::Get()->init(0);
    const engine::FrameAnimation* walk = engine::FrameAnimations::get().find("pvp_fla_dangao4");
    // Stops the test here, because walk is dereferenced next.
    ASSERT_TRUE(walk);
    std::vector<std::string> names;
    // The last seven characters are the three digits and the ending, such as 001.png.
    for (const auto& frame : walk->frames()) names.push_back(frame->name().substr(frame->name().size() - 7));
    EXPECT_THAT(names, ElementsAre("001.png", "003.png", "005.png", "007.png", "009.png"));
    EXPECT_TRUE(engine::FrameAnimations::get().find("jindutiao"));
}

}  // namespace
