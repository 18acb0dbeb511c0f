#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/stage/Stage.h"
#include "game/app/GamePrecedure.h"
#include "game/app/Singleton.h"
#include "game/basic/BattleMessages.h"
#include "game/basic/ScreenMessages.h"
#include "game/basic/SoundManager.h"
#include "game/basic/postMessage.h"
#include "game/battle/BattleControl.h"
#include "game/battle/CreepsBuild.h"
#include "game/battle/MapObject.h"
#include "game/battle/MoraleManager.h"
#include "game/pvp/PvpControl.h"
#include "game/table/TableManager.h"
#include "game/ui/BattleView.h"
#include "game/ui/BuildView.h"

// What the soldiers do: they march, reinforce, fight, are shot at, and come back from the creeps.

namespace {

constexpr int formationOrder = 2;  // in the battle layer
constexpr float serverPatience = 0.5f;
constexpr float marchSoundDelay = 0.5f;
constexpr float mostSoldiers = 1000000;

// Half a soldier does not march. Orders of other players may hold any number.
int countOf(const MessageMove& order, const BaseBuild& source) {
    const float value = order.getNumValue();
    const float count =
        order.getNumType() == 0 ? static_cast<float>(source.getOwnPeople()) * value / 100 : value;
    return count >= 1 ? static_cast<int>(std::min(count, mostSoldiers)) : 0;
}

void playMarchSound() {
    const int call = engine::Random::integer(0, 4);
    const int effect = EFFECT_MARCH1 + (call > 2 ? 0 : call);
    Singleton<SoundManager>::Get()->delayPlayEffect(static_cast<eMusicType>(effect), marchSoundDelay);
}

void playAni(const BaseBuild& build, eBuildAni ani) {
    if (build.getBuildView()) build.getBuildView()->playAni(ani);
}

void reinforce(BaseBuild& build, int soldiers) {
    build.addMinusOwnPeople(static_cast<float>(soldiers));
    if (build.getActionStatu()) build.getActionStatu()->change(build.getCamp(), build.getOwnPeople());
}

}  // namespace

void BattleControl::doBuildSoliderMove(GameMessage* message) {
    const auto* order = dynamic_cast<MessageMove*>(message);
    BaseBuild* source = order ? getTargetBuild(order->getFromBuild()) : nullptr;
    BaseBuild* target = order ? getTargetBuild(order->getToBuild()) : nullptr;
    if (!source || !target) return;
    const auto camp = camps.find(source->getCamp());
    const MapObject* from = source->getBuildInfo().mapObject;
    const MapObject* to = target->getBuildInfo().mapObject;
    if (camp == camps.end() || !from || !to) return;
    const int id = order->getFormationId();
    const int count = countOf(*order, *source);
    if (count <= 0 || camp->second->getFormationById(id)) return;

    const auto formation = FormationV2::create(id, count, from->getUid(), to->getUid());
    if (!formation) return;
    camp->second->pushFormation(formation);
    formation->setSpeed(camp->second->getFormationMoveSpeed());
    formation->setScrBuildUid(order->getFromBuild());
    formation->setDstBuildUid(order->getToBuild());
    formation->setSrcCamp(source->getCamp());
    formation->setDstCamp(target->getCamp());
    formation->enterView(battleView, formationOrder);
    if (isPvp && !order->getIsNet()) {
        // It sets off when the server has relayed the order, or doesn't answer.
        PvpControl& match = *Singleton<PvpControl>::Get();
        match.getPvPProxy()->sendFight(order->getFromBuild(), order->getToBuild(), count, id);
        match.onMoveSent(id);
        formation->pauseByTimer(serverPatience);
    }

    if (source->getCamp() == ownCamp) playMarchSound();
    if (source->getBuildType() == EBUILD_TYPE_Barracks) {
        const bool toTheLeft = source->getPosition().x > target->getPosition().x;
        playAni(*source, toTheLeft ? EBUILD_ANI_RightSkillStart : EBUILD_ANI_LeftSkillStart);
    }
    if (target->getCamp() == ownCamp && source->getCamp() != ownCamp && target->getBuildView()) {
        target->getBuildView()->callSOS(true);
    }
    if (auto* creeps = dynamic_cast<CreepsBuild*>(target)) {
        creeps->recordOnWayFormation(id, source->getCamp(), order->getFromBuild());
    }
    if (source->getActionStatu()) source->getActionStatu()->reset();
}

void BattleControl::doBuildSoliderTrans(GameMessage* message) {
    const auto* arrival = dynamic_cast<MessageTransform*>(message);
    BaseBuild* build = arrival ? getTargetBuild(arrival->getBuild()) : nullptr;
    if (build) reinforce(*build, arrival->getTransformNum());
}

void BattleControl::doBuildSoliderFight(GameMessage* message) {
    const auto* arrival = dynamic_cast<MessageFight*>(message);
    if (!arrival) return;
    BaseBuild* build = getTargetBuild(arrival->getBuild());
    BaseBuild* source = getTargetBuild(arrival->getBuild2());
    if (!build || !source) {
        engine::log(
            "[error] BattleControl::doBuildSoliderFight : build can't be found. Def[%d] : %p, Atk[%d] : %p",
            arrival->getBuild(), static_cast<void*>(build), arrival->getBuild2(), static_cast<void*>(source));
        return;
    }
    // The owner of this moment counts: another row may have taken the building since this one arrived.
    Camp* attacker = getTargetCamp(arrival->getAttactCamp());
    Camp* defender = getTargetCamp(build->getCamp());
    if (!attacker || !defender) {
        engine::log("[error] BattleControl::doBuildSoliderFight : Camp can't be found. Def : %d, Atk : %d",
                    build->getCamp(), arrival->getAttactCamp());
        return;
    }
    if (attacker == defender) {
        reinforce(*build, arrival->getAttactNum());
        return;
    }

    if (Singleton<GamePrecedure>::Get()->getGameIng()) build->startFightSound();
    if (auto* creeps = dynamic_cast<CreepsBuild*>(build)) {
        fightCreeps(*creeps, *attacker, *arrival);
        if (!creeps->isEnable()) return;
    } else if (build->doFight(attacker->getCampType(), arrival->getAttactNum())) {
        captureBuild(*build, *source, *attacker, *defender);
    }
    playAni(*build, EBUILD_ANI_BeHurt);
}

void BattleControl::fightCreeps(CreepsBuild& build, Camp& attacker, const MessageFight& message) {
    const eCampType camp = attacker.getCampType();
    if (!build.doDefend(camp, message.getAttactNum(), message.getFormationID()) || !build.checkOccupy())
        return;
    const int key = static_cast<int>(build.getKeyID());
    postMessage(MSG_BUFF, build.takeBuffID(), camp, build.getBuildInfo().insId);
    postMessage(MSG_BUILD_DESTROY, key, build.getCamp(), camp);
    Singleton<MoraleManager>::Get()->registMoraleMessage(camp, build.getOccupyBuildMoraleValue(),
                                                         MoraleManager::plain, key);
    build.doOccupy();
}

// Who has lost his last building wins no new one: it becomes neutral.
void BattleControl::captureBuild(BaseBuild& build, BaseBuild& source, Camp& attacker, Camp& defender) {
    const int key = static_cast<int>(build.getKeyID());
    const eCampType winner = attacker.getCampType(), loser = defender.getCampType();
    Camp* taker = attacker.isHasBuild() ? &attacker : getTargetCamp(ECAMP_TYPE_Neutral);
    if (taker) taker->occupyBuild(&build, true);
    postMessage(MSG_BUILD_DESTROY, key, loser, winner);

    MoraleManager& morale = *Singleton<MoraleManager>::Get();
    morale.registMoraleMessage(winner, build.getOccupyBuildMoraleValue(), MoraleManager::plain, key);
    morale.registMoraleMessage(loser, -source.getLostBuildMoraleValue(), MoraleManager::plain,
                               static_cast<int>(source.getKeyID()));
}

void BattleControl::doBuildUpgrade(GameMessage* message) {
    const auto* order = dynamic_cast<MessageUpgrade*>(message);
    BaseBuild* build = order ? getTargetBuild(order->getBuild()) : nullptr;
    if (build) build->doUpgrade(true);
}

void BattleControl::doBuildAttack(GameMessage* message) {
    const auto* shot = dynamic_cast<MessageBuildAttact*>(message);
    BaseBuild* turret = shot ? getTargetBuild(shot->getBuild()) : nullptr;
    if (!turret || turret->getBuildType() != EBUILD_TYPE_Turret) return;
    const BuildAttr* row = Singleton<TableManager>::Get()->getBuildAttr(turret->getAttrID());
    if (!row) return;

    // A circle on the ground, seen from the side.
    const engine::Size screen = engine::Stage::get().windowSize();
    const float range = static_cast<float>(row->attackRange);
    const engine::Vec2 place = turret->getPosition();
    Solider* found = nullptr;
    for (const auto& [type, camp] : camps) {
        if (type != turret->getCamp()) {
            found = camp->getAliveSoliderInEllipse(place, range, range * screen.height / screen.width);
        }
        if (found) break;
    }
    if (!found) return;

    playAni(*turret, EBUILD_ANI_Shoot);
    Singleton<SoundManager>::Get()->playMusicEffect(EFFECT_TURRET_SHOT, false);
    const engine::Vec2 aim = found->getPosition();
    battleView->playBombShootAni(
        place, aim, [this, solider = engine::Ptr<Solider>(found), aim] { doBombHitSolider(solider, aim); });
    Singleton<MoraleManager>::Get()->registMoraleMessage(turret->getCamp(), 1, MoraleManager::scaled, 0);
}

void BattleControl::doBombHitSolider(Solider* solider, engine::Vec2 point) {
    battleView->playBombExplosionAni(point);
    if (solider->checkStatus(Solider::arrived)) return;
    solider->doBombHit();
    solider->doDead();
    Singleton<SoundManager>::Get()->playMusicEffect(EFFECT_EXPLOSION, false);
}

void BattleControl::doReducePeople(GameMessage* message) {
    const auto* change = dynamic_cast<MessageReducePeople*>(message);
    BaseBuild* build = change ? getTargetBuild(change->BuildId) : nullptr;
    if (build) build->addMinusOwnPeople(static_cast<float>(change->Count));
}

void BattleControl::doFormationOver(GameMessage* message) {
    const auto* end = dynamic_cast<MessageFormationOver*>(message);
    if (!end || end->getDefendCamp() != ECAMP_TYPE_Creeps) return;
    auto* creeps = dynamic_cast<CreepsBuild*>(getTargetBuild(end->getDstBuild()));
    if (!creeps) return;
    creeps->eraseOnWayFormation(end->getFormationId());
    if (creeps->checkClose()) creeps->doClose();
}

void BattleControl::doCreepsReturnSolider(int creepsKey, eCampType camp, int srcKey, int formationId,
                                          int soldiers) {
    if (camp == ECAMP_TYPE_Creeps) {
        engine::log("[error] BattleControl::doCreepsReturnSolider : Camp[%d] can not return solider", camp);
        return;
    }
    const BaseBuild* source = getTargetBuild(srcKey);
    const BaseBuild* creeps = getTargetBuild(creepsKey);
    if (!source || !creeps) {
        engine::log("[error] BattleControl::doCreepsReturnSolider : Build[%d] is null",
                    source ? creepsKey : srcKey);
        return;
    }
    if (!dynamic_cast<const CreepsBuild*>(creeps)) {
        engine::log("[error] BattleControl::doCreepsReturnSolider : Build[%d] is not a creeps", creepsKey);
        return;
    }
    battleView->playReturnSoliderParticle(creeps->getPosition(), source->getPosition(), [=, this] {
        doReturnSoliderArrived(creepsKey, camp, srcKey, formationId, soldiers);
    });
}

void BattleControl::doReturnSoliderArrived(int creepsKey, eCampType camp, int srcKey, int formationId,
                                           int soldiers) {
    const BaseBuild* source = getTargetBuild(srcKey);
    if (!source) return;
    if (source->getCamp() == camp) {
        postMessage(MSG_TRANSFORM, soldiers, srcKey, creepsKey, 0, formationId);
    } else {
        postMessage(MSG_FIGHT, camp, source->getCamp(), soldiers, srcKey, creepsKey, 0, formationId);
    }
}
