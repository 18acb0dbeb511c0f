#include "game/basic/ui/WordChecker.h"

#include "app/TestGame.h"

namespace {

class Words : public TestGame {
protected:
    Words() {
        resource("pinyin.csv", "\u00e4,ae\n\u00df,ss\n");  // characters of two bytes
        resource("dirty_word.txt", "#\nbad\nbadly\nlongword\n\u00e4\u00df\nlast");
        resource("chinesesignal.txt", "#\n\u00b7\r\n\u00bb\r\n");
    }
    static std::string mask(const std::string& text, int mode = 1) {
        return WordChecker::Get().replaceSensitiveWord(text, "*", mode);
    }
};

TEST_F(Words, AreMasked) {
    const std::pair<std::string, std::string> cases[] = {
        {"a bad day", "a *** day"},
        {"badly", "***ly"},                // the shortest word counts
        {"Bad", "Bad"},                    // capitals are other letters
        {"b-a d!", "***!"},                // with what stands between
        {"x longword", "x ******"},        // masked again, with six marks at most
        {"last", "last"},                  // a line without an end isn't read
        {"\u00e4\u00df", "****"},          // each of its bytes
        {"\u00e4\u00b7\u00df!", "****!"},  // a sign between
        {"", ""},
        {"\xe4", "\xe4"},  // half a character
    };
    for (const auto& [text, masked] : cases) EXPECT_EQ(mask(text), masked) << text;
}

TEST_F(Words, LongTextsAreMaskedToTheirEnd) {
    std::string text, masked;
    for (int i = 0; i < 200; ++i) {
        text += "b.a.d ";
        masked += "*** ";
    }
    EXPECT_EQ(mask(text), masked);
}

TEST(ShippedWords, MaskInsultsAndSpareTheGamesOwnTexts) {
    engine::Files::setResourceRoot(RESOURCES);
    const auto mask = [](const std::string& text) {
        return WordChecker::Get().replaceSensitiveWord(text, "*", 1);
    };
    EXPECT_EQ(mask("You Wanker!"), "You ******!");
    EXPECT_EQ(mask("f.u-c k off"), "**** off");
    EXPECT_EQ(mask("encul\u00e9"), "*******");
    EXPECT_EQ(mask("\u50bb\u903c!"), "******!");
    EXPECT_EQ(mask("who ready?"), "who ready?");
    for (const char* table : {"TextHelper.csv", "pvpChat.csv", "PropAttr.csv"}) {
        const std::string texts = engine::Files::read(table);
        EXPECT_FALSE(texts.empty());
        EXPECT_EQ(mask(texts), texts) << table;
    }
}

}  // namespace
