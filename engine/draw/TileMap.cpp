/*
 * Draws the layers of a map, each as one picture or as a grid of tiles, and turns the texts of a
 * map file into values. A map is filled by MapReader and handed out only if reading succeeds.
 * Layers are drawn in stored order, so later ones cover earlier ones, and of a grid only the cells
 * that can reach into the design area are visited.
 */
#include "engine/draw/TileMap.h"

#include <algorithm>
#include <charconv>

#include "engine/draw/MapReader.h"
#include "engine/draw/Painter.h"
#include "engine/stage/Stage.h"

namespace engine {

int MapValues::integer(const std::string& key) const {
    const std::string value = text(key);
    int number = 0;
    // On failure from_chars leaves the number at 0. It stops at the first character that doesn't
    // fit, so "12.7" gives 12.
    std::from_chars(value.data(), value.data() + value.size(), number);
    return number;
}

float MapValues::real(const std::string& key) const {
    const std::string value = text(key);
    float number = 0;
    std::from_chars(value.data(), value.data() + value.size(), number);
    // from_chars also accepts "inf" and "nan", which would spoil every position computed from
    // them.
    return std::isfinite(number) ? number : 0;
}

std::string MapValues::text(const std::string& key) const {
    const auto found = values.find(key);
    return found == values.end() ? "" : found->second;
}

bool MapValues::flag(const std::string& key) const {
    const auto found = values.find(key);
    return found != values.end() && found->second != "0" && found->second != "false";
}

TileMap::TileMap() = default;

Ptr<TileMap> TileMap::create(const std::string& tmx) {
    auto map = make<TileMap>();
    return MapReader(*map, tmx).read() ? map : nullptr;
}

const std::vector<MapValues>* TileMap::objects(const std::string& group) const {
    const auto found = groups.find(group);
    return found == groups.end() ? nullptr : &found->second;
}

void TileMap::draw(Painter& painter, const Transform& toWorld, float opacity) {
    for (const MapLayer& layer : layers) {
        const Colour shade = faded(colour(), opacity * layer.opacity);
        if (layer.picture < 0) {
            drawTiles(painter, layer, toWorld, shade);
            continue;
        }
        const SpriteFrame& frame = *pictures[layer.picture];
        const Transform place = {1, 0, 0, 1, layer.offset.x, layer.offset.y};
        painter.picture(frame, frame.originalSize(), place.then(toWorld), shade);
    }
}

// How a tile of the given size has to be turned for the flags that its map gives it.
static Transform flipped(uint32_t cell, Size size) {
    Transform result;
    if (cell & mapFlipDiagonally) {
        // Swaps the axes about the diagonal from upper left to lower right. In a 16 by 32 tile the
        // upper-left corner (0, 32) goes to (0, 16), the upper-left corner of the 32 by 16 result.
        // The flips below need the swapped size.
        result = {0, -1, -1, 0, size.height, size.width};
        std::swap(size.width, size.height);
    }
    // Mirroring moves the tile to the negative side; adding its width brings it back to start at
    // 0.
    if (cell & mapFlipX) result = result.then({-1, 0, 0, 1, size.width, 0});
    if (cell & mapFlipY) result = result.then({1, 0, 0, -1, 0, size.height});
    return result;
}

void TileMap::drawTiles(Painter& painter, const MapLayer& layer, const Transform& toWorld,
                        Colour colour) const {
    const Transform place = Transform{1, 0, 0, 1, layer.offset.x, layer.offset.y}.then(toWorld);
    // The design area in the layer's own coordinates. Under rotation this is the box around it, so
    // a few tiles outside are drawn too.
    const Rect window = place.inverse().bounds({{}, designSize});
    const int columns = static_cast<int>(tiles.width), rows = static_cast<int>(tiles.height);
    const auto within = [](float cell, int count) {
        // Clamped while still a float, since converting one beyond the range of int is undefined.
        return static_cast<int>(std::clamp(std::floor(cell), 0.0f, static_cast<float>(count)));
    };
    // Pictures grow right and up from their cell's lower-left corner, so large ones reach in from
    // further left and below. With the window's left at 100, pictures 64 wide and cells of 32,
    // (100 - 64) / 32 gives column 1. The right and top limits are exclusive.
    const int left = within((window.left() - largest.width) / tile.width, columns);
    const int right = within(window.right() / tile.width + 1, columns);
    const int bottom = within((window.bottom() - largest.height) / tile.height, rows);
    const int top = within(window.top() / tile.height + 1, rows);

    // From the top row down, so that a tall tile covers the row behind it.
    for (int row = top - 1; row >= bottom; --row) {
        // Rows count from the bottom here but are stored from the top: of 10 rows, row 9 is stored
        // first.
        const uint32_t* cells = &layer.cells[static_cast<size_t>(rows - 1 - row) * columns];
        for (int column = left; column < right; ++column) {
            const uint32_t cell = cells[column];
            if (cell == 0) continue;
            const SpriteFrame& frame = *pictures[(cell & ~mapFlips) - 1];
            Transform own = cell & mapFlips ? flipped(cell, frame.originalSize()) : Transform();
            own.tx += column * tile.width;
            own.ty += row * tile.height;
            painter.picture(frame, frame.originalSize(), own.then(place), colour);
        }
    }
}

}  // namespace engine
