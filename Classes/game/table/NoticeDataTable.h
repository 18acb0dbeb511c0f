#pragma once

#include "game/table/KeyedTable.h"
#include "game/table/TableField.h"

// An announcement. Only rows with id 1 become notices.
class NoticeData final {
    TABLE_FIELD(int, ID);
    TABLE_FIELD(int, NoticeCount);  // how often it is shown
    TABLE_FIELD(std::string, Title);
    TABLE_FIELD(std::string, NoticeContent);  // "#" stands for a blank

public:
    void readline(TableRow& row) {
        row >> mID >> extra[0] >> extra[1] >> extra[2] >> mNoticeCount >> extra[3] >> mTitle >>
            mNoticeContent >> extra[4] >> extra[5] >> extra[6];
    }

private:
    int extra[7] = {};
};

class NoticeDataTable : public ListTable<NoticeData> {
public:
    NoticeDataTable();

    std::vector<const NoticeData*> getNoticeDataVec() const;
};
