#pragma once

#include <functional>
#include <map>

#include "engine/ui/ListView.h"
#include "engine/ui/Widget.h"

struct PropInfo;

// The list of all props that slides into the dialog before a level. The dialog fills the places of the prop
// bar from it and hears of every touch on its cells.
class PropViewList : public engine::Node {
public:
    static engine::Ptr<PropViewList> create() { return engine::make<PropViewList>(); }
    bool init() override;

    void onShow(std::function<void()> whenOpen);
    void onHide();
    virtual bool getisShow() const { return shown; }
    virtual void setisShow(bool show) { shown = show; }
    engine::Rect getRect() const;  // a touch outside closes the list

    void refreshData();
    void updateView(int id);
    void updateItem(engine::Object* sender, int id);
    engine::Widget* getItemView(int id) const;   // null when there is none
    engine::Vec2 getItemPosition(int id) const;  // in the world; (0, 0) when there is none

    void hideOrShowDesc(bool show);  // the general one; closes that of a prop
    void hideOrShowDescDialog(int id, bool show);

    void initCell(engine::Widget* cell, const PropInfo* prop);
    void showBornAnimation(std::function<void()> whenOpen);
    void showBackAnimation();

private:
    void addCell(const PropInfo& prop);

    engine::Ptr<engine::Node> root;
    engine::Node* popup = nullptr;
    engine::Node* description = nullptr;
    engine::ListView* list = nullptr;
    bool shown = false;
    std::map<int, engine::Ptr<engine::Widget>> cells;  // by prop id
};
