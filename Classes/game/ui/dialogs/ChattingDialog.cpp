/*
 * Runs the chat window: it slides in and out, sends typed lines and fills two scroll lists from
 * the history that ChattingControl keeps. Showing the window registers it with that control and
 * rebuilds both lists; later lines come in singly through addMessage. A call into a room is put
 * into both lists, other lines only into the world list. After lines are added, updateChating has
 * to run, since it gives the cells their positions and refreshes the hint for an empty list.
 */
#include "game/ui/dialogs/ChattingDialog.h"

#include <algorithm>

#include "engine/stage/Actions.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Find.h"
#include "game/app/Singleton.h"
#include "game/basic/SoundManager.h"
#include "game/net/NetManager.h"
#include "game/social/ChattingControl.h"
#include "game/table/TableManager.h"
#include "game/ui/dialogs/ChattingCell.h"

namespace {

constexpr int longestLine = 60;  // bytes
constexpr int textEmpty = 7002, textTooLong = 7003;
constexpr uint8_t emptyOpacity = 122;

ChattingControl& chat() {
    return *Singleton<ChattingControl>::Get();
}

void tip(int textId) {
    Window::showTextTip(Singleton<TableManager>::Get()->getText(textId));
}

// The layout counts from its corner, the window from the middle of the screen.
engine::Vec2 placeAt(float screensToTheLeft) {
    // On a screen 800 wide the left edge lies at -400. The window waits at 1.5 screens, which is
    // -1200, slides in to 0.5, which is -400, and leaves towards 1, which is -800, before it is
    // hidden.
    const engine::Size screen = engine::Stage::get().windowSize();
    return {-screensToTheLeft * screen.width, -0.5f * screen.height};
}

}  // namespace

bool ChattingDialog::init() {
    engine::Node* const root = loadUI("ui/ChattingDialog.csb");
    if (!root) return false;
    // With the anchor in the corner, the position is that of the lower left corner, as placeAt
    // reckons it.
    root->setAnchor({0, 0});
    root->setPosition(placeAt(1.5f));
    input = engine::findBelow<engine::TextField>(root, "TextField_1");
    bytesLeft = engine::findBelow<engine::Text>(root, "Text_Count");
    worldList = engine::findBelow<engine::ScrollView>(root, "ScrollView_1");
    challengeList = engine::findBelow<engine::ScrollView>(root, "ScrollView_2");
    emptyHint = engine::findBelow<engine::Text>(root, "Text_Empty");
    worldTab = engine::findBelow<engine::Button>(root, "Button_1");
    challengeTab = engine::findBelow<engine::Button>(root, "Button_2");
    if (!input || !bytesLeft || !worldList || !challengeList || !emptyHint || !worldTab || !challengeTab) {
        return false;
    }
    bytesLeft->setText(std::to_string(longestLine));
    input->onText(
        [this](engine::TextField* sender, engine::TextEvent event) { TextFieldCallback(sender, event); });
    onLocateClickCallback(root);
    return true;
}

void ChattingDialog::onShow() {
    // Through this pointer a chat cell slides the dialog away when a call is accepted; onClose
    // takes it back so that nobody uses a closed window.
    chat().setChattingDialogPtr(this);
    moveShow(true);
    loadChatHistory();
}

void ChattingDialog::onClose() {
    chat().setChattingDialogPtr(nullptr);
}

void ChattingDialog::moveShow(bool show) {
    constexpr float seconds = 0.25f;
    if (show) setChannel(true);
    engine::Node* const root = getUIRoot();
    // Without this, a window reopened while it slides out would still be hidden by the call at the
    // end of the old sequence.
    root->stopActions();
    fadeShade(show);
    if (show) {
        root->run(engine::moveTo(seconds, placeAt(0.5f)));
    } else {
        // Hiding waits for the end of the slide; done at once, it would cut the movement off.
        root->run(engine::sequence(
            {engine::moveTo(seconds, placeAt(1)), engine::call([this] { setShow(false); })}));
    }
}

// ---- buttons and typing

void ChattingDialog::onMenuItemAction(std::string name, engine::Widget*) {
    Singleton<SoundManager>::Get()->playMusicEffect(EFFECT_CLICK, false);
    if (name == "onClose") moveShow(false);
    if (name == "onAll") setChannel(true);
    if (name == "onChallenge") setChannel(false);
    if (name == "onSend") send();
    if (name == "onEmoji") {
        if (Window* const expressions = Window::Create("ExpressionPanel.csb")) expressions->setShow(true);
    }
}

void ChattingDialog::send() {
    // Each refusal returns before the field is cleared, so the player keeps what he has typed.
    if (!chat().hasLearnedEnough()) return;
    const std::string written = input->text();
    if (written.empty()) return tip(textEmpty);
    // The size counts bytes, not characters: 60 bytes pass and 61 don't, so twenty characters of
    // three bytes each fill a line.
    if (written.size() > longestLine) return tip(textTooLong);
    if (!chat().hasPaused()) return;
    if (!Singleton<NetManager>::Get()->checkConnect()) return;
    chat().getChattingProxy()->sendChattingRpst(CHAT_WORLD, written, 0);
    input->setText("");
    input->setOpacity(emptyOpacity);
    bytesLeft->setText(std::to_string(longestLine));
    setChannel(true);
}

void ChattingDialog::TextFieldCallback(engine::TextField*, engine::TextEvent event) {
    const int length = static_cast<int>(input->text().size());
    // Closing the keyboard with text in the field sends it by way of the send button's action,
    // click sound included.
    if (event == engine::TextEvent::closed && length > 0) onMenuItemAction("onSend", nullptr);
    if (event != engine::TextEvent::inserted && event != engine::TextEvent::deleted) return;
    input->setOpacity(length > 0 ? 255 : emptyOpacity);
    // Beyond the limit the counter keeps its last value rather than going below zero; 58 bytes
    // show 2.
    if (length <= longestLine) bytesLeft->setText(std::to_string(longestLine - length));
}

// ---- the lists

// The tab whose button is dimmed is the current one.
void ChattingDialog::setChannel(bool world) {
    // If the world tab is dimmed and world is true, or it is bright and world is false, the wanted
    // list is already showing.
    if (worldTab->isBright() != world) return;
    worldList->setVisible(world);
    challengeList->setVisible(!world);
    worldTab->setBright(!world);
    challengeTab->setBright(world);
    updateHint();
}

void ChattingDialog::updateHint() {
    const engine::ScrollView* const list = worldList->isVisible() ? worldList : challengeList;
    // The hint speaks for the visible list alone, so it must be brought up to date on a change of
    // tab as well.
    emptyHint->setVisible(list->container()->childrenInOrder().empty());
}

void ChattingDialog::loadChatHistory() {
    if (chat().getChatWorldHty().empty()) return;
    // The history is added from its start, so lines from an earlier opening would otherwise appear
    // twice.
    worldList->removeAll();
    challengeList->removeAll();
    for (const auto& line : chat().getChatWorldHty()) addLine(*line);
    updateChating(worldList);
    updateChating(challengeList);
}

void ChattingDialog::addMessage() {
    if (chat().getChatWorldHty().empty()) return;
    const ChatInfo& newest = *chat().getChatWorldHty().back();
    addLine(newest);
    updateChating(worldList);
    if (newest.kind == CHAT_CHALLENGE) updateChating(challengeList);
}

void ChattingDialog::addLine(const ChatInfo& line) {
    if (const auto cell = ChattingCell::create(line)) worldList->add(cell);
    if (line.kind != CHAT_CHALLENGE) return;
    // The second list needs a cell of its own, because a node can hang under only one parent.
    if (const auto cell = ChattingCell::create(line)) challengeList->add(cell);
}

void ChattingDialog::updateChating(engine::ScrollView* list) {
    const auto lines = list->container()->childrenInOrder();
    float height = 0;
    for (const auto& line : lines) height += line->size().height;
    // Three lines of 100 in a list 400 high sit at 400, 300 and 200, so a short chat starts at the
    // top; five lines stretch the container to 500.
    float top = std::max(height, list->size().height);
    list->container()->setSize({list->size().width, top});
    for (const auto& line : lines) {
        line->setPosition(0, top);
        top -= line->size().height;
    }
    list->jumpToBottom();
    updateHint();
}
