/*
 * Shows the newest line of the world chat as a strip and opens the chat page when clicked. It
 * keeps no messages itself: a MSG_CHAT_MSG for the world channel, or a change of layout, makes it
 * read the end of ChattingControl's world history again. The strip stays hidden until that history
 * has a line.
 */
#include "game/social/ChattingButton.h"

#include "engine/core/Log.h"
#include "engine/ui/Find.h"
#include "engine/ui/Layouts.h"
#include "game/app/Singleton.h"
#include "game/basic/MessageManager.h"
#include "game/basic/ScreenMessages.h"
#include "game/basic/SoundManager.h"
#include "game/basic/ui/PageFunction.h"
#include "game/guide/GuideManager.h"
#include "game/social/ChattingControl.h"

engine::Ptr<ChattingButton> ChattingButton::create() {
    return engine::make<ChattingButton>();
}

ChattingButton::ChattingButton() {
    Singleton<MessageManager>::Get()->regisiterMessageHandler(MSG_CHAT_MSG, this);
}

bool ChattingButton::init() {
    const engine::Ptr<engine::Node> root = engine::loadLayout("ui/ChattingButton.csb");
    background = engine::find<engine::Picture>(root, "ImageChatBg");
    auto* const button = engine::find<engine::Widget>(root, "BtnChat");
    // resetUI and changeChatMsg use background unchecked, so a layout without it must fail here.
    if (!background || !button) return false;
    background->setVisible(false);
    for (engine::Widget* const part : {static_cast<engine::Widget*>(background), button}) {
        part->onClick([this](engine::Widget* sender) { chatCallback(sender); });
    }
    add(root);
    return true;
}

void ChattingButton::resetUI(bool compact) {
    // Asking for the wide form while it is wide changes nothing; the compact form is applied each
    // time.
    if (!compact && !isCompact) return;
    isCompact = compact;
    background->setSize(compact ? engine::Size{310, 63} : engine::Size{391, 63});
    setX(compact ? 100 : 0);
    // Comes last because the label's width follows isCompact: 215 when compact, otherwise 300.
    changeChatMsg();
}

void ChattingButton::changeChatMsg() {
    const auto& history = Singleton<ChattingControl>::Get()->getChatWorldHty();
    if (history.empty()) return;
    const ChatInfo& newest = *history.back();
    if (!label) {
        label = StringLabel::create();
        label->setTextSize(22);
        label->setFontName("fonts/font.TTF");
        label->setLineNum(2);
        label->setAnchor({0, 0.5f});
        label->setPosition(85, 37);
        background->add(label);
    }
    // An expression's content is a file name and needs the \a markup: "emoji_(3).gif" from Ann
    // becomes "[Ann] \a[emoji_(3).gif]".
    const bool moves = newest.kind == CHAT_EXPRESSION;
    PowerString text;
    text.init("[" + newest.name + "] " + (moves ? "\\a[" + newest.content + "]" : newest.content));
    label->setTextColor({247, 217, 178, 255});
    label->setSize({isCompact ? 215.0f : 300.0f, 0});
    label->setPowerString(text);
    background->setVisible(true);
}

void ChattingButton::chatCallback(engine::Widget*) {
    engine::log("[trace]ChattingButton::chatCallback");
    if (Singleton<GuideManager>::Get()->getGuideLock()) return;
    Singleton<SoundManager>::Get()->playMusicEffect(EFFECT_CLICK, false);
    Singleton<PageFunction>::Get()->gotoFunction(PAGE_CHATTING);
}

void ChattingButton::onReceiveMassage(GameMessage* message) {
    const auto* const news = dynamic_cast<MessageChatMsg*>(message);
    // Lines of a match are skipped, as they never enter the world history that changeChatMsg
    // reads.
    if (news && news->getChatType() == CHAT_WORLD) changeChatMsg();
}
