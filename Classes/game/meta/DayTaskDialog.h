#pragma once

#include "engine/ui/TableView.h"
#include "game/basic/ui/ActionWindow.h"

// The missions of the day, each with its rewards and a button that claims them or leads to where it is done.
class DayTaskDialog : public ActionWindow, public engine::TableSource {
public:
    static engine::Ptr<DayTaskDialog> create() { return engine::make<DayTaskDialog>(); }
    bool init() override;
    void onShow() override;
    void update(float seconds) override;
    using ActionWindow::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;
    void updateMissions();  // the player stays where he has scrolled to

    int cellCount(engine::TableView* table) override;
    engine::Size cellSize(engine::TableView* table, int index) override;
    engine::Ptr<engine::TableCell> cellAt(engine::TableView* table, int index) override;

private:
    engine::Ptr<engine::TableView> mTable;
    engine::Node* mTopShadow = nullptr;  // while rows lie above the view
};
