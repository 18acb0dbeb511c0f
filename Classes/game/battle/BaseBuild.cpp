/*
 * Keeps one building's soldiers, level, owner and kind, and advances it by named countdowns that
 * update() polls. An upgrade, exchange or shot runs on such a countdown; once it is over, the
 * matching step removes or restarts it and raises the level or posts a message. Soldiers change
 * through setOwnPeople() and table rows through setAttrId(), which also keep the holding camp's
 * totals in step. In a match the s2c methods overwrite this state with the host's, while
 * noteChange() and isAheadOfSnapshot() tell whether a snapshot may be older than a local change.
 */
#include "game/battle/BaseBuild.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Log.h"
#include "game/ai/PolicyManager.h"
#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/app/splitStr.h"
#include "game/basic/SoundManager.h"
#include "game/basic/TimeCalculator.h"
#include "game/basic/postMessage.h"
#include "game/battle/Barracks.h"
#include "game/battle/BattleControl.h"
#include "game/battle/BuffManager.h"
#include "game/battle/Camp.h"
#include "game/battle/CreepsBuild.h"
#include "game/battle/Institute.h"
#include "game/battle/MapObject.h"
#include "game/battle/MoraleManager.h"
#include "game/battle/Turret.h"
#include "game/guide/GuideManager.h"
#include "game/pvp/PvpControl.h"
#include "game/table/TableManager.h"
#include "game/ui/BuildView.h"

namespace {

constexpr float mostPeople = 1000000;
constexpr int lastLevel = 5;
constexpr int patience = 3;  // with snapshots of the host that say something else
constexpr float battleTipSeconds = 2, fightSoundSeconds = 1;
constexpr engine::Size sizeWithoutView = {60, 66};

bool isExchangeable(eBulidType type) {
    // Relies on the order of the enum: the kinds that can be exchanged for one another must stay
    // between these two.
    return type >= EBUILD_TYPE_Barracks && type <= EBUILD_TYPE_Institute;
}

std::unique_ptr<BaseBuild> makeBuild(eBulidType type) {
    switch (type) {
        case EBUILD_TYPE_Barracks:
            return std::make_unique<Barracks>();
        case EBUILD_TYPE_Turret:
            return std::make_unique<Turret>();
        case EBUILD_TYPE_Institute:
            return std::make_unique<Institute>();
        case EBUILD_TYPE_Creeps:
            return std::make_unique<CreepsBuild>();
        default:
            return nullptr;
    }
}

int attrIdOf(eBulidType type, unsigned level) {
    // The kind makes the thousands and the level the last digit: a kind numbered 2 at level 3 has
    // row 2003. An institute has one row for its levels, ending in 0. init() reads the level back
    // with % 10, so a level must stay below 10.
    return type * 1000 + (type == EBUILD_TYPE_Institute ? 0 : static_cast<int>(level));
}

float percentLeft(float seconds, float total) {
    // Whole percent, cut and not rounded: 1 of 3 seconds gives 33. A total of zero or less gives 0
    // instead of a division by zero.
    return total > 0 ? std::trunc(std::clamp(seconds / total * 100, 0.0f, 100.0f)) : 0;
}

}  // namespace

std::unique_ptr<BaseBuild> BaseBuild::createBuild(const BuildInfo& info, bool noInit) {
    std::unique_ptr<BaseBuild> build = makeBuild(info.type);
    if (!build) return nullptr;
    build->setKey(info.insId);
    build->setBuildInfo(info);
    if (const BuildIns* row = tables().getBuildIns(info.insId)) {
        // Matters when init() is left out; otherwise init() sets the level again from the row id
        // in the info.
        build->setLevel(row->attrId % 10);
    }
    if (!noInit) {
        build->initView();
        build->init();
    }
    return build;
}

std::unique_ptr<BaseBuild> BaseBuild::copyWithType(eBulidType type) {
    // Null if either the present or the wanted kind cannot be exchanged; this building is then
    // untouched.
    if (!isExchangeable(type) || !isExchangeable(getBuildType())) return nullptr;
    BuildInfo info = buildInfo;
    info.type = type;
    info.attrId = attrIdOf(type, 1);
    std::unique_ptr<BaseBuild> copy = createBuild(info, true);
    // Must come before init() of the copy: a countdown that init() starts under a shared name
    // would be removed again.
    cleanTimeCalcultor();  // both have the same keys
    copy->init();

    copy->buildView = buildView;
    // These follow init(), which has just set the soldiers to the starting number and taken the
    // level from the row id. For an institute that id ends in 0, so the level has to be put to 1
    // here.
    copy->level = 1;
    copy->curentAni = curentAni;
    // The copy has no holder yet, so this changes no camp's total.
    copy->setOwnPeople(ownPeople);
    copy->aiStateList = aiStateList;
    copy->dirty = dirty;
    // The sound is handed over. With its id left here, the destructor of the old building would
    // stop it for the new one.
    copy->fightSoundId = std::exchange(fightSoundId, 0);
    copy->fightSoundTime = fightSoundTime;
    copy->visible = visible;
    copy->enable = enable;
    return copy;
}

BaseBuild::BaseBuild() = default;

BaseBuild::~BaseBuild() {
    stopFightSound();
}

void BaseBuild::setKey(unsigned key) {
    keyId = key;
    keyString = std::to_string(key);
    // The names depend on the key alone, so two objects with the same key share their countdowns.
    timers = {"upgrade_" + keyString, "change_" + keyString, "attact_" + keyString, "battleTip_" + keyString,
              "product_" + keyString};
}

void BaseBuild::init() {
    setOwnPeople(static_cast<float>(buildInfo.people));
    level = buildInfo.attrId % 10;
    baseCamp = buildInfo.camp;
    resolveAIState();
    tarFormationIdList.clear();
    comeInFormationIds.clear();
    actionStatu = ActionStatus::create(baseCamp, static_cast<int>(keyId));
}

void BaseBuild::initView() {
    buildView = BuildView::createView(getCamp(), static_cast<int>(keyId), getBuildType());
}

void BaseBuild::setBuildView(BuildView* view) {
    buildView = view;
}

void BaseBuild::setBuildInfo(BuildInfo info) {
    buildInfo = info;
    setAttrId(info.attrId);
}

void BaseBuild::setAttrId(int id) {
    // The old limit has to be read before the row is replaced, because the camp's total moves by
    // the difference: from 20 to 30 it gains 10. A missing row counts as a limit of 0.
    const int before = getMaxProduct();
    buildInfo.attrId = id;
    attr = tables().getBuildAttr(id);
    if (holder) holder->content += getMaxProduct() - before;
}

void BaseBuild::renewAttrId() {
    setAttrId(attrIdOf(getBuildType(), level));
}

engine::Vec2 BaseBuild::getPosition() const {
    return buildInfo.mapObject ? buildInfo.mapObject->getPosition() : engine::Vec2{};
}

engine::Rect BaseBuild::boundingBox() const {
    const engine::Size size = buildView ? buildView->getBuildSize() : sizeWithoutView;
    // The position is the middle of the building: without a view the box starts 30 to the left of
    // it and 33 below it on the axes' scale.
    return {getPosition() - engine::Vec2{size.width, size.height} / 2, size};
}

void BaseBuild::setOwnPeople(float people) {
    // Soldiers are kept as a fraction, but the camp counts whole ones. Going from 10.6 to 9.2
    // takes 1 from its total, not 1.4. Writing ownPeople directly would let the two drift apart.
    const int before = getOwnPeople();
    ownPeople = std::clamp(people, 0.0f, mostPeople);
    if (holder) holder->people += getOwnPeople() - before;
    setDirtyTag(EBUILD_DIRTY_People);
}

void BaseBuild::addMinusOwnPeople(float change) {
    setOwnPeople(ownPeople + change);
    // Marks the change as a local one for isAheadOfSnapshot(). Breeding and the host's own numbers
    // go through setOwnPeople() alone and leave no such mark.
    noteChange();
}

int BaseBuild::requestPeople(int wanted) {
    if (wanted <= 0) return 0;
    // Whole soldiers only, and no more than there are: asking 7.5 for 10 gives 7 and leaves 0.5
    // behind. Callers must go by the returned number.
    const int taken = std::min(wanted, getOwnPeople());
    addMinusOwnPeople(static_cast<float>(-taken));
    return taken;
}

int BaseBuild::getMaxProduct() const {
    return attr ? static_cast<int>(countOf(static_cast<float>(attr->maxProduct))) : 0;
}

int BaseBuild::getMaxHold() const {
    return attr ? static_cast<int>(attr->maxHold) : 0;
}

unsigned BaseBuild::countOf(float people) {
    return static_cast<unsigned>(std::clamp(people, 0.0f, mostPeople));
}

int BaseBuild::getAttack(const Camp& attacker) {
    const auto* bonus = tables().getInsistuteAddAttr(attacker.getInstituteNum());
    return 100 + (bonus ? bonus->attackAdd : 0);
}

// One attacker more than it takes still leaves the building to its owner, and empty.
BaseBuild::FightResult BaseBuild::fight(int attackers, float defenders, float attack, float defence) {
    // Without attackers or attack power the building holds and nobody is killed; this also keeps a
    // zero strength out of the division below.
    if (attackers <= 0 || !(attack > 0)) return {};
    const float strength = attack / std::max(defence, 1.0f);
    // Strength is how many defenders one attacker is worth. With attack 150 against defence 100 it
    // is 1.5, so 30 defenders cost 20 attackers: 35 take the building with 15 left. With 21 only 1
    // would be left, so it holds, and the 31.5 killed empty it.
    const float survivors = static_cast<float>(attackers) - std::ceil(defenders / strength);
    if (survivors > 1) return {.falls = true, .survivors = static_cast<int>(survivors)};
    return {.killed = static_cast<float>(attackers) * strength};
}

bool BaseBuild::doFight(eCampType attacker, int attackers) {
    Camp* attacking = battle().getTargetCamp(attacker);
    Camp* defending = battle().getTargetCamp(getCamp());
    // Both camps are needed for their bonuses; if one is missing there is no fight and nothing
    // changes.
    if (!attacking || !defending) return false;

    const auto* bonus = tables().getInsistuteAddAttr(defending->getInstituteNum());
    const int defence = 100 + (attr ? static_cast<int>(attr->defence) : 0) + (bonus ? bonus->defenceAdd : 0);
    const BuffManager& buffs = *Singleton<BuffManager>::Get();
    const FightResult result =
        fight(attackers, ownPeople, buffs.getBuffAttack(attacker, static_cast<float>(getAttack(*attacking))),
              buffs.getBuffDefence(getCamp(), static_cast<float>(defence)));

    if (result.falls) {
        // Has to be counted before the next line puts the surviving attackers in the defenders'
        // place. The owner is still the old one here: the result tells the caller that the
        // building has fallen.
        attacking->addKillPeople(countOf(ownPeople));
        setOwnPeople(static_cast<float>(result.survivors));
        noteChange();
    } else {
        addMinusOwnPeople(-result.killed);
        attacking->addKillPeople(countOf(result.killed));
        Singleton<MoraleManager>::Get()->registMoraleMessage(getCamp(),
                                                             std::abs(static_cast<float>(attackers)),
                                                             MoraleManager::scaled, static_cast<int>(keyId));
    }
    if (actionStatu && getCamp() != ECAMP_TYPE_Neutral) actionStatu->change(attacker, getOwnPeople());
    return result.falls;
}

void BaseBuild::setLevel(unsigned value) {
    level = value;
    setDirtyTag(EBUILD_DIRTY_Level);
}

void BaseBuild::changeLevel(unsigned value) {
    if (value != level) setLevel(value);  // a new one sounds like an upgrade
    // The row must be renewed before the cycle, since a barracks reads its pace from the row; the
    // other way round it would start a countdown at the old level's pace.
    renewAttrId();
    updateProductCycle();
}

bool BaseBuild::isCurUpgrade() const {
    return countdowns().hasKey(timers.upgrade);
}

bool BaseBuild::checkCanUpgrade() {
    // The cost is compared with the exact, fractional number of soldiers, and a row without an
    // upgrade time cannot be upgraded.
    if (!attr || attr->upgradeTime <= 0 || static_cast<float>(attr->upgradeCost) > ownPeople) return false;
    const BuildIns* row = tables().getBuildIns(buildInfo.insId);
    return row && level < row->maxLevel && !isCurUpgrade();
}

void BaseBuild::doUpgrade(bool report) {
    if (!checkCanUpgrade()) return;
    const bool pvp = battle().getIsPvp();
    // An upgrade repeated from another player comes with report false, so it is not sent out
    // again. The level sent is the one before the upgrade.
    if (pvp && report) {
        PvpProxy* proxy = Singleton<PvpControl>::Get()->getPvPProxy();
        proxy->sendUpgrade(static_cast<int>(keyId), static_cast<int>(level));
    }
    if (buildView) buildView->playLevelingArmature();
    // Paid at the start, out of the soldiers. cancelUpgrade() does not give them back.
    addMinusOwnPeople(-static_cast<float>(attr->upgradeCost));
    GuideManager& guide = *Singleton<GuideManager>::Get();
    if (!pvp && getCamp() == battle().getOwnCamp() && !guide.asksForDrag()) guide.unRegistGuideMessage(false);
    if (actionStatu) actionStatu->reset();
    countdowns().createTimeCalcultor(timers.upgrade, std::trunc(attr->upgradeTime));
}

void BaseBuild::cancelUpgrade() {
    countdowns().removeTimeCalcultor(timers.upgrade);
    if (buildView) buildView->stopUpgradeAnimation();
}

void BaseBuild::doDegrade() {
    // Levels 0 and 1 stay as they are, but their row and breeding cycle are renewed all the same.
    changeLevel(level > 1 ? level - 1 : level);
}

void BaseBuild::setServerUpLevel(int value) {
    // A value out of range, such as 0 or 6, becomes -1: the upgrade is still repeated, but from
    // the level the building has here.
    serverUpLevel = value >= 1 && value <= lastLevel ? value : -1;
}

void BaseBuild::update() {
    updateBattleTip();
    // Comes before the repeated upgrade, so that one which ends in this update makes room for the
    // one that is waiting.
    updateUpgrade();
    repeatServerUpgrade();
    updateChange();
    updateShot();
    product();
    updateMood();
}

void BaseBuild::updateBattleTip() {
    if (!enableBattleTip && countdowns().getTimeLeft(timers.battleTip) == 0) enableBattleTip = true;
}

void BaseBuild::updateUpgrade() {
    const float left = countdowns().getTimeLeft(timers.upgrade);
    // Exactly 0 means that the countdown has run out and a positive time that it is running; other
    // values are passed over.
    if (left == 0) {
        finishUpgrade();
    } else if (left > 0 && attr && buildView) {
        buildView->updateUpgradePrg(getCamp(), percentLeft(left, attr->upgradeTime));
    }
}

void BaseBuild::finishUpgrade() {
    // Without this the next update would find the countdown at 0 again and add another level.
    countdowns().removeTimeCalcultor(timers.upgrade);
    if (level >= 1 && level < lastLevel) {
        // The value is read before changeLevel() replaces the row: going from 2 to 3 brings the
        // morale of row 2.
        Singleton<MoraleManager>::Get()->registMoraleMessage(getCamp(), getUpgradeBuildMoraleValue(),
                                                             MoraleManager::plain, static_cast<int>(keyId));
        showBattleTip(false);
        changeLevel(level + 1);
    }
    if (!buildView) return;
    buildView->updateUpgradePrg(getCamp(), 0);
    buildView->playLeveledArmature();
}

void BaseBuild::repeatServerUpgrade() {
    // While an upgrade runs here the order is kept and tried again at the next update.
    if (serverUpLevel == 0 || isCurUpgrade()) return;
    if (getBuildType() == EBUILD_TYPE_Institute || getBuildType() == EBUILD_TYPE_Creeps) return;
    // First the level that the sender started from, then the upgrade: an order with 2 sets level 2
    // and starts the way to 3.
    if (serverUpLevel > 0) s2cLevel(serverUpLevel);
    doUpgrade(false);
    // Cleared even if doUpgrade() refused, for example for want of soldiers, so an order is tried
    // once.
    serverUpLevel = 0;
}

void BaseBuild::updateChange() {
    const float left = countdowns().getTimeLeft(timers.change);
    if (left == 0) {
        countdowns().removeTimeCalcultor(timers.change);
        // The exchange is not made here but when the message is handled, because it replaces this
        // very object, whose update() is still running.
        if (changeType != getBuildType()) postMessage(MSG_BUILD_CHANGE_OK, keyId, changeType);
    } else if (left > 0 && buildView) {
        buildView->setExchangeProgress(static_cast<int>(percentLeft(left, changeSeconds)));
    }
}

float BaseBuild::getShotInterval() const {
    if (!attr || attr->attackSpeed <= 0) return 0;
    const float speed = Singleton<BuffManager>::Get()->getBuffAttackSpeed(getCamp(), attr->attackSpeed);
    // The speed is in shots per second: 2 gives an interval of 0.5 seconds. If the buffs leave
    // nothing above zero, the row's own speed is used.
    return 1 / (speed > 0 ? speed : attr->attackSpeed);
}

// At a level that never shoots the countdown waits for one that does.
void BaseBuild::updateShot() {
    if (getBuildType() != EBUILD_TYPE_Turret || countdowns().getTimeLeft(timers.attact) != 0) return;
    const float interval = getShotInterval();
    if (interval <= 0) return;
    postMessage(MSG_BUILD_ATTACT, keyId);
    countdowns().createTimeCalcultor(timers.attact, interval);
}

void BaseBuild::updateMood() {
    if (getBuildType() != EBUILD_TYPE_Barracks || !actionStatu) return;
    actionStatu->update(getOwnPeople(), getCamp());
    showMood();
}

void BaseBuild::showMood() {
    if (!buildView || !actionStatu) return;
    switch (actionStatu->getCurStatus()) {
        case EACTION_STATUS_Loss:
            buildView->playAni(EBUILD_ANI_Loss);
            break;
        case EACTION_STATUS_HeavyLoss:
            buildView->playAni(EBUILD_ANI_HeavyLoss);
            break;
        case EACTION_STATUS_Calm:
            // The standing animation is started once per request and the request is then taken
            // back, so it does not start anew with each update.
            if (!actionStatu->play()) break;
            buildView->playAni(EBUILD_ANI_Stand);
            actionStatu->resetPlay();
            break;
        default:
            break;
    }
}

void BaseBuild::updateUI() {
    // Without a view the marks are kept, so a view that comes later still gets them.
    if (!buildView || !getIsDirty()) return;
    buildView->updateUI();
    clearDirtyTag();
}

void BaseBuild::startFightSound() {
    // A call while it sounds does not prolong it: the time runs from the start, and a fight that
    // goes on starts it again afterwards.
    if (fightSoundId) return;
    fightSoundId = Singleton<SoundManager>::Get()->playMusicEffect(EFFECT_FIGHT, true);
    fightSoundTime = 0;
}

void BaseBuild::stopFightSound() {
    // The id is zeroed along with the stop, so a second call does nothing.
    if (fightSoundId) Singleton<SoundManager>::Get()->stopMusicEffect(std::exchange(fightSoundId, 0));
}

void BaseBuild::updateTime(float seconds) {
    fightSoundTime += seconds;
    if (fightSoundTime > fightSoundSeconds) stopFightSound();
}

void BaseBuild::showBattleTip(bool captured) {
    if (!enableBattleTip || getCamp() != battle().getOwnCamp()) return;
    const bool turret = getBuildType() == EBUILD_TYPE_Turret;
    if (captured || turret || getBuildType() == EBUILD_TYPE_Barracks) {
        const engine::Vec2 place = buildView ? buildView->position() : boundingBox().origin;
        // Barracks give 0 when upgraded and 2 when captured; the kind that follows them in the
        // enum gives 1 and 3.
        const int tip = getBuildType() - EBUILD_TYPE_Barracks + (captured ? 2 : 0);
        postMessage(MSG_BATTLE_TIPS, tip, place.x, place.y + (turret ? 80 : 30));
    } else {
        postMessage(MSG_BATTLE_TIPS);
    }
    // Shut until updateBattleTip() finds the countdown over; tips that come up in between are
    // dropped, not queued.
    enableBattleTip = false;
    countdowns().createTimeCalcultor(timers.battleTip, battleTipSeconds);
}

void BaseBuild::resolveAIState() {
    const BuildIns* row = tables().getBuildIns(buildInfo.insId);
    if (!row) return;
    const std::vector<int> rules = splitStrToInt(row->aiList, "+");
    // A 0 ends the list: "3+5+0+7" leaves 3 and 5.
    aiStateList.assign(rules.begin(), std::find(rules.begin(), rules.end(), 0));
}

void BaseBuild::doAIState() {
    if (checkAttacking()) return;
    for (const int id : aiStateList) {
        // The order of the list is its priority: the first rule that reports success ends the
        // turn.
        if (Singleton<PolicyManager>::Get()->doBuildAIState(this, id)) return;
    }
}

bool BaseBuild::checkAttacking() const {
    const Camp* camp = battle().getTargetCamp(getCamp());
    if (!camp) return false;
    return std::any_of(camp->getFormationList().begin(), camp->getFormationList().end(), [this](auto& entry) {
        return entry.second->getSrcBuildUid() == static_cast<int>(keyId);
    });
}

bool BaseBuild::checkCurBeAttack() const {
    return battle().checkBuildBeAttack(static_cast<int>(keyId), getCamp());
}

void BaseBuild::setCurentAni(eBuildAni ani) {
    curentAni = ani;
    setDirtyTag(EBUILD_DIRTY_Ani);
}

bool BaseBuild::startChange(float seconds) {
    if (countdowns().hasKey(timers.change)) return false;
    countdowns().createTimeCalcultor(timers.change, seconds);
    // Kept as the whole against which updateChange() works out the percentage. The wanted kind is
    // set separately with setChangeType().
    changeSeconds = seconds;
    return true;
}

void BaseBuild::cancelChange() {
    countdowns().removeTimeCalcultor(timers.change);
    changeType = EBUILD_TYPE_None;
}

void BaseBuild::cleanTimeCalcultor() {
    // The countdowns for breeding and for the battle tip are left running.
    for (const std::string& timer : {timers.upgrade, timers.change, timers.attact}) {
        countdowns().removeTimeCalcultor(timer);
    }
}

void BaseBuild::setVisible(bool show) {
    visible = show;
    if (buildView) buildView->setHide(show);
    if (buildInfo.mapObject) buildInfo.mapObject->setVisible(show);
}

void BaseBuild::removeComeInFormationId(int id) {
    if (comeInFormationIds.erase(id) == 0) engine::log("[trace]BaseBuild:: no this id = %d comein", id);
}

float BaseBuild::getUpgradeBuildMoraleValue() const {
    return attr ? attr->upgradeMorale : 0;
}

float BaseBuild::getOccupyBuildMoraleValue() const {
    return attr ? attr->occupyMorale : 0;
}

float BaseBuild::getLostBuildMoraleValue() const {
    return attr ? attr->lostMorale : 0;
}

// A level that the upgrade running here would bring has come without it.
void BaseBuild::s2cLevel(int value) {
    if (value < 1 || value > lastLevel || value == static_cast<int>(level)) return;
    // Left running, the upgrade would add one more level on top of the host's.
    cancelUpgrade();
    changeLevel(value);
}

void BaseBuild::s2cCamp(eCampType camp) {
    if (camp == getCamp()) return;
    // Changes what the building says of its owner; the holder and its totals are not touched here.
    // Upgrade and exchange end with the old owner.
    buildInfo.camp = camp;
    if (camp != ECAMP_TYPE_Creeps) buildInfo.express = static_cast<eExpressType>(camp);
    cancelUpgrade();
    cancelChange();
    setDirtyTag(EBUILD_DIRTY_Camp);
}

void BaseBuild::s2cNum(int people) {
    // The fraction counts as a difference: 12.5 here against 12 from the host is set to 12. Equal
    // numbers are skipped, so the view is not marked for nothing.
    if (static_cast<float>(people) != ownPeople) setOwnPeople(static_cast<float>(people));
}

void BaseBuild::s2cFormationList(const std::set<int>& ids) {
    // The new list is the host's word, so the counts gathered against the old one no longer hold.
    diffList.clear();
    tarFormationIdList = ids;
}

void BaseBuild::noteChange() {
    changeTime = countdowns().getCurTime();
}

// His snapshot may be from before he could hear of the change. Where something changes all the time, the
// fourth one counts.
bool BaseBuild::isAheadOfSnapshot() {
    constexpr double slowLine = 1;  // seconds, there and back
    const bool isRecent = std::abs(countdowns().getCurTime() - changeTime) < slowLine;
    const bool isAhead = isRecent && missedSnapshots < patience;
    // Within a second of a change the count goes to 1, 2 and 3 while the snapshots are held to be
    // old; the fourth finds 3, is let through and starts the count at 0. Asking twice for one
    // snapshot would use up the patience too early.
    missedSnapshots = isAhead ? missedSnapshots + 1 : 0;
    return isAhead;
}

// A formation that the host goes on naming has ended here without our knowing.
void BaseBuild::addDiffList(int formationId) {
    int& count = diffList[formationId];
    if (count < patience) {
        ++count;
        return;
    }
    // The first three calls only count; the fourth switches the entry, adding the formation if it
    // is not listed and taking it out if it is. The count then starts over.
    if (!tarFormationIdList.insert(formationId).second) tarFormationIdList.erase(formationId);
    diffList.erase(formationId);
}
