/*
 * Keeps what was said in two histories, one for the world and one for the match, and decides
 * whether the player may speak. Server messages enter through addMessage or sendChallengeMsg,
 * become ChatInfo lines, and are announced with MSG_CHAT_MSG, which ChattingButton listens to.
 * What the player says goes out through the proxy and is not stored on sending; it enters the
 * history when the server sends it back.
 */
#include "game/social/ChattingControl.h"

#include <charconv>

#include "ClientSvrMsg.pb.h"
#include "engine/stage/Scheduler.h"
#include "game/app/FormatText.h"
#include "game/app/shortcuts.h"
#include "game/basic/TimeCalculator.h"
#include "game/basic/postMessage.h"
#include "game/basic/ui/FriendSystem.h"
#include "game/basic/ui/Window.h"
#include "game/basic/ui/WordChecker.h"
#include "game/net/NetManager.h"
#include "game/table/TableManager.h"
#include "game/ui/dialogs/ChattingDialog.h"
#include "game/user/UserObj.h"

namespace {

// Names the countdown that addMessage starts and hasPaused reads, so both must use the same key.
constexpr const char* pauseAfterTalk = "chat_time";
constexpr float pauseSeconds = 60, challengeSeconds = 20;
constexpr size_t worldHistoryLength = 30;
constexpr int levelToJoinChat = 1060;
constexpr int expressionCount = 20;
constexpr int textChallenge = 7004, textPause = 7005, textTooEarly = 7007;

std::string fileOfExpression(int number) {
    return formatText("emoji_(%d).gif", number);
}

// Compares with the exact file names of 1 to 20, so a message can't name some other file:
// "emoji_(21).gif" stays text.
bool isExpression(const std::string& content) {
    for (int number = 1; number <= expressionCount; ++number) {
        if (content == fileOfExpression(number)) return true;
    }
    return false;
}

// "/3#" becomes a picture. A slash that begins nothing of the kind stays as it is.
std::string analyzeExpression(const std::string& written) {
    std::string marked;
    for (size_t at = 0; at < written.size();) {
        int number = 0;
        const char* const begin = written.data() + at + 1;
        const char* const end = written.data() + written.size();
        if (written[at] == '/') {
            const auto [rest, error] = std::from_chars(begin, end, number);
            // In "hi/3#" the slash is at 2, the number ends at the '#' at 4, and reading goes on
            // at 5. "/3" without '#', "/#" and "/21#" fail here and are copied character by
            // character.
            if (error == std::errc() && rest != end && *rest == '#' && number >= 1 &&
                number <= expressionCount) {
                marked += formatText("\\p[emoji_(%d).png]", number);
                at = static_cast<size_t>(rest - written.data()) + 1;
                continue;
            }
        }
        marked += written[at++];
    }
    return marked;
}

}  // namespace

void ChatInfo::setSchedule() {
    engine::Scheduler::get().every(
        this, "closing", challengeSeconds, [this](float seconds) { update(seconds); }, 0);
}

void ChatInfo::update(float) {
    // For a challenge the channel holds the room's number, and 0 marks the room as closed.
    channel = 0;
}

// ---- what is said

void ChattingControl::addMessage(const pelko::CSPvpChatResp& message) {
    const auto line = engine::make<ChatInfo>();
    line->icon = static_cast<int32_t>(message.icon());
    line->channel = static_cast<int32_t>(message.channel());
    line->uin = static_cast<int32_t>(message.uin());
    // The pause starts when the player's own line comes back from the server, in a match as well
    // as in the world chat.
    if (line->uin == static_cast<int32_t>(player().getUin())) {
        countdowns().createTimeCalcultor(pauseAfterTalk, pauseSeconds);
    }
    if (line->channel == CHAT_MATCH) {
        const PvpChat* const phrase = tables().getPvpChat(static_cast<int>(message.id()));
        // A phrase that isn't in the table is dropped without a message.
        if (!phrase) return;
        line->content = phrase->text;
        matchHistory.push_front(line);
    } else {
        line->name = FriendSystem::GetPlainName(message.name());
        line->title = static_cast<int32_t>(message.title());
        line->kind = isExpression(message.content()) ? CHAT_EXPRESSION : CHAT_TEXT;
        const std::string written = FriendSystem::GetPlainText(message.content());
        // The picture markup is added last, so that neither GetPlainText nor the word check works
        // on the \p[...] inserted here. A recognised expression skips the word check, since its
        // text is one of 20 fixed names.
        line->content = line->kind == CHAT_EXPRESSION
                            ? written
                            : analyzeExpression(WordChecker::Get().replaceSensitiveWord(written, "*", 1));
        addToWorld(line);
    }
    postMessage(MSG_CHAT_MSG, line->channel);
}

void ChattingControl::sendChallengeMsg(const pelko::CSPersonalRoomBroadcastResp& call) {
    const auto line = engine::make<ChatInfo>();
    line->kind = CHAT_CHALLENGE;
    line->icon = static_cast<int32_t>(call.icon());
    line->content = text(textChallenge);
    line->name = FriendSystem::GetPlainName(call.name());
    line->uin = static_cast<int32_t>(call.uin());
    line->channel = static_cast<int32_t>(call.roomid());
    line->servernode = call.servernode();
    line->title = static_cast<int32_t>(call.title());
    line->setSchedule();
    addToWorld(line);
    // The line's own channel is a room number here, so CHAT_WORLD is named explicitly;
    // ChattingButton ignores other channels.
    postMessage(MSG_CHAT_MSG, CHAT_WORLD);
}

void ChattingControl::addToWorld(const engine::Ptr<ChatInfo>& line) {
    worldHistory.push_back(line);
    // The 31st line pushes out the oldest, before the dialog hears of the new one.
    if (worldHistory.size() > worldHistoryLength) worldHistory.pop_front();
    if (dialog) dialog->addMessage();
}

void ChattingControl::clearHistory() {
    worldHistory.clear();
    matchHistory.clear();
}

// ---- saying something

bool ChattingControl::hasLearnedEnough() const {
    if (player().getMaxOpenCheckPoint() >= levelToJoinChat) return true;
    Window::showTextTip(text(textTooEarly));
    return false;
}

bool ChattingControl::hasPaused() const {
    // The cast drops fractions: with less than a second left he may already speak.
    const int left = static_cast<int>(countdowns().getTimeLeft(pauseAfterTalk));
    if (left <= 0) return true;
    Window::showTextTip(formatText(text(textPause), left));
    return false;
}

void ChattingControl::setExpression(int number) {
    // Stops at the first obstacle, so he gets one tip at most; with the window closed he gets
    // none.
    if (!dialog || !hasLearnedEnough() || !hasPaused()) return;
    if (!Singleton<NetManager>::Get()->checkConnect()) return;
    dialog->setChannel(true);
    proxy.sendChattingRpst(CHAT_WORLD, fileOfExpression(number), 0);
}

ChattingButton* ChattingControl::getChattingButton(bool compact) {
    if (!button) button = ChattingButton::create();
    if (!button) return nullptr;
    // The one button moves from page to page, so it must leave its former parent before the caller
    // adds it. The member keeps it alive in between.
    button->removeFromParent(false);
    button->resetUI(compact);
    return button.get();
}
