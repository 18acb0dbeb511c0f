#pragma once

#include <array>

#include "engine/ui/Widgets.h"
#include "game/basic/MessageHandler.h"
#include "game/basic/ui/ActionWindow.h"
#include "game/ui/PropViewList.h"
#include "game/ui/dialogs/LevelRestart.h"
#include "game/ui/ePropPos.h"

struct CheckPoint;
struct PropInfo;

// The dialog before a level: what it asks for, how its kitchens stand, and which props go along. The player
// fills the places of the prop bar from a list that slides in, or has them filled.
class LevelDialog : public ActionWindow, public LevelRestart, public MessageHandler {
public:
    static engine::Ptr<LevelDialog> create() { return engine::make<LevelDialog>(); }
    LevelDialog();
    bool init() override;

    void onShow() override;
    void onClose() override;
    using ActionWindow::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;
    void onReceiveMassage(GameMessage* message) override;

    void onClick(engine::Widget* cell, engine::TouchPhase phase);  // a touch on the list of props

private:
    // The level
    void createScaleMap(const CheckPoint& level);
    void addMissionTarget(int level);
    void createGuideNode(int level);
    void onGame();
    void onDiamondsBought();
    void waitForDiamonds() override;

    // The props
    void showPropPanel(bool show);
    void initPropPanel();
    void initSlot(ePropPos slot);
    bool checkNextPropPos();  // false: no open place is free
    const PropInfo* getNextPropInfo() const;
    bool checkShowAutoSelect() const;
    void showAutoSelect();
    void showCounts();
    void fillSlots();
    void showAddPropPanel(ePropPos slot);
    void addPropView(const PropInfo* prop);
    void addPropView(engine::Node* holder, const PropInfo& prop);
    bool removeOtherProp(int id);  // false: it lay nowhere
    void tapProp(int id);
    bool touchOutsideList(const engine::Touch& touch);
    engine::Vec2 cellOf(int prop, const engine::Node* holder) const;
    int& propIn(ePropPos slot) { return props[slot - EPROP_POS_1]; }

    engine::Node* root = nullptr;
    engine::Text *cost = nullptr, *target = nullptr, *title = nullptr;
    engine::Widget* autoSelect = nullptr;
    engine::Ptr<PropViewList> list;
    std::array<int, 3> props{};      // what the places hold, 0: nothing
    ePropPos current = EPROP_POS_1;  // takes the next prop
    bool heldLong = false;           // the finger reads a description
};
