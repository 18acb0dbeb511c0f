/*
 * Builds a chat line from a ChatInfo, picking the layout by whether the player wrote it himself,
 * and then fills the bubble according to the kind of line. Texts and calls go through showText,
 * which fits the bubble to the text and the cell to the bubble; expressions have fixed sizes. A
 * call also makes the bubble clickable and starts a timer that clears roomId and redraws the text
 * in the closed colour. Answering a call leads through an offer dialog to a request to enter the
 * room.
 */
#include "game/ui/dialogs/ChattingCell.h"

#include <algorithm>

#include "Gif/GifAnimation.h"
#include "engine/core/Files.h"
#include "engine/stage/Actions.h"
#include "engine/ui/Find.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/Widgets.h"
#include "game/app/FormatText.h"
#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/basic/SoundManager.h"
#include "game/basic/ui/FriendSystem.h"
#include "game/basic/ui/GeneralDialogOther.h"
#include "game/basic/ui/StringLabel.h"
#include "game/net/NetManager.h"
#include "game/pvp/PvpRoomControl.h"
#include "game/social/ChattingControl.h"
#include "game/ui/dialogs/ChattingDialog.h"
#include "game/ui/dialogs/matchEnergy.h"
#include "game/user/UserObj.h"

namespace {

constexpr float lineWidth = 550, widestText = 350, narrowestText = 35, openSeconds = 20;
constexpr engine::Size expressionSize = {150, 96};
constexpr engine::Colour textColour = {125, 74, 42, 255}, openColour = {70, 194, 14, 255},
                         closedColour = {166, 166, 166, 255};
constexpr int textSize = 22;
constexpr int textInvited = 1021, textOldCall = 7006;

}  // namespace

engine::Ptr<ChattingCell> ChattingCell::create(const ChatInfo& info) {
    const auto cell = engine::make<ChattingCell>();
    // A line whose layout lacks a needed part yields null, so callers have to check before adding
    // it.
    return cell->build(info) ? cell : nullptr;
}

bool ChattingCell::build(const ChatInfo& info) {
    const bool isOwn = info.uin == static_cast<int32_t>(player().getUin());
    const engine::Ptr<engine::Node> root =
        engine::loadLayout(isOwn ? "ui/ChattingCell1.csb" : "ui/ChattingCell.csb");
    auto* const name = engine::find<engine::Text>(root, "Text_Name");
    auto* const title = engine::find<engine::Node>(root, "Sprite_2");
    auto* const head = engine::find<engine::Button>(root, "Button_7");
    bubble = engine::find<engine::Picture>(root, "Image_2");
    if (!name || !title || !head || !bubble) return false;
    add(root);

    name->setText(info.name);
    title->setVisible(info.title != 0);
    head->setPictures(FriendSystem::GetPlayerIconNameFromId(info.icon));
    // Only the heads of others can be tapped; the id is captured by value because info belongs to
    // the caller.
    if (!isOwn) head->onClick([uin = info.uin](engine::Widget*) { popCharaterInfo(uin); });

    if (info.kind == CHAT_EXPRESSION) {
        showExpression(info.content);
        return true;
    }
    content = info.content;
    if (info.kind != CHAT_CHALLENGE) {
        showText(textColour);
        return true;
    }
    roomId = info.channel;
    serverNode = info.servernode;
    inviter = info.name;
    // A call that comes with room 0 is drawn as closed from the start, and a tap on it only brings
    // the tip about an old call.
    showText(roomId != 0 ? openColour : closedColour);
    bubble->onClick([this](engine::Widget* sender) { inviteCallback(sender); });
    scheduleOnce("closing", openSeconds, [this](float seconds) { update(seconds); });
    return true;
}

void ChattingCell::showText(engine::Colour colour) {
    constexpr float sides = 75, aboveAndBelow = 35, besideBubble = 50;
    // The text is made anew when a call closes, so the earlier one must go or both would lie in
    // the bubble.
    if (written) written->removeFromParent();
    written = content.find('\\') == std::string::npos ? makeText(colour) : makeMarkedText(colour);
    written->setAnchor({0.5f, 0.5f});
    add(written);
    const engine::Size size = written->size();
    // A text of 200 by 26 gets a bubble of 275 by 61 and a cell 111 high; one only 20 wide is
    // counted as 35, which makes the bubble 110 wide.
    bubble->setSize({std::max(size.width, narrowestText) + sides, size.height + aboveAndBelow});
    // This has to follow the resizing, since the middle is worked out from the bubble's current
    // box.
    written->setPosition(middleOfBubble());
    setSize({lineWidth, bubble->size().height + besideBubble});
}

engine::Ptr<engine::Node> ChattingCell::makeText(engine::Colour colour) const {
    const auto plain = engine::Text::create(content, "", textSize);
    plain->setTextColour(colour);
    // Only a text wider than 350 is given a fixed width; a shorter one keeps its own, so the
    // bubble can close round it.
    if (plain->size().width > widestText) plain->setArea({widestText, 0});
    return plain;
}

// With faces in it
engine::Ptr<engine::Node> ChattingCell::makeMarkedText(engine::Colour colour) const {
    const auto label = StringLabel::create();
    PowerString marked;
    marked.init(content);
    label->setTextSize(textSize);
    label->setTextColor(colour);
    label->setSize({widestText, 0});
    label->setPowerString(marked);
    return label;
}

// Whatever file an update has brought: without an animation in it the bubble stays empty.
void ChattingCell::showExpression(const std::string& file) {
    constexpr float lineHeight = 146;
    // Both sizes are set before the file is looked up, so the line takes up its height even
    // without a picture.
    bubble->setSize(expressionSize);
    setSize({lineWidth, lineHeight});
    const std::string path = engine::Files::fullPath(file);
    engine::FrameAnimation* const animation =
        path.empty() ? nullptr : Singleton<GifAnimation>::Get()->createAnimation({path, -1, 0.08f, true});
    if (!animation) return;
    const auto face = engine::Sprite::create();
    face->setScale(0.8f);
    face->run(engine::repeat(engine::animate(animation)));
    face->setPosition(middleOfBubble());
    add(face);
}

// Above the tail that its picture has at the bottom.
engine::Vec2 ChattingCell::middleOfBubble() const {
    constexpr float tail = 14;
    const engine::Rect box = bubble->boundingBox();
    // For a bubble 96 high at y = 0 this gives 55, which is 7 above its true middle of 48.
    return {box.origin.x + box.size.width / 2, box.origin.y + (box.size.height + tail) / 2};
}

void ChattingCell::popCharaterInfo(int uin) {
    Singleton<SoundManager>::Get()->playMusicEffect(EFFECT_CLICK, false);
    if (!Singleton<NetManager>::Get()->checkConnect()) return;
    Singleton<ChattingControl>::Get()->getChattingProxy()->sendQueryPlayerInfoRpsr(uin);
}

// ---- a call into a room

void ChattingCell::update(float) {
    // Cleared before the redraw; from now on inviteCallback answers with a tip instead of an
    // offer.
    roomId = 0;
    showText(closedColour);
}

// The line may be gone when the player answers.
void ChattingCell::inviteCallback(engine::Widget*) {
    Singleton<SoundManager>::Get()->playMusicEffect(EFFECT_CLICK, false);
    if (roomId == 0) return Window::showTextTip(text(textOldCall));
    GeneralDialogOther::offer(
        formatText(text(textInvited), inviter),
        [room = roomId, node = serverNode](engine::Widget*) { acceptInviteCallback(room, node); });
}

void ChattingCell::acceptInviteCallback(int roomId, const std::string& serverNode) {
    // Both checks come before the offer is hidden, so when one fails this method leaves the offer
    // open for another try.
    if (!hasEnergyForMatch()) return offerEnergy();
    if (!Singleton<NetManager>::Get()->checkConnect()) return;
    GeneralDialogOther::hide();
    Singleton<PvpRoomControl>::Get()->sendEnterRoomRequest(roomId, serverNode);
    // The pointer is null while the chat is closed, because the dialog clears it in onClose.
    if (ChattingDialog* const dialog = Singleton<ChattingControl>::Get()->getChattingDialogPtr()) {
        dialog->moveShow(false);
    }
}
