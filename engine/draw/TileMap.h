#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "engine/draw/SpriteFrame.h"
#include "engine/stage/Node.h"

namespace engine {

// Keys to values as a map file gives them. Absent: 0, 0.0, empty.
class MapValues {
public:
    bool has(const std::string& key) const { return values.contains(key); }
    int integer(const std::string& key) const;
    float real(const std::string& key) const;
    std::string text(const std::string& key) const;
    bool flag(const std::string& key) const;  // "0", "false" and absent are false, any other text is true
    void set(const std::string& key, std::string value) { values[key] = std::move(value); }

private:
    std::map<std::string, std::string, std::less<>> values;
};

// A map from a TMX file. Objects have "x" and "y" as their lower-left corner in map pixels from the map's
// lower-left corner, y upwards, "width" and "height" before rotation, "rotation" clockwise about the
// upper-left corner, "type", and the file's own properties.
class TileMap : public Node {
public:
    static Ptr<TileMap> create(const std::string& tmx);  // null when the file cannot be read
    TileMap();

    Size mapSize() const { return tiles; }  // in tiles
    Size tileSize() const { return tile; }  // in pixels
    // In file order; null when there is no such group.
    const std::vector<MapValues>* objects(const std::string& group) const;
    const MapValues& properties() const { return own; }

    void draw(Painter& painter, const Transform& toWorld, float opacity) override;

private:
    friend class MapReader;

    // A layer of tiles, or a single picture.
    struct MapLayer {
        // Row by row from the top: picture number + 1, flipping in the upper bits.
        std::vector<uint32_t> cells;
        int picture = -1;
        Vec2 offset;  // of its lower-left corner
        float opacity = 1;
    };
    void drawTiles(Painter& painter, const MapLayer& layer, const Transform& toWorld, Colour colour) const;

    Size tiles, tile;
    Size largest;  // tile picture; it may be larger than its cell
    MapValues own;
    std::map<std::string, std::vector<MapValues>> groups;
    std::vector<Ptr<SpriteFrame>> pictures;
    std::vector<MapLayer> layers;
};

}  // namespace engine
