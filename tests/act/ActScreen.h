/*
 * Brings a test to PAGE_SELECT_WORLD and gives it the activities window, a way to feed in replies
 * and a way to read labels. A reply is filled in by the test and goes straight to the proxy's
 * DoRsp(), past the connection.
 */
#pragma once

#include <gmock/gmock.h>

#include "engine/ui/Find.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "game/act/ActControl.h"
#include "game/act/ActPanel.h"
#include "game/app/shortcuts.h"
#include "game/net/NetPack.h"
#include "login/OnlineGame.h"

// The activities window over the hub. What the server says is handed to the proxy.
class ActScreen : public OnlineGame {
protected:
    ActScreen() {
        go(PAGE_SELECT_WORLD);
        step();
    }

    static ActPanel& open() {
        auto& window = *dynamic_cast<ActPanel*>(Window::Create("ActNode.csb"));
        window.setShow(true);
        run(0.1f);
        return window;
    }
    template <class Fill>
    static void answer(const Fill& fill) {
        // The head of the pack isn't filled in, so the body alone tells which reply this is.
        NetPack pack;
        fill(pack.getS2CMsg());
        control().getActProxy()->DoRsp(pack);
    }
    static std::string textOf(const engine::Node* root, const std::string& label) {
        const auto* const text = engine::findBelow<engine::Text>(root, label);
        // A missing label reads as empty, so a comparison fails instead of the test crashing.
        return text ? text->text() : "";
    }

    static ActControl& control() { return *Singleton<ActControl>::Get(); }
};
