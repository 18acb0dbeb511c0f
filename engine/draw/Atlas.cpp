/*
 * Puts pictures onto textures of the graphics card and tells the drawing code where they lie. A
 * picture is placed at its first use: put fetches its pixels for the current scale, turns them
 * grey if asked, and upload finds room on a shared page or makes a texture for it alone. Giving
 * back takes two steps: forget notes the areas and textures in waiting lists, and reuse empties
 * these at the start of the next frame. A new scale forgets all placed pictures and retires the
 * pages.
 */
#include "engine/draw/Atlas.h"

#include <SDL.h>

#include <algorithm>
#include <climits>
#include <cstring>

#include "engine/core/Log.h"

namespace engine {
namespace {

constexpr int border = 1;     // repeats the picture's edge, so that no neighbour shines in
constexpr int whiteSide = 4;  // in the first corner of every page
Atlas* theAtlas = nullptr;

SDL_Texture* createTexture(SDL_Renderer* renderer, int width, int height) {
    SDL_Texture* texture =
        SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, width, height);
    if (!texture) {
        logOnce(std::string("The graphics card takes no more pictures: ") + SDL_GetError());
        return nullptr;
    }
    SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
    return texture;
}

// The weights add up to 0.7, so the grey is darker than the picture and stays within a byte: pure
// green, 255, becomes 124. The alpha is kept.
Ptr<Image> greyCopy(const Image& image) {
    std::vector<unsigned char> pixels = image.pixels();
    for (size_t i = 0; i < pixels.size(); i += 4) {
        const float grey = 0.199f * pixels[i] + 0.487f * pixels[i + 1] + 0.014f * pixels[i + 2];
        pixels[i] = pixels[i + 1] = pixels[i + 2] = static_cast<unsigned char>(std::lround(grey));
    }
    return Image::create(image.width(), image.height(), std::move(pixels));
}

}  // namespace

Atlas::Atlas(SDL_Renderer* renderer, float scale) : renderer(renderer), pixelsPerUnit(scale) {
    SDL_RendererInfo info = {};
    SDL_GetRendererInfo(renderer, &info);
    pageSide = info.max_texture_width > 0 ? std::min(2048, info.max_texture_width) : 2048;
    theAtlas = this;
}

Atlas::~Atlas() {
    setScale(0);
    reuse();
    theAtlas = nullptr;
}

Atlas* Atlas::current() {
    return theAtlas;
}

void Atlas::setScale(float scale) {
    pixelsPerUnit = scale;
    while (!placed.empty()) forget(*placed.back());
    // The pages go as a whole below. Left in the list, these areas would name pages that no longer
    // exist when reuse looks them up.
    returned.clear();
    for (const Page& page : pages) retired.push_back(page.texture);
    pages.clear();
}

void Atlas::reuse() {
    for (const Returned& back : returned) {
        Page& page = pages[back.page];
        // The count still includes what has been given back, so it reaches zero with the last
        // picture; starting the page afresh then spares the joining.
        if (--page.pictures == 0) {
            clear(page);
        } else {
            join(page, back.area);
        }
    }
    returned.clear();
    for (SDL_Texture* texture : retired) SDL_DestroyTexture(texture);
    retired.clear();
}

const Atlas::Spot& Atlas::put(const Texture& texture, bool grey) {
    if (!texture.place) {
        texture.place = new Texture::Place{*this, placed.size(), {}};
        placed.push_back(&texture);
    }
    Copy& copy = texture.place->copies[grey];
    // Set before anything can fail, so that find answers the empty spot from now on instead of
    // trying again at each draw. Forgetting the texture, as setScale does, allows a new attempt.
    copy.tried = true;
    Ptr<Image> image = texture.pixels(pixelsPerUnit);
    if (image && grey) image = greyCopy(*image);
    if (image) upload(copy, *image, texture.size());
    return copy.spot;
}

// The texture must have a place. The last of the list moves into its gap, which keeps the other
// indices valid; if it is the last itself, the swap changes nothing.
void Atlas::forget(const Texture& texture) {
    Texture::Place* place = texture.place;
    for (const Copy& copy : place->copies) giveBack(copy);
    placed[place->index] = placed.back();
    placed[place->index]->place->index = place->index;
    placed.pop_back();
    texture.place = nullptr;
    delete place;
}

void Atlas::giveBack(const Copy& copy) {
    if (copy.page >= 0) returned.push_back({copy.page, copy.area});
    if (copy.page < 0 && copy.spot.texture) retired.push_back(copy.spot.texture);
}

void Atlas::upload(Copy& copy, const Image& image, Size size) {
    const int width = image.width() + 2 * border, height = image.height() + 2 * border;
    copy.area = {0, 0, width, height};
    float side[2] = {static_cast<float>(width), static_cast<float>(height)};
    // With pages of 2048, a picture may share one up to 1024 pixels a side, border included. If no
    // room can be had, page stays -1, the area stays at (0, 0) and the picture gets its own
    // texture.
    if (width <= pageSide / 2 && height <= pageSide / 2) copy.page = takeArea(width, height, copy.area);
    if (copy.page >= 0) {
        copy.spot.texture = pages[copy.page].texture;
        copy.spot.onPage = true;
        side[0] = side[1] = static_cast<float>(pageSide);
    } else {
        copy.spot.texture = createTexture(renderer, width, height);
        if (!copy.spot.texture) return;
    }

    const size_t row = size_t{4} * image.width();
    framed.resize((row + size_t{8} * border) * height);
    unsigned char* to = framed.data();
    for (int y = 0; y < height; ++y) {
        // Clamping repeats the outer rows: for an image of 20 rows, y runs from 0 to 21 and reads
        // row 0 twice, 1 to 18 once and 19 twice.
        const unsigned char* from =
            image.pixels().data() + row * std::clamp(y - border, 0, image.height() - 1);
        std::memcpy(to, from, 4);
        std::memcpy(to + 4, from, row);
        std::memcpy(to + 4 + row, from + row - 4, 4);
        to += row + 8;
    }
    const SDL_Rect area = {copy.area.x, copy.area.y, width, height};
    SDL_UpdateTexture(copy.spot.texture, &area, framed.data(), static_cast<int>(row) + 8);

    // The origin lies inside the border. An image 200 pixels wide for 100 units, on a page of
    // 2048, moves 2 / 2048 per unit.
    copy.spot.origin = {(copy.area.x + border) / side[0], (copy.area.y + border) / side[1]};
    copy.spot.perUnit = {image.width() / size.width / side[0], image.height() / size.height / side[1]};
}

Atlas::Spot Atlas::white() {
    if (pages.empty() && !addPage()) return {};
    const float middle = whiteSide / 2.0f / pageSide;
    // With no step per unit, a whole shape takes its colour from this one point, the middle of the
    // white corner, where linear scaling meets white on all sides.
    return {pages[0].texture, {middle, middle}, {}, true};
}

int Atlas::takeArea(int width, int height, Area& area) {
    for (size_t i = 0; i < pages.size(); ++i) {
        if (cut(pages[i], width, height, area)) return static_cast<int>(i);
    }
    if (!addPage() || !cut(pages.back(), width, height, area)) return -1;
    return static_cast<int>(pages.size()) - 1;
}

// Takes the free area that fits most closely and keeps the larger part of its rest in one piece.
bool Atlas::cut(Page& page, int width, int height, Area& area) {
    int closest = INT_MAX;
    size_t best = 0;
    for (size_t i = 0; i < page.free.size(); ++i) {
        const int right = page.free[i].width - width, below = page.free[i].height - height;
        if (right < 0 || below < 0 || std::min(right, below) >= closest) continue;
        closest = std::min(right, below);
        best = i;
    }
    if (closest == INT_MAX) return false;

    const Area whole = page.free[best];
    page.free[best] = page.free.back();
    page.free.pop_back();
    area = {whole.x, whole.y, width, height};
    const int right = whole.width - width, below = whole.height - height;
    // Taking 30 x 20 from 100 x 50 leaves 70 to the right and 30 below. The right part is larger
    // and gets the full height, 70 x 50; under the picture 30 x 30 remains.
    const bool tallRest = right > below;
    if (right > 0) page.free.push_back({whole.x + width, whole.y, right, tallRest ? whole.height : height});
    if (below > 0) page.free.push_back({whole.x, whole.y + height, tallRest ? width : whole.width, below});
    ++page.pictures;
    return true;
}

// Neighbours that make up a rectangle become one again, or a long evening would crumble the pages.
void Atlas::join(Page& page, Area area) {
    for (size_t i = 0; i < page.free.size();) {
        const Area& other = page.free[i];
        const bool inRow = other.y == area.y && other.height == area.height &&
                           (other.x + other.width == area.x || area.x + area.width == other.x);
        const bool inColumn = other.x == area.x && other.width == area.width &&
                              (other.y + other.height == area.y || area.y + area.height == other.y);
        if (!inRow && !inColumn) {
            ++i;
            continue;
        }
        area = {std::min(area.x, other.x), std::min(area.y, other.y),
                inRow ? area.width + other.width : area.width,
                inRow ? area.height : area.height + other.height};
        // This overwrites what other refers to, so the joined area had to be worked out first.
        page.free[i] = page.free.back();
        page.free.pop_back();
        // The grown area may now match some that were passed over.
        i = 0;
    }
    page.free.push_back(area);
}

bool Atlas::addPage() {
    SDL_Texture* texture = createTexture(renderer, pageSide, pageSide);
    if (!texture) return false;
    const std::vector<unsigned char> white(4 * whiteSide * whiteSide, 255);
    const SDL_Rect corner = {0, 0, whiteSide, whiteSide};
    SDL_UpdateTexture(texture, &corner, white.data(), 4 * whiteSide);
    pages.push_back({texture, {}, 0});
    clear(pages.back());
    return true;
}

void Atlas::clear(Page& page) const {
    // The white corner is in neither area, so pictures can't overwrite it and it outlasts the
    // emptying of a page.
    page.free = {{whiteSide, 0, pageSide - whiteSide, whiteSide},
                 {0, whiteSide, pageSide, pageSide - whiteSide}};
    page.pictures = 0;
}

}  // namespace engine
