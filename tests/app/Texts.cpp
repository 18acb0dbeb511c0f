/*
 * Checks the text helpers and the random value on the inputs where they could go wrong. These are
 * placeholders that don't fit their arguments, empty parts and separators, and replacements that
 * contain what is searched for. The random value depends on the clock, so its test takes the clock
 * over.
 */
#include <gmock/gmock.h>

#include <set>
#include <stdexcept>

#include "engine/core/Clock.h"
#include "game/app/FormatText.h"
#include "game/app/HelperFunc.h"
#include "game/app/splitStr.h"

using testing::ElementsAre;

namespace {

TEST(Texts, FillInOnlyWhatTheyShould) {
    // 62.25 lies exactly between two results with one decimal and becomes 62.2, which is filled up
    // with a zero to the width of 5.
    EXPECT_EQ(formatText("%s has %d stars, %05.1f%%", std::string("Ann"), 3, 62.25),
              "Ann has 3 stars, 062.2%");
    // The arguments are 7 and "x", and a placeholder that doesn't fit the next one stays as it is
    // without using it up. In "%s %d" the %s can't take the 7, so %d gets it.
    struct {
        const char* text;
        const char* filled;
    } const cases[] = {
        {"%d", "7"},
        {"%02d!", "07!"},
        {"%s %d", "%s 7"},
        {"%d %d %s %n", "7 %d x %n"},
        {"100% %d", "100% 7"},
        {"5% done, %d", "5% done, 7"},
        {"%999999999d", "%999999999d"},
        {"%*d", "%*d"},
        {"%", "%"},
        {"%%d", "%d"},
        {"%5", "%5"},
        {"", ""},
    };
    for (const auto& [text, filled] : cases) EXPECT_EQ(formatText(text, 7, "x"), filled);
    EXPECT_EQ(formatText("%s"), "%s");
    // The lengths are given because a string made from the bare literal would end at the zero
    // character.
    EXPECT_EQ(formatText(std::string("%\0d %d", 6), 7), std::string("%\0d 7", 5));
}

TEST(Texts, SplitAtEverySeparator) {
    // tokenize() splits at any single character of its second argument, while splitStr() below
    // takes "##" as one separator.
    EXPECT_THAT(HelperFunc::tokenize("a+b#+", "#+"), ElementsAre("a", "b", "", ""));
    EXPECT_THAT(HelperFunc::tokenize_2int("3,x,-2", ","), ElementsAre(3, 0, -2));
    // An empty text is an error here, but gives one empty part in splitStr().
    EXPECT_THROW(HelperFunc::tokenize("", ","), std::invalid_argument);
    EXPECT_THROW(HelperFunc::tokenize("a", ""), std::invalid_argument);

    EXPECT_THAT(splitStr("a##b##", "##"), ElementsAre("a", "b", ""));
    EXPECT_THAT(splitStr("", "#"), ElementsAre(""));
    EXPECT_THAT(splitStrToInt("1,2,,3", ","), ElementsAre(1, 2, 0, 3));
}

TEST(Texts, ReplaceWithoutLookingAtReplacements) {
    std::string text = "a,,b";
    // The search goes on behind the inserted text. Otherwise the commas of ",," would be replaced
    // again without end.
    EXPECT_EQ(HelperFunc::replaceAllCharacters(text, ",", ",,"), "a,,,,b");
    EXPECT_EQ(text, "a,,,,b");
    EXPECT_EQ(HelperFunc::replaceAllCharacters(text, "", "x"), "a,,,,b");
}

TEST(RandomValue, RepeatsWithinASecond) {
    engine::Clock::takeOver(1577880000);
    std::vector<int> values;
    for (int hour = 0; hour < 50; ++hour) {
        values.push_back(HelperFunc::getRandomValule(3, 9));
        engine::Clock::advance(0.25);
        EXPECT_EQ(HelperFunc::getRandomValule(3, 9), values.back());
        // Together with the 0.25 above this makes one hour, so the next round starts at a full
        // second again.
        engine::Clock::advance(3599.75);
    }
    EXPECT_THAT(values, testing::Each(testing::AllOf(testing::Ge(3), testing::Le(9))));
    EXPECT_GT(std::set(values.begin(), values.end()).size(), 1u);
}

}  // namespace
