#pragma once

#include "engine/ui/TableView.h"

struct AchievementAward;

// A tab of the achievements: a list with a row for each.
class AchieveLayout : public engine::Node, public engine::TableSource, public engine::TableListener {
public:
    static constexpr int tabCount = 4;  // claimable ones, levels, stars, so many times
    static constexpr float rowHeight = 130;

    static engine::Ptr<AchieveLayout> create(int tab) { return engine::make<AchieveLayout>(tab); }
    explicit AchieveLayout(int tab) : mTab(tab) {}
    bool init() override;

    static int categoryOf(int tab);
    void updateInfo() { mTable->reload(); }
    engine::TableView* getTable() const { return mTable.get(); }
    int indexOf(int achievementId) const;  // -1: not in this list
    engine::Ptr<engine::TableCell> createCell(int index);

    int cellCount(engine::TableView* table) override;
    engine::Size cellSize(engine::TableView* table, int index) override;
    engine::Ptr<engine::TableCell> cellAt(engine::TableView* table, int index) override;
    void cellTouched(engine::TableView* table, engine::TableCell* cell) override;

private:
    const AchievementAward* awardAt(int index) const;
    void fill(engine::TableCell& cell, int index) const;

    int mTab;
    engine::Ptr<engine::TableView> mTable;
};
