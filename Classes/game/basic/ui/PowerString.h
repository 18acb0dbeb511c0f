#pragma once

#include <cstdint>
#include <string>
#include <vector>

enum PS_TYPE : int {
    PS_NORMALTEXT = 0,
    PS_COLOR = 1,
    PS_IMAGE = 2,
    PS_ANI = 3,
    PS_NEXTLINE = 5,
};

// Text with markup, taken apart into pieces for a StringLabel:
//   \n            a new line, like a line feed
//   \c[ff0000]    colour from here on
//   \p[name]      a picture
//   \a[name.gif]  an animated one
// Any other character after a backslash stands for itself.
class PowerString {
public:
    struct Piece {
        PS_TYPE type;
        std::string text = {};  // or the name of the picture
        uint32_t color = 0;     // 0xRRGGBB
    };

    bool init(const std::string& markup);
    const std::vector<Piece>& getTypes() const { return pieces; }
    const std::string& getsText() const { return source; }

private:
    void addText(const std::string& run);
    std::string source;
    std::vector<Piece> pieces;
};

uint32_t parseColorString(const std::string& text);  // six hexadecimal digits; any other length gives white
