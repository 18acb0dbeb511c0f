/*
 * Times and draws the creeps of each registered point. update watches the countdowns,
 * refreshCreepsPoint makes the draw, and openCreeps asks the building's callback to take the
 * creeps before it books them. Beaten creeps come free in occupyCreepPoint, but the point's
 * countdown starts again in resetCreepPoint. In a PvP match the host's draw goes out through the
 * proxy instead, and syncPvpCreepsInfo opens what comes back. A point's curCreepsId and
 * existCreepsList have to change together.
 */
#include "game/battle/CreepsManager.h"

#include <algorithm>
#include <numeric>

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "game/app/Singleton.h"
#include "game/basic/TimeCalculator.h"
#include "game/battle/BattleControl.h"
#include "game/pvp/PvpControl.h"
#include "game/table/TableManager.h"
#include "game/user/UserObj.h"

namespace {

// One of them, by their weights; null when there is nobody to choose from.
const Creeps* draw(const std::vector<const Creeps*>& creepsList) {
    const float total = std::accumulate(creepsList.begin(), creepsList.end(), 0.0f,
                                        [](float sum, const Creeps* each) { return sum + each->getProb(); });
    // Weights 1 and 3 add up to 4. A pick of 2.5 passes the first, is lowered to 1.5 and lands on
    // the second, which thus comes three times as often.
    float pick = engine::Random::real(0, total);
    for (const Creeps* creeps : creepsList) {
        if (creeps->getProb() >= pick) return creeps;
        pick -= creeps->getProb();
    }
    return nullptr;
}

}  // namespace

void CreepsManager::addCreepsPoint(int pointId, OpenCallback openCallback) {
    if (pointList.contains(pointId)) {
        engine::log("[error]CreepsManager::addCreeps: have same creeps point.");
        return;
    }
    const TableManager& tables = *Singleton<TableManager>::Get();
    const CreepsPoint* row = tables.getCreepsPoint(pointId);
    if (!row) {
        engine::log("[]CreepsManager::addCreeps, no creeps point data.");
        return;
    }
    auto point = std::make_unique<CreepsPointInfo>();
    point->point = row;
    point->openCallback = std::move(openCallback);
    point->refreshKey = "CreepsManager_Point" + std::to_string(pointId) + "_Refresh";
    // Ids without a table row are left out, so draw does not meet a null.
    for (const int id : row->getCreepsList()) {
        if (const Creeps* creeps = tables.getCreeps(id)) point->creepsList.push_back(creeps);
    }
    countdowns().createTimeCalcultor(point->refreshKey, row->getInterval());
    pointList[pointId] = std::move(point);
}

CreepsManager::CreepsPointInfo* CreepsManager::getCreepsPoint(int pointId) const {
    const auto point = pointList.find(pointId);
    return point == pointList.end() ? nullptr : point->second.get();
}

void CreepsManager::update(float) {
    for (const auto& [id, point] : pointList) {
        if (countdowns().getTimeLeft(point->refreshKey) != 0) continue;
        // A successful draw removes the countdown in openCreeps, so the restart has to come first.
        // After a failed draw the point waits a whole interval again.
        countdowns().resetTimeCalcultor(point->refreshKey);
        refreshCreepsPoint(point.get());
    }
}

bool CreepsManager::refreshCreepsPoint(CreepsPointInfo* point) {
    if (!point || point->curCreepsId >= 1) return false;
    // A chance in percent: 30 lets a roll of 12 through and stops one of 45.
    if (point->point->getProb() < engine::Random::real(0, 100)) {
        engine::log("[trace]CreepsManager::refreshCreepsPointpoint : not hit.");
        return false;
    }
    const Creeps* creeps = draw(point->creepsList);
    if (!creeps) {
        engine::log("[trace]CreepsManager::refreshCreepsPoint : creeps no hit.");
        return false;
    }
    // The turn is lost rather than drawn again, even if others on the list are free.
    if (isCreepsExist(creeps->getID())) {
        engine::log("[trace]CreepsManager::refreshCreepsPointn : creeps existed.");
        return false;
    }
    if (!point->openCallback) {
        engine::log("[warn]CreepsManager::refreshCreepsPoint : no callback.");
        return false;
    }

    if (Singleton<BattleControl>::Get()->getIsPvp()) {
        if (Singleton<UserObj>::Get()->getIsHost()) {
            Singleton<PvpControl>::Get()->getPvPProxy()->sendAppearCreep(point->point->getID(),
                                                                         creeps->getID());
        }
        return false;  // they come when the server relays the host's draw
    }
    return openCreeps(*point, *creeps);
}

// A point where creeps stand has no countdown.
bool CreepsManager::openCreeps(CreepsPointInfo& point, const Creeps& creeps) {
    // The callback may refuse the creeps, so nothing is booked and the countdown is kept until it
    // has agreed.
    if (!point.openCallback || !point.openCallback(&creeps)) return false;
    countdowns().removeTimeCalcultor(point.refreshKey);
    addCreepsToExistingList(creeps.getID());
    point.curCreepsId = creeps.getID();
    return true;
}

void CreepsManager::syncPvpCreepsInfo(int pointId, int creepsId) {
    CreepsPointInfo* point = getCreepsPoint(pointId);
    if (!point) return;
    const auto& list = point->creepsList;
    // Searched from the back: should an id stand twice in the list, the later entry is used.
    const auto creeps = std::find_if(list.rbegin(), list.rend(),
                                     [creepsId](const Creeps* each) { return each->getID() == creepsId; });
    if (creeps == list.rend()) {
        engine::log("[warn]CreepsManager::syncPvpCreepsInfo : Haven't creeps[%d]", creepsId);
        return;
    }
    freePoint(*point);  // a host who has missed the last ones draws again
    openCreeps(*point, **creeps);
}

void CreepsManager::freePoint(CreepsPointInfo& point) {
    // Erasing an id that is not in the set does nothing, so a point may be freed twice, as happens
    // when doClose follows doOccupy.
    removeCreepsFromExistingList(point.curCreepsId);
    point.curCreepsId = 0;
}

void CreepsManager::occupyCreepPoint(int pointId) {
    CreepsPointInfo* point = getCreepsPoint(pointId);
    if (!point) {
        engine::log("[error]CreepsManager::defeatCreepPoint : Creeps point doesn't exist.");
        return;
    }
    freePoint(*point);
}

void CreepsManager::resetCreepPoint(int pointId) {
    CreepsPointInfo* point = getCreepsPoint(pointId);
    if (!point) {
        engine::log("[error]CreepsManager::resetCreepPoint : Creeps point doesn't exist.");
        return;
    }
    freePoint(*point);
    countdowns().createTimeCalcultor(point->refreshKey, point->point->getInterval());
}

void CreepsManager::cleanup() {
    // The countdowns lie outside this class under their keys, so they must go while the points
    // still hold those keys.
    for (const auto& [id, point] : pointList) countdowns().removeTimeCalcultor(point->refreshKey);
    pointList.clear();
    existCreepsList.clear();
}
