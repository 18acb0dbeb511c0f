#pragma once

#include <string>

#include "game/table/TableRow.h"

// Base of all tables: reads a CSV file line by line, past its header lines and up to the first empty line.
// What the lines hold is the business of the table.
class TableReader {
public:
    virtual ~TableReader() = default;

    virtual bool init() { return true; }         // reads the table's own file
    virtual void readline(TableRow& /*row*/) {}  // one line

    bool parse(const std::string& path, int headerLines);
    bool parseFromBuffer(const char* text, int headerLines);

private:
    std::string name = "table";  // for the log
};
