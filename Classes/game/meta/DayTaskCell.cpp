/*
 * Draws one mission of the day as a row and passes taps on its two buttons on to DayTaskControl.
 * updateCell sets rewards, stars, texts and buttons anew, so one cell can show different missions
 * in turn. Of the mission it keeps only the id, which onCellClick needs later to go to the mission
 * or claim it.
 */
#include "game/meta/DayTaskCell.h"

#include "engine/ui/Find.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Text.h"
#include "game/app/FormatText.h"
#include "game/app/Singleton.h"
#include "game/app/splitStr.h"
#include "game/basic/SoundManager.h"
#include "game/meta/DayTaskControl.h"
#include "game/meta/eDayMission.h"
#include "game/table/TableManager.h"
#include "game/user/UserObj.h"

namespace {

constexpr int slots = 4, mostStars = 5;

std::string slotName(int place) {
    return "item0" + std::to_string(place + 1);
}

}  // namespace

bool DayTaskCell::init() {
    const auto root = engine::loadLayout("ui/DayTaskCell.csb");
    if (!root) return false;
    root->setPosition(480, 75);
    add(root);
    mRoot = root;
    mGet = engine::find<engine::Widget>(root, "GetButton");
    mGo = engine::find<engine::Widget>(root, "GoButton");
    const auto* const first = engine::find<engine::Node>(root, slotName(0));
    if (!mGet || !mGo || !first) return false;
    // Kept because showRewards moves this slot to the middle for a single reward and must be able
    // to put it back.
    mFirstPlace = first->position();
    for (engine::Widget* button : {mGet, mGo}) {
        button->onClick([this](engine::Widget* sender) { onCellClick(sender); });
    }
    return true;
}

void DayTaskCell::updateCell(const DayMission& mission) {
    mMissionId = mission.id;
    showRewards(mission);
    for (int star = 1; star <= mostStars; ++star) {
        engine::Node* const sign = mRoot->findName("fork" + std::to_string(star));
        // hardLevel is one less than the stars, so 2 shows fork1 to fork3 and hides the other two.
        if (sign) sign->setVisible(mission.hardLevel >= star - 1);
    }
    if (auto* const title = engine::find<engine::Text>(mRoot, "LabelTitle")) title->setText(mission.title);
    if (auto* const desc = engine::find<engine::Text>(mRoot, "LabelDesc")) {
        // The month card's text has a place for what is left of the card; the others are shown as
        // they are.
        desc->setText(mission.id == MISSION_MONTH_CARD
                          ? formatText(mission.desc, Singleton<UserObj>::Get()->getMonthCardLeft())
                          : mission.desc);
    }
    showButtons(mission);
}

// Props first, as the table writes them, then what has a sign of its own.
void DayTaskCell::showRewards(const DayMission& mission) {
    // All slots are hidden first, or a mission with fewer rewards would keep those of the one
    // before.
    for (int place = 0; place < slots; ++place) {
        if (engine::Node* const slot = mRoot->findName(slotName(place))) slot->setVisible(false);
    }
    int place = 0;
    if (mission.rewards != "0") {
        for (const std::string& entry : splitStr(mission.rewards, "#")) {
            const std::vector<std::string> pair = splitStr(entry, "=");
            const PropInfo* const prop =
                pair.size() == 2 ? Singleton<TableManager>::Get()->getPropInfoById(std::atoi(pair[0].c_str()))
                                 : nullptr;
            // An entry that isn't a pair still takes a slot, with the count 0 and no picture,
            // whereas readRewards skips it.
            showReward(place++, pair.size() == 2 ? pair[1] : "0", prop ? prop->icon : "");
        }
    }
    const std::pair<int, const char*> others[] = {{mission.diamond, "ui/general/general_diamonds.png"},
                                                  {mission.pvePower, "ui/general/general_Energy.png"},
                                                  {mission.pvpPower, "ui/general/general_vigour.png"}};
    for (const auto& [count, picture] : others) {
        // The places run on after the props. "7=1#6=1" with 20 diamonds, no pvePower and 5
        // pvpPower fills item01 and item02 with props, item03 with diamonds and item04 with
        // pvpPower.
        if (count > 0) showReward(place++, std::to_string(count), picture);
    }
    const engine::Node* const middle = mRoot->findName("SinglePos");
    // init has made sure of the first slot, so it is used unchecked.
    mRoot->findName(slotName(0))->setPosition(place == 1 && middle ? middle->position() : mFirstPlace);
}

void DayTaskCell::showReward(int place, const std::string& count, const std::string& picture) {
    engine::Node* const slot = mRoot->findName(slotName(place));
    // A reward beyond the slots that the layout has is left out.
    if (!slot) return;
    slot->setVisible(true);
    auto* const text = engine::find<engine::Text>(slot, "Text_1");
    auto* const icon = engine::find<engine::Picture>(slot, "Image_2");
    if (text) text->setText(count);
    if (icon) icon->setPicture(picture);
}

void DayTaskCell::showButtons(const DayMission& mission) {
    // An incomplete mission shows only the go button, a complete one only the get button. Once the
    // reward is taken, that button stays visible but is dull and can't be tapped.
    mGo->setVisible(!mission.isComplete);
    mGet->setVisible(mission.isComplete);
    mGet->setTouchable(mission.isClaimable());
    mGet->setBright(!mission.isGet);
    if (engine::Node* const claim = mGet->findName("Sprite_3")) claim->setVisible(mission.isClaimable());
    if (engine::Node* const taken = mGet->findName("Sprite_4")) taken->setVisible(mission.isGet);
}

void DayTaskCell::onCellClick(engine::Widget* sender) {
    DayTaskControl& missions = *Singleton<DayTaskControl>::Get();
    Singleton<SoundManager>::Get()->playMusicEffect(EFFECT_CLICK, false);
    // Both buttons share this handler, and the callback name set on the button tells which one was
    // tapped.
    if (sender->callbackName() == "onGo") missions.goMission(mMissionId);
    if (sender->callbackName() == "onGet") missions.getProxy()->sendMissionComplete(mMissionId);
}
