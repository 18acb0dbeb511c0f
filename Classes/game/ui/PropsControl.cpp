/*
 * Takes a prop from the player's choice to its cooldown. setProp() records the choice and, once
 * the game is entered, prePropEvet() applies it at once or marks the buildings it fits. doProp()
 * turns the touched point into a target and passes it to the method for that kind, which notes the
 * effect and posts a notice to the battle. setCdTime() then spends the prop and starts the wait.
 * The steps share propId, pending and useCamp, so useCamp must name the sender before doProp()
 * runs with fromEcho.
 */
#include "game/ui/PropsControl.h"

#include <algorithm>
#include <array>

#include "engine/stage/Actions.h"
#include "game/app/GamePrecedure.h"
#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/basic/BattleMessages.h"
#include "game/basic/MessageManager.h"
#include "game/basic/TimeCalculator.h"
#include "game/basic/postMessage.h"
#include "game/battle/BaseBuild.h"
#include "game/battle/BattleControl.h"
#include "game/guide/GuideManager.h"
#include "game/pvp/PvpControl.h"
#include "game/table/TableManager.h"
#include "game/ui/BuildView.h"
#include "game/user/UserObj.h"

// Choosing, aiming, applying and cooling down. The bar and the talk with the server have files of their own:
// PropsControlBar.cpp and PropsControlRequests.cpp.

namespace {

constexpr int textNothingFits = 414;
constexpr int operationUse = 2;
constexpr float pulseSize = 1.1f, pulseSeconds = 1;

// One countdown name per kind, not per prop: type 4 gives "cdTime4" for each prop of that type.
// The names are built once and returned by reference, and a type out of range is clamped to the
// nearest end instead of reading past the array.
const std::string& timerOf(int type) {
    static const auto names = [] {
        std::array<std::string, EPROP_TYPE_None + 1> all;
        for (size_t i = 0; i < all.size(); ++i) all[i] = "cdTime" + std::to_string(i);
        return all;
    }();
    return names[std::clamp<int>(type, 0, EPROP_TYPE_None)];
}

// The kind of building that an exchange prop makes; none for all other props.
eBulidType buildingOf(int propType) {
    switch (propType) {
        case EPROP_TYPE_ToBarracks:
            return EBUILD_TYPE_Barracks;
        case EPROP_TYPE_ToInstitute:
            return EBUILD_TYPE_Institute;
        case EPROP_TYPE_ToTurret:
            return EBUILD_TYPE_Turret;
        default:
            return EBUILD_TYPE_None;
    }
}

// An action stopped midway leaves the text at some size between 1 and 1.1, hence the reset of the
// scale.
void calm(engine::Text* text) {
    text->stopActions();
    text->setScale(1);
}

// One second up to 1.1 and one second back, so a full pulse takes two seconds and ends at the size
// it began with.
engine::Ptr<engine::Action> pulse() {
    const auto grow = engine::scaleBy(pulseSeconds, pulseSize);
    return engine::sequence({grow, grow->reverse()});
}

// Calming first keeps a second call from stacking another endless pulse on a text that is already
// enlarged.
void showPulsing(engine::Text* text, const std::string& content) {
    calm(text);
    text->run(engine::repeat(pulse()));
    text->setText(content);
    text->setVisible(true);
}

void hide(engine::Text* text) {
    calm(text);
    text->setVisible(false);
}

}  // namespace

PropsControl::PropsControl() {
    // Each place gets its item here and pushPropItem() refuses null, which is why the loops over
    // items use them without a check.
    for (const ePropPos place : {EPROP_POS_1, EPROP_POS_2, EPROP_POS_3}) {
        pushPropItem(place, PropItem::create());
    }
    Singleton<MessageManager>::Get()->regisiterMessageHandler(MSG_PROP_USER_DATA, this);
}

void PropsControl::update() {
    chechCdTimeOver();
    // setProp() let this prop through, but while it is aimed its kind may start to cool or a
    // running exchange may claim the last one.
    const bool isInVain = pending && (checkIsCdTime(propId) || isSpokenFor(propId));
    if (isInVain) propEvetCancel();  // else the next tap would do nothing
}

void PropsControl::onReceiveMassage(GameMessage* message) {
    const auto* change = dynamic_cast<MessagePropUserData*>(message);
    if (!change) return;
    for (const auto& [place, item] : items) {
        // A notice with id 0 concerns all places; any other id only those that hold it.
        if (change->getPropID() == 0 || change->getPropID() == item->getPropId()) item->update(nullptr);
    }
}

// ---- choosing

ePropType PropsControl::propFor(int buildType) {
    // The reverse of buildingOf() for the three exchange kinds. Any other building type also ends
    // up as the institute kind.
    switch (buildType) {
        case EBUILD_TYPE_Barracks:
            return EPROP_TYPE_ToBarracks;
        case EBUILD_TYPE_Turret:
            return EPROP_TYPE_ToTurret;
        default:
            return EPROP_TYPE_ToInstitute;
    }
}

bool PropsControl::setProp(int id, bool fromEcho) {
    // A relayed use skips these checks, because the server has already passed it on and it has to
    // be applied here too.
    if (!fromEcho && (pending || isSpokenFor(id) || checkIsCdTime(id))) return false;
    propId = id;
    pending = true;
    // Has to come last: for time and freeze this runs doProp(), which reads propId and clears
    // pending before setProp() returns true.
    if (!fromEcho && Singleton<GamePrecedure>::Get()->getEnterGame()) prePropEvet();
    return true;
}

ePropType PropsControl::getCurPropType() const {
    const PropInfo* prop = tables().getPropInfoById(propId);
    return prop ? static_cast<ePropType>(prop->type) : EPROP_TYPE_None;
}

const PropInfo* PropsControl::getCurProp(ePropType type) const {
    const PropInfo* prop = tables().getPropInfoById(propId);
    return prop && prop->type == type ? prop : nullptr;
}

// Without a noted effect of this kind the present choice is the answer.
int PropsControl::getCurPropId(ePropType type) const {
    const auto effect = effects.find(type);
    return effect == effects.end() ? propId : effect->second.propId;
}

eCampType PropsControl::getPropUseCamp(ePropType type) const {
    const auto effect = effects.find(type);
    return effect == effects.end() ? useCamp : effect->second.camp;
}

// An exchange takes seconds and is paid for at its end.
bool PropsControl::isSpokenFor(int id) const {
    const PropInfo* prop = tables().getPropInfoById(id);
    const eBulidType made = prop ? buildingOf(prop->type) : EBUILD_TYPE_None;
    if (made == EBUILD_TYPE_None) return false;
    // Counts own buildings that are still changing into this kind; one that has already become it
    // no longer counts.
    const auto atWork = std::ranges::count_if(battle().getBuildList(), [made](const auto& entry) {
        const BaseBuild& build = *entry.second;
        return build.getCamp() == battle().getOwnCamp() && build.getBuildType() != made &&
               build.getChangeType() == made;
    });
    // With two props left and one exchange running, 1 >= 2 is false and another may start; a
    // second exchange makes it 2 >= 2 and blocks the prop. With none left, 0 >= 0 blocks it as
    // well.
    return atWork >= player().getProp(id);
}

void PropsControl::prePropEvet() {
    aimTargets.clear();
    const ePropType type = getCurPropType();
    // These two need no target, so there is nothing to aim and the empty point is never looked at.
    if (type == EPROP_TYPE_AddTime || type == EPROP_TYPE_Freeze) {
        doProp({}, false);
        return;
    }
    const eBulidType made = buildingOf(type);
    if (made != EBUILD_TYPE_None || type == EPROP_TYPE_FullPeople) {
        for (const auto& [key, build] : battle().getBuildList()) {
            // An exchange leaves out buildings that are already of the wanted type. For
            // FullPeople, made is EBUILD_TYPE_None, so own buildings of all real types fit.
            const bool fits = build->getCamp() == battle().getOwnCamp() && build->getBuildType() != made;
            if (fits) aimTargets.push_back(key);
        }
    }
    showOrHideAimEffect(true);
}

void PropsControl::showOrHideAimEffect(bool show) {
    const PropInfo* prop = tables().getPropInfoById(propId);
    // An opponent's relayed prop must not touch the aiming display of this player.
    if (useCamp != battle().getOwnCamp() || !prop) return;

    const BuildList& builds = battle().getBuildList();
    for (const int key : aimTargets) {
        const auto build = builds.find(key);  // it may have gone with its battle
        BuildView* view = build == builds.end() ? nullptr : build->second->getBuildView();
        if (view) show ? view->addPropAimEffect() : view->RemovePropAimEffect();
    }
    if (cancel) cancel->setVisible(show);
    if (hint && show) {
        // Only a prop that needs a target can be in vain; then the hint gets an extra text saying
        // so.
        const bool inVain = prop->needTarget == 1 && aimTargets.empty();
        showPulsing(hint, prop->useHint + (inVain ? text(textNothingFits) : ""));
    } else if (hint) {
        hide(hint);
    }
    // A title of "0" in the table stands for no title.
    if (title && prop->aimTitle != "0") show ? showPulsing(title, prop->aimTitle) : hide(title);

    if (!show) {
        updatePropItemShow();
        return;
    }
    // The bar is out of sight while aiming; updatePropItemShow() brings back the places that the
    // level opens.
    for (const auto& [place, item] : items) item->setVisible(false);
}

// propId is kept on purpose, since doProp() calls this first and then still reads the choice.
void PropsControl::propEvetCancel() {
    showOrHideAimEffect(false);
    pending = false;
}

// ---- applying

void PropsControl::doProp(engine::Vec2 point, bool fromEcho) {
    // Aiming ends before the checks, so the marks vanish even when the use is refused below.
    propEvetCancel();
    const eCampType ownCamp = battle().getOwnCamp();
    const ePropType type = getCurPropType();
    // What the server has relayed takes effect on all other devices, and so it must here.
    if (!fromEcho && (player().getProp(propId) < 1 || checkIsCdTime(propId) || isSpokenFor(propId))) return;
    // Nothing is noted or spent at this point; that happens when the relayed use arrives with
    // fromEcho.
    if (!fromEcho && battle().getIsPvp()) {
        Singleton<PvpControl>::Get()->getPvPProxy()->sendUseItem(propId, point, 0);
        return;
    }

    const bool needsBuilding =
        type != EPROP_TYPE_AddTime && type != EPROP_TYPE_Cook && type != EPROP_TYPE_Freeze;
    const BaseBuild* target = needsBuilding ? battle().getTargetBuild(point) : nullptr;
    // A touch beside all buildings costs nothing, but the prop has to be chosen again because
    // pending is already cleared.
    if (needsBuilding && !target) return;
    Singleton<GuideManager>::Get()->unRegistGuideMessage(false);

    // Key 0 goes with the kinds that have no target; their branches do not read it.
    const int key = target ? static_cast<int>(target->getKeyID()) : 0;
    switch (type) {
        case EPROP_TYPE_ToBarracks:
        case EPROP_TYPE_ToInstitute:
        case EPROP_TYPE_ToTurret:
            doExchange(key, buildingOf(type), fromEcho);
            break;
        case EPROP_TYPE_FullPeople:
            doFullPeopol(key, fromEcho ? useCamp : ownCamp);
            break;
        case EPROP_TYPE_AddTime:
            doAddTime();
            break;
        case EPROP_TYPE_Cook:
            doCookingSolider(point);
            break;
        case EPROP_TYPE_Freeze:
            doFreeze();
            break;
        case EPROP_TYPE_None:
            break;
    }
}

void PropsControl::doExchange(int buildKey, int buildType, bool fromEcho) {
    const ePropType type = propFor(buildType);
    if (!tables().getPropInfoById(propId)) return;
    const eCampType camp = fromEcho ? useCamp : battle().getOwnCamp();
    // Noted by kind before the notice goes out, so that a receiver can ask for the prop and its
    // camp even after the player has chosen another.
    keepEffect(type, camp);
    postMessage(MSG_BUILD_CHANGE, buildKey, buildType, camp);
}

void PropsControl::doFullPeopol(int buildKey, eCampType camp) {
    // Stops when the choice is of another kind or no camp is known, before anything is noted.
    if (!getCurProp(EPROP_TYPE_FullPeople) || camp == ECAMP_TYPE_None) return;
    keepEffect(EPROP_TYPE_FullPeople, camp);
    postMessage(MSG_FULL_PEOPEL, buildKey, camp);
}

// One wok can be seen at a time: whichever is still in the air strikes now. The player's own next one waits
// from the throw on, and anew from the strike, which is paid for.
void PropsControl::doCookingSolider(engine::Vec2 point) {
    const PropInfo* prop = getCurProp(EPROP_TYPE_Cook);
    if (!prop) return;
    // Copied because setCdTime() puts useCamp back to the own camp, which may happen while the
    // older wok strikes.
    const eCampType camp = useCamp;
    // The older wok has to strike before the new effect and point are stored: endCooking() would
    // erase the new effect, and the strike would land on the new point.
    if (effects.contains(EPROP_TYPE_Cook)) battle().doCallCook();
    keepEffect(EPROP_TYPE_Cook, camp);
    setTouchPos(point);
    if (camp == battle().getOwnCamp()) countdowns().createTimeCalcultor(timerOf(prop->type), prop->cdTime);
    postMessage(MSG_COOKING, point.x, point.y);
}

// Time and ice come at once: they are paid for before the battle hears of them.

void PropsControl::doAddTime() {
    const PropInfo* prop = getCurProp(EPROP_TYPE_AddTime);
    if (!prop) return;
    // Noted before setCdTime(), which may reset useCamp.
    keepEffect(EPROP_TYPE_AddTime, useCamp);
    setCdTime(tables().getPropIdByType(EPROP_TYPE_AddTime));
    postMessage(MSG_ADD_TIME, prop->effectValue);
}

void PropsControl::doFreeze() {
    if (!getCurProp(EPROP_TYPE_Freeze)) return;
    keepEffect(EPROP_TYPE_Freeze, useCamp);
    setCdTime(tables().getPropIdByType(EPROP_TYPE_Freeze));
    postMessage(MSG_FREEZE);
}

// ---- cooling down

// An exchange and the saucer take seconds, and meanwhile somebody else's prop may have been applied.
void PropsControl::setCdTime(int id, eCampType camp) {
    useCamp = camp;
    setCdTime(id);
    // Needed here too, because the other overload returns early for an opponent's prop in a match
    // and leaves useCamp as it was.
    useCamp = battle().getOwnCamp();
}

void PropsControl::setCdTime(int id) {
    const eCampType ownCamp = battle().getOwnCamp();
    if (battle().getIsPvp() && useCamp != ownCamp) return;  // an opponent's prop costs nothing here
    const PropInfo* prop = tables().getPropInfoById(id);
    if (prop) {
        countdowns().createTimeCalcultor(timerOf(prop->type), prop->cdTime);
        if (player().getProp(id) > 0) player().addProp(id, -1);
        sendUsePropRqst(id, 1);
        // Must follow addProp(), as the place reads its number anew and shows a full wait.
        updatePropItem(id);
        postMessage(MSG_PROP_USER_DATA, id);
        // The prop noted when this kind took effect, which may differ from the present choice.
        const int used = getCurPropId(static_cast<ePropType>(prop->type));
        postMessage(MSG_ITEM_OPERATION, operationUse, used, 0, 1, 0, 0);
    }
    useCamp = ownCamp;
}

// Asks for the timer of the kind, so using one prop also blocks others of the same type. An
// unknown id is never cooling.
bool PropsControl::checkIsCdTime(int id) const {
    const PropInfo* prop = tables().getPropInfoById(id);
    return prop && countdowns().getTimeLeft(timerOf(prop->type)) > 0;
}

void PropsControl::chechCdTimeOver() {
    for (const auto& [place, item] : items) {
        const PropInfo* prop = tables().getPropInfoById(item->getPropId());
        if (!prop) continue;
        const float left = countdowns().getTimeLeft(timerOf(prop->type));  // props of one kind share it
        // With 5 of 20 seconds left the place shows 25.
        item->setCdPercentage(left > 0 ? left / prop->cdTime * 100 : 0);
        if (left == 0) countdowns().removeTimeCalcultor(timerOf(prop->type));
    }
}

void PropsControl::initPropCd() {
    // Outside a match the starting wait applies only once the guide says that the player knows
    // props.
    if (!battle().getIsPvp() && !Singleton<GuideManager>::Get()->knowsProps()) return;
    // Looks at what lies in the bar now, so the places must be filled before this is called.
    for (const auto& [place, item] : items) {
        const PropInfo* prop = tables().getPropInfoById(item->getPropId());
        if (!prop || prop->cdAtStart != 1) continue;
        countdowns().createTimeCalcultor(timerOf(prop->type), prop->cdTime);
    }
}

void PropsControl::cleanCdTime() {
    for (const auto& [place, item] : items) item->setCdPercentage(0);
    // Goes before the clearing of aimTargets, which it walks through to take the marks off the
    // buildings.
    propEvetCancel();
    aimTargets.clear();
    effects.clear();
}

// Resets the state directly instead of calling propEvetCancel(), which would show the places again
// and look up buildings of the battle.
void PropsControl::clean() {
    for (const auto& [place, item] : items) item->empty();
    pending = false;
    propId = 0;
    aimTargets.clear();
    effects.clear();
    if (hint) hide(hint);
    if (title) hide(title);
    if (cancel) cancel->setVisible(false);
}

// ---- notices

void PropsControl::showNoticeText(const std::string& text) {
    if (!title) return;
    // Also drops the end of an earlier notice, which would otherwise hide this text too soon.
    calm(title);
    // One pulse of two seconds, then the title disappears. The action holds this, so the control
    // must outlive it.
    title->run(engine::sequence({pulse(), engine::call([this] { textCallBack(); })}));
    title->setText(text);
    title->setVisible(true);
}

void PropsControl::textCallBack() {
    if (title) title->setVisible(false);
}
