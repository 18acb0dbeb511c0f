#include "game/social/MsgPanel.h"

#include "engine/core/Random.h"
#include "engine/ui/Find.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/Text.h"
#include "game/app/FormatText.h"
#include "game/app/Singleton.h"
#include "game/basic/SoundManager.h"
#include "game/social/ChattingControl.h"
#include "game/table/TableManager.h"

// A button without a kind of its own is hidden.
bool MsgPanel::init() {
    constexpr int buttonCount = 4, kindOfRooms = 5;
    const engine::Ptr<engine::Node> root = engine::loadLayout("MsgPanel.csb");
    engine::Node* const holder = engine::find<engine::Node>(root, "Node_1");
    if (!Layer::init() || !holder) return false;
    add(root);

    auto kinds = Singleton<TableManager>::Get()->getPvpChatMap();
    kinds.erase(kindOfRooms);
    auto next = kinds.begin();
    for (int number = 1; number <= buttonCount; ++number) {
        auto* const label = engine::findBelow<engine::Text>(holder, formatText("Type_%d", number));
        auto* const button = engine::findBelow<engine::Widget>(holder, formatText("Button_%d", number));
        if (!label || !button) return false;
        const bool isUsed = next != kinds.end();
        label->setVisible(isUsed);
        button->setVisible(isUsed);
        if (!isUsed) continue;
        label->setText(next->second.front()->typeName);
        button->onClick([this, kind = next->first](engine::Widget* sender) { onMenuClicked(sender, kind); });
        ++next;
    }
    return true;
}

void MsgPanel::onMenuClicked(engine::Widget*, int kind) {
    Singleton<SoundManager>::Get()->playMusicEffect(EFFECT_CLICK, false);
    setVisible(false);
    const auto* const phrases = Singleton<TableManager>::Get()->getChatType(kind);
    if (!phrases || phrases->empty()) return;
    const PvpChat& phrase = *(*phrases)[engine::Random::integer(0, static_cast<int>(phrases->size()) - 1)];
    Singleton<ChattingControl>::Get()->getChattingProxy()->sendChattingRpst(CHAT_MATCH, "", phrase.id);
}
