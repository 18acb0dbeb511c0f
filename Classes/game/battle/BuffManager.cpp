/*
 * Keeps the running buffs of the camps and turns them into modifiers for five stats. A MSG_BUFF
 * message or a direct addBuff records the buff, ends those that it replaces, and then rebuilds the
 * camp's modifiers from zero out of the buffs that are left. The getBuff functions read the
 * modifiers and not the buffs, so a change to a camp's list has no effect on them until
 * resetCampBuff and addCampBuff have run, in that order. When a countdown stands at 0, update
 * takes the buff out and adds it again, so its replace rule applies once more.
 */
#include "game/battle/BuffManager.h"

#include <algorithm>
#include <vector>

#include "engine/core/Log.h"
#include "game/app/GamePrecedure.h"
#include "game/app/HelperFunc.h"
#include "game/app/Singleton.h"
#include "game/balance/LevelFeatures.h"
#include "game/basic/ScreenMessages.h"
#include "game/basic/TimeCalculator.h"
#include "game/basic/postMessage.h"
#include "game/battle/BaseBuild.h"
#include "game/battle/BattleControl.h"
#include "game/battle/eBuffType.h"
#include "game/table/TableManager.h"

namespace {

// The id alone tells morale buffs apart: 1000 is one, 999 is not. Both removeCurBuff and
// showBuffEffect go by it.
constexpr int firstMoraleBuff = 1000;
constexpr int endOfMorale = -1;  // as the source of a buff
constexpr float leastValue = 0.0001f;

// Running entries keep this pointer, not a copy, so the rows of the table must stay in place as
// long as buffs run.
const BuffData* getRow(int buffId) {
    return Singleton<TableManager>::Get()->getBuffDataByID(buffId);
}

}  // namespace

// Not reset by clearBuff. The key is part of a timer's name, so a buff of a new battle cannot
// share a countdown with one of an earlier battle.
int BuffManager::mBuffKey = 0;

BuffManager::BuffManager() {
    Singleton<MessageManager>::Get()->regisiterMessageHandler(MSG_BUFF, this);
}

void BuffManager::onReceiveMassage(GameMessage* message) {
    const auto* buff = dynamic_cast<MessageBuff*>(message);
    if (!buff) return;
    const auto camp = static_cast<eCampType>(buff->getCampType());
    // Ending buffs does not touch the modifiers. The addBuff that follows rebuilds them, even when
    // the new id has no row, so the two calls belong together in this order.
    if (buff->getBuffSrc() == endOfMorale) removeCurBuff(camp);
    addBuff(camp, buff->getID());
    showBuffEffect(camp, buff->getID(), buff->getBuffSrc());
}

// ---- running buffs

void BuffManager::addBuff(eCampType camp, int buffId) {
    recordBuff(camp, buffId);
    resetCampBuff(camp);
    addCampBuff(camp);
}

void BuffManager::recordBuff(eCampType camp, int buffId) {
    const int key = mBuffKey++;
    const BuffData* row = getRow(buffId);
    if (!row) {
        engine::log("[error]BuffManager::recordBuff pNewData is NULL");
        return;
    }
    EntryList& list = entries[camp];
    // The rule is that of the new buff; the running ones have no say. Rule 1 ends those of its
    // type, 2 those with its id, 3 the whole list, and with another number they add up. This comes
    // before the new entry is stored, or the buff would end itself.
    endBuffs(list, [row](const BuffData& running) {
        switch (row->replaceRule) {
            case 1:
                return running.type == row->type;
            case 2:
                return running.id == row->id;
            default:
                return row->replaceRule == 3;
        }
    });

    // Camp 2, key 7 and buff 30 give "Buff_2_7_30". The key keeps two runs of the same buff apart.
    std::string timer =
        "Buff_" + std::to_string(camp) + "_" + std::to_string(key) + "_" + std::to_string(buffId);
    if (row->duration > 0) countdowns().createTimeCalcultor(timer, row->duration);
    // Keys only grow, so the end is the right place for the new entry. The timer's name is moved
    // away here, after its last use above.
    list.emplace_hint(list.end(), key, BuffEntry{row, std::move(timer)});
}

template <class Condition>
void BuffManager::endBuffs(EntryList& list, Condition condition) {
    // Entry and countdown go together. The condition sees the table row only, not the key or the
    // timer.
    std::erase_if(list, [condition](const auto& entry) {
        if (!condition(*entry.second.row)) return false;
        countdowns().removeTimeCalcultor(entry.second.timer);
        return true;
    });
}

void BuffManager::removeCurBuff(eCampType camp) {
    const auto list = entries.find(camp);
    if (list != entries.end())
        endBuffs(list->second, [](const BuffData& running) { return running.id >= firstMoraleBuff; });
}

// The buffs that begin anew get higher keys: they wait for the next frame.
void BuffManager::update(float) {
    const int firstNewKey = mBuffKey;
    for (auto& [camp, list] : entries) {
        for (auto entry = list.begin(); entry != list.end() && entry->first < firstNewKey;) {
            const auto& [key, buff] = *entry;
            if (countdowns().getTimeLeft(buff.timer) != 0) {
                ++entry;
                continue;
            }
            // Copies, because key and buff refer into the entry that is erased below.
            const int endedKey = key, buffId = buff.row->id;
            countdowns().removeTimeCalcultor(buff.timer);
            list.erase(entry);
            addBuff(camp, buffId);  // may end others
            showBuffEffect(camp, buffId, 0);
            // The next entry may be gone after addBuff, so the place is looked up again by key. If
            // 4 was restarted and this ended 5, the walk goes on at 6.
            entry = list.upper_bound(endedKey);
        }
    }
}

void BuffManager::clearBuff() {
    for (auto& [camp, list] : entries) list.clear();
    for (auto& [camp, node] : modifiers) node = {};
}

bool BuffManager::getExistBuff(eCampType camp, int buffId) const {
    const auto list = entries.find(camp);
    if (list == entries.end()) return false;
    return std::any_of(list->second.begin(), list->second.end(),
                       [buffId](const auto& entry) { return entry.second.row->id == buffId; });
}

// ---- what they change

BuffManager::Modifier* BuffManager::modifierOf(BuffNode& node, int type) {
    switch (type) {
        case EBUFF_TYPE_MoveSpeed:
            return &node.moveSpeed;
        case EBUFF_TYPE_AttackSpeed:
            return &node.attackSpeed;
        case EBUFF_TYPE_Defence:
            return &node.defence;
        case EBUFF_TYPE_ProduceSpeed:
            return &node.produceSpeed;
        case EBUFF_TYPE_Attack:
            return &node.attack;
        default:
            return nullptr;
    }
}

void BuffManager::resetCampBuff(eCampType camp) {
    modifiers[camp] = {};
}

void BuffManager::addCampBuff(eCampType camp) {
    BuffNode& node = modifiers[camp];
    for (const auto& [key, buff] : entries[camp]) {
        if (buff.row->type == EBUFF_TYPE_FillPeople) setCampPeopleToFull(camp, buff.row->id);
        Modifier* stat = modifierOf(node, buff.row->type);
        if (!stat) continue;
        stat->value += buff.row->value;
        // The sum is cut at zero after each buff, not at the end, so the order counts: 5, -7 and 3
        // give 5, 0 and 3, not 1. The rate is not summed; the latest buff sets it, even to 0.
        if (stat->value < leastValue) stat->value = 0;
        stat->rate = buff.row->rate;
    }
}

void BuffManager::setCampPeopleToFull(eCampType type, int buffId) {
    const BuffData* row = getRow(buffId);
    const Camp* camp = row ? Singleton<BattleControl>::Get()->getTargetCamp(type) : nullptr;
    if (!camp) return;
    // Picks are taken out of this copy, so no building is filled twice and the camp's own table
    // stays as it is.
    std::vector<BaseBuild*> builds;
    for (const auto& [key, build] : camp->getBuildList()) builds.push_back(build);
    for (int filled = 0; filled < row->fillCount && static_cast<int>(builds.size()) >= row->fillCount;
         ++filled) {
        const int pick = HelperFunc::getRandomValule(0, static_cast<int>(builds.size()) - 1);
        builds[pick]->doFullPeopel();
        builds.erase(builds.begin() + pick);
    }
}

float BuffManager::buffed(eCampType camp, Modifier BuffNode::*stat, float value) const {
    const auto node = modifiers.find(camp);
    if (node == modifiers.end()) return value;
    const Modifier& modifier = node->second.*stat;
    return (value + modifier.value) * (1 + modifier.rate);
}

float BuffManager::getBuffAttackSpeed(eCampType camp, float value) const {
    return buffed(camp, &BuffNode::attackSpeed, value);
}
float BuffManager::getBuffMoveSpeed(eCampType camp, float value) const {
    return buffed(camp, &BuffNode::moveSpeed, value);
}
float BuffManager::getBuffAttack(eCampType camp, float value) const {
    return buffed(camp, &BuffNode::attack, value);
}
float BuffManager::getBuffDefence(eCampType camp, float value) const {
    return buffed(camp, &BuffNode::defence, value);
}
float BuffManager::getBuffProduceSpeed(eCampType camp, float value) const {
    return buffed(camp, &BuffNode::produceSpeed, value);
}

// The player sees the buffs that were won, not those of morale.
void BuffManager::showBuffEffect(eCampType camp, int buffId, int source) {
    // Needs a current map, since its check point is read before anything else.
    const int checkPoint = Singleton<GamePrecedure>::Get()->getCurMapInfo()->checkPointId;
    if (checkPoint < firstLevelWithBuffIcons || buffId >= firstMoraleBuff) return;
    const BuffData* row = getRow(buffId);
    if (!row || row->type == EBUFF_TYPE_FillPeople) return;
    postMessage(MSG_BUFF_SHOW, camp, row->type, row->duration, source);
}
