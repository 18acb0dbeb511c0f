#pragma once

#include <array>

#include "game/table/KeyedTable.h"

enum AchieveCategory : int {
    ACHIEVE_CheckPoint = 1,  // pass a level
    ACHIEVE_Star = 2,        // hold so many stars
    ACHIEVE_AddUp = 3,       // do something so many times
    ACHIEVE_Claimable = 4,   // no category of a row: all whose reward waits
};

struct AchievementAward {
    struct AchieveInfo {  // the server's word on an achievement
        int status = 0;   // 1 claimable, 2 not complete, else claimed
        int receiveCount = 0;
        int completeCount = 0;
    };

    int id = 0;
    unsigned category = 0;
    int pointCheckPoint = 0;  // level to pass
    int starGoto = 0;         // where the go button leads: 1 or 2 the level map, else a level
    int starTarget = 0;
    int addUpKind = 0;
    int addUpValue1 = 0, addUpTarget1 = 0;
    int addUpValue2 = 0, addUpTarget2 = 0;
    int addUpTarget = 0;  // what completeCount must reach
    int point = 0;
    std::string title;
    std::string desc;
    int baseReceive = 0;  // added to receiveCount where that is shown

    int showState = 0;     // 2 claimable, 1 claimed, 0 not complete
    int receiveCount = 0;  // players who have it
    int completeCount = 0;

    void readline(TableRow& row);

private:
    void readCondition(const std::string& condition);
};

// The achievements by category, and in the order in which their lists show them.
class AchievementAwardTable : public ListTable<AchievementAward> {
public:
    AchievementAwardTable();

    void readline(TableRow& row) override;

    const AchievementAward* getAchievementByKey(int category, int position) const;
    const AchievementAward* getAchievementById(int id) const;
    int getAchievementCount(int category) const;
    bool isAchieveMentAwardComplent(int category) const;  // is a reward waiting?

    // Takes over the server's answer: what can be claimed first, what has been claimed last.
    void sortAchievementAward(const std::map<int, AchievementAward::AchieveInfo>& states);

private:
    using List = std::vector<AchievementAward*>;

    const List* list(int category) const;
    AchievementAward* findById(int id) const;
    static void sortAchieveByCategory(List& list);

    std::array<List, 4> lists;  // by category - 1
};
