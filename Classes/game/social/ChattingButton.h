#pragma once

#include "engine/ui/Picture.h"
#include "game/basic/MessageHandler.h"
#include "game/basic/ui/StringLabel.h"

// The strip on the pages that shows what was said last, and opens the chat.
class ChattingButton : public engine::Node, public MessageHandler {
public:
    static engine::Ptr<ChattingButton> create();
    ChattingButton();
    bool init() override;

    void resetUI(bool compact);  // for the battle page
    void changeChatMsg();
    void chatCallback(engine::Widget* sender);
    void onReceiveMassage(GameMessage* message) override;

private:
    engine::Picture* background = nullptr;
    engine::Ptr<StringLabel> label;  // once something was said
    bool isCompact = false;
};
