/*
 * Runs a battle from loading to leaving and answers questions about its camps, buildings and
 * formations. loadMapData() takes the camps and builds one index of their buildings by key, on
 * which the searches and the message handlers rely. Messages are dispatched through a table, and
 * are dropped while that index is empty. update() keeps the view, match, morale and buffs going in
 * a pause as well, but steps camps, creeps, balance and props only while the battle is released.
 * cleanGame() empties the shared state again.
 */
#include "game/battle/BattleControl.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "game/app/GamePrecedure.h"
#include "game/app/Singleton.h"
#include "game/balance/BalanceControl.h"
#include "game/basic/BattleMessages.h"
#include "game/basic/ScreenMessages.h"
#include "game/basic/TimeCalculator.h"
#include "game/basic/postMessage.h"
#include "game/battle/BaseBuild.h"
#include "game/battle/BuffManager.h"
#include "game/battle/MapHandler.h"
#include "game/battle/MoraleManager.h"
#include "game/guide/GuideManager.h"
#include "game/pvp/PvpControl.h"
#include "game/pvp/RankingControl.h"
#include "game/ui/BattleView.h"
#include "game/ui/PropsControl.h"
#include "game/user/UserObj.h"

// The course of a battle, and the questions about it. Orders are carried out in BattleControlMoves.cpp,
// props, icons and matches in BattleControlProps.cpp.

namespace {

constexpr float touchDistance = 150;
constexpr int guideOfBattleLayer = 2;

using Handler = void (*)(BattleControl&, GameMessage*);

// Turns a member function into a plain function, so that the table below can hold these beside the
// free handlers under one pointer type.
template <void (BattleControl::*operation)(GameMessage*)>
void forward(BattleControl& battle, GameMessage* message) {
    (battle.*operation)(message);
}

void exchangeIsOver(BattleControl& battle, GameMessage* message) {
    const auto* change = dynamic_cast<MessageBuildChangeOk*>(message);
    const BaseBuild* build = change ? battle.getTargetBuild(change->getBuild()) : nullptr;
    // It may have been captured since this was sent.
    if (!build || build->getChangeType() != change->getChangeType()) return;
    battle.doChangeBuildType(change->getBuild(), change->getChangeType());
}

void aimCook(BattleControl& battle, GameMessage* message) {
    const auto* cook = dynamic_cast<MessageCooking*>(message);
    if (cook) battle.getBattleView()->playPropAni(EPROP_TYPE_Cook, {cook->PosX, cook->PosY});
}

void showGuide(BattleControl& battle, GameMessage* message) {
    const auto* guide = dynamic_cast<MessageGuideTips*>(message);
    if (guide && guide->getFunctionID() == guideOfBattleLayer) battle.getBattleView()->activeGuide();
}

// The constructor registers for the keys of this table and onReceiveMassage() looks them up in it,
// so a new entry is enough to have a message both delivered and handled.
const std::map<int, Handler> handlers = {
    {MSG_MOVE, forward<&BattleControl::doBuildSoliderMove>},
    {MSG_TRANSFORM, forward<&BattleControl::doBuildSoliderTrans>},
    {MSG_FIGHT, forward<&BattleControl::doBuildSoliderFight>},
    {MSG_UPGRADE, forward<&BattleControl::doBuildUpgrade>},
    {MSG_BUILD_ATTACT, forward<&BattleControl::doBuildAttack>},
    {MSG_BUILD_CHANGE, forward<&BattleControl::doBuildChange>},
    {MSG_BUILD_CHANGE_OK, exchangeIsOver},
    {MSG_FULL_PEOPEL, forward<&BattleControl::doBuildFullPeopel>},
    {MSG_FREEZE, forward<&BattleControl::doBuildFreeze>},
    {MSG_COOKING, aimCook},
    {MSG_GUIDE_TIPS, showGuide},
    {MSG_REDUCE_PEOPLE, forward<&BattleControl::doReducePeople>},
    {MSG_BUFF_SHOW, forward<&BattleControl::doCampBuffShow>},
    {MSG_FORMATION_OVER, forward<&BattleControl::doFormationOver>},
};

template <class Condition>
void collect(const BuildList& from, BuildList& found, Condition condition) {
    // What the caller had in the list is lost, so it must not be the source itself. The source is
    // sorted by key, which makes the end the right hint for each insertion.
    found.clear();
    for (const auto& [key, build] : from) {
        if (condition(*build)) found.emplace_hint(found.end(), key, build);
    }
}

bool isActive(const BaseBuild& build) {
    return build.getBuildInfo().active != 0 && build.isEnable();
}

}  // namespace

BattleControl::BattleControl() : battleView(engine::make<BattleView>()) {
    for (const auto& [id, handler] : handlers) {
        Singleton<MessageManager>::Get()->regisiterMessageHandler(id, this);
    }
}

BattleControl::~BattleControl() = default;

void BattleControl::onReceiveMassage(GameMessage* message) {
    if (builds.empty()) return;  // it was still on its way when the battle was left
    const auto handler = handlers.find(message->getMessageType());
    if (handler != handlers.end()) handler->second(*this, message);
}

void BattleControl::loadMapData(int) {
    // The camps must be there before the index is made from them, and in a match the player's own
    // camp is set before the view loads.
    camps = Singleton<MapHandler>::Get()->getCampList();
    createBuildList();
    if (isPvp) ownCamp = Singleton<PvpControl>::Get()->getMyCampType();
    battleView->load();
    Singleton<GuideManager>::Get()->clearGuideData();
}

void BattleControl::createBuildList() {
    engine::log("[trace] BattleControl::createBuildList.");
    builds.clear();
    for (const auto& [type, camp] : camps) {
        // The index holds bare pointers to buildings that belong to the camps. When a building is
        // replaced by one of another kind, its entry has to be renewed, or it would point to a
        // destroyed object.
        builds.insert(camp->getBuildList().begin(), camp->getBuildList().end());
    }
}

void BattleControl::update(float seconds) {
    // This is the part that a pause stops; the steps below go on regardless.
    if (released) updateReleased(seconds);
    Singleton<PvpControl>::Get()->update(seconds);
    battleView->updateUI(seconds);
    updateCampBuffShow();
    Singleton<MoraleManager>::Get()->update(seconds);
    Singleton<BuffManager>::Get()->update(seconds);
}

void BattleControl::updateReleased(float seconds) {
    for (const auto& [type, camp] : camps) camp->update(seconds);
    creepsManager.update(seconds);
    Singleton<BalanceControl>::Get()->update();
    Singleton<PropsControl>::Get()->update();

    // Only the host of a match has this countdown. Back from somewhere else he may be host no longer.
    PvpControl& match = *Singleton<PvpControl>::Get();
    // The test for exactly 0 leaves out a player without this countdown as well as one whose time
    // is still running. After sending, it is reset for the next snapshot.
    if (isPvp && !match.getIsEnd() && !match.isAway() && countdowns().getTimeLeft(snapshotTimer) == 0) {
        match.getPvPProxy()->sendMap(builds);
        countdowns().resetTimeCalcultor(snapshotTimer);
    }
}

void BattleControl::setCurPause(bool pause) {
    released = !pause;
    // Paused camps are not stepped, so the sounds of their fights are ended here instead of by the
    // passing of time.
    if (pause) stopFightSounds();
}

void BattleControl::doGamePause(bool pause) {
    Singleton<GamePrecedure>::Get()->enableGameRunning(!pause);
    postMessage(MSG_LITTLE_TIPS, pause ? 1 : 0);
}

void BattleControl::stopFightSounds() {
    for (const auto& [key, build] : builds) build->stopFightSound();
}

void BattleControl::cleanGame() {
    PvpControl& match = *Singleton<PvpControl>::Get();
    if (isPvp) {
        Singleton<PropsControl>::Get()->clean();
        Singleton<PropsControl>::Get()->initSaveProp();
        // Leaving is reported only while the match is still open; after its end there is nothing
        // to leave.
        if (!match.getIsEnd()) {
            match.getPvPProxy()->sendLeave();
            Singleton<RankingControl>::Get()->getProxy()->sendRankInfoReg();
        }
    }
    setOwnCamp(ECAMP_TYPE_Player);
    match.setPvpStatus(PVP_STATUS_None);
    creepsManager.cleanup();
    // The view is cleaned while the camps are still listed, before the two tables below are
    // emptied.
    battleView->clean();
    camps.clear();
    // The empty index is also the sign by which onReceiveMassage() drops messages that arrive
    // late.
    builds.clear();
    released = false;
    isPvp = false;
    clearCampBuffShow();
}

bool BattleControl::isPvpAndHost() const {
    return isPvp && Singleton<UserObj>::Get()->getIsHost();
}

Camp* BattleControl::getTargetCamp(eCampType type) const {
    const auto camp = camps.find(type);
    if (camp != camps.end()) return camp->second;
    engine::log("[error] BattleControl::getTargetCamp etype:%d.", type);
    return nullptr;
}

BaseBuild* BattleControl::getTargetBuild(int key) const {
    const auto build = builds.find(key);
    if (build != builds.end()) return build->second;
    // Null is an ordinary answer that callers have to check, since a message may name a key that
    // is not in the index.
    engine::log("[warn] BattleControl::getTargetBuild key:%d!", key);
    return nullptr;
}

BaseBuild* BattleControl::getTargetBuild(engine::Vec2 point) const {
    for (const auto& [type, camp] : camps) {
        // Creeps are passed over. If boxes overlap, the camp that comes first in the map wins.
        BaseBuild* build = type == ECAMP_TYPE_Creeps ? nullptr : camp->getBuildByPos(point);
        if (build) return build;
    }
    engine::log("[trace] BattleControl::getTargetBuild pt:(%f, %f)!", point.x, point.y);
    return nullptr;
}

BaseBuild* BattleControl::getTargetBuildByIns(int insId) const {
    for (const auto& [key, build] : builds) {
        if (build->getBuildInfo().insId == insId) return build;
    }
    engine::log("[error]getTargetBuildByIns no build insKey:%d!", insId);
    return nullptr;
}

BaseBuild* BattleControl::getTargetBuildTouch(engine::Vec2 point) const {
    BaseBuild* nearest = nullptr;
    float best = touchDistance;
    for (const auto& [key, build] : builds) {
        const float distance = point.distance(build->getPosition());
        // The limit shrinks with each hit: after one at 120 only a building nearer than 120
        // replaces it. At exactly 150 nothing is found, and of two equally near the lower key
        // stays.
        if (distance >= best || !isActive(*build)) continue;
        nearest = build;
        best = distance;
    }
    return nearest;
}

bool BattleControl::isRival(eCampType camp) const {
    // Seen from the player's own camp; neutral and creeps are no rivals.
    return camp != ownCamp && camp != ECAMP_TYPE_Neutral && camp != ECAMP_TYPE_Creeps;
}

void BattleControl::getEnemyCamp(CampList& enemies) const {
    enemies = camps;
    // Creeps stay in this list, unlike in isRival() and getEnemyBuildList().
    enemies.erase(ownCamp);
    enemies.erase(ECAMP_TYPE_Neutral);
}

void BattleControl::getTargetBuildList(eCampType owner, BuildList& found) const {
    collect(builds, found, [owner](const BaseBuild& build) { return build.getCamp() == owner; });
}

void BattleControl::getTargetActivedBuildList(eCampType owner, BuildList& found) const {
    collect(builds, found,
            [owner](const BaseBuild& build) { return build.getCamp() == owner && isActive(build); });
}

void BattleControl::getEnemyBuildList(eCampType camp, BuildList& found) const {
    collect(builds, found, [camp](const BaseBuild& build) {
        const eCampType owner = build.getCamp();
        // Measured against the camp that is passed in, not the player's own, so it can be asked on
        // behalf of a computer camp too.
        return owner != camp && owner != ECAMP_TYPE_Neutral && owner != ECAMP_TYPE_Creeps;
    });
}

int BattleControl::getInstituteNum(eCampType type) const {
    const Camp* camp = getTargetCamp(type);
    return camp ? camp->getInstituteNum() : 0;
}

int BattleControl::checkEnmyNum() const {
    return static_cast<int>(std::count_if(camps.begin(), camps.end(), [this](const auto& entry) {
        // A camp without a building no longer counts, so 0 means that no rival holds one.
        return isRival(entry.first) && entry.second->isHasBuild();
    }));
}

eCampType BattleControl::getPVPWinCamp() const {
    for (const auto& [type, camp] : camps) {
        // The first rival in the map's order that still has a building. This names a winner only
        // once the others have lost theirs.
        if (isRival(type) && camp->isHasBuild()) return type;
    }
    return ECAMP_TYPE_None;
}

bool BattleControl::getIfOtherTwoInBattle(eCampType own) const {
    // Goes through the enum and not the map, so a type without a camp in this battle is logged by
    // getTargetCamp() and skipped.
    for (int type = ECAMP_TYPE_Player; type <= ECAMP_TYPE_Creeps; ++type) {
        const Camp* camp = type == own ? nullptr : getTargetCamp(static_cast<eCampType>(type));
        if (!camp) continue;
        std::set<int> attacked;
        camp->getCurAttCampList(attacked);
        // Attacks on neutral buildings and on the asking camp do not count. If A asks, B against C
        // gives true, while B against A alone gives false.
        attacked.erase(ECAMP_TYPE_Neutral);
        attacked.erase(own);
        if (!attacked.empty()) return true;
    }
    return false;
}

bool BattleControl::checkBuildBeAttack(int key, eCampType owner) const {
    for (const auto& [type, camp] : camps) {
        // The owner's own formations on their way there are reinforcements, not an attack; those
        // of other camps count.
        if (type == owner) continue;
        for (const auto& [id, formation] : camp->getFormationList()) {
            if (formation->getDstBuildUid() == key) return true;
        }
    }
    return false;
}

FormationV2* BattleControl::getFormationById(int id) const {
    for (const auto& [type, camp] : camps) {
        if (FormationV2* formation = camp->getFormationById(id)) return formation;
    }
    return nullptr;
}

void BattleControl::dissolveFormation(int id) {
    // The id goes to each camp, so the caller need not know whose formation it is.
    for (const auto& [type, camp] : camps) camp->dissolveFormation(id);
}

void BattleControl::getApproachingBuildFormations(int key, std::vector<FormationV2*>& found,
                                                  const std::function<bool(FormationV2*)>& filter) const {
    for (const auto& [type, camp] : camps) {
        for (const auto& [id, formation] : camp->getFormationList()) {
            // Friend and foe alike, unless the filter sorts them out; an empty filter lets
            // everything through. Results are added to what the list already holds, so a caller
            // that wants a fresh one has to clear it.
            if (formation->getDstBuildUid() == key && (!filter || filter(formation)))
                found.push_back(formation);
        }
    }
}
