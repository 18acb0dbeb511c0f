#pragma once

#include "engine/core/Geometry.h"
#include "game/table/KeyedTable.h"
#include "game/table/TableField.h"

// A part of a tutorial step.
class GuideData final {
    TABLE_FIELD(int, ID);
    TABLE_FIELD(int, NodeID);   // reported to the server when the step is done
    TABLE_FIELD(int, GuideID);  // step: rows with the same one are shown together
    TABLE_FIELD(int, GroupID);
    TABLE_FIELD(int, GuideMode);  // 1 click, 2 drag, 3 focus, 4 description
    TABLE_FIELD(int, GuideTextID);
    TABLE_FIELD(int, FocusType);              // area to click: 1 square, 2 rectangle, else 200 x 100
    TABLE_FIELD(int, GuideNodeID);            // what it points at,
    TABLE_FIELD(engine::Vec2, GuideNodePos);  // and how far from there
    TABLE_FIELD(int, DragNodeID);
    TABLE_FIELD(engine::Vec2, DragNodePos);
    TABLE_FIELD(bool, IsForce);
    TABLE_FIELD(int, NextGuideID);  // 0: none
    TABLE_FIELD(int, PreGuideID);   // to be done before this one
    TABLE_FIELD(int, GateID);       // level, 0: any, where the place allows it
    TABLE_FIELD(int, Level, 1);
    TABLE_FIELD(bool, IsFinish);  // no column: the tutorial marks what is done
    TABLE_FIELD(bool, IsShowHand);
    TABLE_FIELD(float, WaitTime);  // seconds
    TABLE_FIELD(bool, IsShow, true);
    TABLE_FIELD(std::string, ImgFile);
    TABLE_FIELD(std::string, ExtraParam1);
    TABLE_FIELD(int, ExtraParam2);
    TABLE_FIELD(int, ExtraParam3);
    TABLE_FIELD(std::string, ExtraParam4);
    TABLE_FIELD(int, ExtraParam5);
    TABLE_FIELD(int, ExtraParam6);
    TABLE_FIELD(int, ExtraParam7);
    TABLE_FIELD(std::string, ExtraParam8);
    TABLE_FIELD(float, ExtraParam9);
    TABLE_FIELD(int, ExtraParam10);
    TABLE_FIELD(int, EnableFocus);

public:
    void readline(TableRow& row);
};

class GuideDataTable : public ListTable<GuideData> {
public:
    GuideDataTable();

    std::vector<GuideData*> getGuideDataVec();  // the rows stay the table's
};
