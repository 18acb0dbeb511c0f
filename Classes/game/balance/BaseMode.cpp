/*
 * Holds what the ways to win have in common: the time limit, the messages they hear and the single
 * decision. start() opens a level and calls the virtual init(), where a rule collects its
 * buildings; messages and update() then lead to doSuccess() or doFail(). Both first ask
 * canDecide() and, when they decide, call clearData() so that nothing is decided twice. A
 * single-player result goes to BalanceControl, that of a match to the server as the winner's uin.
 */
#include "game/balance/BaseMode.h"

#include "game/app/Singleton.h"
#include "game/balance/BalanceControl.h"
#include "game/basic/BattleMessages.h"
#include "game/basic/MessageManager.h"
#include "game/basic/TimeCalculator.h"
#include "game/battle/BaseBuild.h"
#include "game/battle/BattleControl.h"
#include "game/pvp/PvpControl.h"
#include "game/table/TableManager.h"
#include "game/ui/BattleView.h"
#include "game/user/UserObj.h"

namespace {

constexpr const char* timeLimit = "cp_time";
// Sent in place of a uin when the time of a match runs out and no winner is found.
constexpr int noWinner = -1000;

}  // namespace

void BaseMode::start(int checkPointId) {
    over = false;
    init();
    checkPointIndex = checkPointId;
    // The row is used without a test: BalanceControl has looked it up before it calls this.
    const unsigned seconds = Singleton<TableManager>::Get()->getCheckPointByID(checkPointId)->timeLimit;
    // With 0 seconds there is no countdown, so isTimeOut() stays false and the level has no limit.
    if (seconds != 0) countdowns().createTimeCalcultor(timeLimit, static_cast<float>(seconds));
}

// Rules that override this call it first. The registrations last until clearData().
void BaseMode::init() {
    winner = ECAMP_TYPE_None;
    for (const eMessageType id : {MSG_FIGHT, MSG_BUILD_DESTROY, MSG_ADD_TIME}) {
        Singleton<MessageManager>::Get()->regisiterMessageHandler(id, this);
    }
}

void BaseMode::update() {
    if (isTimeOut()) doFail();
}

void BaseMode::onReceiveMassage(GameMessage* message) {
    switch (message->getMessageType()) {
        case MSG_FIGHT:
            onFight();
            break;
        case MSG_BUILD_DESTROY:
            onOwnerChange(static_cast<const MessageBuildDestroy&>(*message));
            break;
        case MSG_ADD_TIME:
            countdowns().addTimeByKey(timeLimit, static_cast<MessageAddTime*>(message)->Seconds);
            Singleton<BattleControl>::Get()->getBattleView()->playPropAni(EPROP_TYPE_AddTime, {});
            onTimeAdded();
            break;
        default:
            break;
    }
}

// A map that could not be loaded decides nothing. Of the devices in a match only one does, and it has to be
// in touch: else its player fights against others who don't defend themselves. The rule looks again later.
bool BaseMode::canDecide() const {
    // When this says no, the mode stays open and keeps its registrations, so a later frame or
    // message can try again.
    const BattleControl& battle = *Singleton<BattleControl>::Get();
    if (over || battle.getBuildList().empty()) return false;
    return !battle.getIsPvp() || Singleton<PvpControl>::Get()->mayDecide();
}

void BaseMode::doSuccess() {
    if (!canDecide()) return;
    // Closes the mode before reporting, so that messages caused by the report find it over.
    clearData();
    if (Singleton<BattleControl>::Get()->getIsPvp()) {
        Singleton<PvpControl>::Get()->getPvPProxy()->sendEnd(
            static_cast<int>(Singleton<UserObj>::Get()->getUin()));
    } else {
        Singleton<BalanceControl>::Get()->doCheckPtEnd(true, false);
    }
}

void BaseMode::doFail() {
    if (!canDecide()) return;
    if (Singleton<BattleControl>::Get()->getIsPvp()) {
        doPvpFail();
        return;
    }
    clearData();
    Singleton<BalanceControl>::Get()->doCheckPtEnd(false, false);
}

// The match goes on while nobody has won it. Who isn't host hears from him that he is out.
void BaseMode::doPvpFail() {
    // The winner may already be known from the rule. Otherwise it is looked for only when this
    // side has no buildings and at most one rival is left. With two rivals left, a side without
    // buildings just drops out through loseAll(), and the mode stays open because clearData()
    // isn't called.
    const BattleControl& battle = *Singleton<BattleControl>::Get();
    PvpControl& match = *Singleton<PvpControl>::Get();
    getBuildListSize();
    const bool isOut = ownBuilds <= 0, hasOneRival = battle.checkEnmyNum() <= 1;
    if (isOut && hasOneRival) winner = battle.getPVPWinCamp();
    int uin = match.getWinUidByCamp(winner);
    if (uin == nobodyHasCamp && isTimeOut()) uin = noWinner;
    if (uin != nobodyHasCamp) {
        clearData();
        match.getPvPProxy()->sendEnd(uin);
    } else if (isOut && !hasOneRival && match.maySendOut()) {
        match.loseAll();
    }
}

// May be called repeatedly. It keeps checkPointIndex, which the end message still needs.
void BaseMode::clearData() {
    over = true;
    countdowns().removeTimeCalcultor(timeLimit);
    Singleton<MessageManager>::Get()->removeMessageHandler(this);
}

bool BaseMode::hasTimeLimit() const {
    return countdowns().hasKey(timeLimit);
}
float BaseMode::getTimeLeft() const {
    return countdowns().getTimeLeft(timeLimit);
}

// Despite its name it returns nothing: it refreshes enemyBuilds and ownBuilds, which are stale
// until it is called.
void BaseMode::getBuildListSize() {
    const BattleControl& battle = *Singleton<BattleControl>::Get();
    BuildList enemies;
    battle.getEnemyBuildList(battle.getOwnCamp(), enemies);
    enemyBuilds = static_cast<int>(enemies.size());
    ownBuilds = 0;
    for (const auto& [key, build] : battle.getBuildList())
        ownBuilds += build->getCamp() == battle.getOwnCamp();
}

void BaseMode::getFormationListSize() {
    const BattleControl& battle = *Singleton<BattleControl>::Get();
    const Camp* own = battle.getTargetCamp(battle.getOwnCamp());
    // Without an own camp both formation counts keep their previous values.
    if (!own) return;
    ownFormations = static_cast<int>(own->getFormationList().size());
    enemyFormations = 0;
    CampList enemies;
    battle.getEnemyCamp(enemies);
    for (const auto& [type, camp] : enemies)
        enemyFormations += static_cast<int>(camp->getFormationList().size());
}

void BaseMode::decideByBuildings() {
    getBuildListSize();
    // The enemies are tested first, so if neither side has a building left it counts as a success.
    if (enemyBuilds <= 0) {
        doSuccess();
    } else if (ownBuilds <= 0) {
        doFail();
    }
}

// Null if the table lacks the row; the rules test for that when they collect their buildings.
const BuildIns* BaseMode::rowOf(const BaseBuild& build) {
    return Singleton<TableManager>::Get()->getBuildIns(build.getBuildInfo().insId);
}
