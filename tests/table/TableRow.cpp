/*
 * Checks that a table row reads its cells just as a string stream would, first on random text and
 * then at the limits of the number types. Both readers start from a preset value, so a failed read
 * shows as that value unchanged. The remaining tests fix what a stream comparison of one cell
 * can't show: what happens to the cells after a fault, and which column is named as faulty.
 */
#include "game/table/TableRow.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <bit>
#include <random>
#include <sstream>

namespace {

// What a string stream makes of the same row, once its commas are tabs.
template <class T>
T readByStream(const std::string& line, T value) {
    std::string blanks = line;
    std::replace(blanks.begin(), blanks.end(), ',', '\t');
    std::istringstream stream(blanks);
    // Reads into a variable of its own, because a failed read of a number can overwrite its target
    // with 0 or a limit, and the preset value would be lost.
    if (T read; stream >> read) value = read;
    return value;
}

template <class T>
T readByRow(const std::string& line, T value) {
    TableRow row(line);
    row >> value;
    return value;
}

TEST(TableRow, ReadsEachCellLikeAStream) {
    // The fixed seed makes each run produce the same lines, so a failure can be repeated.
    std::mt19937 random(1);
    const std::string characters = "0123456789012345678901+--..eE, \t\rx#";
    for (int run = 0; run < 50'000; ++run) {
        std::string line(random() % 14, ' ');
        for (char& c : line) c = characters[random() % characters.size()];
        ASSERT_EQ(readByRow(line, 7), readByStream(line, 7)) << line;
        ASSERT_EQ(readByRow(line, 7u), readByStream(line, 7u)) << line;
        // Tried with both presets, since a cell read as 1 looks the same as a preset true that was
        // left alone.
        ASSERT_EQ(readByRow(line, true), readByStream(line, true)) << line;
        ASSERT_EQ(readByRow(line, false), readByStream(line, false)) << line;
        // Comparing the bits tells -0 from 0 and lets equal NaNs match, which == on floats would
        // not.
        ASSERT_EQ(std::bit_cast<int>(readByRow(line, 7.f)), std::bit_cast<int>(readByStream(line, 7.f)))
            << line;
        ASSERT_EQ(readByRow<std::string>(line, "seven"), readByStream<std::string>(line, "seven")) << line;
    }
}

TEST(TableRow, ReadsTheLimitsOfNumbersLikeAStream) {
    for (const char* line :
         {"2147483647", "2147483648", "-2147483648", "-2147483649", "4294967295", "4294967296", "-4294967295",
          "-4294967296", "00000000000000000000012", "99999999999999999999999", "3.5e38", "1e-50", "-1e-42",
          "1e99999", "1e-99999", "0.1234567890123456789", "nan", "inf"}) {
        EXPECT_EQ(readByRow(line, 7), readByStream(line, 7)) << line;
        EXPECT_EQ(readByRow(line, 7u), readByStream(line, 7u)) << line;
        EXPECT_EQ(std::bit_cast<int>(readByRow(line, 7.f)), std::bit_cast<int>(readByStream(line, 7.f)))
            << line;
    }
}

TEST(TableRow, EndsAtTheFirstCellThatDoesNotParse) {
    int first = 0, second = 5, third = 5;
    std::string text = "none";
    TableRow row("1,two,3,four");
    row >> first >> second >> third >> text;
    EXPECT_EQ(first, 1);
    EXPECT_EQ(second, 5);
    // The cell holds a 3, but nothing is read any more after the fault in the second one.
    EXPECT_EQ(third, 5);
    EXPECT_EQ(text, "none");
}

TEST(TableRow, GoesOnWhereANumberEnded) {
    int number = 0;
    std::string text;
    TableRow row("12abc,3");
    row >> number >> text;
    EXPECT_EQ(number, 12);
    EXPECT_EQ(text, "abc");
}

TEST(TableRow, KnowsItsFirstFaultyCell) {
    // Columns count from 1, and 0 means no fault. A number followed by other characters is a
    // fault, as in 36O, while blanks around a number and cells that are not read, such as more,
    // are none.
    const struct {
        const char* line;
        int column;
    } cases[] = {{"1,2,text", 0},      {"1, 2 ,text,more\r", 0}, {"1,36O,text", 2}, {"1,x,text", 2},
                 {"1,,2,text", 2},     {",1,2,text", 1},         {"1,2", 3},        {"1,2,", 3},
                 {"1,2,some text", 3}, {"1,2 3,text", 2}};
    for (const auto& [line, column] : cases) {
        int number = 0;
        std::string text;
        TableRow row(line);
        row >> number >> number >> text;
        EXPECT_EQ(row.getFaultyColumn(), column) << line;
    }
}

}  // namespace
