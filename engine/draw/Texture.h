#pragma once

#include <string>
#include <vector>

#include "engine/core/Geometry.h"
#include "engine/core/Object.h"

namespace engine {

// Pixels in memory: RGBA, 8 bits each, not premultiplied, row 0 on top.
class Image : public Object {
public:
    static Ptr<Image> create(int width, int height, std::vector<unsigned char> rgba);  // null: doesn't fit
    int width() const { return columns; }
    int height() const { return rows; }
    const std::vector<unsigned char>& pixels() const { return data; }

private:
    int columns = 0, rows = 0;
    std::vector<unsigned char> data;
};

// A picture that can be drawn. Where it lies on the graphics card is the renderer's business: small ones
// share large textures. Exists and has its size without a renderer, too.
class Texture : public Object {
public:
    ~Texture() override;
    Size size() const { return content; }  // in design units
    const std::string& key() const { return name; }
    const Image* image() const { return source.get(); }  // what it was made from; null for files

private:
    friend class Atlas;
    friend class Font;
    friend class Textures;
    static Ptr<Texture> create(const std::string& key, Size size, const Ptr<Image>& source);
    Ptr<Image> pixels(float scale) const;  // the image it was made from, or its file read once more

    std::string name;
    Size content;
    Ptr<Image> source;  // null for files
    struct Place;       // the renderer's notes
    mutable Place* place = nullptr;
};

// Textures by key: the picture's name for files.
class Textures {
public:
    static Textures& get();

    // From the cache or a file, for which an SVG of the same name may stand in. Null when there is none.
    Texture* load(const std::string& picture);
    Texture* find(const std::string& key) const;
    Texture* add(const std::string& key, const Ptr<Image>& image);  // keeps an existing one of that key
    void remove(const std::string& key);

private:
    Textures();
    struct State;
    State* state;
};

}  // namespace engine
