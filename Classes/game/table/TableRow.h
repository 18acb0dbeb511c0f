#pragma once

#include <string>
#include <string_view>

// The cells of one line of a table, taken one after another with the rules of formatted extraction: white
// space and commas part them, so a text holds neither. A cell that does not parse leaves its variable as it
// is and ends the row. An empty one is passed over, which moves the rest of the row.
class TableRow {
public:
    explicit TableRow(std::string_view line) : at(line.data()), end(at + line.size()) {}

    TableRow& operator>>(int& value);
    TableRow& operator>>(unsigned& value);  // takes negative numbers too: -1 becomes the largest one
    TableRow& operator>>(float& value);
    TableRow& operator>>(bool& value);  // 0 or 1
    TableRow& operator>>(std::string& value);

    int getFaultyColumn() const { return faultyColumn; }  // the first empty or wrong one; 0: none

private:
    const char* nextCell();
    TableRow& goOnFrom(const char* next);  // null: the cell did not parse

    const char* at;
    const char* end;
    int column = 0;
    int faultyColumn = 0;
};
