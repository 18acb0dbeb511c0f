/*
 * Unpacks GIF files with giflib and turns them into textures and frame animations. A path goes
 * through open, which reads the file into memory, walks its records once to check the sizes, then
 * starts again from the first byte and unpacks it. GifCanvas then puts the frames together one by
 * one, and each finished picture becomes a texture in the engine's shared store. The map of
 * texture keys by file tells createAnimation what is already made and removeAnimation what to
 * drop.
 */
#include "Gif/GifAnimation.h"

#include <gif_lib.h>

#include <algorithm>
#include <cstdint>
#include <cstdio>
#include <cstring>
#include <memory>

#include "Gif/GifCanvas.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"

namespace {

const std::string ending = ".gif";
constexpr int longestSide = 1024;         // of a picture that is taken for whole
// This is 67,108,864 pixels: a canvas of 1024 by 1024 may have 64 frames, and a 65th is refused.
constexpr int64_t mostPixels = 64 << 20;  // in all frames together

// The giflib handle points to this through UserData, so it must outlive the handle. Callers
// declare it first for that reason.
struct Source {
    std::string bytes;
    size_t position = 0;
};

// Hands giflib the next bytes from memory. Near the end it returns fewer than wanted, which giflib
// takes as a failed read. The position never passes the size, so the subtraction can't wrap round.
int readSource(GifFileType* file, GifByteType* out, int wanted) {
    Source& source = *static_cast<Source*>(file->UserData);
    const size_t length = std::min(static_cast<size_t>(wanted), source.bytes.size() - source.position);
    std::memcpy(out, source.bytes.data() + source.position, length);
    source.position += length;
    return static_cast<int>(length);
}

struct Close {
    void operator()(GifFileType* file) const { DGifCloseFile(file, nullptr); }
};
using Gif = std::unique_ptr<GifFileType, Close>;

bool isSide(int length) {
    return length >= 1 && length <= longestSide;
}

// Walks over the records without unpacking them: a few bytes can claim to be frames of any size and number.
bool isReasonable(GifFileType& file) {
    int64_t pixels = 0;
    GifRecordType record;
    // The sides are checked before the first record, so a canvas of 0 or 1025 pixels is refused at
    // once.
    while (isSide(file.SWidth) && isSide(file.SHeight) && DGifGetRecordType(&file, &record) == GIF_OK) {
        // Only the end mark makes a file reasonable; one that is cut short leaves the loop with a
        // failed read.
        if (record == TERMINATE_RECORD_TYPE) return true;
        int code = 0;
        GifByteType* block = nullptr;
        if (record == IMAGE_DESC_RECORD_TYPE) {
            if (DGifGetImageDesc(&file) != GIF_OK || DGifGetCode(&file, &code, &block) != GIF_OK)
                return false;
            // Each frame becomes a texture as big as the canvas, so a 10 by 10 frame on a 1000 by
            // 1000 canvas counts 1,000,000. Frames larger than the canvas count in full, as they
            // are unpacked in full. The 64-bit factor keeps the product from overflowing.
            pixels +=
                std::max(file.Image.Width * int64_t{file.Image.Height}, file.SWidth * int64_t{file.SHeight});
            if (pixels > mostPixels) return false;
            while (block && DGifGetCodeNext(&file, &block) == GIF_OK) continue;
        } else if (record == EXTENSION_RECORD_TYPE) {
            if (DGifGetExtension(&file, &code, &block) != GIF_OK) return false;
            while (block && DGifGetExtensionNext(&file, &block) == GIF_OK) continue;
        }
        // The block is null once the chain of data ends properly. If it is still set, a read
        // failed in the middle.
        if (block) return false;
    }
    return false;
}

// Null for a file that isn't whole.
Gif open(const std::string& path, Source& source) {
    // The comparison is exact, so ".GIF" is refused. frameKey relies on this ending when it cuts
    // it off.
    if (!path.ends_with(ending)) {
        engine::reportFault("file path is wrong!");
        return nullptr;
    }
    source.bytes = engine::Files::read(path);
    if (source.bytes.empty()) return nullptr;
    Gif file(DGifOpen(&source, readSource, nullptr));
    if (!file || !isReasonable(*file)) return nullptr;
    // The check has used up the bytes, so the second handle needs the position back at the start.
    source.position = 0;
    file.reset(DGifOpen(&source, readSource, nullptr));
    // At least one frame is required, because GifCanvas looks at the first one as soon as it is
    // made.
    const bool whole = file && DGifSlurp(file.get()) == GIF_OK && file->ImageCount > 0;
    return whole ? std::move(file) : nullptr;
}

// A key that is already in the store wins, and the canvas is then not copied into an image.
engine::Texture* makeTexture(const GifCanvas& canvas, const std::string& key) {
    engine::Textures& textures = engine::Textures::get();
    if (engine::Texture* known = textures.find(key)) return known;
    return textures.add(key, engine::Image::create(canvas.width(), canvas.height(), canvas.pixels()));
}

// Puts the number before the ending: "a/run.gif" with 1 gives "a/run_001.gif". From 1000 on the
// number simply gets longer.
std::string frameKey(const std::string& path, int number) {
    char suffix[16];
    std::snprintf(suffix, sizeof suffix, "_%03d", number);
    return path.substr(0, path.size() - ending.size()) + suffix + ending;
}

}  // namespace

int GifAnimation::getTextureList(const std::string& path, std::vector<engine::Texture*>& textures) {
    Source source;
    const Gif file = open(path, source);
    if (!file) return 0;
    const size_t before = textures.size();
    GifCanvas canvas(*file);
    for (int i = 0; i < file->ImageCount; ++i) {
        // This runs even if the frame's texture is known, since the next frame builds on the
        // canvas it leaves.
        canvas.draw(i);
        if (engine::Texture* texture = makeTexture(canvas, frameKey(path, i + 1)))
            textures.push_back(texture);
    }
    return static_cast<int>(textures.size() - before);
}

engine::Texture* GifAnimation::getFristTexture(const std::string& path) {
    Source source;
    const Gif file = open(path, source);
    if (!file) return nullptr;
    GifCanvas canvas(*file);
    canvas.draw(0);
    // The key is the plain path, so this texture is separate from the numbered first frame and
    // isn't among the keys that removeAnimation drops.
    return makeTexture(canvas, path);
}

engine::FrameAnimation* GifAnimation::createAnimation(const GifAnimationDef& def) {
    engine::FrameAnimations& animations = engine::FrameAnimations::get();
    if (frames.contains(def.filePath)) return animations.find(def.filePath);
    std::vector<engine::Texture*> textures;
    // Nothing has been recorded yet, so after a failure the next request tries the file again.
    if (getTextureList(def.filePath, textures) == 0) return nullptr;

    const auto animation = engine::FrameAnimation::create({}, def.delayPerUnit, def.loops);
    animation->setRestoresFrame(def.restoreOriginalFrame);
    for (engine::Texture* texture : textures) {
        animation->addFrame(engine::SpriteFrame::create(texture));
        frames[def.filePath].push_back(texture->key());
    }
    animations.add(def.filePath, animation);
    return animation;
}

void GifAnimation::removeAnimation(const std::string& path) {
    const auto known = frames.find(path);
    if (known == frames.end()) return;
    for (const std::string& key : known->second) engine::Textures::get().remove(key);
    engine::FrameAnimations::get().remove(path);
    // This comes last, because the loop above reads the keys out of this entry.
    frames.erase(known);
}

// The name is copied, since removeAnimation erases the entry that holds it, and the loop starts
// from the new first entry each time.
void GifAnimation::removeAllAnimation() {
    while (!frames.empty()) removeAnimation(std::string(frames.begin()->first));
}
