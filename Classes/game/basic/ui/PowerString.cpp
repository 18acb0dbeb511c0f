/*
 * Splits marked-up text into a list of pieces in reading order. init() copies plain runs up to the
 * next backslash through addText(), which also splits them at line feeds, and turns each mark into
 * a piece of its own. Broken marks are skipped, and init() returns true for them as well.
 */
#include "game/basic/ui/PowerString.h"

#include <cctype>

uint32_t parseColorString(const std::string& text) {
    if (text.size() != 6) return 0xffffff;
    uint32_t color = 0;
    for (const char c : text) {
        const int digit = std::isdigit(static_cast<unsigned char>(c))    ? c - '0'
                          : std::isxdigit(static_cast<unsigned char>(c)) ? std::tolower(c) - 'a' + 10
                                                                         : 0;
        // Each digit fills four bits, the first one the highest: "ff8000" becomes 0xff8000. A
        // character that is no hexadecimal digit counts as 0, so "12g456" gives 0x120456.
        color = color << 4 | static_cast<uint32_t>(digit);
    }
    return color;
}

bool PowerString::init(const std::string& markup) {
    source = markup;
    pieces.clear();
    size_t at = 0;
    while (at < markup.size()) {
        if (markup[at] != '\\') {
            const size_t end = std::min(markup.find('\\', at), markup.size());
            addText(markup.substr(at, end - at));
            at = end;
            continue;
        }
        const char kind = ++at < markup.size() ? markup[at] : '\0';
        if (kind == 'n') {
            pieces.push_back({PS_NEXTLINE});
            ++at;
        } else if (kind == 'c' || kind == 'a' || kind == 'p') {
            if (++at >= markup.size()) break;
            if (markup[at++] != '[') continue;  // a broken one: the character that stands there is lost
            if (at >= markup.size()) break;
            // Without a closing bracket the rest of the text is the name or colour; "at" then lies
            // behind the end and the loop stops.
            const size_t end = std::min(markup.find(']', at), markup.size());
            const std::string text = markup.substr(at, end - at);
            at = end + 1;
            if (kind == 'c') {
                pieces.push_back({PS_COLOR, "", parseColorString(text)});
            } else {
                pieces.push_back({kind == 'a' ? PS_ANI : PS_IMAGE, text});
            }
        }
    }
    return true;
}

// Empty runs make no piece: "a", two line feeds and "b" give a text, two new lines and a text.
void PowerString::addText(const std::string& run) {
    size_t start = 0;
    for (size_t end; (end = run.find('\n', start)) != std::string::npos; start = end + 1) {
        if (end > start) pieces.push_back({PS_NORMALTEXT, run.substr(start, end - start)});
        pieces.push_back({PS_NEXTLINE});
    }
    if (start < run.size()) pieces.push_back({PS_NORMALTEXT, run.substr(start)});
}
