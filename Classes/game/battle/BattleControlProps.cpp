#include <algorithm>
#include <iterator>

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/basic/BattleMessages.h"
#include "game/basic/ScreenMessages.h"
#include "game/basic/SoundManager.h"
#include "game/basic/TimeCalculator.h"
#include "game/basic/postMessage.h"
#include "game/battle/BaseBuild.h"
#include "game/battle/BattleControl.h"
#include "game/battle/BuffView.h"
#include "game/pvp/PvpControl.h"
#include "game/table/TableManager.h"
#include "game/ui/BattleView.h"
#include "game/ui/BuildView.h"
#include "game/ui/PropsControl.h"
#include "game/user/UserObj.h"

// What comes from outside the simulation: props, the icons of buffs, and the other devices of a match.

namespace {

constexpr float freezeWithoutProp = 0.3f;
constexpr float cookRadius = 200;
constexpr int iconOrder = 999999;
constexpr int textBuildIsFull = 410;

PropsControl& props() {
    return *Singleton<PropsControl>::Get();
}

// The prop that was used, which may not be the one that the player is choosing meanwhile.
const PropInfo* usedProp(ePropType type) {
    return tables().getPropInfoById(props().getCurPropId(type));
}

// The prop's value holds the lowest and the highest percentage, as lowest x 100 + highest.
int drawCookPercent(const PropInfo& prop) {
    const int range = static_cast<int>(std::clamp(prop.effectValue, 0.0f, 10099.0f));
    const auto [lowest, highest] = std::minmax({range / 100, range % 100});
    return engine::Random::integer(lowest, highest);
}

void playAni(const BaseBuild& build, eBuildAni ani) {
    if (build.getBuildView()) build.getBuildView()->playAni(ani);
}

}  // namespace

void BattleControl::doBuildChange(GameMessage* message) {
    const auto* order = dynamic_cast<MessageBuildChange*>(message);
    BaseBuild* build = order ? getTargetBuild(order->getBuild()) : nullptr;
    if (!build || build->getCamp() != order->getCamp() || build->getBuildType() == order->getBuildType())
        return;
    build->setChangeType(order->getBuildType());
    const PropInfo* prop = usedProp(PropsControl::propFor(order->getBuildType()));
    if (prop && build->startChange(prop->effectValue)) {
        playAni(*build, EBUILD_ANI_ExchangeStart);
        Singleton<SoundManager>::Get()->playMusicEffect(EFFECT_ADD_TIME, false);
    }
}

void BattleControl::doChangeBuildType(int key, eBulidType type) {
    BaseBuild* build = replaceBuild(getTargetBuild(key), type);
    if (!build) return;
    build->noteChange();
    props().setCdTime(tables().getPropIdByType(PropsControl::propFor(type)), build->getCamp());
    playAni(*build, EBUILD_ANI_ExchangeEnd);
}

BaseBuild* BattleControl::replaceBuild(BaseBuild* build, eBulidType type) {
    Camp* owner = build ? getTargetCamp(build->getCamp()) : nullptr;
    std::unique_ptr<BaseBuild> changed = owner ? build->copyWithType(type) : nullptr;
    if (!changed) return nullptr;
    const int key = static_cast<int>(build->getKeyID());
    owner->removeBuild(key);
    const std::unique_ptr<BaseBuild> old(build);
    build = builds[key] = changed.release();
    owner->occupyBuild(build, false);
    build->setDirtyTag(EBUILD_DIRTY_Type);
    return build;
}

void BattleControl::doBuildFullPeopel(GameMessage* message) {
    const auto* order = dynamic_cast<MessageFullPeopel*>(message);
    BaseBuild* build = order ? getTargetBuild(order->getBuildId()) : nullptr;
    if (!build || (build->getCamp() != order->getCamp() && build->getCamp() != ECAMP_TYPE_Creeps)) return;
    if (build->doFullPeopel()) {
        playAni(*build, EBUILD_ANI_AddPeople);
        props().setCdTime(tables().getPropIdByType(EPROP_TYPE_FullPeople),
                          static_cast<eCampType>(order->getCamp()));
    } else if (order->getCamp() == ownCamp) {
        props().showNoticeText(text(textBuildIsFull));
    }
}

void BattleControl::doBuildFreeze(GameMessage*) {
    const PropInfo* prop = usedProp(EPROP_TYPE_Freeze);
    const float seconds = prop ? prop->effectValue : freezeWithoutProp;
    for (const auto& [type, camp] : camps) {
        camp->freezeAllFormation(seconds);
        for (const auto& [id, formation] : camp->getFormationList()) {
            const bool isMarching = formation->getAliveEntityCount() > 0;
            if (isMarching) battleView->playFreezeAni(formation->getPosition(), seconds);
        }
    }
    battleView->playPropAni(EPROP_TYPE_Freeze, {});
}

void BattleControl::doCallCook() {
    const PropInfo* prop = tables().getPropInfoById(tables().getPropIdByType(EPROP_TYPE_Cook));
    if (!prop) return;
    const engine::Vec2 point = props().getTouchPos();
    std::vector<Solider*> soldiers;
    for (const auto& [type, camp] : camps) {
        camp->getAliveSoliderListInEllipse(point, cookRadius, cookRadius, soldiers);
    }
    engine::Random::shuffle(soldiers);
    // One more than the share: somebody always dies.
    const size_t share = soldiers.size() * static_cast<size_t>(drawCookPercent(*prop)) / 100;
    soldiers.resize(std::min(share + 1, soldiers.size()));
    for (Solider* solider : soldiers) solider->doDead();
    battleView->playCookBottom(point);
    props().setCdTime(prop->id, props().getPropUseCamp(EPROP_TYPE_Cook));
    props().endCooking();
}

void BattleControl::initCampBuffView(engine::Node* slotNode, eCampType camp) {
    auto& icons = buffIcons[camp];
    for (size_t i = 0; i < icons.size(); ++i) {
        if (icons[i]) icons[i]->getBuffView()->removeFromParent();
        icons[i] = std::make_unique<BuffIconNode>();
        icons[i]->setCampType(camp);
        const engine::Node* place = slotNode->findName("mBuff" + std::to_string(i + 1));
        if (!place) continue;
        icons[i]->setPosition(place->position());
        slotNode->add(icons[i]->getBuffView(), iconOrder);
    }
}

void BattleControl::doCampBuffShow(GameMessage* message) {
    const auto* buff = dynamic_cast<MessageBuffShow*>(message);
    if (!buff) return;
    const auto camp = static_cast<eCampType>(buff->getCampType());
    const auto type = static_cast<eBuffType>(buff->getID());
    startCampBuffShow(camp, type, buff->getCDTime());
    const int source = buff->getBuffSrc();
    if (source != 0 && source != -1) addBuffTips(camp, type, source);
}

void BattleControl::startCampBuffShow(eCampType camp, eBuffType type, float seconds) {
    const auto entry = buffIcons.find(camp);
    if (entry == buffIcons.end()) return;
    const auto& icons = entry->second;
    const auto free = std::find_if(icons.begin(), icons.end(), [type](const auto& icon) {
        return !icon->getLock() || icon->getBuffType() == type;
    });
    (free == icons.end() ? icons.front() : *free)->start(camp, type, seconds);
}

void BattleControl::addBuffTips(eCampType camp, eBuffType type, int source) {
    if (camp == ownCamp) battleView->addBuffTips(type, source);
}

void BattleControl::updateCampBuffShow() {
    for (const auto& [camp, icons] : buffIcons) {
        for (const auto& icon : icons) {
            if (icon->getLock()) icon->update();
        }
    }
}

void BattleControl::clearCampBuffShow() {
    for (const auto& [camp, icons] : buffIcons) clearCampBuffShow(camp);
}

void BattleControl::clearCampBuffShow(eCampType camp) {
    const auto icons = buffIcons.find(camp);
    if (icons == buffIcons.end()) return;
    for (const auto& icon : icons->second) icon->clearNode();
}

void BattleControl::s2cUpdateBuild(int level, int key, eBulidType type, eCampType camp, int people,
                                   const std::set<int>& formationIds, bool reconnect) {
    if (player().getIsHost()) {
        countdowns().removeTimeCalcultor(snapshotTimer);
        removeCampAi();
        player().setIsHost(false);
        engine::log("[trace]BattleControl::s2cUpdateBuild  remove pvp_update i am  not host");
    }
    BaseBuild* build = getTargetBuild(key);
    if (!build) return;

    std::vector<int> unknown;
    const std::set<int>& known = build->getTarFormationIdList();
    std::set_difference(formationIds.begin(), formationIds.end(), known.begin(), known.end(),
                        std::back_inserter(unknown));
    if (Singleton<PvpControl>::Get()->hasJustReturned()) {
        // Soldiers who set off while he was away, or with whom this battle is behind, have long fought here.
        for (const int id : std::exchange(unknown, {})) {
            dissolveFormation(id);
            build->insertTarFormationId(id);
        }
    }
    if (!reconnect) {
        for (const int id : unknown) build->addDiffList(id);
        // While soldiers come and go the two devices can't agree, and what has just happened here may be news
        // to the host; the next snapshot will do.
        if (!unknown.empty() || build->isComeIngFormation() || build->checkStatus(EBUILD_STATUS_Sending) ||
            build->isAheadOfSnapshot())
            return;
    }
    switchOwner(*build, camp);
    // An exchange that runs here, too, counts as used only when it ends.
    const bool isOtherKind = type != build->getBuildType() && build->getChangeType() == EBUILD_TYPE_None;
    BaseBuild* const changed = isOtherKind ? replaceBuild(build, type) : nullptr;
    if (changed) build = changed;
    build->s2cNum(people);
    build->s2cLevel(level);
    if (reconnect || changed) build->s2cFormationList(formationIds);
}

void BattleControl::switchOwner(BaseBuild& build, eCampType owner) {
    if (owner == build.getCamp() || !camps.contains(build.getCamp()) || !camps.contains(owner)) return;
    if (owner == ownCamp && Singleton<PvpControl>::Get()->getIsDead()) return;
    build.s2cCamp(owner);
    camps[owner]->insertBuild(&build);
}

void BattleControl::changeToNeutral(eCampType type) {
    const auto entry = camps.find(type);
    if (entry == camps.end()) return;
    Camp* leaving = entry->second;
    const auto neutral = camps.find(ECAMP_TYPE_Neutral);
    if (neutral != camps.end()) {
        leaving->changeToNeutral(neutral->second);
    } else {
        leaving->setCampType(ECAMP_TYPE_Neutral);
        leaving->changeToNeutral(leaving);
        camps.erase(entry);
        camps[ECAMP_TYPE_Neutral] = leaving;
        engine::log("[erro] changeToNeutral :no ECAMP_TYPE_Neutral");
    }
    // Only from the host, and while he is in touch: who hears of it late would set the others back.
    PvpControl& match = *Singleton<PvpControl>::Get();
    if (isPvpAndHost() && !match.isAway()) match.getPvPProxy()->sendMap(builds);
    postMessage(MSG_BUILD_DESTROY, -1, type, ECAMP_TYPE_Neutral);
}

void BattleControl::checkAddPvpAi() {
    if (!isPvpAndHost()) return;
    for (const auto& [type, camp] : camps) {
        if (type != ownCamp && Singleton<PvpControl>::Get()->checkIsAI(type)) camp->addAi();
    }
}

void BattleControl::removeCampAi() {
    for (const auto& [type, camp] : camps) camp->removeAi();
}
