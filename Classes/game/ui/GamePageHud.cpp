/*
 * Draws the parts of the battle page that change while a battle runs. The chosen share goes to
 * BattleControl and from there into the look of the buttons; goals, portraits and signal are read
 * from their controls whenever a notice asks for it, so the page keeps no copy of their state.
 * Labels, star buttons and portraits are found again by tag, which means that resetStarStr() has
 * to assign the tags before changeStarStr() can find anything. Opacity is shared by several fades,
 * so an old one is stopped before a new one starts.
 */
#include <algorithm>

#include "engine/core/Log.h"
#include "engine/stage/Actions.h"
#include "game/app/GamePrecedure.h"
#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/balance/BalanceControl.h"
#include "game/basic/ui/ActionTip.h"
#include "game/battle/BattleControl.h"
#include "game/battle/MoraleView.h"
#include "game/login/LoginProxy.h"
#include "game/table/TableManager.h"
#include "game/ui/GamePage.h"

// What the battle page shows around the field: shares, goals, portraits, signal and floating tips.

namespace {

constexpr float dimSeconds = 2;
constexpr uint8_t chosenOpacity = 255, otherOpacity = 127;

// Keeps the buttons apart from the labels in the same panel: the star with tag 3 has its label at
// 3 and its button at 10029.
constexpr int starButtonTag = 10026;  // above the star's own
constexpr float starLabelIndent = 36;
constexpr engine::Colour openColour = {255, 255, 255, 255}, failedColour = {255, 0, 0, 255},
                         achievedColour = {0, 255, 0, 255};

constexpr int portraitTag = 100;

constexpr float signalTipSeconds = 3, signalTipFade = 2;

struct BattleTip {
    std::vector<int> texts;
    bool guides;
};
// The index is the kind that showBattleTip() receives, so the order matters: kind 1 shows texts
// 2003 and 2002 and also calls the guide, kind 3 shows 2002 alone.
const std::vector<BattleTip> battleTips = {
    {{2000, 2001, 2002}, true}, {{2003, 2002}, true}, {{2000}, false}, {{2002}, false}, {{2004, 2005}, false},
};

}  // namespace

// ---- the share of soldiers

void GamePage::chooseShare(int percent) {
    battle().setOutputPercent(percent);
    changeOutPercentBg(percent);
}

void GamePage::changeOutPercentBg(int percent) {
    for (size_t i = 0; i < shareButtons.size(); ++i) {
        const int share = shareButtons[i]->tag();
        // At 50 percent the buttons for 75 and 100 are highlighted and those for 25 and 50 are
        // not, while only the label of 50 gets full opacity.
        shareButtons[i]->setHighlighted(share > percent);
        shareLabels[i]->setOpacity(share == percent ? chosenOpacity : otherOpacity);
    }
    SliderBtnOpaAction();
}

void GamePage::SliderBtnOpaAction() {
    setOpacityAction(shareBackground, true);
    for (engine::Button* button : shareButtons) setOpacityAction(button, true);
    // The labels keep the opacity just given to them, so the choice stays visible after dimming:
    // the chosen one goes from 255 to 127, the others from 127 to 63.
    for (engine::Text* label : shareLabels) setOpacityAction(label, false);
}

void GamePage::setOpacityAction(engine::Node* node, bool full) {
    if (!node) return;
    // Without this an earlier fade would go on working against the new one. With full the node
    // always ends at 127; without it, each call halves what is left.
    node->stopActions();
    if (full) node->setOpacity(255);
    node->run(engine::fadeTo(dimSeconds, node->opacity() / 2));
}

void GamePage::showSoldierControl(bool show) {
    shareBackground->setVisible(show);
    for (engine::Button* button : shareButtons) button->setVisible(show);
    for (engine::Text* label : shareLabels) label->setVisible(show);
}

void GamePage::valueChanged(engine::Slider* sender) {
    // The slider runs backwards and is held between 20 and 80: 20 gives a share of 100, 50 gives
    // 62 after rounding down, and 80 gives 25. A fraction is cut off as well, so the slider is
    // moved to the whole number.
    const int percent = std::clamp(static_cast<int>(sender->percent()), 20, 80);
    if (static_cast<float>(percent) != sender->percent()) sender->setPercent(static_cast<float>(percent));
    const int share = (100 - percent) * 100 / 80;
    battle().setOutputPercent(share);
    engine::log("current value is %d", share);
}

// ---- the level's goals

void GamePage::toggleStarPanel() {
    starPanel->setVisible(!starPanel->isVisible());
}

void GamePage::resetStarStr() {
    const auto& stars = Singleton<BalanceControl>::Get()->getStarList();
    starPanel->setVisible(false);
    starBox->setVisible(!stars.empty() && !battle().getIsPvp());
    // A level without goals ends here with both panel and box hidden; a match with goals hides the
    // box but still fills the panel.
    if (stars.empty()) return;
    starBox->setSelected(true);

    auto star = stars.begin();
    for (int k = 1; k <= 3; ++k) {
        engine::Node* label = starPanel->findName("mLevelLabel" + std::to_string(k));
        engine::Node* button = starPanel->findName("mStatu" + std::to_string(k));
        if (label) label->setVisible(false);
        if (button) button->setVisible(false);
        // A missing label does not use up a goal: the star stays current and goes to the next
        // label. Lines beyond the last goal stay hidden.
        if (!label || star == stars.end()) continue;

        const int tag = star->second->getStarTag();
        // Lines are half a label's height apart, counted from the top: with a panel of 200 and
        // labels of 40 they stand at 180, 160 and 140.
        const float y = starPanel->size().height - static_cast<float>(k) * label->size().height / 2;
        label->setVisible(true);
        label->setTag(tag);
        label->setPosition(label->size().width / 2 + starLabelIndent, y);
        if (button) {
            button->setTag(tag + starButtonTag);
            button->setPosition(button->size().width / 2, y);
        }
        // Comes after both tags are set, since it finds the label and the button by them and would
        // otherwise change nothing.
        changeStarStr(tag, false);
        ++star;
    }
}

void GamePage::changeStarStr(int starTag, bool) {
    auto* label = dynamic_cast<engine::Text*>(starPanel->findTag(starTag));
    const BaseStar* star = Singleton<BalanceControl>::Get()->getTargetStar(starTag);
    if (!label || !star) return;
    const int state = star->getEndTag();
    const bool achieved = state == BaseStar::achieved, failed = state == BaseStar::failed;
    label->setTextColour(achieved ? achievedColour : failed ? failedColour : openColour);
    label->setText(star->getStarText());
    if (auto* button = dynamic_cast<engine::Widget*>(starPanel->findTag(starTag + starButtonTag))) {
        // An undecided goal has no mark at all; a failed one shows its button darkened.
        button->setVisible(achieved || failed);
        button->setBright(achieved);
    }
}

// ---- the camps

void GamePage::initResModeScoreUI() {
    for (size_t i = 1; i < campPanels.size(); ++i) campPanels[i]->setVisible(false);
    size_t place = 0;
    for (const auto& [type, camp] : battle().getCampList()) {
        // Panels go to the camps in the order of the list. Neutral camps, creeps and the types
        // after them take no place, and camps beyond the fourth are left out.
        if (type == ECAMP_TYPE_Neutral || type >= ECAMP_TYPE_Creeps || place == campPanels.size()) continue;
        engine::Node* panel = campPanels[place++];
        battle().initCampBuffView(panel, type);
        panel->setVisible(true);
        // The page outlives the battle, so a portrait from an earlier one is given the new camp
        // instead of a second being laid over it. For a new portrait place has already been
        // raised, so positions count from 1.
        if (auto* portrait = dynamic_cast<MoraleView*>(panel->findTag(portraitTag))) {
            portrait->changeCampType(type);
        } else {
            MoraleView::create(type, static_cast<MORALE_POSITION>(place))->initWithCampType(panel);
        }
    }
    const BaseMode* rule = Singleton<BalanceControl>::Get()->getCurMode();
    if (rule && rule->getModeType() == EBALANCE_TAG_Resoure) updateResModeScore();
}

void GamePage::updateResModeScore() {
    for (const auto& panel : campPanels) {
        auto* portrait = dynamic_cast<MoraleView*>(panel->findTag(portraitTag));
        // A panel hidden in this battle may still hold the portrait of an earlier one, which must
        // not be updated.
        if (portrait && panel->isVisible()) portrait->showScore();
    }
}

// ---- notices

void GamePage::showSignal(bool levelChanged) {
    const LoginProxy& login = *Singleton<LoginProxy>::Get();
    pingText->setText(std::to_string(login.getCurrSignalMs()));
    // The ping is renewed with each notice, the picture and the warning only when the level has
    // changed.
    if (!levelChanged) return;
    const int level = login.getCurrSignal();
    signal->setPicture("ui/battle/PVP_Signal_" + std::to_string(level) + ".png");
    if (engine::Node* none = signal->findName("SpriteSingle_1")) none->setVisible(level == 0);
    // Levels 0 and 1 bring up the warning. Its opacity is reset because the last fade left it at
    // 0; it then stays for 3 seconds and fades over 2.
    if (level > 1) return;
    signalTip->setVisible(true);
    signalTip->setOpacity(255);
    signalTip->stopActions();
    signalTip->run(engine::sequence({engine::wait(signalTipSeconds), engine::fadeOut(signalTipFade)}));
}

void GamePage::showBattleTip(int kind, engine::Vec2 point) {
    const auto motion =
        engine::sequence({engine::moveBy(0.3f, {0, 50}), engine::wait(1),
                          engine::together({engine::moveBy(0.2f, {0, 30}), engine::fadeOut(0.2f)})});
    const auto tip = ActionTip::create("", motion);
    // An unknown kind is no error: the tip then rises without any text and calls no guide.
    if (kind >= 0 && kind < static_cast<int>(battleTips.size())) {
        for (const int text : battleTips[kind].texts) {
            tip->addText(tables().getText(text));
        }
        if (battleTips[kind].guides) {
            guide(Singleton<GamePrecedure>::Get()->getCurMapInfo()->checkPointId, SITUATION_BATTLE_TIP);
        }
    }
    tip->setPosition(point);
    tip->run();
    tipsNode->add(tip);
}
