/*
 * Gives a test the game with a folder of its own for resources and saves, and with a clock that
 * stands still between the steps. A test writes its tables with resource(), then calls
 * loadTables(), then moves on with step(). The listener subscribes to the game's bus and keeps the
 * ids in the order of arrival.
 */
#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "TestFolder.h"
#include "engine/core/Clock.h"
#include "engine/core/Files.h"
#include "engine/stage/Stage.h"
#include "game/app/Singleton.h"
#include "game/basic/MessageManager.h"
#include "game/table/TableManager.h"

// The real game on resources and saves of its own, with a clock that only step() moves.
class TestGame : public testing::Test {
protected:
    TestGame() {
        std::filesystem::create_directories(directory + "resources");
        std::filesystem::create_directories(directory + "saves");
        engine::Files::setResourceRoot(directory + "resources/");
        engine::Files::setWritableDirectory(directory + "saves/");
        engine::Clock::takeOver(1577880000);  // 2020-01-01 12:00 UTC
    }

    void resource(const std::string& name, const std::string& bytes) {
        folder.write("resources/" + name, bytes);
    }

    // One call is one frame, however long. The clock moves first, so that whatever runs in the
    // frame already sees the new time.
    static void step(float seconds = engine::frameInterval) {
        engine::Clock::advance(seconds);
        engine::Stage::get().step(seconds);
    }
    static void loadTables() { Singleton<TableManager>::Get()->loadAllTablesNow(); }

    const TestFolder folder;
    // This refers to the path inside folder and is no copy, so it is valid as long as folder is.
    const std::string& directory = folder.path;
};

// Notes which messages arrive.
class Listener : public MessageHandler {
public:
    explicit Listener(std::vector<eMessageType> ids) {
        for (const eMessageType id : ids) bus().regisiterMessageHandler(id, this);
    }

    void onReceiveMassage(GameMessage* message) override {
        // The id is noted before react runs, so react finds the current message already in the
        // list.
        received.push_back(message->getMessageType());
        if (react) react(message);
    }

    static MessageManager& bus() { return *Singleton<MessageManager>::Get(); }

    std::vector<int> received;
    std::function<void(GameMessage*)> react;
};
