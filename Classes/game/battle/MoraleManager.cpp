/*
 * Keeps a morale value for each camp that has received some, and lets it sink by itself. Changes
 * come in as messages or through registMoraleMessage() and meet in addMorale(), which updates the
 * camp's record or creates it. Each change posts the new value for display, and a change of level
 * in an existing record also swaps the camp's buffs. update() takes morale away whenever a camp's
 * countdown has run out. Below the first level with morale, changes are ignored.
 */
#include "game/battle/MoraleManager.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "game/app/GamePrecedure.h"
#include "game/app/Singleton.h"
#include "game/balance/LevelFeatures.h"
#include "game/basic/ScreenMessages.h"
#include "game/basic/TimeCalculator.h"
#include "game/basic/postMessage.h"
#include "game/table/TableManager.h"

namespace {

constexpr float highestMorale = 100;
constexpr float decayPerRefresh = -1;
constexpr float refreshSeconds = 1;
constexpr float greatGain = 10;  // shown by a flight from the building
constexpr int endOfMoraleBuffs = 1020;

bool isMoraleOn() {
    return Singleton<GamePrecedure>::Get()->getCurMapInfo()->checkPointId >= firstLevelWithMorale;
}

bool canHaveMorale(eCampType camp) {
    return camp != ECAMP_TYPE_Neutral && camp != ECAMP_TYPE_Creeps && camp != ECAMP_TYPE_None;
}

// What a change comes to for a camp with this morale.
float computeChange(float value, int compute, float morale) {
    if (compute == MoraleManager::plain) return value;
    if (compute != MoraleManager::scaled) return 0;
    const auto* band = Singleton<TableManager>::Get()->getMoraleDefenceDataByRange(morale);
    return band ? value * band->getAddDefenceMoral() : 0;
}

std::string timerOf(eCampType camp) {
    return "Morale_" + std::to_string(camp);
}

}  // namespace

MoraleManager::MoraleManager() {
    Singleton<MessageManager>::Get()->regisiterMessageHandler(MSG_MORALE, this);
}

void MoraleManager::onReceiveMassage(GameMessage* message) {
    const auto* change = dynamic_cast<MessageMorale*>(message);
    if (!change) return;
    const auto camp = static_cast<eCampType>(change->getCampType());
    if (canHaveMorale(camp)) addMorale(camp, change->getMoraleValue(), change->getComputeType());
}

void MoraleManager::registMoraleMessage(eCampType camp, float value, int compute, int source) {
    if (!isMoraleOn() || !canHaveMorale(camp)) return;
    // Has to be set before addMorale(), which may pass it on with the flight.
    sourceId = source;
    addMorale(camp, value, compute);
}

// Does not check the camp itself; both callers have already turned away those without morale.
void MoraleManager::addMorale(eCampType camp, float value, int compute) {
    if (!isMoraleOn()) return;
    if (!addMoraleValue(camp, value, compute)) createMoraleValue(camp, value, compute);
    // Judges the value as given, not what scaling made of it. The record exists by now in either
    // case.
    if (value >= greatGain) onShowMoraleEffect(camp, records.at(camp).morale);
}

bool MoraleManager::addMoraleValue(eCampType camp, float value, int compute) {
    const auto entry = records.find(camp);
    if (entry == records.end()) return false;
    MoraleRefreshInfo& info = entry->second;
    // Keeps morale from 0 to 100: 97 plus 8 gives 100, and 0.5 less 1 gives 0.
    info.morale = std::clamp(info.morale + computeChange(value, compute, info.morale), 0.0f, highestMorale);

    const int level = Singleton<TableManager>::Get()->getMoraleLevel(info.morale);
    if (level == 0) {
        removeMoraleBuff(camp);
    } else if (level != info.level) {
        // The old buffs go first, so that those of two levels do not add up. Within the same level
        // nothing is posted.
        removeMoraleBuff(camp);
        addMoraleBuff(camp, info.morale);
    }
    info.level = level;

    // Sets the countdown for the next loss; at 0 there is nothing left to lose, and it is removed.
    if (info.morale > 0) {
        createMoraleTimer(camp, refreshSeconds);
    } else {
        countdowns().removeTimeCalcultor(info.timer);
    }
    onShowMorale(camp, info.morale);
    return true;
}

void MoraleManager::createMoraleValue(eCampType camp, float value, int compute) {
    MoraleRefreshInfo& info = records[camp];
    // With no earlier morale, a scaled first value uses the band that belongs to 0.
    info = {.morale = computeChange(value, compute, 0), .timer = timerOf(camp)};
    createMoraleTimer(camp, refreshSeconds);
    onShowMorale(camp, info.morale);
}

void MoraleManager::createMoraleTimer(eCampType camp, float seconds) {
    countdowns().createTimeCalcultor(timerOf(camp), seconds);
}

void MoraleManager::update(float) {
    if (!isMoraleOn()) return;
    for (const auto& [camp, info] : records) {
        if (countdowns().getTimeLeft(info.timer) == 0) {
            // Only changes records that exist, so the loop over them stays valid; adding or
            // erasing entries here could break it.
            addMoraleValue(camp, decayPerRefresh, plain);
        }
    }
}

float MoraleManager::getMoraleValueByCamp(eCampType camp) const {
    engine::log("map size  %d  ", static_cast<int>(records.size()));
    const auto entry = records.find(camp);
    // -1 tells a camp without a record from one whose morale has sunk to 0.
    return entry == records.end() ? -1 : entry->second.morale;
}

void MoraleManager::clearMorale() {
    records.clear();
}

void MoraleManager::addMoraleBuff(eCampType camp, float morale) {
    for (const auto* row : Singleton<TableManager>::Get()->getMoraleBuffDataVecByRange(morale)) {
        postMessage(MSG_BUFF, row->getBuffID(), camp, 0);
    }
}

void MoraleManager::removeMoraleBuff(eCampType camp) {
    postMessage(MSG_BUFF, endOfMoraleBuffs, camp, -1);
}

void MoraleManager::onShowMorale(eCampType camp, float morale) {
    if (isMoraleOn()) postMessage(MSG_MORALE_SHOW, camp, morale, 0);
}

// Posts the same message as onShowMorale(), but with the source's id where that one sends 0.
void MoraleManager::onShowMoraleEffect(eCampType camp, float morale) {
    if (isMoraleOn()) postMessage(MSG_MORALE_SHOW, camp, morale, sourceId);
}
