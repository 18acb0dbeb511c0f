#include "game/pvp/PvpControl.h"

#include <cmath>
#include <set>
#include <utility>

#include "ClientSvrMsg.pb.h"
#include "engine/core/Log.h"
#include "engine/stage/Stage.h"
#include "game/app/FormatText.h"
#include "game/app/GamePrecedure.h"
#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/balance/BalanceControl.h"
#include "game/basic/TimeCalculator.h"
#include "game/basic/postMessage.h"
#include "game/basic/ui/FriendSystem.h"
#include "game/basic/ui/GenerlDialog.h"
#include "game/basic/ui/PageFunction.h"
#include "game/battle/BaseBuild.h"
#include "game/battle/BattleControl.h"
#include "game/meta/AchieveControl.h"
#include "game/meta/DayTaskControl.h"
#include "game/meta/eDayMission.h"
#include "game/net/NetManager.h"
#include "game/pvp/PVPPrompt.h"
#include "game/pvp/PvpRoomControl.h"
#include "game/pvp/RankingControl.h"
#include "game/pvp/WinnerControl.h"
#include "game/ui/BattleView.h"
#include "game/ui/PropsControl.h"
#include "game/user/SyncControl.h"
#include "game/user/UserObj.h"
#include "game/user/changeDiamonds.h"

using engine::log;

namespace {

constexpr const char* pingTimer = "pvp_ping";
constexpr float pingSeconds = 1;
constexpr int pings = 3;
constexpr float snapshotSeconds = 3;
constexpr const char* returnTimer = "pvp_return";
constexpr float marchSeconds = 30;    // the longest way
constexpr double longestSilence = 4;  // of the server: the end of a match is told only to one who listens

// The host is gone when no snapshot has come for so long, though the server never paused for longer than from
// one heartbeat to the next. Over a dead line both fall silent at once. Losers have more patience: who is
// sent out stays out, though in the battle of a host who comes back he may still stand.
constexpr double hostPatience = 14, hostPatienceOfLosers = 30, longestPause = 10;

enum eOperation { matchBegins = 1, matchEnds = 2 };

constexpr int textOutOfMatch = 802, textWaiting = 1030;

int ownUin() {
    return static_cast<int>(player().getUin());
}

bool isOwn(int64_t uin) {
    return static_cast<int>(uin) == ownUin();
}

// The search went on in the background while the player began a level.
bool isInLevel() {
    return Singleton<GamePrecedure>::Get()->getEnterGame() && !battle().getIsPvp();
}

void backToLobby(engine::Widget*) {
    GenerlDialog::hide();
    PVPPrompt::backToLobby();
}

// The entry of a match's camps for which the test holds; null: none.
template <class Test>
const pelko::CSPlayerPoint* findCamp(const pelko::CSPvpStartResp& start, const Test& test) {
    for (const pelko::CSPlayerPoint& entry : start.points()) {
        if (test(entry)) return &entry;
    }
    return nullptr;
}

const pelko::CSPlayerPoint* findCamp(const pelko::CSPvpStartResp& start, eCampType camp) {
    return findCamp(start, [camp](const auto& entry) { return static_cast<int>(entry.point()) == camp; });
}

}  // namespace

PvpControl::PvpControl()
    : mStart(std::make_unique<pelko::CSPvpStartResp>()), mEnd(std::make_unique<pelko::CSPvpEndResp>()) {}
PvpControl::~PvpControl() = default;

// ---- from the search into the battle

// Who searches again has left the match that was found before.
void PvpControl::setSearch(eMatchSearch state) {
    mSearch = state;
    if (state != MATCH_NONE) mHasDeclined = state == MATCH_SEARCHED;
}

// Also when a match was found: a second search may have taken him out of it, and then the server still looks
// for another one.
void PvpControl::endSearch() {
    constexpr int anyOpponent = 0;
    if (mSearch != MATCH_NONE) mProxy.sendStopMatch(anyOpponent);
    if (mSearch == MATCH_FOUND) decline();
    if (!battle().getIsPvp()) mHasDeclined = true;  // also one that a new connection has made him forget
    Singleton<DayTaskControl>::Get()->setIsRand(false);
}

void PvpControl::doMatchRsp(const pelko::CSPvpMatchResp& reply) {
    if (reply.match_ret() == 0) {
        if (failSearch()) GenerlDialog::show("Prompt", "Match Failed!", false);
        return;
    }
    if (battle().getIsPvp()) return;  // it has begun
    const PvpRoomControl& room = *Singleton<PvpRoomControl>::Get();
    const bool isInRoom = room.getRoomId() != 0, hasLeftRoom = mHasDeclined && !room.getWantsRoom();
    const int mode = reply.flag() == 0 && isInRoom ? roomMatch : static_cast<int>(reply.flag());  // 0: untold
    // The word to stop, or to leave the room, is on its way.
    const bool isTooLate = mSearch == MATCH_NONE && (mode != roomMatch || hasLeftRoom);
    if (isTooLate || isInLevel()) return decline();
    GenerlDialog::hide();
    startGame(static_cast<int>(reply.type()));
    if (mode != 0) setPVPMode(mode);
}

void PvpControl::doStopMatch(const pelko::CSPvpStopMatchResp&) {
    log("[trace]PvpControl::doStopMatch");
    postMessage(MSG_PVP_CLOSE);
}

bool PvpControl::failSearch() {
    postMessage(MSG_PVP_CLOSE);
    return std::exchange(mSearch, MATCH_NONE) != MATCH_NONE;
}

void PvpControl::decline() {
    setSearch(MATCH_NONE);
    mHasDeclined = true;
    mProxy.sendLeave();
}

void PvpControl::startGame(int matchType) {
    setSearch(MATCH_FOUND);
    mProxy.sendStartRqst(matchType);
    countdowns().createTimeCalcultor(pingTimer, pingSeconds);
    // It begins at once, unless somebody is away.
    engine::Stage::get().overlay()->scheduleOnce("waiting", 2, [this](float) {
        if (mSearch == MATCH_FOUND) Window::showTextTip(text(textWaiting));
    });
}

void PvpControl::doStartRsp(const pelko::CSPvpStartResp& reply) {
    if (battle().getIsPvp()) return;        // it has begun
    if (mSearch == MATCH_SEARCHED) return;  // his next search has taken him out of this match
    if (mHasDeclined || isInLevel()) return decline();
    const int type = static_cast<int>(reply.type()), map = static_cast<int>(reply.mapid());
    if (!Singleton<GamePrecedure>::Get()->selectPvpMap(type, map)) {
        decline();
        postMessage(MSG_PVP_CLOSE);
        return GenerlDialog::show("error", formatText("no this map pvp_%d_%d", type, map), false);
    }

    setSearch(MATCH_NONE);
    player().addPvpPower(-energyPerMatch, false);
    setIsDead(false);
    setIsEnd(false);
    setIsReConne(false);
    mMoves.clear();
    mLostMoves.clear();
    mHost = 0;
    setWinUin(ownUin());
    Singleton<PvpRoomControl>::Get()->setWantsRoom(false);
    Singleton<PvpRoomControl>::Get()->forgetRoom();  // else its window would tell the server that he leaves
    for (const char* const dialog : {"PVPRoom.csb", "PVPInvite.csb"}) {
        if (Window::isOpen(dialog)) Window::find(dialog)->setShow(false);
    }
    postMessage(MSG_PVP_DILOG_CLOSE);
    *mStart = reply;
    mClockOffset = reply.ts() - countdowns().getCurTime();

    DayTaskControl& missions = *Singleton<DayTaskControl>::Get();
    if (missions.getIsRand()) {
        postMessage(MSG_DAY_MISSION, MISSION_RANDOM_MATCH);
        missions.setIsRand(false);
    }
    Singleton<PageFunction>::Get()->gotoFunction(PAGE_GAME);
    postMessage(MSG_PVP_INFO, getPvpType(), getPVPMode(), matchBegins);
    if (getPVPMode() == roomMatch && getIsHourse()) payForRoom();
}

void PvpControl::payForRoom() {
    changeDiamonds(-roomPrice, "PvpRoomControl::doCreateRoomRsp");
}

// ---- host and clock

void PvpControl::update(float seconds) {
    if (countdowns().getTimeLeft(pingTimer) == 0) {
        ++m_ping;
        log("[trace]PvpProxy::sendPing  m_ping = %d ", m_ping);
        mProxy.sendPing();
        countdowns().resetTimeCalcultor(pingTimer);
        if (m_ping >= pings) {
            countdowns().removeTimeCalcultor(pingTimer);
            m_ping = 0;
        }
    }
    mStart->set_ts(mStart->ts() + seconds);
    if (battle().getIsPvp()) keepInTouch();
}

// No snapshot comes to the host, nor when the match is over: who is back has to ask. So has whoever misses
// the host's: the server may name the next one only to those who ask.
void PvpControl::keepInTouch() {
    const bool canAsk =
        (isAway() || isHostGone(hostPatience)) && Singleton<NetManager>::Get()->IsConnect() && !getIsEnd();
    if (canAsk && !countdowns().hasKey(pingTimer)) countdowns().createTimeCalcultor(pingTimer, pingSeconds);
}

// A match that was found may have begun without him.
void PvpControl::comeBack() {
    mLostMoves.merge(mMoves);
    setIsReConne(true);
    if (mSearch == MATCH_FOUND) setSearch(MATCH_NONE);
}

void PvpControl::onMoveSent(int formationId) {
    (Singleton<NetManager>::Get()->IsConnect() ? mMoves : mLostMoves).insert(formationId);
}

bool PvpControl::isAway() const {
    return getIsReConne() || !Singleton<NetManager>::Get()->IsConnect();
}

// The battles differ for moments, so only the host's counts, or another one when the host is gone. A line may
// be dead long before the connection ends: a host who hears nothing asks, and is away until he knows.
bool PvpControl::mayDecide() {
    if (isAway()) return false;
    const double now = countdowns().getCurTime();
    const bool isHost = player().getIsHost(), isInTouch = now - mLastWord <= longestSilence;
    if (isHost && !isInTouch) {
        setIsReConne(true);
        mProxy.sendPing();
    }
    return isInTouch && (isHost || isHostGone(hostPatience));
}

bool PvpControl::maySendOut() const {
    return player().getIsHost() || isHostGone(hostPatienceOfLosers);
}

bool PvpControl::isHostGone(double patience) const {
    return !player().getIsHost() && countdowns().getCurTime() - mLastSnapshot > patience;
}

void PvpControl::loseAll() {
    if (getIsDead() || getIsEnd()) return;
    setIsDead(true);
    battle().getBattleView()->setEnbelTouch(false);
    Singleton<PropsControl>::Get()->propEvetCancel();
    Singleton<PageFunction>::Get()->gotoFunction(PAGE_PVP_WATCH);
    if (getPVPMode() == randomMatch) Singleton<WinnerControl>::Get()->setWinnerCount(0);
}

bool PvpControl::hasJustReturned() const {
    return countdowns().getTimeLeft(returnTimer) > 0;
}

void PvpControl::doPingRsp(const pelko::CSPvpPingResp& reply) {
    // The first answer starts the rules of the match, which need its buildings. While the battle still loads
    // only an answer to somebody else can come; the own ones follow.
    if (battle().getBuildList().empty()) return;

    const int host = static_cast<int>(reply.host());
    if (std::exchange(mHost, host) != host) mLastSnapshot = countdowns().getCurTime();
    const bool wasHost = player().getIsHost(), isHost = isOwn(host);
    player().setIsHost(isHost);
    if (isHost) {  // from now on the match is as it stands here
        setIsReConne(false);
        mLostMoves.clear();
    }
    if (!wasHost) {
        if (isHost) becomeHost();
        Singleton<BalanceControl>::Get()->startCheckPoint(
            Singleton<GamePrecedure>::Get()->getCurMapInfo()->checkPointId);
    } else if (!isHost) {
        countdowns().removeTimeCalcultor(snapshotTimer);
        battle().removeCampAi();
        log("[trace]PvpControl::doPingRsp  I 'm not Host");
    }
    setIsWaiing(false);
}

void PvpControl::becomeHost() {
    log("[trace]PvpControl::doPingRsp  I 'm Host");
    battle().checkAddPvpAi();
    countdowns().createTimeCalcultor(snapshotTimer, snapshotSeconds);
}

// The clock that the pings carry.
void PvpControl::restartClock(double relayed) {
    mStart->set_ts(std::trunc(countdowns().getCurTime() - relayed));
}

// ---- what the players do

// Another player: his own buildings, and as host those of the computers.
bool PvpControl::mayCommand(int uin, int building) const {
    const BaseBuild* const build = battle().getTargetBuild(building);
    if (!build) return false;
    return build->getCamp() == getCampTypeByUid(uin) || (uin == mHost && checkIsAI(build->getCamp()));
}

void PvpControl::doFight(const pelko::CSPvpFightResp& relay) {
    mClockOffset = relay.ts() - countdowns().getCurTime();
    const int from = static_cast<int>(relay.src()), to = static_cast<int>(relay.dest());
    const int id = static_cast<int>(relay.formationid()), uin = static_cast<int>(relay.uin());
    if (isOwn(uin)) {
        mMoves.erase(id);
        mLostMoves.erase(id);
        if (FormationV2* const waiting = battle().getFormationById(id)) waiting->resumeByTimer();
    } else if (mayCommand(uin, from)) {
        constexpr int exactNumber = 1;
        constexpr float fromServer = 1;
        postMessage(MSG_MOVE, from, to, id, exactNumber, relay.num(), fromServer);
    } else if (BaseBuild* const target = battle().getTargetBuild(to); target && !player().getIsHost()) {
        // Perhaps the building is his in the host's battle. Then these soldiers fight there, and the next
        // snapshot of their target counts without waiting for them.
        target->insertTarFormationId(id);
    }
    log("[trace]PvpControl::doFight  src = %d,dest = %d ,num = %u , forId =%d,uin = %d ", from, to,
        relay.num(), id, uin);
}

void PvpControl::doUpgrade(const pelko::CSPvpUpgradeResp& relay) {
    const int key = static_cast<int>(relay.buildid()), uin = static_cast<int>(relay.uin());
    if (!isOwn(uin) && mayCommand(uin, key)) {
        battle().getTargetBuild(key)->setServerUpLevel(relay.has_level() ? static_cast<int>(relay.level())
                                                                         : -1);
    }
    restartClock(relay.ts());
    log("[trace]PvpControl::doUpgrade  buildId = %d ", key);
}

void PvpControl::doUseItem(const pelko::CSPvpUseItemResp& relay) {
    PropsControl& props = *Singleton<PropsControl>::Get();
    const bool isAiming = props.isPropIng();
    const int aimed = props.getCurPropId();
    if (isAiming) props.propEvetCancel();
    props.setProp(relay.itemid(), true);
    props.setPropUseCamp(getCampTypeByUid(static_cast<int>(relay.uin())));
    props.doProp({static_cast<float>(relay.x()), static_cast<float>(relay.y())}, true);
    props.setPropUseCamp(battle().getOwnCamp());
    if (isAiming) props.setProp(aimed, false);  // at the buildings that are his by now
    log("[trace]PvpControl::doUseItem  uin = %d item id = %d", static_cast<int>(relay.uin()), relay.itemid());
}

void PvpControl::doAppearCreep(const pelko::CSPvpAppearCreepResp& relay) {
    battle().getCreepsManager()->syncPvpCreepsInfo(static_cast<int>(relay.creepid()),
                                                   static_cast<int>(relay.dataid()));
}

void PvpControl::doMapRsp(const pelko::CSPvpMapResp& reply) {
    if (battle().getBuildList().empty()) return;  // while it loads he has no camp, and would be out
    if (getIsReConne()) {
        for (const int id : mLostMoves) battle().dissolveFormation(id);
        mLostMoves.clear();
        countdowns().createTimeCalcultor(returnTimer, marchSeconds);
    }
    // Perhaps it is the last one of the host before him: he asks who is host now.
    if (player().getIsHost()) countdowns().createTimeCalcultor(pingTimer, pingSeconds);
    mLastSnapshot = countdowns().getCurTime();
    std::set<int> players;  // who still hold a building, by camp
    for (const pelko::CSMapData& entry : reply.data()) {
        const auto camp = static_cast<eCampType>(entry.camp());
        if (getWinUidByCamp(camp) != nobodyHasCamp) players.insert(camp);
        std::set<int> formations;
        for (const pelko::CSFormationList& ended : entry.list())
            formations.insert(static_cast<int>(ended.id()));
        battle().s2cUpdateBuild(static_cast<int>(entry.level()), static_cast<int>(entry.buildid()),
                                static_cast<eBulidType>(entry.type()), camp, static_cast<int>(entry.num()),
                                formations, getIsReConne());
    }
    setIsReConne(false);
    // By the snapshot itself: a building that is fought for isn't taken over from it at once.
    if (players.size() > 1 && !players.contains(battle().getOwnCamp())) loseAll();
    log("[trace]PvpControl::doMapRsp  data size = %d ", reply.data_size());
}

// ---- the end

void PvpControl::doHeartbeat() {
    const double now = countdowns().getCurTime();
    if (now - std::exchange(mLastWord, now) > longestPause) mLastSnapshot = now;
    if (!battle().getIsPvp()) return;
    if (!getIsEnd()) {  // the rule may have put off what it can decide now
        constexpr int allBuildings = -1;
        postMessage(MSG_BUILD_DESTROY, allBuildings, ECAMP_TYPE_None, ECAMP_TYPE_None);
    } else if (getPvpStatus() == PVP_STATUS_EndSent) {
        log("[trace]PvpControl::doHeartbeat winuin = %d", getWinUin());
        mProxy.sendEnd(getWinUin());
    }
}

void PvpControl::doEnd(const pelko::CSPvpEndResp& reply) {
    *mEnd = reply;
    if (getPvpStatus() == PVP_STATUS_EndReceived) return;  // every repeated request may be answered
    setIsEnd(true);
    setPvpStatus(PVP_STATUS_EndReceived);
    restartClock(reply.ts());
    postMessage(MSG_PVP_INFO, getPvpType(), getPVPMode(), matchEnds);

    const bool won = reply.win() == static_cast<uint32_t>(ownUin());
    log("[trace]PvpControl::doEnd  i 'm %s", won ? "win" : "fail");
    // Whoever has slept through the match had no answer to a ping, and without its rules there is no result.
    BalanceControl& rules = *Singleton<BalanceControl>::Get();
    rules.startCheckPoint(Singleton<GamePrecedure>::Get()->getCurMapInfo()->checkPointId);
    rules.doCheckPtEnd(won, false);
    DayTaskControl& missions = *Singleton<DayTaskControl>::Get();
    missions.setWinCount(won ? missions.getWinCount() + 1 : 0);
    if (won) {
        postMessage(MSG_DAY_MISSION, MISSION_WIN);
        if (missions.getWinCount() >= missions.getWinningNum()) {
            postMessage(MSG_DAY_MISSION, MISSION_STREAK);
        }
    }
    Singleton<RankingControl>::Get()->getProxy()->sendRankInfoReg();
    Singleton<AchieveControl>::Get()->setIsPvpFight(true);

    if (getPVPMode() != randomMatch) return;
    WinnerControl& streak = *Singleton<WinnerControl>::Get();
    streak.setWinnerCount(won ? streak.getWinnerCount() + 1 : 0);
    if (won && streak.getCanGet()) postMessage(MSG_ACHIEVE_TIP, PAGE_WINNER, 0);
}

void PvpControl::doLeave(const pelko::CSPvpLeaveResp& reply) {
    const int uin = static_cast<int>(reply.uin());
    if (isOwn(uin)) {
        log("[erro]PvpControl::doLeave  I 'm leave in game");
        GenerlDialog::show("", text(textOutOfMatch), backToLobby, true, true);
        return;
    }
    log("[trace]PvpControl::doLeave  uin = %d player leave", uin);
    // Perhaps he was host: ask for the next one.
    if (!getIsEnd()) countdowns().createTimeCalcultor(pingTimer, pingSeconds);
    const eCampType camp = getCampTypeByUid(uin);
    if (camp != ECAMP_TYPE_None) battle().changeToNeutral(camp);
}

bool PvpControl::doErro(int code) {
    enum { notEnoughEnergy = 3002, notInMatch = 3005 };
    if (code == notInMatch) {
        if (battle().getIsPvp() && (!getIsEnd() || getPvpStatus() == PVP_STATUS_EndSent)) {
            Singleton<PageFunction>::Get()->gotoFunction(PAGE_PVP_ROOM_BACK);
        }
        return false;
    }
    if (code == notEnoughEnergy) Singleton<SyncControl>::Get()->sendSyncPlayerInfoRqst();
    return failSearch();
}

// ---- who plays what

int PvpControl::getPvpType() const {
    return static_cast<int>(mStart->type());
}

eCampType PvpControl::getCampTypeByUid(int uin) const {
    const auto* entry = findCamp(*mStart, [uin](const auto& camp) { return camp.uin() == uin; });
    if (entry) return static_cast<eCampType>(entry->point());
    log("[error]PvpControl::getMyCampType camp data error!");
    return ECAMP_TYPE_None;
}

eCampType PvpControl::getMyCampType() const {
    const eCampType camp = getCampTypeByUid(ownUin());
    return camp == ECAMP_TYPE_None ? ECAMP_TYPE_Neutral : camp;
}

int PvpControl::getWinUidByCamp(eCampType camp) const {
    const auto* entry = findCamp(*mStart, camp);
    return entry ? static_cast<int>(entry->uin()) : nobodyHasCamp;
}

bool PvpControl::checkIsAI(eCampType camp) const {
    const auto* entry = findCamp(*mStart, camp);
    return entry && entry->uin() <= 0;
}

int PvpControl::getPvpPlayerIconId(eCampType camp) const {
    if (const auto* entry = findCamp(*mStart, camp)) return static_cast<int>(entry->icon());
    log("[error]PvpControl::getPvpPlayerIconId camp data error!");
    return 0;
}

std::string PvpControl::getPvpPlayerName(eCampType camp) const {
    if (const auto* entry = findCamp(*mStart, camp)) return FriendSystem::GetPlainName(entry->name());
    log("[error]PvpControl::getPvpPlayerIconId camp data error!");
    return "error";
}

int PvpControl::getKillPeople(int uin) const {
    const Camp* const camp = battle().getTargetCamp(getCampTypeByUid(uin));
    if (camp) return camp->getKillPeople();
    log("[erro] PvpControl::getKillPeople  dont fint camp uin = %d", uin);
    return 0;
}

int PvpControl::getProductPeople(int uin) const {
    const Camp* const camp = battle().getTargetCamp(getCampTypeByUid(uin));
    if (camp) return camp->getProductPeople();
    log("[erro] PvpControl::getKillPeople  dont fint camp uin = %d", uin);
    return 0;
}
