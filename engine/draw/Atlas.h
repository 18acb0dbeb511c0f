#pragma once

#include <vector>

#include "engine/draw/Texture.h"

struct SDL_Renderer;
struct SDL_Texture;

namespace engine {

// Where pictures lie on the graphics card. Small ones share large pages, so that neighbours in the drawing
// order can go out as one call; large ones get a texture of their own. Grey copies are made at first use.
//
// The last frame can be sent again until the next one begins: what is given back waits until then.
class Atlas {
public:
    struct Spot {
        SDL_Texture* texture = nullptr;  // null: cannot be drawn
        Vec2 origin, perUnit;            // texture coordinates: of the upper-left corner, and per design unit
        bool onPage = false;
    };

    Atlas(SDL_Renderer* renderer, float scale);
    ~Atlas();
    Atlas(const Atlas&) = delete;
    Atlas& operator=(const Atlas&) = delete;
    static Atlas* current();  // null without a renderer

    const Spot& find(const Texture& texture, bool grey);
    Spot white();  // every page has a white point at this place, for plain colours
    void forget(const Texture& texture);
    void setScale(float scale);  // pixels per design unit; pictures are drawn anew when they are next used
    float scale() const { return pixelsPerUnit; }
    void reuse();  // a new frame begins

private:
    friend class Texture;
    struct Area {
        int x, y, width, height;
    };
    struct Page {
        SDL_Texture* texture;
        std::vector<Area> free;
        int pictures;
    };
    struct Copy {
        bool tried = false;
        Spot spot;
        int page = -1;
        Area area = {};
    };
    struct Returned {
        int page;
        Area area;
    };

    const Spot& put(const Texture& texture, bool grey);
    void upload(Copy& copy, const Image& image, Size size);
    void giveBack(const Copy& copy);
    int takeArea(int width, int height, Area& area);  // answers the page
    static bool cut(Page& page, int width, int height, Area& area);
    static void join(Page& page, Area area);
    bool addPage();
    void clear(Page& page) const;

    SDL_Renderer* renderer;
    float pixelsPerUnit;
    int pageSide;
    std::vector<Page> pages;
    std::vector<const Texture*> placed;
    std::vector<Returned> returned;
    std::vector<SDL_Texture*> retired;
    std::vector<unsigned char> framed;  // a picture with its border, on its way to the card
};

struct Texture::Place {
    Atlas& atlas;
    size_t index;           // among all placed ones
    Atlas::Copy copies[2];  // in colour and in grey
};

inline const Atlas::Spot& Atlas::find(const Texture& texture, bool grey) {
    if (texture.place && texture.place->copies[grey].tried) return texture.place->copies[grey].spot;
    return put(texture, grey);
}

}  // namespace engine
