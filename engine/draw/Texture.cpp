/*
 * Keeps textures in a table by key and makes each from a picture file or from pixels in memory.
 * Loading asks the table first, then reads the file at the atlas's scale and shows the new texture
 * to the atlas while its pixels are still at hand. Those pixels are dropped before the entry is
 * stored, so they cost no memory later; a texture added from memory keeps its image.
 */
#include "engine/draw/Texture.h"

#include <unordered_map>

#include "engine/draw/Atlas.h"
#include "engine/draw/PictureFile.h"

namespace engine {

Ptr<Image> Image::create(int width, int height, std::vector<unsigned char> rgba) {
    // Dividing first keeps an overflowing product from passing. Division rounds down, though: for
    // 2 by 3 both 24 and 27 bytes give 3, and only the exact test turns 27 away.
    if (width <= 0 || height <= 0 || rgba.size() / 4 / width != static_cast<size_t>(height) ||
        rgba.size() != size_t{4} * width * height) {
        return nullptr;
    }
    auto image = make<Image>();
    image->columns = width;
    image->rows = height;
    image->data = std::move(rgba);
    return image;
}

Ptr<Texture> Texture::create(const std::string& key, Size size, const Ptr<Image>& source) {
    auto texture = make<Texture>();
    texture->name = key;
    texture->content = size;
    texture->source = source;
    return texture;
}

Texture::~Texture() {
    if (place) place->atlas.forget(*this);
}

Ptr<Image> Texture::pixels(float scale) const {
    return source ? source : PictureFile::read(name, scale).image;
}

struct Textures::State {
    std::unordered_map<std::string, Ptr<Texture>> byKey;
};

Textures::Textures() : state(new State) {}

Textures& Textures::get() {
    static auto* textures = new Textures;
    return *textures;
}

Texture* Textures::load(const std::string& picture) {
    if (Texture* known = find(picture)) return known;
    if (picture.empty()) return nullptr;
    Atlas* atlas = Atlas::current();
    const PictureFile file = PictureFile::read(picture, atlas ? atlas->scale() : 0);
    // Nothing is stored for a picture without a size, so the next call tries the file again.
    if (file.size == Size{}) return nullptr;
    auto texture = Texture::create(picture, file.size, file.image);
    // Must come before source is cleared: until then pixels() answers from memory, afterwards it
    // reads the file again.
    if (atlas) atlas->find(*texture, false);
    texture->source = nullptr;
    return (state->byKey[picture] = texture).get();
}

Texture* Textures::find(const std::string& key) const {
    const auto found = state->byKey.find(key);
    return found == state->byKey.end() ? nullptr : found->second.get();
}

Texture* Textures::add(const std::string& key, const Ptr<Image>& image) {
    // An existing entry wins even over a different image; to replace it, remove the key first.
    if (Texture* known = find(key)) return known;
    if (!image) return nullptr;
    const Size size = {static_cast<float>(image->width()), static_cast<float>(image->height())};
    return (state->byKey[key] = Texture::create(key, size, image)).get();
}

void Textures::remove(const std::string& key) {
    // Drops only the table's reference. The bare pointers from load(), find() and add() last as
    // long as some Ptr still holds the texture.
    state->byKey.erase(key);
}

}  // namespace engine
