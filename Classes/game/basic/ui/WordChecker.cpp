/*
 * Finds listed words in a text and puts marks in their place. The constructor loads the pinyin
 * table, the words and the signs; bucketOf then picks the same bucket for filing a word and for
 * looking it up, and matchAt tries ever longer pieces against that bucket. replaceSensitiveWord
 * masks words as they stand, then words spread over Latin letters, then words spread over two-byte
 * characters, the last two through a Unit that remembers where each byte came from. The functions
 * with Hash in their names work apart from this, on wholeWords, and hand their finds on in
 * foundWords.
 */
#include "game/basic/ui/WordChecker.h"

#include <algorithm>

#include "engine/core/Files.h"
#include "engine/core/Log.h"

namespace {

constexpr char noPinyin = '0';
constexpr int shortest = 1;  // the mode
constexpr size_t unitLength = 2;

// The cast matters where char is signed: there a byte such as 0xB0 is negative and would pass as
// below 0x80.
bool isPlain(char byte) {
    return static_cast<unsigned char>(byte) < 0x80;
}

bool isLetter(char byte) {
    return (byte >= 'A' && byte <= 'Z') || (byte >= 'a' && byte <= 'z');
}

std::string repeated(const std::string& text, size_t times) {
    std::string result;
    while (times-- > 0) result += text;
    return result;
}

// The records of a list, each up to one of the end bytes; a last one without it doesn't count, nor does one
// that is longer than allowed.
template <class Use>
void readRecords(const std::string& text, size_t start, const std::string& ends, size_t skipped,
                 size_t longest, Use use) {
    for (size_t end; (end = text.find_first_of(ends, start)) != std::string::npos;
         start = end + 1 + skipped) {
        if (end - start <= longest) use(text.substr(start, end - start));
    }
}

// The length is given because the zero byte would otherwise end the literal. With \r\n as line end
// an empty record comes out between the two bytes, so users of this list must cope with empty
// ones.
const std::string lineEnds("\n\r\0", 3);

}  // namespace

WordChecker& WordChecker::Get() {
    static WordChecker checker;
    return checker;
}

// The table must come first: bucketOf needs it to file the words, and without it all words that
// start with a two-byte character would land in the bucket '0'.
WordChecker::WordChecker() {
    createPinyinMap();
    createDirtyWorldWithPinyin();
    loadsignalCN();
}

void WordChecker::createPinyinMap() {
    constexpr size_t longestField = 9;
    readRecords(engine::Files::read("pinyin.csv"), 0, lineEnds, 0, 2 * longestField + 1,
                [this](const std::string& line) {
                    // The last two fields count: "7,AB,chi" gives the key "AB" and the pinyin
                    // "chi". A line without a comma gets an empty key, which bucketOf doesn't look
                    // up. Of equal keys the first one stays.
                    const size_t comma = line.rfind(',');
                    std::string key = comma == std::string::npos ? "" : line.substr(0, comma);
                    key.erase(0, key.rfind(',') + 1);
                    pinyin.emplace(key, line.substr(comma + 1));
                });
}

void WordChecker::createDirtyWorldWithPinyin() {
    readRecords(engine::Files::read("dirty_word.txt"), 2, lineEnds, 0, 49, [this](const std::string& word) {
        if (!word.empty()) words[bucketOf(word, 0)].insert(word);
    });
}

// One more byte is skipped after each end, such as the \n after \r. Otherwise it would stick to
// the next sign, which then would equal no unit of the text.
void WordChecker::loadsignalCN() {
    readRecords(engine::Files::read("chinesesignal.txt"), 2, std::string("\r\0", 2), 1, 4,
                [this](const std::string& sign) { signs.insert(sign); });
}

char WordChecker::bucketOf(const std::string& text, size_t at) const {
    if (isPlain(text[at])) return text[at];
    const auto known = pinyin.find(text.substr(at, unitLength));
    return known == pinyin.end() || known->second.empty() ? noPinyin : known->second[0];
}

// Needs at to lie within the text, or the subtraction below would wrap. With the words "ab" and
// "abc", the text "abcd" gives 2 in mode 1 and 3 in any other. The length is in bytes.
size_t WordChecker::matchAt(const std::string& text, size_t at, size_t longest, int mode) const {
    auto bucket = words.find(bucketOf(text, at));
    if (bucket == words.end()) bucket = words.find(noPinyin);
    if (bucket == words.end()) return 0;
    size_t found = 0;
    std::string window;
    for (size_t length = 1; length <= std::min(longest, text.size() - at); ++length) {
        window += text[at + length - 1];
        if (!bucket->second.contains(window)) continue;
        found = length;
        if (mode == shortest) break;
    }
    return found;
}

std::string WordChecker::replaceSensitiveWord(const std::string& text, const std::string& replacement,
                                              int mode) {
    if (words.empty() || text.empty()) return text;
    std::string result = checkAllStr(text, replacement);

    Unit letters;
    for (size_t i = 0; i < text.size(); ++i) {
        if (!isLetter(text[i])) continue;
        letters.text += text[i];
        letters.places.push_back(i);
    }
    result = checkStrIsSensitive(result, letters, replacement, mode);

    Unit others;
    for (size_t i = 0; i < result.size();) {
        const std::string unit = isPlain(result[i]) ? result.substr(i, 1) : result.substr(i, unitLength);
        // Plain bytes and listed signs are left out, so a word that they split is whole again in
        // others.
        if (!isPlain(unit[0]) && !signs.contains(unit)) {
            others.text += unit;
            // One place for each byte, not for each unit, since matchAt counts in bytes.
            for (size_t byte = 0; byte < unit.size(); ++byte) others.places.push_back(i + byte);
        }
        i += unit.size();
    }
    return checkStrIsSensitive(result, others, replacement, mode);
}

// Words as they stand, each masked in its whole length.
std::string WordChecker::checkAllStr(std::string text, const std::string& replacement) const {
    constexpr size_t longest = 15;
    const std::string original = text;
    for (size_t at = 0; at < original.size();) {
        // Matching reads the untouched copy, so marks already written can't become part of a word.
        const size_t length = matchAt(original, at, longest, shortest);
        if (length > 0) text.replace(at, length, repeated(replacement, length));
        at += std::max<size_t>(length, 1);
    }
    return text;
}

// Words with something between their letters, masked together with it.
std::string WordChecker::checkStrIsSensitive(std::string text, const Unit& letters,
                                             const std::string& replacement, int mode) const {
    constexpr size_t mostMarks = 6;
    const size_t longest = mode == shortest ? 16 : 31;
    long moved = 0;  // by what was replaced before
    for (size_t at = 0; at < letters.text.size();) {
        const size_t length = matchAt(letters.text, at, longest, mode);
        if (length > 0) {
            // A negative moved wraps in the cast and the sum wraps back: place 6 with -2 gives 4.
            const size_t start = letters.places[at] + static_cast<size_t>(moved);
            const size_t end = letters.places[at + length - 1] + static_cast<size_t>(moved);
            const std::string marks = repeated(replacement, std::min(length, mostMarks));
            engine::log("start = %d ; end = %d", static_cast<int>(start), static_cast<int>(end));
            text.replace(start, end - start + 1, marks);
            // For the word "abc" in "a-b-c" and the replacement "*", places 0 to 4 are five bytes
            // that become three marks, so what follows has moved by -2.
            moved += static_cast<long>(marks.size()) - static_cast<long>(end - start + 1);
        }
        at += std::max<size_t>(length, 1);
    }
    return text;
}

// Adds to the words of earlier calls and takes only those that begin with a character that isn't
// plain. The result tells whether the file had content, not whether a word was taken.
bool WordChecker::createDirtyWorldIntoHash(const std::string& file) {
    const std::string text = engine::Files::read(file);
    readRecords(text, 3, lineEnds, 0, 49, [this](const std::string& word) {
        if (!word.empty() && !isPlain(word[0])) wholeWords.insert(word);
    });
    return !text.empty();
}

bool WordChecker::checkIsSensitiveWithHash(const std::string& text, int mode) {
    constexpr size_t longest = 149;
    foundWords.clear();
    for (size_t at = 0; at < text.size();) {
        std::string found;
        for (size_t length = 1; length <= std::min(longest, text.size() - at); ++length) {
            const std::string window = text.substr(at, length);
            if (!wholeWords.contains(window)) continue;
            found = window;
            if (mode == shortest) break;
        }
        // A word is listed once for each time it occurs, as replaceSensitiveWordWithHash replaces
        // one occurrence per entry.
        if (!found.empty()) foundWords.push_back(found);
        // Goes on behind the match, so the finds don't overlap.
        at += std::max<size_t>(found.size(), 1);
    }
    return !foundWords.empty();
}

std::string WordChecker::replaceSensitiveWordWithHash(const std::string& text, const std::string& replacement,
                                                      int mode) {
    std::string result = text;
    checkIsSensitiveWithHash(text, mode);
    for (const std::string& word : foundWords) {
        const size_t at = result.find(word);
        if (at != std::string::npos) result.replace(at, word.size(), replacement);
    }
    return result;
}
