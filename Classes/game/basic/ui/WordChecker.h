#pragma once

#include <map>
#include <string>
#include <unordered_set>
#include <vector>

// Masks the words of a list in what players type. It works on bytes: plain characters one by one, all others
// in units of two bytes. Words lie in buckets by their first letter, or by the first letter of its pinyin.
class WordChecker {
public:
    static WordChecker& Get();  // reads the word lists at its first use

    // mode 1: the shortest word at a place counts, else the longest. Also finds words with other characters
    // between their letters.
    std::string replaceSensitiveWord(const std::string& text, const std::string& replacement, int mode);

    // A second matcher over one set of whole words; a word becomes one replacement. Nothing uses it.
    bool createDirtyWorldIntoHash(const std::string& file);
    bool checkIsSensitiveWithHash(const std::string& text, int mode);
    std::string replaceSensitiveWordWithHash(const std::string& text, const std::string& replacement,
                                             int mode);

private:
    using Words = std::unordered_set<std::string>;
    struct Unit {
        std::string text;            // letters that belong together
        std::vector<size_t> places;  // of each of its bytes
    };

    WordChecker();
    void createPinyinMap();
    void createDirtyWorldWithPinyin();
    void loadsignalCN();
    char bucketOf(const std::string& text, size_t at) const;
    size_t matchAt(const std::string& text, size_t at, size_t longest, int mode) const;  // length, 0: none
    std::string checkAllStr(std::string text, const std::string& replacement) const;
    std::string checkStrIsSensitive(std::string text, const Unit& letters, const std::string& replacement,
                                    int mode) const;

    std::map<std::string, std::string> pinyin;  // by two bytes
    std::map<char, Words> words;                // '0': those whose first character has no pinyin
    Words signs;                                // units between letters that don't count
    Words wholeWords;
    std::vector<std::string> foundWords;
};
