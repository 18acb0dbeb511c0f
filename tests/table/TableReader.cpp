#include "game/table/TableReader.h"

#include <gtest/gtest.h>

#include <vector>

namespace {

class Lines : public TableReader {
public:
    void readline(TableRow& row) override {
        std::string first = "-";
        row >> first;
        if (first == "broken") throw std::runtime_error("broken");
        found.push_back(first);
    }
    std::vector<std::string> found;
};

TEST(TableReader, FindsTheRowsOfAText) {
    const struct {
        const char* text;
        int headerLines;
        std::vector<std::string> rows;
    } cases[] = {
        {"h\nh\n1,x\n2,x\n", 2, {"1", "2"}},
        {"h\nh\n1,x\n2,x", 2, {"1", "2"}},  // no line feed at the end
        {"h\n1,x\n2,x\n", 1, {"1", "2"}},
        {"h\nh\n", 2, {}},
        {"h", 2, {}},
        {"h\nh\n1\n\n2\n", 2, {"1"}},                      // an empty line is the end,
        {"h\r\nh\r\n1\r\n\r\n2\r\n", 2, {"1", "-", "2"}},  // one with a carriage return isn't empty
        {"\nh\n1\n", 2, {"1"}},                            // an empty header line is a header line
    };
    for (const auto& [text, headerLines, rows] : cases) {
        Lines table;
        EXPECT_TRUE(table.parseFromBuffer(text, headerLines));
        EXPECT_EQ(table.found, rows) << text;
    }
}

TEST(TableReader, KeepsTheRowsBeforeAFault) {
    Lines table;
    EXPECT_FALSE(table.parseFromBuffer("1\nbroken\n3\n", 0));
    EXPECT_EQ(table.found, std::vector<std::string>{"1"});
}

}  // namespace
