/*
 * Makes one move for the player's side from the current state of the battle. It reads the
 * buildings, uses the fill prop directly and posts upgrades and marches as messages, so these take
 * effect when the battle handles them. Nothing is remembered between calls; the caller repeats
 * them with time in between.
 */
#pragma once

#include <algorithm>
#include <vector>

#include "game/app/Singleton.h"
#include "game/basic/postMessage.h"
#include "game/battle/BaseBuild.h"
#include "game/battle/BattleControl.h"
#include "game/table/TableManager.h"
#include "game/ui/PropsControl.h"
#include "game/user/UserObj.h"

// Somebody who knows the game: fills a building whenever the prop allows it, upgrades what is full and at
// peace, and sends to the cheapest building just the share that takes it, once. What the plan names is taken
// before all others, in its order.
inline void moveAsAnExpert(const std::vector<int>& plan = {}) {
    constexpr int fillProp = 10001, percents[] = {25, 50, 75, 100};
    std::vector<BaseBuild*> own, others;
    for (const auto& [key, build] : Singleton<BattleControl>::Get()->getBuildList()) {
        if (build->isEnable()) (build->getCamp() == ECAMP_TYPE_Player ? own : others).push_back(build);
    }
    if (own.empty()) return;
    // Strongest first: the front one is filled when nobody is attacked, ways are measured from it,
    // and it is the first to send soldiers.
    std::sort(own.begin(), own.end(),
              [](const BaseBuild* a, const BaseBuild* b) { return a->getOwnPeople() > b->getOwnPeople(); });

    PropsControl& props = *Singleton<PropsControl>::Get();
    if (!props.checkIsCdTime(fillProp)) {
        const auto attacked = std::find_if(own.begin(), own.end(),
                                           [](const BaseBuild* build) { return build->checkCurBeAttack(); });
        // Sets the stock to one each time, so only the cooldown limits the prop.
        Singleton<UserObj>::Get()->setProp(fillProp, 1, false);
        const BaseBuild* filled = attacked == own.end() ? own.front() : *attacked;
        if (props.setProp(fillProp, false)) props.doProp(filled->getPosition(), false);
    }
    std::erase_if(own, [](const BaseBuild* build) { return build->checkCurBeAttack(); });
    // A building that was just told to rise is dropped together with those still rising, so it
    // sends nobody in this move.
    std::erase_if(own, [](BaseBuild* build) {
        const bool rises = build->getLevel() < 4 && build->checkCanUpgrade();
        if (rises) postMessage(MSG_UPGRADE, build->getKeyID());
        return rises || build->isCurUpgrade();
    });
    if (own.empty()) return;

    // Takes the first named building that is still foreign and not under attack, and drops the
    // other targets. If none is left, they all stay in the choice.
    for (const int key : plan) {
        const auto next = std::find_if(others.begin(), others.end(), [key](const BaseBuild* build) {
            return static_cast<int>(build->getKeyID()) == key && !build->checkCurBeAttack();
        });
        if (next == others.end()) continue;
        others = {*next};
        break;
    }
    const BaseBuild* target = nullptr;
    float price = 0;
    for (BaseBuild* build : others) {
        if (build->checkCurBeAttack()) continue;
        const BuildAttr* attr = Singleton<TableManager>::Get()->getBuildAttr(build->getAttrID());
        const float way = build->getPosition().distance(own.front()->getPosition());
        // With 20 soldiers, a way of 300 and a defence of 10 this is (20 + 5) * 1.4 + 5 = 40.
        const float cost = (static_cast<float>(build->getOwnPeople()) + way / 60) *
                               (1.3f + static_cast<float>(attr->defence) / 100) +
                           5;
        if (target && cost >= price) continue;
        target = build;
        price = cost;
    }
    if (!target) return;
    // Tries small shares before large ones, and few senders before many. For a price of 40 and
    // buildings with 60 and 30, a quarter gives 15 and then 22.5; half gives 30 and then 45, so
    // both send half.
    for (const int percent : percents) {
        float sent = 0;
        for (size_t count = 1; count <= own.size(); ++count) {
            sent += static_cast<float>(own[count - 1]->getOwnPeople() * percent) / 100;
            if (sent < price) continue;
            for (size_t i = 0; i < count; ++i) {
                postMessage(MSG_MOVE, own[i]->getKeyID(), target->getKeyID(), FormationV2::NewId(), 0,
                            percent);
            }
            return;
        }
    }
}
