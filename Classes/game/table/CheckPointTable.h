#pragma once

#include "game/table/ConstMapIterator.h"
#include "game/table/KeyedTable.h"

// A level of the campaign, or a map for matches.
struct CheckPoint {
    int id = 0;                       // world x 1000 + number
    std::string name;                 // on the level's button
    int page = 0;                     // of the level map, from 1
    unsigned checkType = 0;           // win rule; text checkType + 100 names it
    std::string star1, star2, star3;  // conditions "tag#parameter#...", "0": none
    unsigned timeLimit = 0;           // seconds, 0: none
    unsigned propSlot1 = 0;           // 0: closed, else open; in a match the prop that lies in it
    unsigned propSlot2 = 0;
    unsigned propSlot3 = 0;
    unsigned canUpgrade = 0;  // upgrades are offered
    unsigned extra13 = 0;
    unsigned extra14 = 0;
    std::string background;      // without ".jpg"
    std::string mapName;         // without ".tmx"
    unsigned preCheckPoint = 0;  // whose win opens this one,
    unsigned needStars = 0;      // once the player holds this many
    unsigned powerCost = 0;
    unsigned extra20 = 0;
    unsigned levelKind = 0;  // 2: boss
    unsigned extra22 = 0;
    unsigned marker = 0;  // 1: book, 2: story
    unsigned giftId = 0;  // Gift, for all stars of the level
    std::string extra25;
    std::string desc;

    int getStarCount() const { return (star1 != "0") + (star2 != "0") + (star3 != "0"); }

    void readline(TableRow& row) {
        row >> id >> name >> page >> checkType >> star1 >> star2 >> star3 >> timeLimit >> propSlot1 >>
            propSlot2 >> propSlot3 >> canUpgrade >> extra13 >> extra14 >> background >> mapName >>
            preCheckPoint >> needStars >> powerCost >> extra20 >> levelKind >> extra22 >> marker >> giftId >>
            extra25 >> desc;
    }
};

class CheckPointTable : public KeyedTable<CheckPoint, &CheckPoint::id> {
public:
    CheckPointTable();

    void readline(TableRow& row) override;

    const CheckPoint* getCheckPointByID(int id) const { return find(id); }
    const CheckPoint* getCheckPointByMapName(const std::string& mapName) const;
    ConstMapIterator<CheckPoint> getCheckPointIterator() const { return ConstMapIterator(index); }
    std::map<unsigned, const CheckPoint*> getCheckPointMap() const { return list(); }

private:
    std::map<std::string, const CheckPoint*> byMapName;
};
