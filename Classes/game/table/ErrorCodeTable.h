#pragma once

#include "game/table/KeyedTable.h"

// What the player reads when the server refuses something.
struct ErrorCode {
    int id = 0;
    std::string text;

    void readline(TableRow& row) { row >> id >> text; }
};

class ErrorCodeTable : public KeyedTable<ErrorCode, &ErrorCode::id> {
public:
    ErrorCodeTable();

    const ErrorCode* getErrorCodeByID(int code) const { return find(code); }
};
