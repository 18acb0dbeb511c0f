/*
 * Turns messages into the hooks that the kinds of stars override, and keeps their verdict. A kind
 * calls setEndTag() or a helper built on it, which posts the change with the star's tag.
 * Registration is separate from init(), so that a star hears nothing before its parameters are
 * read.
 */
#include "game/balance/BaseStar.h"

#include "game/app/FormatText.h"
#include "game/app/Singleton.h"
#include "game/basic/BattleMessages.h"
#include "game/basic/MessageManager.h"
#include "game/basic/postMessage.h"
#include "game/table/TableManager.h"

namespace {

constexpr int firstText = 200;       // the text of kind 1 is 201
constexpr size_t longestText = 127;  // bytes

}  // namespace

void BaseStar::registerMessageType() {
    for (const eMessageType id : {MSG_CHECK_STAR, MSG_BUILD_DESTROY, MSG_PRODUCT, MSG_UPGRADE}) {
        Singleton<MessageManager>::Get()->regisiterMessageHandler(id, this);
    }
}

void BaseStar::onReceiveMassage(GameMessage* message) {
    switch (message->getMessageType()) {
        case MSG_CHECK_STAR:
            onWin();
            break;
        case MSG_BUILD_DESTROY:
            onOwnerChange(static_cast<const MessageBuildDestroy&>(*message));
            break;
        case MSG_PRODUCT:
            onProduct(static_cast<MessageProduct*>(message)->getBuildKey());
            break;
        case MSG_UPGRADE:
            onUpgrade(static_cast<MessageUpgrade*>(message)->getBuild());
            break;
        default:
            break;
    }
}

void BaseStar::setEndTag(int tag) {
    // Repeating a verdict posts nothing, but a different one replaces even a decided verdict.
    if (tag == endTag) return;
    endTag = tag;
    postMessage(MSG_STAR_STATU, tag, getStarTag());
}

std::string BaseStar::getStarText() const {
    std::string text = formatText(Singleton<TableManager>::Get()->getText(firstText + getStarTag()), number);
    if (text.size() <= longestText) return text;
    // This is the first byte to be dropped. If a three-byte character begins at 126, byte 127 is a
    // continuation byte, so the end moves back to 126 and the whole character goes.
    size_t end = longestText;
    while (end > 0 && (text[end] & 0xc0) == 0x80) --end;  // not inside a character
    text.resize(end);
    return text;
}
