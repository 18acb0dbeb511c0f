#pragma once

#include <string>

#include "engine/draw/Texture.h"

namespace engine {

// A named part of a picture; often the whole of it.
class SpriteFrame : public Object {
public:
    // The whole texture, or a part of it: origin on top left, as in pictures.
    static Ptr<SpriteFrame> create(const Ptr<Texture>& texture);
    static Ptr<SpriteFrame> create(const Ptr<Texture>& texture, Rect part);
    Texture* texture() const { return picture.get(); }
    Rect part() const { return region; }
    Size originalSize() const { return region.size; }  // untrimmed
    const std::string& name() const { return title; }

private:
    friend class SpriteFrames;
    Ptr<Texture> picture;
    Rect region;
    std::string title;
};

// Frames by name. Sheets (".plist") list frame names and the pictures behind them.
class SpriteFrames {
public:
    static SpriteFrames& get();

    void addSheet(const std::string& plist);           // again: cheap and harmless; missing: one log line
    void removeSheet(const std::string& plist);        // nodes that show a frame keep it
    SpriteFrame* find(const std::string& name) const;  // a loaded frame only

    // The lookup of all callers: a loaded frame of that name, else a file along the search paths. Null and
    // one log line when there is neither.
    Ptr<SpriteFrame> picture(const std::string& name);

private:
    SpriteFrames();
    struct State;
    State* state;
};

}  // namespace engine
