#pragma once

#include <string>

#include "engine/ui/Text.h"

// A text with its shade, both of them from the layout "MyFont.csb".
class MyFont : public engine::Node {
public:
    static engine::Ptr<MyFont> create();
    static engine::Ptr<MyFont> create(const std::string& text);
    bool init() override;

    const std::string& getText() const { return text; }
    void setText(const std::string& value);
    void setScale(float x, float y) override;  // of the two texts; the node keeps its own
    using Node::setScale;
    void setShadeColor(engine::Colour colour);
    void setTextColor(engine::Colour colour);

private:
    engine::Text* shade = nullptr;
    engine::Text* font = nullptr;
    std::string text;
};
