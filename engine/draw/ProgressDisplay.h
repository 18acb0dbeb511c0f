#pragma once

#include "engine/draw/Sprite.h"

namespace engine {

// Shows a part of a picture, by percent: 0 nothing, 100 the whole. Without a picture nothing is drawn.
class ProgressDisplay : public Node {
public:
    enum class Kind { bar, radial };

    static Ptr<ProgressDisplay> create(const Ptr<Sprite>& picture, Kind kind = Kind::bar);
    ProgressDisplay();

    void setPicture(const Ptr<Sprite>& picture);  // never on stage itself: only its frame and colour count
    Sprite* picture() const { return sprite.get(); }
    void setKind(Kind kind) { shape = kind; }
    float percent() const { return part; }
    void setPercent(float percent);                    // held between 0 and 100
    void setRate(Vec2 rate) { growth = rate; }         // bar: (1, 0) grows horizontally, (0, 1) vertically
    void setFixedPoint(Vec2 point) { fixed = point; }  // 0 = left or bottom end, 1 = right or top end
    void setReversed(bool reversed) { backwards = reversed; }  // radial: counter-clockwise from the top

    void draw(Painter& painter, const Transform& toWorld, float opacity) override;

private:
    void drawBar(Painter& painter, const SpriteFrame& frame, const Transform& toWorld, Colour shade) const;
    void drawRadial(Painter& painter, const SpriteFrame& frame, const Transform& toWorld, Colour shade) const;

    Ptr<Sprite> sprite;
    Kind shape = Kind::bar;
    float part = 0;
    Vec2 growth = {1, 1}, fixed = {0.5f, 0.5f};
    bool backwards = false;
};

}  // namespace engine
