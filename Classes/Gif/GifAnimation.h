#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/draw/FrameAnimation.h"

// What a caller wants of a GIF file. The file's own timing doesn't count.
struct GifAnimationDef {
    std::string filePath;
    int loops = -1;                     // -1: endless
    float delayPerUnit = 0.1f;          // seconds per frame
    bool restoreOriginalFrame = false;  // the sprite gets its earlier picture back at the end
};

// Turns GIF files into frame animations. Each file is decoded once; the settings of its first request stay.
class GifAnimation {
public:
    engine::FrameAnimation* createAnimation(const GifAnimationDef& def);  // null: no frame in it
    int getTextureList(const std::string& path,
                       std::vector<engine::Texture*>& textures);  // appended; their number
    engine::Texture* getFristTexture(const std::string& path);
    void removeAnimation(const std::string& path);
    void removeAllAnimation();

private:
    std::map<std::string, std::vector<std::string>> frames;  // keys of the textures, by file
};
