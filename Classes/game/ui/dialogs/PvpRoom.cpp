/*
 * Shows a room before its match and passes the owner's and members' wishes on to PvpRoomControl.
 * The window holds no list of members: showPlayer() and changeMode() read the control afresh, and
 * after init() the control has a pointer to this window. While it is open, update() closes it when
 * the room is gone or a level has begun, and otherwise draws two countdowns. onClose() stops
 * these, leaves the room if it is still set, and forgets it.
 */
#include "game/ui/dialogs/PvpRoom.h"

#include <algorithm>

#include "engine/ui/Find.h"
#include "game/app/FormatText.h"
#include "game/app/GamePrecedure.h"
#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/basic/TimeCalculator.h"
#include "game/basic/ui/GenerlDialog.h"
#include "game/net/NetManager.h"
#include "game/pvp/PvpRoomControl.h"

namespace {

// Keys in the shared countdowns. This class only reads and removes the first one, while the second
// is created in callPlayers(). Since they live outside the window, onClose() has to remove them.
constexpr const char *startTimer = "cp_start", *callTimer = "cp_challenge";
constexpr float callPauseSeconds = 20;
constexpr int textCallPause = 252, textOnlyHost = 1016, textTooMany = 1025, textAlone = 1028,
              textPhrase = 5001;

PvpRoomControl& room() {
    return *Singleton<PvpRoomControl>::Get();
}

void setPressable(engine::Widget* button, bool pressable) {
    button->setTouchable(pressable);
    button->setBright(pressable);
}

}  // namespace

// ---- building the window

bool PvpRoom::init() {
    engine::Node* const root = loadUI("ui/PVPRoom.csb");
    if (!root || !findWidgets(root)) return false;
    onLocateClickCallback(root);
    for (int seat = 0; seat < seats; ++seat) {
        // Seats count from 0 in the code and from 1 in the layout: seat 0 goes into Node_player_1,
        // seat 3 into Node_player_4. Each of the four must be found or init() fails.
        auto* const place = engine::findBelow<engine::Node>(root, formatText("Node_player_%d", seat + 1));
        items[seat] = PvpRoomItem::create(seat);
        if (!place || !items[seat]) return false;
        place->add(items[seat]);
    }
    addPhrases();
    // Comes last, so that the control gets to know the window only when its widgets and seats are
    // complete.
    room().setPvpRoom(this);
    return true;
}

bool PvpRoom::findWidgets(engine::Node* root) {
    startButton = engine::findBelow<engine::Widget>(root, "Button_start");
    twoButton = engine::findBelow<engine::Widget>(root, "Button_two");
    fourButton = engine::findBelow<engine::Widget>(root, "Button_four");
    callButton = engine::findBelow<engine::Widget>(root, "Button_Chall");
    modeHighlight = engine::findBelow<engine::Node>(root, "Sprite_ModeBtnBg");
    callPause = engine::findBelow<engine::Text>(root, "textTime");
    startTime = engine::findBelow<engine::Node>(root, "Node_timeout");
    timeText = engine::find<engine::Text>(startTime, "Text_timeout");
    quickChat = engine::findBelow<engine::Node>(root, "Node_quickChat");
    return startButton && twoButton && fourButton && callButton && modeHighlight && callPause && timeText &&
           quickChat;
}

void PvpRoom::addPhrases() {
    quickChat->setVisible(false);
    for (int phrase = 1; phrase <= phrases; ++phrase) {
        auto* const button = engine::findBelow<engine::Widget>(quickChat, formatText("Button_%d", phrase));
        auto* const label = engine::find<engine::Text>(button, "Text");
        // A phrase without its label is left out and its entry in phraseTexts stays null, which
        // showChat() tests for.
        if (!label) continue;
        // The tag is the phrase number that onMenuItemAction() sends and showChat() takes back. It
        // counts from 1, so phrase 2 lies at index 1 of phraseTexts.
        button->setTag(phrase);
        label->setText(text(textPhrase + phrase));
        phraseTexts[phrase - 1] = label;
    }
}

// ---- its course

void PvpRoom::onShow() {
    scheduleUpdate();
    // Forgets a dialog from an earlier showing, so that onClose() only closes one that was opened
    // in this one.
    inviteDialog = nullptr;
    startTime->setVisible(false);
    quickChat->setVisible(false);
    callPause->setVisible(false);
    // A phrase from the last showing may still be on view.
    for (const auto& item : items) item->removeChat();
    startButton->setVisible(room().getIsHourse());
    callButton->setVisible(room().getIsHourse());
    // The last showing may have ended during the pause after a call. onClose() removed that
    // countdown, so showCallPause() would not free the button any more.
    setPressable(callButton, true);
    changeMode();
    showPlayer();
}

void PvpRoom::onClose() {
    unscheduleUpdate();
    countdowns().removeTimeCalcultor(startTimer);
    countdowns().removeTimeCalcultor(callTimer);
    quickChat->setVisible(false);
    callPause->setVisible(false);
    if (inviteDialog && inviteDialog->isShow()) inviteDialog->setShow(false);
    // The id is read before forgetRoom(), and with an id of 0 there is no room left to leave, so
    // no request is sent.
    if (room().getRoomId() != 0) room().sendLeaveRoomRqst();  // another page has taken its place
    room().forgetRoom();
}

void PvpRoom::update(float) {
    // He was out before the window came, or has begun a level.
    if (room().getRoomId() == 0 || Singleton<GamePrecedure>::Get()->getEnterGame()) return setShow(false);
    showStartTime();
    showCallPause();
}

// Does nothing until somebody has started the countdown. Fractions are cut off, so 2.7 seconds
// read "2" and the last second reads "0" before the node is hidden. Removing the key at the end
// makes later frames return at once.
void PvpRoom::showStartTime() {
    if (!countdowns().hasKey(startTimer)) return;
    const float left = countdowns().getTimeLeft(startTimer);
    startTime->setVisible(left > 0);
    timeText->setText(std::to_string(static_cast<int>(left)));
    if (left <= 0) countdowns().removeTimeCalcultor(startTimer);
}

void PvpRoom::showCallPause() {
    if (!countdowns().hasKey(callTimer)) return;
    const float left = countdowns().getTimeLeft(callTimer);
    // The button is set anew in each frame of the pause, so it is blocked from the first frame
    // after a call and freed in the frame where the time runs out, just before the key goes.
    setPressable(callButton, left <= 0);
    callPause->setVisible(left > 0);
    callPause->setText(formatText(text(textCallPause), static_cast<int>(left)));
    if (left <= 0) countdowns().removeTimeCalcultor(callTimer);
}

// ---- what it shows

// The present size is bright and can't be pressed, the other one is dim and can.
void PvpRoom::changeMode() {
    const bool isForFour = room().getRoomMode() == ROOM_OF_FOUR;
    twoButton->setBright(!isForFour);
    twoButton->setTouchable(isForFour);
    fourButton->setBright(isForFour);
    fourButton->setTouchable(!isForFour);
    modeHighlight->setPosition((isForFour ? fourButton : twoButton)->position());
}

// Members fill the seats in the order of PlayerList. In a room for four with two members, seats 0
// and 1 show players while 2 and 3 are open. In a room for two the later seats are closed whatever
// the list holds.
void PvpRoom::showPlayer() {
    const auto& members = room().PlayerList;
    const bool isOwner = room().getIsHourse();
    for (int seat = 0; seat < seats; ++seat) {
        if (seat >= ROOM_OF_TWO && room().getRoomMode() == ROOM_OF_TWO) {
            items[seat]->showState(PvpRoomItem::closed);
        } else if (seat >= static_cast<int>(members.size())) {
            items[seat]->showState(PvpRoomItem::open);
        } else {
            items[seat]->showPlayer(members[seat], isOwner);
        }
    }
}

void PvpRoom::showChat(int uin, int phrase) {
    // The number comes from outside, so it is checked before it serves as an index: 1 to 4 are
    // valid and lead to 0 to 3.
    if (phrase < 1 || phrase > phrases || !phraseTexts[phrase - 1]) return;
    const auto& members = room().PlayerList;
    // The smaller count guards both arrays, should the list ever hold more members than there are
    // seats.
    for (size_t seat = 0; seat < std::min(members.size(), items.size()); ++seat) {
        if (members[seat].uin == uin) items[seat]->showChat(phraseTexts[phrase - 1]->text());
    }
}

// ---- buttons

void PvpRoom::onMenuItemAction(std::string name, engine::Widget* sender) {
    // Going back must work without a connection, or the player would be stuck in the room.
    if (name != "onBack" && !Singleton<NetManager>::Get()->checkConnect()) return;
    if (name == "onBack") room().leaveRoom();
    if (name == "onChangeTwo") changeSize(ROOM_OF_TWO);
    if (name == "onChangeFour") changeSize(ROOM_OF_FOUR);
    if (name == "onStart") start();
    if (name == "onQuickChat") quickChat->setVisible(!quickChat->isVisible());
    if (name == "onChat") {
        quickChat->setVisible(false);
        room().sendChatRequest(sender->tag());
    }
    if (name == "onChallenge") callPlayers();
    if (name == "onInvite") openInvitations();
}

void PvpRoom::changeSize(int size) {
    if (!room().getIsHourse()) return GenerlDialog::tell(text(textOnlyHost));
    // A room can't shrink below those who are in it: three members rule out the size of two.
    if (static_cast<int>(room().PlayerList.size()) > size) return showTextTip(text(textTooMany));
    // The request names no size. That is enough because changeMode() leaves only the button of the
    // other size touchable, so a press can only mean a switch.
    room().semdChangeRoomModeRqst();
}

void PvpRoom::start() {
    if (room().getPlayerNum() == 1) return showTextTip(text(textAlone));
    room().sendBeginFightRequest();
}

void PvpRoom::callPlayers() {
    room().sendChallengeRequest();
    // Starts the 20 seconds that showCallPause() counts down. The button itself is blocked there,
    // not here.
    countdowns().createTimeCalcultor(callTimer, callPauseSeconds);
}

void PvpRoom::openInvitations() {
    inviteDialog = Window::Create("PVPInvite.csb");
    if (inviteDialog) inviteDialog->setShow(true);
}
