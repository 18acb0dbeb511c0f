#pragma once

#include <string>

#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Widgets.h"
#include "game/basic/ui/Window.h"

class ChatInfo;

// The chat: slides in from the left, with a list of all lines and one of the calls into rooms.
class ChattingDialog : public Window {
public:
    static engine::Ptr<ChattingDialog> create() { return engine::make<ChattingDialog>(); }
    bool init() override;
    void onShow() override;
    void onClose() override;
    using Window::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;
    void TextFieldCallback(engine::TextField* sender, engine::TextEvent event);

    void moveShow(bool show);
    void setChannel(bool world);  // false: the calls
    void loadChatHistory();
    void addMessage();  // the newest line of the history

private:
    void send();
    void addLine(const ChatInfo& line);
    void updateChating(engine::ScrollView* list);  // places its lines and shows the last one
    void updateHint();                             // there are no lines yet

    engine::TextField* input = nullptr;
    engine::ScrollView *worldList = nullptr, *challengeList = nullptr;
    engine::Text *bytesLeft = nullptr, *emptyHint = nullptr;
    engine::Button *worldTab = nullptr, *challengeTab = nullptr;
};
