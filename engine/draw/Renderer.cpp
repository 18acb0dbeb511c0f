/*
 * Collects a frame's pictures, triangles and veils as corners and indices in window pixels, and
 * hands them to SDL in batches. begin() empties the lists, the drawing methods append to them
 * through batchFor(), addCorners() and addIndices(), and end() sends and shows the result. The
 * batches stay until the next begin(), which lets savePicture() send the same frame again. The
 * clip and the place of the design area are shared by the drawing methods, so resized() must have
 * run before they are used; the constructor sees to that.
 */
#include "engine/draw/Renderer.h"

#include <SDL.h>
#include <SDL_image.h>

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/core/Log.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/SpriteFrame.h"
#include "engine/stage/Stage.h"

namespace engine {
namespace {

// Set by the constructor and cleared by the destructor; it owns nothing.
Renderer* theRenderer = nullptr;

// What goes out as one call: neighbours of one texture, blend mode and clip.
struct Batch {
    SDL_Texture* texture;  // null: holes of the veil
    Blend blend;
    SDL_Rect clip;
    bool onPage;  // plain colours can join in
    // Corners and indices of a batch lie in one unbroken run, because new ones are appended to the
    // last batch. The indices count from firstCorner, not from the start of the frame.
    int firstCorner, cornerCount;
    int firstIndex, indexCount;
};

// The whole frame is noted down first and sent at its end. So pictures can still be loaded while the frame is
// drawn, and a picture of it can be taken after it was shown.
class SdlRenderer : public Renderer {
public:
    // The atlas starts at scale 1 like pixelsPerUnit, so resized() has to tell it the scale only
    // when that differs.
    SdlRenderer(SDL_Window* window, SDL_Renderer* renderer)
        : window(window), renderer(renderer), atlas(renderer, 1) {
        SDL_RendererInfo info = {};
        SDL_GetRendererInfo(renderer, &info);
        wholePixels = info.flags & SDL_RENDERER_SOFTWARE;
        // Named with its class, since virtual calls in a constructor don't reach further than this
        // class anyway.
        SdlRenderer::resized();
        theRenderer = this;
    }
    ~SdlRenderer() override {
        if (veil) SDL_DestroyTexture(veil);
        theRenderer = nullptr;
    }

    void resized() override;
    void begin() override;
    void send() override;
    void end() override;
    Vec2 toDesign(float windowX, float windowY) const override;
    bool savePicture(const std::string& file) override;
    // Counts the holes of a veil as a batch of their own, and falls to 0 at begin().
    int drawCalls() const override { return static_cast<int>(batches.size()); }
    float scale() const override { return pixelsPerUnit; }

    void picture(const SpriteFrame& frame, Size size, const Transform& toWorld, Colour colour, Blend blend,
                 bool flipX, bool grey) override;
    void triangles(const Texture* texture, const Corner* corners, int cornerCount, const int* indices,
                   int indexCount, Blend blend, bool grey) override;
    void dim(Colour colour, const std::vector<std::vector<Vec2>>& holes) override;
    void pushClip(const Rect& area) override;
    void popClip() override;
    bool isVisible(const Rect& worldBounds) const override;

private:
    bool prepareVeil();
    void cutVeil(const Batch& holes);
    // Inline: a battle draws thousands of pictures in a frame.
    inline Batch& batchFor(const Atlas::Spot& spot, Blend blend);
    inline SDL_Vertex* addCorners(Batch& batch, int count);
    inline int* addIndices(Batch& batch, int count);
    template <class T>
    static inline T* take(std::vector<T>& store, int& used, int count);
    SDL_FPoint toWindow(Vec2 world) const {
        // Design units count upwards from the lower edge, window pixels downwards from the upper
        // one, hence the minus.
        return {left + world.x * pixelsPerUnit, bottom - world.y * pixelsPerUnit};
    }

    SDL_Window* window;
    SDL_Renderer* renderer;
    Atlas atlas;
    bool wholePixels = false;  // SDL's software renderer cuts fractions off, so that neighbours part
    float pixelsPerUnit = 1, left = 0, bottom = 0;  // where the design area lies, in pixels
    SDL_Rect designArea = {};
    std::vector<SDL_Rect> clips;
    SDL_Rect clip = {};
    SDL_Texture* veil = nullptr;  // white, as large as the design area, for dim()
    std::vector<Batch> batches;
    std::vector<SDL_Vertex> corners;  // both only grow; a frame uses their first part
    std::vector<int> indices;
    int usedCorners = 0, usedIndices = 0;
};

void SdlRenderer::resized() {
    int width = 0, height = 0;
    SDL_GetRendererOutputSize(renderer, &width, &height);
    // Without an area there is no scale to work out, so the old values stay.
    if (width <= 0 || height <= 0) return;
    // The smaller ratio lets the whole design area fit. A design of 960 x 640 in 1920 x 1080
    // pixels gets min(2, 1.6875) = 1.6875, so 1620 x 1080 pixels are used, with bands of 150 on
    // the left and right.
    const float fitting = std::min(width / designSize.width, height / designSize.height);
    const int shownWidth = static_cast<int>(std::lround(designSize.width * fitting));
    const int shownHeight = static_cast<int>(std::lround(designSize.height * fitting));
    designArea = {(width - shownWidth) / 2, (height - shownHeight) / 2, shownWidth, shownHeight};
    left = static_cast<float>(designArea.x);
    bottom = static_cast<float>(designArea.y + designArea.h);
    clip = designArea;
    if (fitting != pixelsPerUnit) atlas.setScale(fitting);
    pixelsPerUnit = fitting;
}

void SdlRenderer::begin() {
    atlas.reuse();
    batches.clear();
    // The vectors keep their size and contents; just the counters go back, so later frames need no
    // new memory unless they are larger.
    usedCorners = usedIndices = 0;
    clips.clear();
    clip = designArea;
}

void SdlRenderer::send() {
    SDL_RenderSetClipRect(renderer, nullptr);
    // Black also fills the bands, which no batch can reach because their clips never leave the
    // design area.
    SDL_SetRenderDrawColor(renderer, 0, 0, 0, 255);
    SDL_RenderClear(renderer);
    for (const Batch& batch : batches) {
        // The holes are cut just before the batch that draws the veil. So one veil texture can
        // serve several calls of dim() in a frame, each with its own holes.
        if (!batch.texture) {
            cutVeil(batch);
            continue;
        }
        SDL_RenderSetClipRect(renderer, &batch.clip);
        // The blend mode belongs to the texture, and two batches may use one texture with
        // different modes, so it is set again for each.
        SDL_SetTextureBlendMode(batch.texture,
                                batch.blend == Blend::additive ? SDL_BLENDMODE_ADD : SDL_BLENDMODE_BLEND);
        SDL_RenderGeometry(renderer, batch.texture, &corners[batch.firstCorner], batch.cornerCount,
                           &indices[batch.firstIndex], batch.indexCount);
    }
}

void SdlRenderer::end() {
    send();
    SDL_RenderPresent(renderer);
}

// Turns window units into pixels and then undoes toWindow(). Points in the bands are not cut off:
// they give places outside the design area.
Vec2 SdlRenderer::toDesign(float windowX, float windowY) const {
    int width = 0, height = 0, pixelWidth = 0, pixelHeight = 0;
    SDL_GetWindowSize(window, &width, &height);
    SDL_GetRendererOutputSize(renderer, &pixelWidth, &pixelHeight);
    if (width > 0 && height > 0) {  // windows count in units of their own on some screens
        windowX *= static_cast<float>(pixelWidth) / width;
        windowY *= static_cast<float>(pixelHeight) / height;
    }
    return {(windowX - left) / pixelsPerUnit, (bottom - windowY) / pixelsPerUnit};
}

bool SdlRenderer::savePicture(const std::string& file) {
    int width = 0, height = 0;
    SDL_GetRendererOutputSize(renderer, &width, &height);
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, width, height, 24, SDL_PIXELFORMAT_RGB24);
    if (!surface) return false;
    send();  // what was shown is gone from the card
    // The file is written only if the pixels could be read. The error text is logged before
    // anything else calls SDL.
    const bool saved = SDL_RenderReadPixels(renderer, nullptr, SDL_PIXELFORMAT_RGB24, surface->pixels,
                                            surface->pitch) == 0 &&
                       IMG_SavePNG(surface, file.c_str()) == 0;
    if (!saved) log("[warn]The picture \"%s\" can't be saved: %s", file.c_str(), SDL_GetError());
    SDL_FreeSurface(surface);
    return saved;
}

Batch& SdlRenderer::batchFor(const Atlas::Spot& spot, Blend blend) {
    if (!batches.empty()) {
        Batch& last = batches.back();
        // Only the last batch is compared. Joining an earlier one would be wrong, as it would
        // change which picture lies over which and break the unbroken runs. The reference that is
        // returned holds until the next batch is added.
        if (last.texture == spot.texture && last.blend == blend && SDL_RectEquals(&last.clip, &clip))
            return last;
    }
    batches.push_back({spot.texture, blend, clip, spot.onPage, usedCorners, 0, usedIndices, 0});
    return batches.back();
}

template <class T>
T* SdlRenderer::take(std::vector<T>& store, int& used, int count) {
    const size_t needed = static_cast<size_t>(used) + count;
    // Growing to twice the need keeps resizes rare: 6 used and 4 more in a store of 8 make it 20.
    // It can move the store, so a pointer from an earlier call must not be used after another one
    // on the same store.
    if (needed > store.size()) store.resize(2 * needed);
    T* first = store.data() + used;
    used += count;
    return first;
}

SDL_Vertex* SdlRenderer::addCorners(Batch& batch, int count) {
    batch.cornerCount += count;
    return take(corners, usedCorners, count);
}

int* SdlRenderer::addIndices(Batch& batch, int count) {
    batch.indexCount += count;
    return take(indices, usedIndices, count);
}

void SdlRenderer::picture(const SpriteFrame& frame, Size size, const Transform& toWorld, Colour colour,
                          Blend blend, bool flipX, bool grey) {
    if (colour.a == 0 || clip.w <= 0 || clip.h <= 0) return;
    const Atlas::Spot& spot = atlas.find(*frame.texture(), grey);
    // Without a texture the picture is left out. It must not get as far as a batch, since a null
    // texture there stands for holes.
    if (!spot.texture) return;

    const SDL_FPoint origin = toWindow({toWorld.tx, toWorld.ty});
    const float across = size.width * pixelsPerUnit, up = size.height * pixelsPerUnit;
    // The picture's right and up edges as window vectors. The second parts are negative because
    // the window counts downwards.
    const SDL_FPoint x = {toWorld.a * across, -toWorld.b * across}, y = {toWorld.c * up, -toWorld.d * up};

    const Rect part = frame.part();
    float u0 = spot.origin.x + part.left() * spot.perUnit.x;
    float u1 = spot.origin.x + part.right() * spot.perUnit.x;
    const float v0 = spot.origin.y + part.bottom() * spot.perUnit.y;  // pictures count downwards
    const float v1 = spot.origin.y + part.top() * spot.perUnit.y;
    if (flipX) std::swap(u0, u1);

    Batch& batch = batchFor(spot, blend);
    // Taken before the corners are added, as the indices must point at the four new ones: in a
    // batch that already has 8 corners they run from 8 to 11.
    const int first = batch.cornerCount;
    const SDL_Color shade = {colour.r, colour.g, colour.b, colour.a};
    SDL_Vertex* corner = addCorners(batch, 4);
    // Upper left, upper right, lower right, lower left; the triangles are 0, 1, 2 and 0, 2, 3.
    corner[0] = {{origin.x + y.x, origin.y + y.y}, shade, {u0, v0}};
    corner[1] = {{origin.x + x.x + y.x, origin.y + x.y + y.y}, shade, {u1, v0}};
    corner[2] = {{origin.x + x.x, origin.y + x.y}, shade, {u1, v1}};
    corner[3] = {origin, shade, {u0, v1}};
    int* index = addIndices(batch, 6);
    index[0] = first, index[1] = first + 1, index[2] = first + 2;
    index[3] = first, index[4] = first + 2, index[5] = first + 3;
}

void SdlRenderer::triangles(const Texture* texture, const Corner* shape, int cornerCount, const int* order,
                            int indexCount, Blend blend, bool grey) {
    if (cornerCount <= 0 || indexCount <= 0 || clip.w <= 0 || clip.h <= 0) return;
    Atlas::Spot spot;
    if (texture) {
        spot = atlas.find(*texture, grey);
    } else {
        spot = atlas.white();
        // A plain shape takes the page of the batch before it, so that it doesn't split the batch.
        // The place of the white spot is kept, so this relies on white lying at the same place on
        // those pages.
        if (!batches.empty() && batches.back().onPage) spot.texture = batches.back().texture;
    }
    if (!spot.texture) return;

    Batch& batch = batchFor(spot, blend);
    const int first = batch.cornerCount;
    SDL_Vertex* corner = addCorners(batch, cornerCount);
    for (int i = 0; i < cornerCount; ++i) {
        const Corner& from = shape[i];
        corner[i] = {toWindow(from.position),
                     {from.colour.r, from.colour.g, from.colour.b, from.colour.a},
                     {spot.origin.x + from.texture.x * spot.perUnit.x,
                      spot.origin.y + from.texture.y * spot.perUnit.y}};
        if (wholePixels) {
            SDL_FPoint& at = corner[i].position;
            // Corners given at the same place round to the same pixel, so shapes that share an
            // edge still meet.
            at = {std::round(at.x), std::round(at.y)};
        }
    }
    int* index = addIndices(batch, indexCount);
    // The caller's indices count from its own first corner and are moved to where those corners
    // lie in the batch.
    for (int i = 0; i < indexCount; ++i) index[i] = first + order[i];
}

// The holes first, in pixels of the veil; then the veil as a picture in the wanted colour.
void SdlRenderer::dim(Colour colour, const std::vector<std::vector<Vec2>>& holes) {
    if (colour.a == 0 || !prepareVeil()) return;
    const SDL_FPoint origin = {static_cast<float>(designArea.x), static_cast<float>(designArea.y)};
    // The null texture marks the batch for cutVeil(). Its blend and clip are not used, and
    // batchFor() can't join it with the veil that follows.
    batches.push_back({nullptr, Blend::normal, {}, false, usedCorners, 0, usedIndices, 0});
    for (const std::vector<Vec2>& hole : holes) {
        const int first = batches.back().cornerCount, count = static_cast<int>(hole.size());
        SDL_Vertex* corner = addCorners(batches.back(), count);
        for (int i = 0; i < count; ++i) {
            const SDL_FPoint at = toWindow(hole[i]);
            // Alpha 0 is what makes the hole: cutVeil() writes it straight into the veil. Places
            // are counted from the veil's own upper left corner, not the window's.
            corner[i] = {{at.x - origin.x, at.y - origin.y}, {255, 255, 255, 0}, {}};
        }
        // A fan around the hole's first point, which suits convex outlines. Fewer than three
        // points give no triangle and cut nothing.
        for (int i = 2; i < count; ++i) {
            int* index = addIndices(batches.back(), 3);
            index[0] = first, index[1] = first + i - 1, index[2] = first + i;
        }
    }

    // The veil obeys the present clip, while its holes are cut whatever the clip is. White times
    // the shade gives the wanted colour, and alpha 0 stays clear.
    Batch& whole = batchFor({veil, {}, {}, false}, Blend::normal);
    const float right = origin.x + designArea.w, low = origin.y + designArea.h;
    const SDL_Color shade = {colour.r, colour.g, colour.b, colour.a};
    SDL_Vertex* corner = addCorners(whole, 4);
    corner[0] = {origin, shade, {0, 0}};
    corner[1] = {{right, origin.y}, shade, {1, 0}};
    corner[2] = {{right, low}, shade, {1, 1}};
    corner[3] = {{origin.x, low}, shade, {0, 1}};
    const int order[] = {0, 1, 2, 0, 2, 3};
    std::copy(std::begin(order), std::end(order), addIndices(whole, 6));
}

// A frame uses one veil, which is made anew when the window has changed its size since.
bool SdlRenderer::prepareVeil() {
    int width = 0, height = 0;
    if (veil) SDL_QueryTexture(veil, nullptr, nullptr, &width, &height);
    // Without a veil both sizes are still 0 here, so one is made as soon as the design area has a
    // size. After a failure the next call tries again.
    if (width == designArea.w && height == designArea.h) return veil;
    // Batches hold the bare pointer, so the design area must not change its size between two calls
    // of dim() in one frame.
    if (veil) SDL_DestroyTexture(veil);
    veil = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_TARGET, designArea.w,
                             designArea.h);
    if (!veil) logOnce(std::string("The screen can't be dimmed: ") + SDL_GetError());
    return veil;
}

void SdlRenderer::cutVeil(const Batch& holes) {
    SDL_SetRenderTarget(renderer, veil);
    SDL_SetRenderDrawColor(renderer, 255, 255, 255, 255);
    SDL_RenderClear(renderer);
    // Blending has to be off: with normal blending, corners of alpha 0 would leave the white as it
    // is.
    SDL_SetRenderDrawBlendMode(renderer, SDL_BLENDMODE_NONE);
    if (holes.indexCount > 0) {
        SDL_RenderGeometry(renderer, nullptr, &corners[holes.firstCorner], holes.cornerCount,
                           &indices[holes.firstIndex], holes.indexCount);
    }
    // Back to the window, or the batches that follow would be drawn into the veil.
    SDL_SetRenderTarget(renderer, nullptr);
}

void SdlRenderer::pushClip(const Rect& area) {
    const auto pixel = [](float place) {  // damaged layouts ask for any size
        constexpr float limit = 1 << 20;
        // The limit keeps the result and the differences below within an int. NaN becomes the
        // limit, since std::fmin returns its other argument.
        return static_cast<int>(std::lround(std::fmax(std::fmin(place, limit), -limit)));
    };
    const SDL_FPoint from = toWindow({area.left(), area.top()}), to = toWindow({area.right(), area.bottom()});
    const int x = pixel(from.x), y = pixel(from.y);
    // The edges are rounded, not the width and height, so areas that share an edge meet without a
    // gap or an overlap.
    const SDL_Rect wanted = {x, y, pixel(to.x) - x, pixel(to.y) - y};
    clips.push_back(clip);
    // A clip can only shrink within the one around it. Where nothing is left it becomes empty, and
    // picture() and triangles() then return at once. The old clip is pushed in either case, so a
    // popClip() belongs to each call.
    if (!SDL_IntersectRect(&clips.back(), &wanted, &clip)) clip = {};
}

void SdlRenderer::popClip() {
    if (clips.empty()) return;
    clip = clips.back();
    clips.pop_back();
}

bool SdlRenderer::isVisible(const Rect& worldBounds) const {
    const SDL_FPoint from = toWindow({worldBounds.left(), worldBounds.top()});
    const SDL_FPoint to = toWindow({worldBounds.right(), worldBounds.bottom()});
    // Edges that merely touch the clip don't count as visible.
    return from.x < clip.x + clip.w && to.x > clip.x && from.y < clip.y + clip.h && to.y > clip.y;
}

}  // namespace

std::unique_ptr<Renderer> Renderer::create(SDL_Window* window, SDL_Renderer* renderer) {
    // No painter is made without an SDL renderer, and current() stays as it was.
    if (!renderer) return nullptr;
    return std::make_unique<SdlRenderer>(window, renderer);
}

Renderer* Renderer::current() {
    return theRenderer;
}

}  // namespace engine
