#pragma once

#include <functional>
#include <string>

#include "engine/ui/Widget.h"

namespace engine {

enum class VideoEvent { playing, paused, stopped, completed };

// A video at its place in the tree. There is no decoder: every video counts as one of no length, which shows
// nothing and reports "playing" and "completed", each in a frame of its own after play(). The background
// pauses it; it goes on in the foreground with "playing". Removal ends it without an event.
class VideoPlayer : public Widget {
public:
    static Ptr<VideoPlayer> create();
    VideoPlayer();
    ~VideoPlayer() override;

    void setFile(const std::string& file) { this->file = file; }
    void play();
    void onEvent(std::function<void(VideoPlayer* sender, VideoEvent event)> listener);

    // For the host.
    static void pauseAll();                              // background
    static void onOver(std::function<void()> listener);  // a video is completed, or was removed before

    void cleanUp() override;

private:
    void step();
    void finish();
    void tell(VideoEvent event);

    std::string file;
    std::function<void(VideoPlayer*, VideoEvent)> listener;
    enum class State { idle, starting, playing } state = State::idle;
};

}  // namespace engine
