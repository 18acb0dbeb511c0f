#pragma once

#include <gtest/gtest.h>

#include <string>
#include <thread>
#include <vector>

#include "TestFolder.h"
#include "engine/core/Clock.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Touches.h"
#include "engine/ui/Widget.h"
#include "game/app/GameApp.h"
#include "game/app/GamePrecedure.h"
#include "game/app/Singleton.h"
#include "game/basic/BattleMessages.h"
#include "game/basic/MessageManager.h"
#include "game/basic/ResManager.h"
#include "game/basic/ui/GameScene.h"
#include "game/basic/ui/PageFunction.h"
#include "game/basic/ui/Window.h"
#include "game/table/TableManager.h"
#include "game/user/UserObj.h"

// The game with its real data, and a finger on its screens. Time goes by as the test says.
class GameScreen : public testing::Test, public MessageHandler {
protected:
    GameScreen() {
        engine::Files::setResourceRoot(RESOURCES);
        engine::Files::setWritableDirectory(saves.path);
        engine::Clock::takeOver(1577880000);
        engine::setLogListener([this, own = std::this_thread::get_id()](const std::string& line) {
            if (std::this_thread::get_id() == own) logged.push_back(line);  // a test reads it meanwhile
        });
        Singleton<ResManager>::Get()->setResourcePath();
        Singleton<UserObj>::Get()->initUserObj();  // before the tables: a player without a tutorial
        Singleton<UserObj>::Get()->setSaveDataOffLine(true);
        Singleton<TableManager>::Get()->loadAllTablesNow();
        Singleton<GamePrecedure>::Get();
        bus().regisiterMessageHandler(MSG_OPEN_UI, this);
    }
    ~GameScreen() override { engine::setLogListener(nullptr); }
    void onReceiveMassage(GameMessage* message) override {
        opened.push_back(dynamic_cast<MessageOpenUI*>(message)->PageType);
    }

    // A page of the test's own, found by the navigator under the key of a real one.
    template <class Page>
    static Page* addPage(const std::string& key) {
        const auto page = engine::make<Page>();
        GameScene::CACHE_GAMESCENE[key] = page;
        page->setScene(engine::Scene::create());
        return page.get();
    }

    static void step(float seconds = engine::frameInterval) {
        engine::Clock::advance(seconds);
        engine::Stage::get().step(seconds);
    }
    static void run(float seconds) {
        for (; seconds > 0; seconds -= engine::frameInterval) step();
    }

    static void go(int page) {
        navigator().gotoFunction(static_cast<ePageType>(page));
        step();
    }
    static PageFunction& navigator() { return *Singleton<PageFunction>::Get(); }
    static MessageManager& bus() { return *Singleton<MessageManager>::Get(); }

    // Fingers go to the middle of a widget.
    static engine::Vec2 middleOf(const engine::Node* node) {
        return node->toWorld({node->size().width / 2, node->size().height / 2});
    }
    static void touch(engine::TouchPhase phase, const engine::Node* node, int finger = 0) {
        engine::Touches::get().dispatch(phase, finger, middleOf(node));
    }
    static void tap(const engine::Node* node) {
        touch(engine::TouchPhase::began, node);
        touch(engine::TouchPhase::ended, node);
    }
    static engine::Node* find(const PageBase* page, const std::string& name) {
        return page->getUIRoot()->findName(name);
    }

    const TestFolder saves;
    GameApp app;  // the host of the dialogs, and the overlay
    std::vector<std::string> logged;
    std::vector<int> opened;  // pages that the navigator has announced
};
