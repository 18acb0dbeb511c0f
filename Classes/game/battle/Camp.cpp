/*
 * Runs one side of a battle. In a step the computer player acts first, then the buildings, then
 * the formations, which draw their soldiers row by row from the building they started from.
 * Buildings come in and go out through hold and removeBuild, which keep the table, the building's
 * holder and the sums of soldiers and capacity in step; changing one of these alone breaks the
 * totals.
 */
#include "game/battle/Camp.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "game/app/Singleton.h"
#include "game/battle/BaseBuild.h"
#include "game/battle/BattleControl.h"
#include "game/battle/BuffManager.h"

namespace {

// Soldiers asked of a building at a time. Fewer than this means that the building has no more to
// give.
constexpr int rowSize = 6;

bool isAlive(Solider* solider) {
    return !solider->checkStatus(Solider::dead);
}

}  // namespace

Camp* Camp::createCamp(eCampType type) {
    auto camp = std::make_unique<Camp>();
    return camp->init(type) ? camp.release() : nullptr;
}

bool Camp::init(eCampType type) {
    campType = type;
    // Relies on the computer camps having neighbouring numbers in the enum.
    const bool computer = type >= ECAMP_TYPE_Computer1 && type <= ECAMP_TYPE_Computer3;
    if (computer && !Singleton<BattleControl>::Get()->getIsPvp()) addAi();
    return true;
}

Camp::~Camp() {
    // The table is emptied and the holder cleared before a building is deleted, so its destructor
    // finds no camp to report to.
    for (const auto& [key, build] : std::exchange(builds, {})) {
        build->holder = nullptr;
        delete build;
    }
}

void Camp::addAi() {
    if (!ai) ai = AI::create(campType);
}

void Camp::update(float seconds) {
    if (ai) ai->update(seconds);
    for (const auto& [key, build] : builds) build->update();

    const float speed = getFormationMoveSpeed();
    for (auto entry = formations.begin(); entry != formations.end();) {
        FormationV2& formation = *entry->second;
        // Production comes before the move, so a new row marches in the same step. The check for
        // the end comes last, on the state after the move.
        if (formation.checkProducer(seconds)) produce(formation, seconds);
        formation.setSpeed(speed);
        formation.update(seconds);
        if (formation.checkOver()) {
            formation.doOver();
            entry = formations.erase(entry);
        } else {
            ++entry;
        }
    }
}

// A row is due. The building gives whole rows until it is empty, or no longer ours.
void Camp::produce(FormationV2& formation, float seconds) {
    // Only this camp's table is searched. A building that was captured is no longer in it and
    // counts as giving 0.
    BaseBuild* source = getBuild(formation.getSrcBuildUid());
    const int soldiers = source ? source->requestPeople(rowSize) : 0;
    if (soldiers > 0) formation.updateProducer(seconds, soldiers);
    // Rows of 6, 6 and 2 close the producer at the third. Without a source soldiers is 0, so the
    // first test already holds and the null pointer is not used.
    if (soldiers < rowSize || formation.getSrcCamp() != source->getCamp()) formation.closeProducer();
    if (formation.checkProducerOver()) formation.doProductOver();
}

void Camp::addBuild(BuildInfo* info) {
    engine::log("[trace] Camp::addBuild camp:%d type:%d", info->camp, info->type);
    if (builds.contains(info->insId)) {
        engine::log("[error] Camp::addBuild insert failed.");
        return;
    }
    BaseBuild* build = BaseBuild::createBuild(*info, false).release();
    if (!build) {
        engine::log("[warn]Camp::addBuild building %d has the unknown kind %d", info->insId, info->type);
        return;
    }
    hold(build);
    engine::log("[trace] Camp::addBuild insert success.Build key:%d", static_cast<int>(build->getKeyID()));
}

void Camp::hold(BaseBuild* build) {
    // Taking the same building twice would count its soldiers and capacity twice.
    if (build->holder == this) return;
    // The old camp lets go first, while the numbers are unchanged: a building with 20 soldiers and
    // room for 50 lowers its sums by just what is added here.
    if (build->holder) build->holder->removeBuild(static_cast<int>(build->getKeyID()));
    builds[static_cast<int>(build->getKeyID())] = build;
    build->holder = this;
    people += build->getOwnPeople();
    content += build->getMaxProduct();
}

void Camp::removeBuild(int key) {
    const auto entry = builds.find(key);
    if (entry != builds.end()) {
        BaseBuild* build = entry->second;
        people -= build->getOwnPeople();
        content -= build->getMaxProduct();
        build->holder = nullptr;
        builds.erase(entry);
    }
    if (builds.empty()) hasBuild = false;
}

void Camp::occupyBuild(BaseBuild* build, bool markDirty) {
    if (!build) return;
    // Comes first, so that what the building reports of its soldiers and level during the steps
    // below goes to the new camp.
    hold(build);
    BuildInfo& info = build->buildInfo;
    // Must stand before the camp is overwritten, as it asks for the old owner: a building taken
    // from the creeps keeps its express. Otherwise the camp's number is used as the express
    // number.
    if (info.camp != ECAMP_TYPE_Creeps) info.express = static_cast<eExpressType>(campType);
    info.camp = campType;
    build->cancelUpgrade();
    build->cancelChange();
    build->doDegrade();
    build->resetFormationSendingList();
    if (markDirty) build->setDirtyTag(EBUILD_DIRTY_Camp);
    if (build->getActionStatu()) build->getActionStatu()->reset();
    build->showBattleTip(true);
}

void Camp::insertBuild(BaseBuild* build) {
    if (build && build->getCamp() == campType) hold(build);
}

void Camp::changeToNeutral(Camp* target) {
    if (!target) return;
    // Walks over a copy, because insertBuild takes the building out of this camp's table during
    // the loop.
    for (const auto& [key, build] : BuildList(builds)) {
        // Before insertBuild, which ignores a building that does not name the target as its camp.
        build->s2cCamp(ECAMP_TYPE_Neutral);
        build->noteChange();
        target->insertBuild(build);
    }
    active = false;
}

BaseBuild* Camp::getBuild(int key) const {
    const auto entry = builds.find(key);
    return entry == builds.end() ? nullptr : entry->second;
}

BaseBuild* Camp::getBuildByPos(engine::Vec2 point) const {
    // Where boxes overlap, the lowest key wins.
    for (const auto& [key, build] : builds) {
        if (build->isEnable() && build->boundingBox().contains(point)) return build;
    }
    return nullptr;
}

int Camp::getBuildNumByType(eBulidType type) const {
    return static_cast<int>(std::count_if(builds.begin(), builds.end(), [type](const auto& entry) {
        return entry.second->getBuildType() == type;
    }));
}

int Camp::getAllUnit() const {
    // A dissolved camp counts as empty, even with formations still in its list.
    if (!active) return 0;
    int marching = 0;
    for (const auto& [id, formation] : formations) marching += formation->getAliveEntityCount();
    return people + marching;
}

bool Camp::checkIsMax() const {
    // Without buildings the capacity is 0 and even 0 soldiers would be the maximum, hence the
    // first test. Soldiers on the march count too: 30 at home and 20 away fill a capacity of 50.
    return isHasBuild() && getAllUnit() >= content;
}

void Camp::pushFormation(FormationV2* formation) {
    // With a known id try_emplace makes no engine::Ptr, so the formation that was passed is not
    // taken over.
    if (formation) formations.try_emplace(formation->getId(), formation);
}

FormationV2* Camp::getFormationById(int id) const {
    const auto entry = formations.find(static_cast<unsigned>(id));
    return entry == formations.end() ? nullptr : entry->second.get();
}

float Camp::getFormationMoveSpeed() const {
    return Singleton<BuffManager>::Get()->getBuffMoveSpeed(campType, marchSpeed);
}

void Camp::freezeAllFormation(float seconds) {
    for (const auto& [id, formation] : formations) formation->doFreeze(seconds);
}

void Camp::dissolveFormation(int id) {
    const auto entry = formations.find(static_cast<unsigned>(id));
    if (entry == formations.end()) return;
    // Production is ended before the formation itself, the same order as in update.
    entry->second->doProductOver();
    entry->second->doOver();
    formations.erase(entry);
}

Solider* Camp::getAliveSoliderInEllipse(engine::Vec2 centre, float a, float b) const {
    // Gives the first hit in the order of formation ids, not the one nearest to the centre.
    for (const auto& [id, formation] : formations) {
        if (Solider* found = formation->getEntityInEllipseRange(centre, a, b, isAlive)) return found;
    }
    return nullptr;
}

void Camp::getAliveSoliderListInEllipse(engine::Vec2 centre, float a, float b,
                                        std::vector<Solider*>& found) const {
    // The formations are all handed the same list, which is not emptied here first.
    for (const auto& [id, formation] : formations) {
        formation->getEntityListInEllipseRange(centre, a, b, found, isAlive);
    }
}
