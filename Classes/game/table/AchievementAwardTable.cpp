#include "game/table/AchievementAwardTable.h"

#include <algorithm>
#include <cstdlib>

#include "engine/core/Log.h"
#include "game/app/splitStr.h"

void AchievementAward::readline(TableRow& row) {
    std::string condition;
    row >> id >> category >> condition >> point >> title >> desc >> baseReceive;
    readCondition(condition);
}

void AchievementAward::readCondition(const std::string& condition) {
    if (category == ACHIEVE_CheckPoint) {
        pointCheckPoint = std::atoi(condition.c_str());
        return;
    }
    const std::vector<int> parts = splitStrToInt(condition, "#");
    if (category == ACHIEVE_Star && parts.size() == 2) {
        starGoto = parts[0];
        starTarget = parts[1];
    }
    if (category == ACHIEVE_AddUp && parts.size() == 3) {
        addUpKind = parts[0];
        addUpTarget = parts[2];
        if (addUpKind == 1) {
            addUpValue1 = parts[1];
            addUpTarget1 = parts[2];
        }
        if (addUpKind == 2) {
            addUpValue2 = parts[1];
            addUpTarget2 = parts[2];
        }
    }
}

void AchievementAwardTable::readline(TableRow& row) {
    ListTable::readline(row);
    AchievementAward& award = rows.back();
    if (award.category >= ACHIEVE_CheckPoint && award.category <= ACHIEVE_AddUp) {
        lists[award.category - 1].push_back(&award);
    } else {
        rows.pop_back();
    }
}

const AchievementAwardTable::List* AchievementAwardTable::list(int category) const {
    return category >= ACHIEVE_CheckPoint && category <= ACHIEVE_Claimable ? &lists[category - 1] : nullptr;
}

const AchievementAward* AchievementAwardTable::getAchievementByKey(int category, int position) const {
    static constexpr const char* names[] = {"getAchievePointByKey", "getAchieveStarByKey",
                                            "getAchieveAddUpByKey", "m_AchieveLastMap"};
    const List* achievements = list(category);
    if (!achievements) return nullptr;
    if (position >= 0 && position < static_cast<int>(achievements->size())) return (*achievements)[position];
    engine::log("[AchievementAwardTable]: %s not find value by key:%d", names[category - 1], position);
    return nullptr;
}

const AchievementAward* AchievementAwardTable::getAchievementById(int id) const {
    return findById(id);
}

AchievementAward* AchievementAwardTable::findById(int id) const {
    for (int category = ACHIEVE_CheckPoint; category <= ACHIEVE_AddUp; ++category) {
        for (AchievementAward* award : *list(category)) {
            if (award->id == id) return award;
        }
    }
    return nullptr;
}

int AchievementAwardTable::getAchievementCount(int category) const {
    const List* achievements = list(category);
    return achievements ? static_cast<int>(achievements->size()) : 0;
}

bool AchievementAwardTable::isAchieveMentAwardComplent(int category) const {
    const List& claimable = *list(ACHIEVE_Claimable);
    if (category == ACHIEVE_Claimable) return !claimable.empty();
    return std::any_of(claimable.begin(), claimable.end(), [&](const AchievementAward* award) {
        return award->category == static_cast<unsigned>(category);
    });
}

void AchievementAwardTable::sortAchievementAward(const std::map<int, AchievementAward::AchieveInfo>& states) {
    for (AchievementAward& award : rows) award.showState = 0;
    for (const auto& [id, state] : states) {
        AchievementAward* award = findById(id);
        if (!award) continue;
        if (state.receiveCount >= 0) award->receiveCount = state.receiveCount;
        if (award->category == ACHIEVE_AddUp) award->completeCount = state.completeCount;
        if (state.status != 2) award->showState = state.status == 1 ? 2 : 1;
    }

    List& claimable = lists[ACHIEVE_Claimable - 1];
    claimable.clear();
    for (int category = ACHIEVE_CheckPoint; category <= ACHIEVE_AddUp; ++category) {
        List& achievements = lists[category - 1];
        sortAchieveByCategory(achievements);
        for (AchievementAward* award : achievements) {
            if (award->showState == 2) claimable.push_back(award);
        }
    }
}

// Claimable ones by id, then those that are not complete or that the server left out, then the claimed ones.
void AchievementAwardTable::sortAchieveByCategory(List& list) {
    const auto place = [](const AchievementAward* award) {
        constexpr int places[] = {1, 2, 0};  // by showState
        return std::pair(places[award->showState], award->showState == 2 ? award->id : 0);
    };
    std::stable_sort(list.begin(), list.end(), [&](const AchievementAward* a, const AchievementAward* b) {
        return place(a) < place(b);
    });
}
