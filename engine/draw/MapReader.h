#pragma once

#include <pugixml.hpp>

#include "engine/draw/TileMap.h"

namespace engine {

// Flipped and turned tiles carry these bits, in the file as in the map.
constexpr uint32_t mapFlipX = 1u << 31, mapFlipY = 1u << 30, mapFlipDiagonally = 1u << 29;
constexpr uint32_t mapFlips = 15u << 28;

// Fills a tile map from a TMX file: orthogonal maps of a fixed size, with layer data as CSV, as plain
// elements or in base64 without compression, and tilesets inside the file or beside it.
class MapReader {
public:
    MapReader(TileMap& map, const std::string& file);
    bool read();

private:
    struct Tileset {
        uint32_t first = 0, count = 0;  // tile numbers
        Ptr<Texture> texture;           // null: each tile has a picture of its own
        Size tile;
        float margin = 0, spacing = 0;
        uint32_t columns = 1;
        std::map<uint32_t, std::string> single;
    };
    // What groups of layers pass on to the layers in them.
    struct Look {
        Vec2 offset;  // x to the right, y upwards
        float opacity = 1;
        bool visible = true;
    };

    bool readSize(pugi::xml_node node);
    void readTileset(pugi::xml_node node);
    void readLayers(pugi::xml_node parent, const Look& outer, int depth);
    void readTiles(pugi::xml_node node, const Look& look);
    void readPicture(pugi::xml_node node, const Look& look);
    void readObjects(pugi::xml_node node, const Look& look);
    std::vector<uint32_t> tileNumbers(pugi::xml_node data) const;
    uint32_t cell(uint32_t tileNumber);  // a tile number of the file as a cell of the map
    Ptr<SpriteFrame> picture(uint32_t tileNumber) const;
    float height() const { return map.tiles.height * map.tile.height; }

    TileMap& map;
    const std::string file;
    std::vector<Tileset> tilesets;
    std::map<uint32_t, uint32_t> cells;  // by tile number; 0: has no picture
};

}  // namespace engine
