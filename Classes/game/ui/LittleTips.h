#pragma once

#include <string>

#include "engine/draw/Skeleton.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Text.h"

// The hint bubble of the first levels: a small cook who has something else to say every eight seconds.
class LittleTips : public engine::Node {
public:
    enum EDT : int { left = 1, right = 2 };  // at which edge of the screen

    static engine::Ptr<LittleTips> create(EDT side, bool /*unused*/) {
        return engine::make<LittleTips>(side);
    }
    // One that keeps its text and stays where it is put, with a portrait on demand.
    static engine::Ptr<LittleTips> create(EDT side, const std::string& text, bool flag, engine::Vec2 position,
                                          bool withPortrait);
    explicit LittleTips(EDT side) : side(side) {}
    bool init() override;

    void change(float seconds);  // every eight seconds
    void showTips();

private:
    void turnText(float degrees);
    void place(const std::string& hint);

    EDT side;
    engine::Ptr<engine::Skeleton> figure;
    engine::Ptr<engine::Picture> panel;
    engine::Ptr<engine::Text> text;
    int shownCount = 1;
    int lastHint = -1;
};
