#pragma once

#include <cstdint>
#include <deque>
#include <string>

#include "game/social/ChattingButton.h"
#include "game/social/ChattingProxy.h"

class ChattingDialog;
namespace pelko {
class CSPersonalRoomBroadcastResp;
class CSPvpChatResp;
}  // namespace pelko

enum eChatChannel : int { CHAT_WORLD = 1, CHAT_MATCH = 2 };
enum eChatKind : int { CHAT_TEXT = 0, CHAT_EXPRESSION = 1, CHAT_CHALLENGE = 3 };

// Something that was said.
class ChatInfo : public engine::Object {
public:
    int32_t icon = 0;
    std::string content;  // a text with the markup of StringLabel, or the file of an expression
    std::string name;     // of who said it; empty in a match
    int32_t uin = 0;
    int32_t channel = CHAT_WORLD;  // of a challenge: the room, 0 once it is closed
    int32_t title = 0;
    int32_t kind = CHAT_TEXT;
    std::string servernode;  // of the room

    void setSchedule();  // the room closes in 20 seconds
    void update(float seconds) override;
};

// What the players say: to everybody, or in a match. What others send comes as a text or a number, never as a
// file or as markup of theirs.
class ChattingControl {
public:
    using History = std::deque<engine::Ptr<ChatInfo>>;

    virtual ChattingDialog* getChattingDialogPtr() const { return dialog; }  // null while it is closed
    virtual void setChattingDialogPtr(ChattingDialog* window) { dialog = window; }
    ChattingProxy* getChattingProxy() { return &proxy; }
    ChattingButton* getChattingButton(bool compact);  // one for all pages: add it to yours

    // May the player say something to everybody? He is told if not.
    bool hasLearnedEnough() const;
    bool hasPaused() const;  // long enough since his last line

    void addMessage(const pelko::CSPvpChatResp& message);
    void sendChallengeMsg(const pelko::CSPersonalRoomBroadcastResp& call);  // into a room, as a line of chat
    void setExpression(int number);  // says it: 1 to 20, while the window is open

    const History& getChatWorldHty() const { return worldHistory; }  // the newest last, 30 at most
    History& getchatPvpHty() { return matchHistory; }  // the newest first; shown ones are taken out
    void clearHistory();

private:
    void addToWorld(const engine::Ptr<ChatInfo>& line);

    ChattingDialog* dialog = nullptr;
    ChattingProxy proxy;
    History matchHistory, worldHistory;
    engine::Ptr<ChattingButton> button;
};
