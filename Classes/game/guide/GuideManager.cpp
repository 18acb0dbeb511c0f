/*
 * Turns reported situations into steps that are shown one at a time. registGuideMessage looks up
 * the first table row that fits and queues a trigger; update takes the front trigger, and doGuide
 * builds one layer for all rows of that step. The trigger stays at the front while its step is
 * shown. setCurGuideFinish marks the rows as done, saves them and tells the server, then either
 * goes on to the next step under the same trigger or frees the queue. The marks live in the
 * table's own rows, where the lookups read them.
 */
#include "game/guide/GuideManager.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/stage/Stage.h"
#include "game/app/GamePrecedure.h"
#include "game/app/Singleton.h"
#include "game/basic/MessageManager.h"
#include "game/basic/ScreenMessages.h"
#include "game/basic/postMessage.h"
#include "game/guide/ClickGuideLayer.h"
#include "game/guide/DescGuideLayer.h"
#include "game/guide/DragGuideLayer.h"
#include "game/guide/FocusGuideLayer.h"
#include "game/table/TableManager.h"
#include "game/ui/PropsControl.h"
#include "game/user/UserObj.h"

namespace {

constexpr int guideOfProps = 17;

// Which steps belong to a situation, and how their row must fit what was reported.
struct GuideLocation {
    enum Gate { any, same, sameOrRowOpen, sameOrTriggerOpen };  // open: 0, for all levels

    eGuideSituation firstGuide;  // the number of the situation
    int lastGuide;
    Gate gate;
    bool sameLevel = false;
};

// Both ends are inclusive: step 349 still belongs to the hub, 350 to the level map.
constexpr GuideLocation guideLocations[] = {
    {SITUATION_BATTLE, 99, GuideLocation::same},
    {SITUATION_COUNTDOWN, 149, GuideLocation::sameOrTriggerOpen, true},
    {SITUATION_SPARE, 199, GuideLocation::any},
    {SITUATION_CREEPS, 299, GuideLocation::same},
    {SITUATION_HUB, 349, GuideLocation::sameOrRowOpen},
    {SITUATION_LEVEL_MAP, 399, GuideLocation::sameOrRowOpen},
    {SITUATION_VICTORY, 449, GuideLocation::sameOrRowOpen},
    {SITUATION_SIGN_IN, 499, GuideLocation::any},
    {SITUATION_LOBBY, 549, GuideLocation::any},
    {SITUATION_LEVEL_DIALOG, 599, GuideLocation::same},
    {SITUATION_OWNER_CHANGED, 649, GuideLocation::same, true},
    {SITUATION_BATTLE_TIP, INT_MAX, GuideLocation::same, true},
};

// For the countdown, which is number 100, row 120 with gate 5 fits a trigger with gate 5 or 0, but
// only if their levels are equal. For the hub it is the row's gate that may be 0.
bool fits(const GuideData& row, const GuideAchiveCondition& trigger) {
    const auto location =
        std::ranges::find(guideLocations, trigger.guideLocation, &GuideLocation::firstGuide);
    if (location == std::end(guideLocations) || row.getGuideID() < location->firstGuide ||
        row.getGuideID() > location->lastGuide) {
        return false;
    }
    if (location->sameLevel && row.getLevel() != trigger.levelId) return false;
    return location->gate == GuideLocation::any || row.getGateID() == trigger.gateId ||
           (location->gate == GuideLocation::sameOrRowOpen && row.getGateID() == 0) ||
           (location->gate == GuideLocation::sameOrTriggerOpen && trigger.gateId == 0);
}

// It points at the prop bar.
bool waitsForProp(int guideId) {
    // While no prop is selected the step is passed over and not queued, so its situation has to be
    // reported again later.
    return guideId == guideOfProps && Singleton<PropsControl>::Get()->getSelectPropNum() == 0;
}

engine::Ptr<BaseGuideLayer> createLayer(const GuideData& row) {
    switch (row.getGuideMode()) {
        case GUIDE_CLICK:
            return engine::make<ClickGuideLayer>();
        case GUIDE_DRAG:
            return engine::make<DragGuideLayer>();
        case GUIDE_FOCUS:
            return engine::make<FocusGuideLayer>();
        case GUIDE_DESCRIPTION:
            // For a description the drag node's id is no node to drag to, but the tag of the panel
            // to show.
            return engine::make<DescGuideLayer>(row.getDragNodeID());
        default:
            return nullptr;
    }
}

}  // namespace

GuideManager::GuideManager() {
    Singleton<MessageManager>::Get()->regisiterMessageHandler(MSG_GUIDE_DATA, this);
}

// ---- the player's progress

// Also when a record from the server replaces the player's own. What it calls done can't end any more, so a
// step that is shown goes first, and may be shown again.
void GuideManager::initGuideData() {
    removeLayer();
    mTriggers.clear();
    mCurGuideID = 0;
    mRunning = mGuideLock = false;
    mGuides = Singleton<TableManager>::Get()->getGuideDataVec();
    const UserObj& player = *Singleton<UserObj>::Get();
    for (GuideData* row : mGuides) row->setIsFinish(player.getGuideFinish(row->getGuideID()));
}

void GuideManager::saveGuideData() const {
    for (const GuideData* row : mGuides) {
        if (row->getIsFinish()) Singleton<UserObj>::Get()->setGuideFinish(row->getGuideID());
    }
}

bool GuideManager::checkGuideFinish(int guideId) const {
    // Several rows can share a number, and the first one speaks for them all. A predecessor that
    // no row has counts as done, so it holds nothing back.
    const auto row = std::ranges::find(mGuides, guideId, &GuideData::getGuideID);
    return row == mGuides.end() || (*row)->getIsFinish();
}

bool GuideManager::knowsProps() const {
    return checkGuideFinish(guideOfProps) ||
           Singleton<UserObj>::Get()->getMaxOpenCheckPoint() >= levelOfPropGuide;
}

// ---- situations

void GuideManager::registGuideMessage(int gate, int level, eGuideSituation location, engine::Node* parent,
                                      engine::Node* scene) {
    GuideAchiveCondition trigger = {gate, level, location, parent, scene};
    const GuideData* const row = searchGuideData(trigger);
    if (!row) return;
    engine::log("[trace]###GuideManager::registGuideMessage");
    trigger.guideId = row->getGuideID();
    mGuideLock = true;
    mTriggers.push_back(std::move(trigger));
}

// The first match in table order wins. The current number is skipped, so a situation that is
// reported again while its step is shown, or just after it, doesn't queue that step anew.
const GuideData* GuideManager::searchGuideData(const GuideAchiveCondition& trigger) const {
    const auto row = std::ranges::find_if(mGuides, [&](const GuideData* each) {
        return fits(*each, trigger) && each->getGuideID() != mCurGuideID &&
               !waitsForProp(each->getGuideID()) && !checkGuideFinish(each->getGuideID()) &&
               checkGuideFinish(each->getPreGuideID());
    });
    return row == mGuides.end() ? nullptr : *row;
}

// ---- showing

void GuideManager::update(float seconds) {
    // Each pass either starts a step, which sets mRunning, or shortens the queue, so the loop
    // ends. Triggers that went stale while waiting are thrown away here.
    while (!mRunning && !mTriggers.empty()) {
        const GuideAchiveCondition trigger = mTriggers.front();
        if (isShowable(trigger, trigger.guideId)) {
            doGuide(trigger, trigger.guideId);
        } else {
            mTriggers.pop_front();
        }
    }
    if (mLayer && !mLayer->parent()) dropGuide();  // it has left with its page
    if (mLayer) mLayer->update(seconds);
    if (!mLayer || !mLayer->isVisible()) mGuideLock = false;  // nothing there that a touch could unlock
}

// A step that is done, or comes after one that isn't, could not end. And its page may have been left since it
// was reported: pages are kept, so it would point at nothing over another one.
bool GuideManager::isShowable(const GuideAchiveCondition& trigger, int guideId) const {
    const engine::Node* const scene = engine::Stage::get().scene();
    const bool canEnd = std::ranges::any_of(mGuides, [&](const GuideData* row) {
        return row->getGuideID() == guideId && !row->getIsFinish() && checkGuideFinish(row->getPreGuideID());
    });
    return canEnd && isBelow(trigger.parentNode, scene) && isBelow(trigger.sceneNode, scene);
}

bool GuideManager::asksForDrag() const {
    return dynamic_cast<const DragGuideLayer*>(mLayer.get()) != nullptr;
}

// The number is passed apart from the trigger because a chained step runs under the trigger of the
// one before it, whose guideId is another.
void GuideManager::doGuide(const GuideAchiveCondition& trigger, int guideId) {
    mCurGuideID = guideId;
    mRunning = true;
    std::vector<GuideData*> rows;
    std::ranges::copy_if(mGuides, std::back_inserter(rows),
                         [guideId](const GuideData* row) { return row->getGuideID() == guideId; });
    // The first row's mode picks the layer for all rows of the step.
    mLayer = rows.empty() ? nullptr : createLayer(*rows.front());
    if (mLayer) mLayer->initGuideInfo(std::move(rows), trigger.sceneNode, trigger.parentNode);
}

// ---- the end of a step

void GuideManager::onReceiveMassage(GameMessage* message) {
    const auto* signal = dynamic_cast<MessageGuideData*>(message);
    if (signal && signal->getState() == 1) setCurGuideFinish(false);
}

// Force: also what is done already.
void GuideManager::setCurGuideFinish(bool force) {
    const GuideData* last = nullptr;
    for (GuideData* row : mGuides) {
        if (row->getGuideID() != mCurGuideID || (row->getIsFinish() && !force) ||
            !checkGuideFinish(row->getPreGuideID())) {
            continue;
        }
        // A step that holds the battle is done only in its own level. Elsewhere it goes, and comes again.
        const int gate = row->getGateID();
        const bool holds = row->getExtraParam5() != 0;
        // With gate 0 such a step can end anywhere; with gate 7 only while the current map's id is
        // 7.
        const bool isElsewhere =
            holds && gate != 0 && gate != Singleton<GamePrecedure>::Get()->getCurMapInfo()->mapDataId;
        if (!holds || isElsewhere) {
            removeLayer();
            mGuideLock = false;
        }
        if (isElsewhere) break;
        row->setIsFinish(true);
        last = row;
    }
    // Nothing was newly marked, as on a second report without force, so nothing is saved or sent.
    if (!last) return;
    // A row that doesn't hold the battle has already taken the layer away in the loop, so only a
    // step that holds it gets this call.
    if (mLayer) mLayer->onGuideCallback();
    saveGuideData();
    mProxy.sendFinishGuideID(last->getNodeID());

    // The next step needs no report of its own: the front trigger stays and lends it its nodes,
    // provided they are still in the scene.
    if (!mTriggers.empty() && last->getNextGuideID() != 0 &&
        isShowable(mTriggers.front(), last->getNextGuideID())) {
        return doGuide(GuideAchiveCondition(mTriggers.front()), last->getNextGuideID());
    }
    mRunning = mGuideLock = false;
    mLayer = nullptr;
    if (!mTriggers.empty()) mTriggers.pop_front();
    postMessage(MSG_GUIDE_STEP_OVER, 0);
}

void GuideManager::dropGuide() {
    removeLayer();
    // A layer exists only while its trigger is at the front, so the queue isn't empty here.
    mTriggers.pop_front();
    // With the number cleared, searchGuideData can find this step again; otherwise it would skip
    // it.
    mCurGuideID = 0;
    mRunning = mGuideLock = false;
}

void GuideManager::removeLayer() {
    if (mLayer) mLayer->removeFromParent();
    mLayer = nullptr;
}
