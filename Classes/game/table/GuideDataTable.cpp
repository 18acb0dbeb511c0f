/*
 * Reads the rows of the tutorial and hands them out in file order. The two positions come as text
 * and become points once the whole row is read.
 */
#include "game/table/GuideDataTable.h"

#include <cstdlib>

#include "game/app/splitStr.h"

namespace {

engine::Vec2 readPoint(const std::string& text) {
    const std::vector<std::string> parts = splitStr(text, "#");
    // "30#-20" gives (30, -20); a cell without exactly two parts gives a default point.
    if (parts.size() != 2) return {};
    return {static_cast<float>(std::atof(parts[0].c_str())), static_cast<float>(std::atof(parts[1].c_str()))};
}

}  // namespace

void GuideData::readline(TableRow& row) {
    std::string nodePos, dragPos;
    row >> mID >> mNodeID >> mGuideID >> mGroupID >> mGuideMode >> mGuideTextID >> mFocusType >>
        mGuideNodeID >> nodePos >> mDragNodeID >> dragPos >> mIsForce >> mNextGuideID >> mPreGuideID >>
        mGateID >> mLevel >> mIsShowHand >> mWaitTime >> mIsShow >> mImgFile >> mExtraParam1 >>
        mExtraParam2 >> mExtraParam3 >> mExtraParam4 >> mExtraParam5 >> mExtraParam6 >> mExtraParam7 >>
        mExtraParam8 >> mExtraParam9 >> mExtraParam10 >> mEnableFocus;
    mGuideNodePos = readPoint(nodePos);
    mDragNodePos = readPoint(dragPos);
}

// The pointers are not const, so a caller can mark a row as finished, and everyone who holds that
// row sees it. The vector itself is new on each call.
std::vector<GuideData*> GuideDataTable::getGuideDataVec() {
    std::vector<GuideData*> steps;
    for (GuideData& row : rows) steps.push_back(&row);
    return steps;
}
