/*
 * Runs a building that creeps can hold until they are beaten. init hides it and hands doOpen to
 * the creeps manager as a callback; doOpen brings in the creeps and their people, and product tops
 * the people up after a quiet spell. doDefend settles an attack and sends the victors' survivors
 * back. After that, buffId and onWayFormations steer the way down: the building may close once the
 * buff is taken and no formation is still recorded as on its way.
 */
#include "game/battle/CreepsBuild.h"

#include "engine/core/Log.h"
#include "game/app/GamePrecedure.h"
#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/basic/TimeCalculator.h"
#include "game/battle/BattleControl.h"
#include "game/battle/Camp.h"
#include "game/guide/GuideManager.h"
#include "game/table/TableManager.h"
#include "game/ui/BattleView.h"
#include "game/ui/BuildView.h"

namespace {

constexpr float refillSeconds = 20;

}  // namespace

CreepsBuild::~CreepsBuild() {
    countdowns().removeTimeCalcultor(productKey);
}

void CreepsBuild::init() {
    BaseBuild::init();
    setVisible(false);
    setEnable(false);
    buildInfo.express = EEXPRESS_TYPE_Closed;
    const BuildIns* row = tables().getBuildIns(buildInfo.insId);
    if (!row) return;
    creepsPointId = row->creepsPointId;
    productKey = "CreepBuild" + getKeyString() + "_Product";
    battle().getCreepsManager()->addCreepsPoint(creepsPointId,
                                                [this](const Creeps* creeps) { return doOpen(creeps); });
}

void CreepsBuild::update() {
    product();
}

void CreepsBuild::product() {
    // Nothing is restarted here: while the countdown reads 0, each call sets the full count again,
    // until a repelled attack restarts the wait in doDefend.
    if (countdowns().getTimeLeft(productKey) == 0) resetPeople(buildInfo.people);
}

bool CreepsBuild::doOpen(const Creeps* creeps) {
    // Type 1 gives EEXPRESS_TYPE_Creeps1 itself; type 0 falls just below the range and is refused.
    // The check comes before any change, so a refusal leaves the building as it was.
    const int look = creeps->getType() + EEXPRESS_TYPE_Creeps1 - 1;
    if (look < EEXPRESS_TYPE_Creeps1 || look > EEXPRESS_TYPE_Creeps6) {
        engine::reportFault("[fault]CreepsBuild::refresh : Creeps type no match : %d", creeps->getType());
        return false;
    }
    buildInfo.express = static_cast<eExpressType>(look);
    // Must come before the two ids are set, since it puts both back to 0.
    cleanup();
    curCreepsId = creeps->getID();
    buffId = creeps->getBuffId();
    BattleView* view = battle().getBattleView();
    // isEnable still speaks of the former creeps here, so this test must stay ahead of
    // setEnable(true).
    if (isEnable()) view->removeBuildBuffEffect(static_cast<int>(getKeyID()));  // the last ones still stand
    view->addBuildBuffEffect(static_cast<int>(getKeyID()), creeps->getEffectFile(), 255);
    setVisible(true);
    setEnable(true);
    resetPeople(buildInfo.people);
    noteChange();
    if (BuildView* own = getBuildView()) {
        own->showCreepsTomb(false);
        own->changeExpress(getExpress());
        own->playCreepsBornAni();
        own->adjustByLevel(getBuildType(), static_cast<int>(getLevel()));
        own->setTag(buildInfo.insId);
    }
    countdowns().createTimeCalcultor(productKey, refillSeconds);
    const int checkPoint = Singleton<GamePrecedure>::Get()->getCurMapInfo()->checkPointId;
    Singleton<GuideManager>::Get()->registGuideMessage(checkPoint, 1, SITUATION_CREEPS, view, view);
    return true;
}

void CreepsBuild::recordOnWayFormation(int formationId, eCampType camp, int srcBuildKey) {
    onWayFormations.try_emplace(formationId, FormationOnWayInfo{formationId, camp, srcBuildKey});
}

void CreepsBuild::eraseOnWayFormation(int formationId) {
    if (onWayFormations.erase(formationId) == 0) {
        engine::log("[error] CreepsBuild::sendOnWayFormation : Can not found Formation: %d", formationId);
    }
}

CreepsBuild::FormationOnWayInfo* CreepsBuild::getFormationOnWayInfo(int formationId) {
    const auto found = onWayFormations.find(formationId);
    // A map entry stays put while others come and go, so the pointer holds until this id is erased
    // or cleanup runs.
    return found == onWayFormations.end() ? nullptr : &found->second;
}

bool CreepsBuild::doDefend(eCampType attacker, int attackers, int formationId) {
    Camp* attacking = battle().getTargetCamp(attacker);
    if (!attacking) return false;
    const float defence = 100 + (getAttr() ? static_cast<float>(getAttr()->defence) : 0);
    const FightResult result =
        fight(attackers, ownPeople, static_cast<float>(getAttack(*attacking)), defence);
    if (!result.falls) {
        addMinusOwnPeople(-result.killed);
        attacking->addKillPeople(countOf(result.killed));
        countdowns().resetTimeCalcultor(productKey);
        return false;
    }

    // The kills are read from ownPeople, so they must be credited before the next line brings it
    // to 0.
    attacking->addKillPeople(countOf(ownPeople));
    addMinusOwnPeople(-ownPeople);
    FormationOnWayInfo* info = getFormationOnWayInfo(formationId);
    if (info) {
        // The exchange empties returnNum as it is sent, so the same soldiers are not sent back
        // twice if the formation fights here again.
        info->returnNum += result.survivors;
        battle().doCreepsReturnSolider(static_cast<int>(getKeyID()), info->camp, info->srcBuildKey,
                                       formationId, std::exchange(info->returnNum, 0));
    } else {
        engine::log("[error] CreepsBuild::doDefend : No Onway info, FormationID %d, AtkCamp : %d",
                    formationId, attacker);
    }
    return true;
}

int CreepsBuild::takeBuffID() {
    // Leaves 0 behind, so the buff goes out once and checkOccupy turns false.
    return std::exchange(buffId, 0);
}

// The building stays visible while the death animation starts; doClose hides it. From here on the
// manager may let the same creeps appear on another point, while this point's own wait begins in
// doClose.
void CreepsBuild::doOccupy() {
    setEnable(false);
    countdowns().removeTimeCalcultor(productKey);
    if (getBuildView()) getBuildView()->playCreepsDeadAni();
    battle().getCreepsManager()->occupyCreepPoint(creepsPointId);
    battle().getBattleView()->removeBuildBuffEffect(static_cast<int>(getKeyID()));
}

void CreepsBuild::doClose() {
    setVisible(false);
    battle().getCreepsManager()->resetCreepPoint(creepsPointId);
}

void CreepsBuild::resetPeople(int count) {
    setOwnPeople(static_cast<float>(count));
}

void CreepsBuild::cleanup() {
    onWayFormations.clear();
    buffId = 0;
    curCreepsId = 0;
}
