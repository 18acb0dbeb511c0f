#pragma once

#include <string>
#include <vector>

#include "engine/stage/Node.h"
#include "game/basic/ui/PowerString.h"

// Lays out a PowerString in lines, as wide as the label was made before: set the width anew before each text,
// since afterwards the label has the size of what it shows.
class StringLabel : public engine::Node {
public:
    static engine::Ptr<StringLabel> create();

    void setTextColor(engine::Colour color) { textColor = color; }  // a text's last colour stays for the next
    void setTextSize(int size) { textSize = size; }
    const std::string& getFontName() const { return fontName; }
    void setFontName(const std::string& font) { fontName = font; }
    bool getSingleLine() const { return singleLine; }
    void setSingleLine(bool single) { singleLine = single; }  // wraps nowhere but at line breaks
    int getLineNum() const { return lineNum; }
    void setLineNum(int most) { lineNum = most; }  // 0: no limit; text beyond it is dropped

    // autoWrap: text runs in whole pieces, cut by estimated widths, instead of character by character.
    void setPowerString(const PowerString& text, bool autoWrap = false);
    int getRealyHight() const { return static_cast<int>(size().height); }
    int getRealyWidth() const { return realyWidth; }
    void visit(engine::Painter& painter, const engine::Transform& parentToWorld,
               float parentOpacity) override;

private:
    bool nextLine();  // false: no more lines
    void addNormalText(const std::string& run);
    void addAutoNormalText(const std::string& run);
    void addImage(const std::string& name);
    void addAni(const std::string& name);
    engine::Ptr<engine::Node> makeText(const std::string& text) const;
    void place(engine::Node& node, engine::Vec2 at, int width, int height);
    bool isFull(float width) const;  // for something so wide
    void resetSizeAndShow();

    bool singleLine = false;
    int lineNum = 0;
    std::string fontName;
    std::vector<engine::Ptr<engine::Node>> lines;  // the first one on top
    int penX = 0;
    int lineCount = 0;
    engine::Colour textColor = {135, 72, 51, 255};
    int textSize = 20;
    int realyWidth = 0;
    float wrapWidth = 0;
};
