#include "app/TestGame.h"
#include "engine/core/Random.h"
#include "engine/ui/Widgets.h"
#include "game/app/GameApp.h"
#include "game/app/GamePrecedure.h"
#include "game/app/StartLevel.h"
#include "game/battle/BaseBuild.h"
#include "game/battle/BattleControl.h"
#include "game/ui/PropsControl.h"
#include "game/user/UserObj.h"
#include "host/Finger.h"

// The whole game as it ships, played with one finger and watched by its texts.

namespace {

class Playing : public TestGame {
protected:
    Playing() {
        engine::Files::setResourceRoot(RESOURCES);
        engine::Files::setSearchPaths({""});
        engine::Random::seed(1);
        app.launched();
        Singleton<UserObj>::Get()->setPvePower(100);
    }

    void start(int level) {
        ASSERT_TRUE(startLevel(level));
        waitUntil([this] { return battle.isBorning(); });
    }

    static void wait(float seconds) {
        for (; seconds > 0; seconds -= engine::frameInterval) step();
    }
    static void waitUntil(const std::function<bool()>& holds, float longest = 30) {
        for (; !holds() && longest > 0; longest -= 0.1f) wait(0.1f);
        ASSERT_TRUE(holds());
    }

    void tap(const std::string& what) {
        waitFor(what, [&] { return finger.tap(what); });
    }
    void drag(int from, int to) {
        const std::string start = std::to_string(from), end = std::to_string(to);
        waitFor(start + " " + end, [&] { return finger.drag(start, end); });
    }
    static void waitFor(const std::string& what, const std::function<bool()>& isDone) {
        for (int frames = 0; !isDone(); ++frames) {
            ASSERT_LT(frames, 600) << what << " of " << Finger::whatCanBeTouched();
            step();
        }
        step();
    }

    // What can be read on the screen.
    static engine::Node* findText(engine::Node* node, const std::string& text) {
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
    BaseBuild& build(int key) const { return *battle.getTargetBuild(key); }
    int ownerOf(int key) const { return build(key).getCamp(); }

    GameApp app;
    Finger finger;
    BattleControl& battle = *Singleton<BattleControl>::Get();
};

TEST_F(Playing, WinsALevelAndGoesOnToTheNext) {
    start(1010);
    drag(101001, 101002);
    EXPECT_EQ(build(101001).getOwnPeople(), 20) << "they leave row by row";
    waitUntil([this] { return ownerOf(101002) == ECAMP_TYPE_Player; });

    for (int minute = 0; minute < 60 && !text("Next level"); ++minute) {
        for (const int from : {101001, 101002, 101003, 101004}) {
            for (const int to : {101004, 101003}) {
                if (ownerOf(from) == ECAMP_TYPE_Player && ownerOf(to) != ECAMP_TYPE_Player &&
                    build(from).getOwnPeople() > 15) {
                    drag(from, to);
                }
            }
        }
        wait(4);
    }
    tap("Next level");
    waitUntil([] { return Singleton<GamePrecedure>::Get()->getCurMapInfo()->checkPointId == 1020; });
    EXPECT_EQ(Singleton<UserObj>::Get()->getCheckPointState(1010), 2);
    waitUntil([this] { return battle.isBorning(); });
    EXPECT_EQ(build(102001).getOwnPeople(), 20);
}

TEST_F(Playing, LosesByWaitingAndTriesAgain) {
    start(1020);
    waitUntil([] { return text("Try again"); }, 300);
    EXPECT_EQ(Singleton<UserObj>::Get()->getCheckPointState(1020), 0);
    tap("Try again");
    waitUntil([this] { return !text("Try again") && battle.isBorning(); });
    EXPECT_EQ(ownerOf(102001), ECAMP_TYPE_Player);
    EXPECT_EQ(ownerOf(102003), ECAMP_TYPE_Neutral);
}

TEST_F(Playing, UpgradesABuildingAndFillsItWithAProp) {
    constexpr int steamBasket = 10001;
    Singleton<UserObj>::Get()->setProp(steamBasket, 1, false);
    Singleton<UserObj>::Get()->setPropItem(1, steamBasket);
    start(1070);
    waitUntil([&] { return build(107001).checkCanUpgrade(); });
    tap("107001");
    tap("107001");
    waitUntil([&] { return build(107001).getLevel() == 2; });

    const int before = build(107001).getOwnPeople();
    Singleton<PropsControl>::Get()->setProp(steamBasket, false);
    ASSERT_TRUE(Singleton<PropsControl>::Get()->isPropIng());
    tap("107001");
    wait(0.1f);
    EXPECT_GE(build(107001).getOwnPeople(), before + 50);
    EXPECT_EQ(Singleton<UserObj>::Get()->getProp(steamBasket), 0);
}

}  // namespace
