/*
 * Fills a holder node with a grid of face buttons and reports the chosen one to ChattingControl by
 * its number; any choice, closing included, hides the panel.
 */
#include "game/ui/dialogs/ExpressionPanel.h"

#include "engine/ui/Button.h"
#include "engine/ui/Find.h"
#include "game/app/FormatText.h"
#include "game/app/Singleton.h"
#include "game/basic/SoundManager.h"
#include "game/social/ChattingControl.h"

bool ExpressionPanel::init() {
    engine::Node* const root = loadUI("ui/ExpressionPanel.csb");
    engine::Node* const holder = engine::findBelow<engine::Node>(root, "Node_1");
    if (!holder) return false;
    onCreateExpression(holder);
    onLocateClickCallback(root);
    return true;
}

void ExpressionPanel::onCreateExpression(engine::Node* holder) {
    constexpr int count = 20, columns = 7;
    constexpr float columnWidth = 125, rowHeight = 110;
    for (int i = 0; i < count; ++i) {
        const std::string picture = formatText("face_(%d).png", i + 1);
        const auto button = engine::Button::create(picture, picture);
        // Face 8 has i = 7 and starts the second row at (0, -110); face 20 has i = 19 and sits at
        // (625, -220).
        button->setPosition(columnWidth * static_cast<float>(i % columns),
                            -rowHeight * static_cast<float>(i / columns));
        button->setCallbackName(formatText("/%d#", i + 1));
        button->setCallbackType("Click");
        // The tag is the face's number, counted from 1, which onMenuItemAction passes on.
        holder->add(button, 0, i + 1);
    }
}

void ExpressionPanel::onMenuItemAction(std::string name, engine::Widget* sender) {
    Singleton<SoundManager>::Get()->playMusicEffect(EFFECT_CLICK, false);
    setShow(false);
    // Any name but the close button's is taken for a face, so a new button here would need its own
    // case.
    if (name != "onClose") Singleton<ChattingControl>::Get()->setExpression(sender->tag());
}
