/*
 * Loads a picture by name and gives its image and size. read() fetches the bytes, tries an SVG of
 * the same name if there are none, and picks the vector or the pixel decoder by the ending of the
 * name it found. Both decoders look for damage first, since SDL may return a picture even for a
 * cut file. A failure on the way ends as an empty PictureFile.
 */
#include "engine/draw/PictureFile.h"

#include <SDL.h>
#include <SDL_image.h>

#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <cstring>
#include <iterator>
#include <pugixml.hpp>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/draw/XmlValues.h"

namespace engine {
namespace {

constexpr float longestSide = 8192;  // more is a damaged file, and more than graphics cards take

SDL_RWops* reader(const std::string& bytes) {
    // The reader doesn't copy the bytes, so they must stay alive and unchanged until the decoder
    // is done.
    return SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size()));
}

std::string standIn(const std::string& name) {
    const size_t dot = name.rfind('.');
    const size_t slash = name.rfind('/');
    // A dot in a folder's name is no ending: ui/icon.png becomes ui/icon.svg, but v1.2/icon
    // becomes v1.2/icon.svg.
    const bool hasEnding = dot != std::string::npos && (slash == std::string::npos || dot > slash);
    return name.substr(0, hasEnding ? dot : name.size()) + ".svg";
}

bool endsWith(const std::string& name, const char* ending) {
    const size_t length = std::strlen(ending);
    return name.size() >= length && name.compare(name.size() - length, length, ending) == 0;
}

// SDL would draw dashes for minutes along a line that a slip of the hand made miles long.
bool hasSenselessNumber(const char* text) {
    while (*text) {
        if (*text == '#') {  // a colour or a name
            while (std::isalnum(static_cast<unsigned char>(*++text))) continue;
        } else if (std::isdigit(static_cast<unsigned char>(*text))) {
            char* end;
            if (!(std::strtof(text, &end) <= 10 * longestSide)) return true;
            text = end;
        } else {
            ++text;
        }
    }
    return false;
}

// Looks for what SDL's SVG reader doesn't survive.
struct VectorCheck : pugi::xml_tree_walker {
    bool for_each(pugi::xml_node& node) override {
        // It reads past the end of a gradient that has a single stop.
        const auto stops = node.children("stop");
        if (std::distance(stops.begin(), stops.end()) == 1) return false;
        for (const pugi::xml_attribute& attribute : node.attributes()) {
            // An id is a bare name, without the # that marks references to it, so its digits would
            // be taken for a measure.
            if (std::strcmp(attribute.name(), "id") != 0 && hasSenselessNumber(attribute.value()))
                return false;
        }
        return true;
    }
};

// SDL draws what it understands of a cut SVG, so the text is checked here.
Size vectorSize(const std::string& text) {
    pugi::xml_document document;
    VectorCheck check;
    if (!document.load_buffer(text.data(), text.size()) || !document.traverse(check)) return {};
    const pugi::xml_node svg = document.child("svg");
    Size size = {realOf(svg.attribute("width")), realOf(svg.attribute("height"))};
    if (size.width <= 0 || size.height <= 0) {
        // If either side is missing, both come from here: "0 0 64 32" gives 64 by 32.
        const char* box = svg.attribute("viewBox").value();
        float x, y;
        if (std::sscanf(box, "%f%*[ ,]%f%*[ ,]%f%*[ ,]%f", &x, &y, &size.width, &size.height) != 4) return {};
    }
    return size;
}

// The JPEG decoder fills up what a cut file lacks. A whole one ends its picture after the last scan.
bool isCutJpeg(const std::string& bytes) {
    if (bytes.compare(0, 2, "\xFF\xD8") != 0) return false;
    // The last markers count, because an embedded thumbnail brings its own: if the last end is at
    // 5000 and the last scan starts at 9000, the main picture is cut.
    const size_t scan = bytes.rfind("\xFF\xDA");
    const size_t end = bytes.rfind("\xFF\xD9");
    return scan == std::string::npos || end == std::string::npos || end < scan;
}

bool isSensible(Size size) {
    return size.isFinite() && size.width > 0 && size.height > 0 && size.width <= longestSide &&
           size.height <= longestSide;
}

PictureFile decodeVector(const std::string& text, float scale) {
    PictureFile file = {vectorSize(text), nullptr};
    if (!isSensible(file.size)) return {};
    if (scale <= 0) return file;
    // Lowers a scale that would pass the limit: 4096 by 1000 at scale 4 is drawn at 2, as 8192 by
    // 2000, while file.size stays 4096 by 1000.
    scale = std::min(scale, longestSide / std::max(file.size.width, file.size.height));
    const int width = std::max(1, static_cast<int>(std::lround(file.size.width * scale)));
    const int height = std::max(1, static_cast<int>(std::lround(file.size.height * scale)));
    file.image = imageFrom(IMG_LoadSizedSVG_RW(reader(text), width, height));
    return file.image ? file : PictureFile{};
}

PictureFile decodePixels(const std::string& bytes) {
    if (isCutJpeg(bytes)) return {};
    PictureFile file = {{}, imageFrom(IMG_Load_RW(reader(bytes), 1))};
    if (!file.image) return {};
    file.size = {static_cast<float>(file.image->width()), static_cast<float>(file.image->height())};
    return isSensible(file.size) ? file : PictureFile{};
}

}  // namespace

// Takes over the surface and frees it whether or not the conversion works, so the caller must not
// use it again. Null passes through, so a decoder's result can be handed in unchecked.
Ptr<Image> imageFrom(SDL_Surface* surface) {
    if (!surface) return nullptr;
    SDL_Surface* plain = SDL_ConvertSurfaceFormat(surface, SDL_PIXELFORMAT_RGBA32, 0);
    SDL_FreeSurface(surface);
    if (!plain) return nullptr;
    const size_t row = static_cast<size_t>(plain->w) * 4;
    std::vector<unsigned char> pixels(row * plain->h);
    for (int y = 0; y < plain->h; ++y) {
        // Copied row by row, as pitch may be larger than the pixels of a row need.
        std::memcpy(&pixels[y * row], static_cast<unsigned char*>(plain->pixels) + y * plain->pitch, row);
    }
    auto image = Image::create(plain->w, plain->h, std::move(pixels));
    SDL_FreeSurface(plain);
    return image;
}

PictureFile PictureFile::read(const std::string& name, float scale) {
    std::string found = name;
    std::string bytes = Files::read(found);
    if (bytes.empty()) {
        found = standIn(name);
        bytes = Files::read(found);
    }
    if (bytes.empty()) {
        logOnce("There is no picture \"" + name + "\"");
        return {};
    }
    PictureFile file = endsWith(found, ".svg") ? decodeVector(bytes, scale) : decodePixels(bytes);
    // The size tells a failure, not the image: an SVG read with scale 0 has a size and no image.
    if (file.size == Size{}) logOnce("The picture \"" + found + "\" is damaged");
    return file;
}

}  // namespace engine
