#pragma once

#include <string>

#include "engine/ui/Picture.h"

class ChatInfo;

// A line of the chat, which hangs down from its position: head, name, and a bubble with a text, an expression
// or a call into a room, which can be followed for 20 seconds.
class ChattingCell : public engine::Node {
public:
    static engine::Ptr<ChattingCell> create(const ChatInfo& info);
    void update(float seconds) override;  // the call is over

    void inviteCallback(engine::Widget* sender);
    static void acceptInviteCallback(int roomId, const std::string& serverNode);
    static void popCharaterInfo(int uin);

private:
    bool build(const ChatInfo& info);
    void showText(engine::Colour colour);
    engine::Ptr<engine::Node> makeText(engine::Colour colour) const;
    engine::Ptr<engine::Node> makeMarkedText(engine::Colour colour) const;
    void showExpression(const std::string& file);
    engine::Vec2 middleOfBubble() const;

    engine::Picture* bubble = nullptr;
    engine::Ptr<engine::Node> written;
    std::string content, inviter, serverNode;
    int roomId = 0;  // 0: no call, or none any more
};
