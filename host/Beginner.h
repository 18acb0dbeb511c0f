#pragma once

#include <algorithm>
#include <vector>

#include "game/app/Singleton.h"
#include "game/battle/BaseBuild.h"
#include "game/battle/BattleControl.h"
#include "game/table/TableManager.h"

struct Moves {
    std::vector<int> from;  // keys of buildings; none: wait
    int to = 0;
};

// How somebody plays who has just begun. No plan, no upgrades, no props: the fullest building goes for the
// weakest one that it can take. When it can take none, all go together. A marked building of the player's own
// keeps its soldiers, one that was taken doesn't.
inline Moves moveAsABeginner(int percent = 75) {
    constexpr int reserve = 5;
    const BattleControl& battle = *Singleton<BattleControl>::Get();
    std::vector<const BaseBuild*> own;
    const BaseBuild* weakest = nullptr;
    int together = 0;
    for (const auto& [key, each] : battle.getBuildList()) {
        if (!each->isEnable()) continue;
        if (each->getCamp() != battle.getOwnCamp()) {
            if (!weakest || each->getOwnPeople() < weakest->getOwnPeople()) weakest = each;
        } else if (each->getBaseCamp() != each->getCamp() ||
                   !Singleton<TableManager>::Get()->getBuildIns(key)->guardTarget) {
            own.push_back(each);
            together += each->getOwnPeople();
        }
    }
    if (own.empty() || !weakest) return {};
    const auto fullest = std::max_element(own.begin(), own.end(), [](const auto* a, const auto* b) {
        return a->getOwnPeople() < b->getOwnPeople();
    });
    const int needed = (weakest->getOwnPeople() + reserve) * 100 / percent;
    if ((*fullest)->getOwnPeople() > needed) {
        own = {*fullest};
    } else if (together < needed * 3 / 2) {
        return {};
    }
    Moves moves = {{}, static_cast<int>(weakest->getKeyID())};
    for (const BaseBuild* each : own) moves.from.push_back(static_cast<int>(each->getKeyID()));
    return moves;
}
