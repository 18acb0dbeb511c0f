/*
 * Hands out pointers to all rows in file order, whatever their id.
 */
#include "game/table/NoticeDataTable.h"

std::vector<const NoticeData*> NoticeDataTable::getNoticeDataVec() const {
    std::vector<const NoticeData*> notices;
    for (const NoticeData& row : rows) notices.push_back(&row);
    return notices;
}
