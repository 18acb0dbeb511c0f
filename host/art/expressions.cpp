/*
 * Draws each face in eight poses with SDL_image and writes them with giflib as one animation. pose
 * changes the SVG text, draw adds its pixels to the picture as a frame, and write reduces the
 * colours of all frames to one palette. The small still is the same SVG with another size in its
 * text. The first face that fails ends the run; files already written stay.
 */
#include <SDL_image.h>
#include <gif_lib.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <fstream>
#include <map>
#include <sstream>
#include <string>
#include <vector>

// Makes the expressions of the chat from the faces that its panel shows:
//   build/release/bin/expressions Resources/expressions
// For each "face_(N).svg" it writes "emoji_(N).gif", which moves, and "emoji_(N).svg", which fits into a line
// of text. To be run again when a face has changed.

namespace {

constexpr int frameCount = 8, mostColours = 255;  // and one for "nothing here"
using Pixels = std::vector<uint32_t>;             // 0xRRGGBB, or nothing

// Colours have a zero top byte, so none of them can equal this.
constexpr uint32_t nothing = 0xff000000;

// The first has to occur in the face's text exactly like this. The viewBox keeps the drawing's
// coordinates while it is shown at 30 pixels.
const std::string size = R"(width="88" height="88")",
                  smallSize = R"(width="30" height="30" viewBox="0 0 88 88")";

struct Picture {
    int width = 0, height = 0;
    std::vector<Pixels> frames;
};

// The face sways and hops in its place.
std::string pose(const std::string& svg, int frame) {
    // One full turn over all frames: frame 8 would be frame 0 again, so the last leads on to the
    // first. At frame 2 the sine is 1 and the doubled cosine -1: turned by 7 degrees and moved by
    // -3.
    const double turn = 2 * M_PI * frame / frameCount;
    std::ostringstream moved;
    // The first '>' is taken for the end of the svg tag, so the text has to begin with that tag.
    const size_t content = svg.find('>') + 1, end = svg.rfind("</svg>");
    moved << svg.substr(0, content) << "<g transform=\"translate(0 " << 3 * std::cos(2 * turn) << ") rotate("
          << 7 * std::sin(turn) << " 44 80)\">" << svg.substr(content, end - content) << "</g></svg>";
    return moved.str();
}

bool draw(const std::string& svg, Picture& picture) {
    SDL_Surface* const drawn = IMG_Load_RW(SDL_RWFromConstMem(svg.data(), int(svg.size())), 1);
    // Whatever format the loader chose, each pixel is 0xAARRGGBB after this.
    SDL_Surface* const surface =
        drawn ? SDL_ConvertSurfaceFormat(drawn, SDL_PIXELFORMAT_ARGB8888, 0) : nullptr;
    SDL_FreeSurface(drawn);
    if (!surface) return false;
    picture.width = surface->w;
    picture.height = surface->h;
    Pixels& pixels = picture.frames.emplace_back();
    for (int y = 0; y < surface->h; ++y) {
        // The pitch is in bytes and may be more than the width needs, so each row is found by it.
        const auto* const row =
            reinterpret_cast<uint32_t*>(static_cast<char*>(surface->pixels) + y * surface->pitch);
        for (int x = 0; x < surface->w; ++x) {
            constexpr uint32_t fewerShades = 0xf8f8f8;
            // A GIF pixel is either there or not, so half opacity decides. The mask drops the
            // alpha and the lowest three bits of each colour: 0xff12abff becomes 0x10a8f8. Fewer
            // shades fit the palette better.
            pixels.push_back(row[x] >> 24 < 128 ? nothing : row[x] & fewerShades);
        }
    }
    SDL_FreeSurface(surface);
    return true;
}

// The colours that occur most.
std::vector<uint32_t> paletteOf(const Picture& picture) {
    std::map<uint32_t, int> counts;
    for (const Pixels& frame : picture.frames) {
        for (const uint32_t pixel : frame) ++counts[pixel];
    }
    counts.erase(nothing);
    std::vector<std::pair<int, uint32_t>> byCount;
    // The negative count puts the most frequent first; equal counts are ordered by colour, so the
    // result is the same each time.
    for (const auto& [colour, count] : counts) byCount.emplace_back(-count, colour);
    std::sort(byCount.begin(), byCount.end());
    std::vector<uint32_t> palette;
    for (const auto& [count, colour] : byCount) {
        if (palette.size() < mostColours) palette.push_back(colour);
    }
    return palette;
}

// The squared distance is enough for a comparison: 0x100000 and 0x080000 are 64 apart.
int distance(uint32_t a, uint32_t b) {
    int sum = 0;
    for (const int shift : {0, 8, 16}) {
        const int difference = int(a >> shift & 255) - int(b >> shift & 255);
        sum += difference * difference;
    }
    return sum;
}

bool write(const Picture& picture, const std::string& file) {
    const std::vector<uint32_t> palette = paletteOf(picture);
    // Colours that found no place in the palette get the nearest one that did.
    const auto indexOf = [&](uint32_t pixel) {
        if (pixel == nothing) return GifPixelType(mostColours);
        const auto nearest = std::min_element(
            palette.begin(), palette.end(),
            [pixel](uint32_t a, uint32_t b) { return distance(a, pixel) < distance(b, pixel); });
        return GifPixelType(nearest - palette.begin());
    };
    ColorMapObject* const colours = GifMakeMapObject(256, nullptr);
    for (size_t i = 0; i < palette.size(); ++i) {
        colours->Colors[i] = {GifByteType(palette[i] >> 16), GifByteType(palette[i] >> 8),
                              GifByteType(palette[i])};
    }

    int error = 0;
    GifFileType* const gif = EGifOpenFileName(file.c_str(), false, &error);
    if (!gif) return false;
    // The control block for transparency and delay needs GIF89a, and the version has to be set
    // before the first output.
    EGifSetGifVersion(gif, true);
    bool isWritten = EGifPutScreenDesc(gif, picture.width, picture.height, 8, mostColours, colours) == GIF_OK;
    // Each frame is cleared before the next, or the old one would show through where the new one
    // has nothing. The delay is in hundredths of a second: eight frames take 0.64 s.
    const GraphicsControlBlock control = {DISPOSE_BACKGROUND, false, 8, mostColours};
    GifByteType extension[4];
    EGifGCBToExtension(&control, extension);
    for (const Pixels& frame : picture.frames) {
        std::vector<GifPixelType> pixels;
        for (const uint32_t pixel : frame) pixels.push_back(indexOf(pixel));
        // The control block holds only for the image that follows it, so it is written before each
        // one.
        isWritten = isWritten && EGifPutExtension(gif, GRAPHICS_EXT_FUNC_CODE, 4, extension) == GIF_OK &&
                    EGifPutImageDesc(gif, 0, 0, picture.width, picture.height, false, nullptr) == GIF_OK &&
                    EGifPutLine(gif, pixels.data(), int(pixels.size())) == GIF_OK;
    }
    GifFreeMapObject(colours);
    // Closing comes first in the expression, so the file is closed even if writing has failed.
    return EGifCloseFile(gif, &error) == GIF_OK && isWritten;
}

}  // namespace

int main(int, char** arguments) {
    const std::string folder = std::string(arguments[1] ? arguments[1] : ".") + "/";
    for (int number = 1; number <= 20; ++number) {
        const std::string name = "_(" + std::to_string(number) + ")";
        std::stringstream face;
        face << std::ifstream(folder + "face" + name + ".svg").rdbuf();
        std::string svg = face.str();
        Picture picture;
        // A file that is missing gives an empty text and fails here too. The replacement below
        // relies on this check, for it needs a place that was found.
        bool isDrawn = svg.find(size) != std::string::npos;
        for (int frame = 0; frame < frameCount && isDrawn; ++frame) isDrawn = draw(pose(svg, frame), picture);
        if (!isDrawn || !write(picture, folder + "emoji" + name + ".gif")) {
            std::fprintf(stderr, "Face %d can't be drawn\n", number);
            return 1;
        }
        svg.replace(svg.find(size), size.size(), smallSize);
        std::ofstream(folder + "emoji" + name + ".svg") << svg;
    }
}
