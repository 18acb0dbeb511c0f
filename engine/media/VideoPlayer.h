#pragma once

#include <functional>
#include <string>

#include "engine/ui/Widget.h"

namespace engine {

enum class VideoEvent { playing, paused, stopped, completed };

// A video at its place in the tree, scaled to the widget's size. It goes on while the scene changes; the
// background pauses it, and removal ends it without an event. "playing" comes in a later frame than play(),
// and "completed" always follows: what can't be played counts as a video of no length.
class VideoPlayer : public Widget {
public:
    static Ptr<VideoPlayer> create();

    void setFile(const std::string& file);
    void play();
    void onEvent(std::function<void(VideoPlayer* sender, VideoEvent event)> listener);
};

}  // namespace engine
