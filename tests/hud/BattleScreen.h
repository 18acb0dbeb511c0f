/*
 * Sets up the battle page for tests and drives it. The constructor provides the search paths, the
 * window layer, the overlay and a player with 100 power. After that the order is show(), which
 * builds the battle and opens the page, then begin(), which waits out the countdown, then touches.
 * find() and textOf() read from the page that show() stored, so they need it to have run.
 */
#pragma once

#include "battle/BattleStage.h"
#include "engine/stage/Layer.h"
#include "engine/stage/Touches.h"
#include "engine/ui/Widgets.h"
#include "game/basic/ui/PageFunction.h"
#include "game/basic/ui/Window.h"
#include "game/ui/GamePage.h"
#include "game/ui/PropsControl.h"
#include "game/user/UserObj.h"

// The battle page over the test's own battle, with the layouts and pictures that ship, touched by a finger.
class BattleScreen : public BattleStage {
protected:
    BattleScreen() {
        for (const char* folder : {"", "/layouts", "/figures"}) {
            engine::Files::addSearchPath(std::string(RESOURCES) + folder);
        }
        Window::LAYER_UIMANAGER_LAYER = engine::Panel::create();
        engine::Stage::get().setOverlay(engine::Layer::create());
        player.setSaveDataOffLine(true);
        player.setPvePower(100);
    }
    ~BattleScreen() override {
        if (game.getEnterGame()) game.preEndGame();
        engine::Stage::get().setOverlay(nullptr);
    }

    // Leads to the page as the game does, with the start countdown still to come.
    void show(const std::vector<Place>& places, const std::string& level = "1,0,0,0,0") {
        // A test may call this several times; the battle before is ended first.
        if (game.getEnterGame()) game.preEndGame();
        putUp(places, level);
        // The battle from putUp() is ended again, so that opening the page enters the level
        // itself.
        game.preEndGame();
        scene->removeAll(false);
        open(PAGE_GAME);
        page = dynamic_cast<GamePage*>(GameScene::Create("GamePage.csb"));
        ASSERT_TRUE(page);
    }
    void begin() {
        // Gives up after ten seconds, so a countdown that never ends fails the test instead of
        // hanging it.
        for (int second = 0; second < 10 && !battle.isBorning(); ++second) step(1);
        ASSERT_TRUE(battle.isBorning());
    }
    static void open(ePageType number) {
        // Forgets the current page first, so that asking for the same one again counts as a
        // change.
        Singleton<PageFunction>::Get()->setCurrentUIType(PAGE_NONE);
        Singleton<PageFunction>::Get()->gotoFunction(number);
        step(0.05f);
    }

    static PropsControl& props() { return *Singleton<PropsControl>::Get(); }

    static void tap(engine::Vec2 point) {
        engine::Touches::get().dispatch(engine::TouchPhase::began, 0, point);
        engine::Touches::get().dispatch(engine::TouchPhase::ended, 0, point);
        step(0.05f);
    }
    static void tap(const engine::Node* node) {
        tap(node->toWorld({node->size().width / 2, node->size().height / 2}));
    }

    template <class T = engine::Node>
    T* find(const char* name) const {
        // A missing node or a wrong type is recorded as a failure, and null is still returned.
        T* found = dynamic_cast<T*>(page->getUIRoot()->findDeep(name));
        EXPECT_TRUE(found) << name;
        return found;
    }
    std::string textOf(const char* name) const { return find<engine::Text>(name)->text(); }

    UserObj& player = *Singleton<UserObj>::Get();
    GamePage* page = nullptr;
};
