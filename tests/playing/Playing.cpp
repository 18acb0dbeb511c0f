/*
 * Drives the whole game by simulated touches and checks it by the texts on the stage and the state
 * held in its singletons. The fixture launches the app; a test then either goes through the
 * buttons from the first screen or jumps into a level with start(). Time passes only when a helper
 * calls step(), so waits are counted in frames of the game and not by the wall clock. Taps and
 * drags are repeated frame by frame until the finger reports success, which spares the tests from
 * knowing when a screen is ready.
 */
#include "app/TestGame.h"
#include "engine/core/Random.h"
#include "engine/ui/Widgets.h"
#include "engine_ui/Sketch.h"
#include "game/app/GameApp.h"
#include "game/app/GamePrecedure.h"
#include "game/app/StartLevel.h"
#include "game/basic/ResManager.h"
#include "game/basic/ui/GeneralDialogOther.h"
#include "game/battle/BaseBuild.h"
#include "game/battle/BattleControl.h"
#include "game/login/VideoManager.h"
#include "game/ui/PropsControl.h"
#include "game/user/UserObj.h"
#include "host/TouchScript.h"

// The whole game as it ships, played with one finger and watched by its texts.

namespace {

// What the dark over a lesson leaves free.
class Lights : public Sketch {
public:
    // Keeps the bounding box of each hole and drops the colour; isLit() compares these boxes with
    // a node.
    void dim(engine::Colour, const std::vector<std::vector<engine::Vec2>>& holes) override {
        for (const auto& hole : holes) areas.push_back(boundsOf(hole));
    }
    std::vector<engine::Rect> areas;
};

class Playing : public TestGame {
protected:
    // The resource paths and the seed have to be set before launched(), which starts the game with
    // them. The fixed seed makes a run repeatable.
    Playing() {
        engine::Files::setResourceRoot(RESOURCES);
        engine::Files::setSearchPaths({""});
        engine::Random::seed(1);
        app.launched();
        player.setPvePower(100);
    }

    // Skips the menus and returns once the battle runs. A failed assertion leaves only this
    // helper, not the test that called it.
    void start(int level) {
        ASSERT_TRUE(startLevel(level));
        waitUntil([this] { return battle.isBorning(); });
    }

    // A remainder shorter than a frame still costs a whole step; zero or less steps nothing.
    static void wait(float seconds) {
        for (; seconds > 0; seconds -= engine::frameInterval) step();
    }
    // Looks before it waits, so a condition that holds already costs no frame. With the default of
    // 30 it looks about 300 times, 0.1 seconds apart, and once more for the assertion.
    static void waitUntil(const std::function<bool()>& holds, float longest = 30) {
        for (; !holds() && longest > 0; longest -= 0.1f) wait(0.1f);
        ASSERT_TRUE(holds());
    }

    void tap(const std::string& what) {
        waitFor(what, [&] { return finger.tap(what); });
    }
    // Buildings are touched by their keys, written as decimal names.
    void drag(int from, int to) {
        const std::string start = std::to_string(from), end = std::to_string(to);
        waitFor(start + " " + end, [&] { return finger.drag(start, end); });
    }
    // Here isDone is often the touch itself: it is called once a frame until it returns true, and
    // not again after that. After 600 frames without success the message lists what could have
    // been touched instead.
    static void waitFor(const std::string& what, const std::function<bool()>& isDone) {
        for (int frames = 0; !isDone(); ++frames) {
            ASSERT_LT(frames, 600) << what << " of " << Finger::whatCanBeTouched();
            step();
        }
        // One more frame lets the game react to the touch before the test looks at the result.
        step();
    }

    // What can be read on the screen.
    static engine::Node* findText(engine::Node* node, const std::string& text) {
        // A hidden node hides its children too, so the search doesn't go below it. The text has to
        // match in full, and a node is tried before its children.
        if (!node || !node->isVisible()) return nullptr;
        const auto* shown = dynamic_cast<engine::Text*>(node);
        const auto* button = dynamic_cast<engine::Button*>(node);
        if (shown && shown->text() == text) return node;
        if (button && button->title() && button->title()->text() == text) return node;
        for (const auto& child : node->childrenInOrder()) {
            if (engine::Node* found = findText(child, text)) return found;
        }
        return nullptr;
    }
    static engine::Node* text(const std::string& words) {
        return findText(engine::Stage::get().scene(), words);
    }
    // A light lies on the whole of it, and on little else.
    static bool isLit(const std::string& name) {
        // The name must be in the scene, as the node is used without a check.
        const engine::Node& node = *engine::Stage::get().scene()->findDeep(name);
        const engine::Rect own = node.toWorld().bounds({{}, node.size()});
        Lights lights;
        engine::Stage::get().draw(lights);
        // The area must hold two opposite corners of the node and be less than 20 wider than it:
        // for a node 100 wide, an area of 119 passes and one of 120 doesn't. Without this limit a
        // hole over half the screen would count as well.
        return std::ranges::any_of(lights.areas, [&](const engine::Rect& area) {
            return area.contains(own.origin) && area.contains({own.right(), own.top()}) &&
                   area.size.width < own.size.width + 20;
        });
    }
    void fight() const {
        // The stream is a temporary, closed at the end of this statement, so the script is
        // complete on disk when it is read below.
        std::ofstream(directory + "touches") << "fight";
        TouchScript touches({}, 1);
        ASSERT_TRUE(touches.read(directory + "touches"));
        // The script is given the game's time, one frame further with each step, and decides
        // itself when it is over.
        for (float seconds = 0; !touches.isOver(); seconds += engine::frameInterval) {
            ASSERT_TRUE(touches.play(seconds));
            step();
        }
    }

    // The key must belong to a building of the current battle.
    BaseBuild& build(int key) const { return *battle.getTargetBuild(key); }
    int ownerOf(int key) const { return build(key).getCamp(); }

    GameApp app;
    Finger finger;
    BattleControl& battle = *Singleton<BattleControl>::Get();
    UserObj& player = *Singleton<UserObj>::Get();
};

// From the loading screen on, with an empty record.
TEST_F(Playing, WinsTheCampaignFromLevelToLevel) {
    Singleton<ResManager>::Get()->asyncLoadCsvData();
    Singleton<ResManager>::Get()->syncLoadData();
    // The video counts as finished without being waited for.
    Singleton<VideoManager>::Get()->setVideoState(VideoManager::VS_COMPLETED);
    tap("BtnFight");
    tap("mMap1010");
    // Eight levels, 1010 to 1080, the last of which is shown as 1-8.
    for (int level = 1010; level <= 1080; level += 10) {
        SCOPED_TRACE(level);
        tap("Start");
        if (level > 1070) tap("onEnter");  // that one's prop is left, and has its place
        EXPECT_EQ(Singleton<GamePrecedure>::Get()->getCurMapInfo()->checkPointId, level);
        waitUntil([this] { return battle.isBorning(); });
        fight();
        // The first fight may be lost: up to three more follow, so a level fails after four.
        for (int tries = 1; tries < 4 && player.getCheckPointState(level) != 2; ++tries) {
            tap("Try again");
            fight();
        }
        ASSERT_EQ(player.getCheckPointState(level), 2);
        tap("Next level");
    }
    waitUntil([] { return text("1-8"); });
    EXPECT_EQ(player.getMaxOpenCheckPoint(), 1080);

    // Taken before the record is loaded again, so the comparison shows that the stars were stored
    // and not merely held in memory.
    const int stars = player.getTotalStars();
    player.initUserObj();  // the next start of the game
    EXPECT_EQ(player.getTotalStars(), stars);
    EXPECT_EQ(player.getMaxOpenCheckPoint(), 1080);
}

// A lesson stays until he has done what it asks for, and comes again when he leaves it.
TEST_F(Playing, LearnsEachLesson) {
    constexpr int ofTheBun = 13007, ofDragging = 13001, ofProps = 13002;
    // The table is asked when the lambda is called, after the data has been loaded below. The
    // result is null while the text isn't visible.
    const auto lesson = [](int id) { return text(Singleton<TableManager>::Get()->getText(id)); };
    constexpr int steamBasket = 10001;
    Singleton<ResManager>::Get()->asyncLoadCsvData();
    Singleton<ResManager>::Get()->syncLoadData();
    Singleton<VideoManager>::Get()->setVideoState(VideoManager::VS_COMPLETED);
    tap("BtnFight");
    waitUntil([&] { return lesson(ofTheBun); });
    // The locked level opens a dialog over the lesson; once it is confirmed, the lesson has to be
    // back.
    tap("mMap1020");  // locked
    tap("onSure");
    waitUntil([&] { return lesson(ofTheBun); });
    tap("BtnBack");
    tap("BtnFight");
    waitUntil([&] { return lesson(ofTheBun); });
    waitFor("the map", [this] { return finger.drag("940,500", "340,500"); });
    tap("mMap1010");  // still there
    tap("Start");

    waitUntil([&] { return lesson(ofDragging); });
    tap("101001");
    tap("101001");
    waitUntil([this] { return build(101001).isCurUpgrade(); });
    // Counted once the upgrade has begun. Later the number must be the same, although time has
    // passed.
    const int soldiers = build(101001).getOwnPeople();
    const engine::Node& hand = *engine::Stage::get().scene()->findDeep("fla_yingdao");
    // The hand has to come within 10 of both buildings in turn, twice, which proves that it
    // repeats its way.
    for (const int end : {101001, 101002, 101001, 101002}) {
        waitUntil([&] { return hand.position().distance(build(end).getPosition()) < 10; });
    }
    EXPECT_EQ(build(101001).getOwnPeople(), soldiers) << "the battle waits";
    EXPECT_TRUE(lesson(ofDragging));
    drag(101001, 101002);
    EXPECT_FALSE(lesson(ofDragging));

    tap("640,360");  // the next one has been read
    // The same level twice, first with an empty first place and then with a prop in it: the lesson
    // may appear only the second time. The three seconds give a wrong lesson time to show up.
    for (const bool hasProps : {false, true}) {
        tap("onPause");
        tap("onMenu");
        player.setPropItem(1, hasProps ? steamBasket : 0);
        start(1070);
        wait(3);
        EXPECT_EQ(lesson(ofProps) != nullptr, hasProps);
        if (hasProps) waitUntil([] { return isLit("Panel_1"); });
    }

    constexpr std::pair<int, int> others[] = {{1030, 13008}, {1110, 13009}, {1140, 13010}};
    // Each round first ends the lesson left by the one before, starting with that of the props,
    // and then enters the next level. The last lesson stays open for the checks below.
    for (const auto& [level, id] : others) {
        waitUntil([] { return text("Tap to go on"); });
        tap("640,360");
        EXPECT_FALSE(text("Tap to go on"));
        tap("onPause");
        tap("onMenu");
        start(level);
        waitUntil([&] { return lesson(id); });
    }
    waitUntil([] { return isLit("SpriteSingle_0"); });  // the shares, in the last of them

    // An invitation comes meanwhile: the battle waits for the answer, too.
    const GamePrecedure& game = *Singleton<GamePrecedure>::Get();
    // The dialog opens while the lesson is still there. Ending the lesson alone must not start the
    // battle: getGameIng() stays false until the dialog is answered.
    GeneralDialogOther::tell("Ann invites you.");
    wait(3);
    tap("640,360");
    wait(1);
    EXPECT_FALSE(lesson(others[2].second));
    EXPECT_FALSE(game.getGameIng());
    tap("onSure");
    waitUntil([&] { return game.getGameIng(); });
}

TEST_F(Playing, LosesByWaitingAndTriesAgain) {
    start(1020);
    // Nobody touches anything, so the defeat takes far longer than the default wait allows.
    waitUntil([] { return text("Try again"); }, 300);
    EXPECT_EQ(Singleton<UserObj>::Get()->getCheckPointState(1020), 0);
    tap("Try again");
    waitUntil([this] { return !text("Try again") && battle.isBorning(); });
    // The owners are those of a fresh battle, not of the lost one.
    EXPECT_EQ(ownerOf(102001), ECAMP_TYPE_Player);
    EXPECT_EQ(ownerOf(102003), ECAMP_TYPE_Neutral);
}

TEST_F(Playing, UpgradesABuildingAndFillsItWithAProp) {
    constexpr int steamBasket = 10001;
    // One piece in stock, placed in the first slot; using it must bring the stock to 0.
    Singleton<UserObj>::Get()->setProp(steamBasket, 1, false);
    Singleton<UserObj>::Get()->setPropItem(1, steamBasket);
    start(1070);
    waitUntil([&] { return build(107001).checkCanUpgrade(); });
    tap("107001");
    tap("107001");
    waitUntil([&] { return build(107001).getLevel() == 2; });

    const int before = build(107001).getOwnPeople();
    tap("Panel_1");  // the first place of the prop bar
    // The first tap only takes up the prop; the tap on a building uses it.
    ASSERT_TRUE(Singleton<PropsControl>::Get()->isPropIng());
    tap("107001");
    wait(0.1f);
    // A lower bound, so soldiers that the building gains by itself in these frames do no harm.
    EXPECT_GE(build(107001).getOwnPeople(), before + 50);
    EXPECT_EQ(Singleton<UserObj>::Get()->getProp(steamBasket), 0);
}

}  // namespace
