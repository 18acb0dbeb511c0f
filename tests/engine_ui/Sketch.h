/*
 * Turns drawing into text that a test can compare. Sketch::of() lets a node draw itself on a
 * painter which, instead of painting, appends names, boxes and clip brackets to one line in the
 * order of the calls. Colours and blending are dropped; grey is noted. boundsOf() stands apart and
 * gives the box around a list of corners.
 */
#pragma once

#include <algorithm>
#include <sstream>
#include <string>
#include <vector>

#include "engine/draw/Painter.h"
#include "engine/draw/SpriteFrame.h"
#include "engine/stage/Node.h"

// Needs at least one corner. minmax returns whole corners, picked by one coordinate, so just that
// coordinate of each is used.
inline engine::Rect boundsOf(const std::vector<engine::Vec2>& corners) {
    const auto [left, right] = std::ranges::minmax(corners, {}, &engine::Vec2::x);
    const auto [low, high] = std::ranges::minmax(corners, {}, &engine::Vec2::y);
    return {{left.x, low.y}, {right.x - left.x, high.y - low.y}};
}

// Writes down which pictures are drawn, and where: "name x,y widthxheight", letters left out.
class Sketch : public engine::Painter {
public:
    static std::string of(engine::Node& node) {
        Sketch sketch;
        node.visit(sketch, {}, 1);
        return sketch.lines.str();
    }

    // A turned picture is written as the upright box around it.
    void picture(const engine::SpriteFrame& frame, engine::Size size, const engine::Transform& toWorld,
                 engine::Colour, engine::Blend, bool, bool grey) override {
        write(frame.name(), toWorld.bounds({{}, size}), grey);
    }
    void triangles(const engine::Texture* texture, const engine::Corner* corners, int cornerCount, const int*,
                   int, engine::Blend, bool grey) override {
        // Starts from the first corner, so there has to be one. The indices are ignored: corners
        // that no triangle uses widen the box too.
        engine::Vec2 low = corners[0].position, high = low;
        for (int i = 1; i < cornerCount; ++i) {
            const engine::Vec2 at = corners[i].position;
            low = {std::min(low.x, at.x), std::min(low.y, at.y)};
            high = {std::max(high.x, at.x), std::max(high.y, at.y)};
        }
        write(texture ? texture->key() : "", {low, {high.x - low.x, high.y - low.y}}, grey);
    }
    void dim(engine::Colour, const std::vector<std::vector<engine::Vec2>>&) override { lines << " dimmed"; }
    void pushClip(const engine::Rect& area) override { write("[", area, false); }
    void popClip() override { lines << " ]"; }
    // Tests against the whole screen and not against the clip, so what a clip cuts off is still
    // written down.
    bool isVisible(const engine::Rect& bounds) const override {
        return bounds.intersects({{0, 0}, {1280, 720}});
    }

private:
    void write(const std::string& name, const engine::Rect& area, bool grey) {
        // Puts a space between entries but none in front of the first.
        if (lines.tellp() > 0) lines << ' ';
        lines << name << ' ' << area.left() << ',' << area.bottom() << ' ' << area.size.width << 'x'
              << area.size.height << (grey ? " grey" : "");
    }

    std::ostringstream lines;
};
