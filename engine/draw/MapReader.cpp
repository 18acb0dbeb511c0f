/*
 * Turns the XML of a tile map into the tile grids, pictures and object groups of a TileMap. The
 * order in read() matters: the size comes first, because turning the file's downward y into the
 * map's upward y needs the height, then the tilesets, and last the layers in file order. Groups
 * hand offset, opacity and visibility down to the layers in them. A tile whose picture can't be
 * found becomes an empty cell and doesn't stop the reading.
 */
#include "engine/draw/MapReader.h"

#include <algorithm>
#include <charconv>
#include <cstdio>
#include <filesystem>

#include "engine/core/Log.h"
#include "engine/draw/XmlValues.h"

namespace engine {

namespace {

// Limits the width and height of a tile as well. A layer has at most 1024 * 1024 = 1048576 cells,
// which a float holds exactly.
constexpr float mostTiles = 1024;  // in a row or column
constexpr int deepestGroup = 16;

// Names in a file are relative to its own folder.
std::string beside(const std::string& file, const char* name) {
    // For maps/a/level.tmx the name ../tiles/grass.png becomes maps/tiles/grass.png, one spelling
    // however it was written.
    return (std::filesystem::path(file).parent_path() / name).lexically_normal().string();
}

std::string textOf(float value) {
    char text[32];
    const int length = std::snprintf(text, sizeof text, "%.9g", static_cast<double>(value));
    return std::string(text, length);
}

void readProperties(pugi::xml_node owner, MapValues& values) {
    for (const pugi::xml_node property : owner.child("properties").children("property")) {
        const auto value = property.attribute("value");
        values.set(property.attribute("name").value(), value ? value.value() : property.child_value());
    }
}

// Whatever isn't a digit separates numbers, so line breaks and a trailing comma do no harm. A
// number too big for 32 bits stays 0, an empty cell, and the search goes on behind its digits.
std::vector<uint32_t> fromText(std::string_view text) {
    std::vector<uint32_t> numbers;
    const char* next = text.data();
    const char* const end = next + text.size();
    while (true) {
        next = std::find_if(next, end, [](char c) { return c >= '0' && c <= '9'; });
        if (next == end) return numbers;
        uint32_t number = 0;
        next = std::from_chars(next, end, number).ptr;
        numbers.push_back(number);
    }
}

// Each digit adds six bits; as soon as eight are held, the oldest eight leave as a byte. Four
// bytes make a number, lowest first: 5, 0, 0, 128 give 0x80000005. Bytes that don't fill a number
// at the end are dropped. Used bits stay above the held ones, where the mask of 255 keeps them
// out.
std::vector<uint32_t> fromBase64(std::string_view text) {
    std::vector<uint32_t> numbers;
    uint64_t bits = 0;
    int held = 0;  // bits
    uint32_t number = 0;
    int bytes = 0;
    for (const char c : text) {
        static constexpr std::string_view digits =
            "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
        const size_t digit = digits.find(c);
        if (digit == digits.npos) continue;  // blanks and the padding
        bits = bits << 6 | digit;
        held += 6;
        if (held < 8) continue;
        held -= 8;
        number |= static_cast<uint32_t>(bits >> held & 255) << 8 * bytes;
        if (++bytes < 4) continue;
        numbers.push_back(number);
        number = 0;
        bytes = 0;
    }
    return numbers;
}

}  // namespace

MapReader::MapReader(TileMap& map, const std::string& file) : map(map), file(file) {}

bool MapReader::read() {
    pugi::xml_document document;
    if (!readXml(file, document)) return false;
    const pugi::xml_node root = document.child("map");
    if (!root || !readSize(root)) {
        logOnce("Not a map that can be shown: " + file);
        return false;
    }
    readProperties(root, map.own);
    // All tilesets must be known before the first layer, since cell() remembers a number without a
    // picture as empty.
    for (const pugi::xml_node node : root.children("tileset")) readTileset(node);
    readLayers(root, {}, 0);
    return true;
}

bool MapReader::readSize(pugi::xml_node node) {
    const std::string_view orientation = node.attribute("orientation").value();
    map.tiles = {std::floor(realOf(node.attribute("width"))), std::floor(realOf(node.attribute("height")))};
    map.tile = {realOf(node.attribute("tilewidth")), realOf(node.attribute("tileheight"))};
    const auto sound = [](float value) { return value >= 1 && value <= mostTiles; };
    if (!sound(map.tiles.width) || !sound(map.tiles.height) || !sound(map.tile.width) ||
        !sound(map.tile.height))
        return false;
    map.setSize({map.tiles.width * map.tile.width, height()});
    return orientation.empty() || orientation == "orthogonal";
}

void MapReader::readTileset(pugi::xml_node node) {
    Tileset set;
    set.first = node.attribute("firstgid").as_uint();

    // Declared out here because node may point into it until the end, and a node doesn't keep its
    // document alive.
    pugi::xml_document external;
    std::string home = file;
    if (const auto source = node.attribute("source")) {
        home = beside(file, source.value());
        if (!readXml(home, external)) return;
        node = external.child("tileset");
    }
    set.tile = {realOf(node.attribute("tilewidth")), realOf(node.attribute("tileheight"))};
    set.margin = std::max(realOf(node.attribute("margin")), 0.0f);
    set.spacing = std::max(realOf(node.attribute("spacing")), 0.0f);
    if (const auto image = node.child("image")) {
        set.texture = Textures::get().load(beside(home, image.attribute("source").value()));
        if (!set.texture || set.tile.width < 1 || set.tile.height < 1) return;
        // Between n tiles lie n - 1 gaps, so one spacing is added before dividing: a length of 100
        // with margin 1, spacing 1 and tiles of 32 gives (100 - 2 + 1) / 33 = 3. The upper limit
        // keeps columns times rows within 32 bits.
        const auto fitting = [&set](float length, float tile) {
            return std::clamp(std::floor((length - 2 * set.margin + set.spacing) / (tile + set.spacing)),
                              0.0f, 1e4f);
        };
        const Size size = set.texture->size();
        set.columns = static_cast<uint32_t>(fitting(size.width, set.tile.width));
        set.count = set.columns * static_cast<uint32_t>(fitting(size.height, set.tile.height));
    }
    for (const pugi::xml_node tile : node.children("tile")) {
        const auto source = tile.child("image").attribute("source");
        if (source) set.single[tile.attribute("id").as_uint()] = beside(home, source.value());
    }
    tilesets.push_back(std::move(set));
}

void MapReader::readLayers(pugi::xml_node parent, const Look& outer, int depth) {
    for (const pugi::xml_node node : parent.children()) {
        const std::string_view kind = node.name();
        // A copy, so that siblings don't affect each other. Offsets add up and opacities multiply:
        // 0.5 within 0.5 gives 0.25.
        Look look = outer;
        look.offset += {realOf(node.attribute("offsetx")), -realOf(node.attribute("offsety"))};
        look.opacity *= std::clamp(realOf(node.attribute("opacity"), 1), 0.0f, 1.0f);
        look.visible = look.visible && node.attribute("visible").as_bool(true);
        if (kind == "layer" && look.visible) readTiles(node, look);
        if (kind == "imagelayer" && look.visible) readPicture(node, look);
        if (kind == "objectgroup") readObjects(node, look);
        if (kind == "group" && depth < deepestGroup) readLayers(node, look, depth + 1);
    }
}

std::vector<uint32_t> MapReader::tileNumbers(pugi::xml_node data) const {
    const std::string_view encoding = data.attribute("encoding").value();
    if (data.attribute("compression").value()[0] != 0) {
        logOnce("Compressed layers are not read, save them as CSV: " + file);
        return {};
    }
    if (encoding == "csv") return fromText(data.child_value());
    if (encoding == "base64") return fromBase64(data.child_value());
    std::vector<uint32_t> numbers;
    for (const pugi::xml_node tile : data.children("tile"))
        numbers.push_back(tile.attribute("gid").as_uint());
    return numbers;
}

void MapReader::readTiles(pugi::xml_node node, const Look& look) {
    TileMap::MapLayer layer;
    layer.offset = look.offset;
    layer.opacity = look.opacity;
    layer.cells = tileNumbers(node.child("data"));
    if (layer.cells.empty()) return;
    // Makes the grid exactly width * height: a short layer is filled up with empty cells, and
    // surplus numbers are cut off.
    layer.cells.resize(static_cast<size_t>(map.tiles.width * map.tiles.height));
    for (uint32_t& number : layer.cells) number = cell(number);
    map.layers.push_back(std::move(layer));
}

// A cell is the index in map.pictures plus one, so that 0 can mean empty, together with the flip
// bits. If 0x80000005 brings in the first picture, plain is 5, the index is 0 and the result
// 0x80000001. The entry starts as 0 before the search, so a number without a picture is searched
// for only once.
uint32_t MapReader::cell(uint32_t tileNumber) {
    const uint32_t plain = tileNumber & ~mapFlips;
    if (plain == 0) return 0;
    const auto [known, isNew] = cells.try_emplace(plain, 0);
    if (isNew) {
        if (const Ptr<SpriteFrame> frame = picture(plain)) {
            map.pictures.push_back(frame);
            const Size size = frame->originalSize();
            map.largest = {std::max(map.largest.width, size.width),
                           std::max(map.largest.height, size.height)};
            known->second = static_cast<uint32_t>(map.pictures.size());
        }
    }
    return known->second == 0 ? 0 : known->second | (tileNumber & mapFlips);
}

// The set with the highest first number not above tileNumber owns it, whatever the order of the
// sets: with 1 and 65, tile 70 is id 5 of the second.
Ptr<SpriteFrame> MapReader::picture(uint32_t tileNumber) const {
    const Tileset* set = nullptr;
    for (const Tileset& each : tilesets)
        if (each.first <= tileNumber && (!set || each.first > set->first)) set = &each;
    if (!set) return nullptr;

    const uint32_t id = tileNumber - set->first;
    if (const auto single = set->single.find(id); single != set->single.end())
        return SpriteFrames::get().picture(single->second);
    // Also guards the division below: a sheet with 0 columns has a count of 0, so its ids end
    // here.
    if (id >= set->count) return nullptr;
    // Ids run along the rows from the upper left. With 4 columns, id 9 is in column 1, row 2;
    // margin 1, spacing 1 and tiles of 32 put its corner at 34, 67.
    const Vec2 place = {static_cast<float>(id % set->columns), static_cast<float>(id / set->columns)};
    return SpriteFrame::create(set->texture, {{set->margin + place.x * (set->tile.width + set->spacing),
                                               set->margin + place.y * (set->tile.height + set->spacing)},
                                              set->tile});
}

void MapReader::readPicture(pugi::xml_node node, const Look& look) {
    const auto source = node.child("image").attribute("source");
    const Ptr<SpriteFrame> frame =
        source ? SpriteFrames::get().picture(beside(file, source.value())) : nullptr;
    if (!frame) return;
    TileMap::MapLayer layer;
    // Counts from 0, unlike the numbers in cells, and must be taken before the picture is added.
    layer.picture = static_cast<int>(map.pictures.size());
    layer.offset = look.offset + Vec2{0, height() - frame->originalSize().height};
    layer.opacity = look.opacity;
    map.pictures.push_back(frame);
    map.layers.push_back(std::move(layer));
}

// The file measures down from the top; the game wants the lower-left corner, y upwards.
void MapReader::readObjects(pugi::xml_node node, const Look& look) {
    std::vector<MapValues>& group = map.groups[node.attribute("name").value()];
    for (const pugi::xml_node object : node.children("object")) {
        MapValues values;
        // The order decides which value wins: attributes replace properties of the same name, and
        // the x and y worked out below replace the file's.
        readProperties(object, values);
        for (const pugi::xml_attribute attribute : object.attributes())
            values.set(attribute.name(), attribute.value());
        if (!object.attribute("type") && object.attribute("class"))  // as newer files call it
            values.set("type", object.attribute("class").value());

        const Vec2 corner = {realOf(object.attribute("x")), realOf(object.attribute("y"))};
        const bool standsOnCorner =
            object.attribute("gid");  // objects with a tile are placed by its lower edge
        // In a map 320 high, an object at y 100 with height 20 gets 320 - 100 - 20 = 200; one with
        // a tile gets 220.
        const float below = standsOnCorner ? 0 : realOf(object.attribute("height"));
        values.set("x", textOf(corner.x + look.offset.x));
        values.set("y", textOf(height() - corner.y - below + look.offset.y));
        group.push_back(std::move(values));
    }
}

}  // namespace engine
