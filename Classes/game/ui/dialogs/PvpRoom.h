#pragma once

#include <array>

#include "engine/ui/Widgets.h"
#include "game/basic/ui/Window.h"
#include "game/ui/dialogs/PvpRoomItem.h"

// A room before its match: who is there, and what its owner can do. Everything that it shows stands in
// PvpRoomControl; closing it leaves the room.
class PvpRoom : public Window {
public:
    static engine::Ptr<PvpRoom> create() { return engine::make<PvpRoom>(); }
    bool init() override;

    void onShow() override;
    void onClose() override;
    void update(float seconds) override;
    using Window::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;

    // After a change in the control
    void showPlayer();
    void changeMode();
    void showChat(int uin, int phrase);                     // for three seconds
    engine::Text* getTimeNode() const { return timeText; }  // until the start

private:
    static constexpr int seats = 4, phrases = 4;

    bool findWidgets(engine::Node* root);
    void addPhrases();
    void changeSize(int size);
    void start();
    void callPlayers();
    void openInvitations();
    void showStartTime();
    void showCallPause();

    std::array<engine::Ptr<PvpRoomItem>, seats> items;
    std::array<engine::Text*, phrases> phraseTexts = {};
    engine::Widget *startButton = nullptr, *twoButton = nullptr, *fourButton = nullptr, *callButton = nullptr;
    engine::Node *modeHighlight = nullptr, *startTime = nullptr, *quickChat = nullptr;
    engine::Text *callPause = nullptr, *timeText = nullptr;
    Window* inviteDialog = nullptr;  // once it was opened from here
};
