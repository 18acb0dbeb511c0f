/*
 * Plays videos that have no pictures: play() enters the player in a shared list and starts a
 * timer, whose first step reports playing and whose second ends the player and reports completed.
 * The list holds bare pointers, so finish(), which completion, removal and the destructor share,
 * takes the player out before it could dangle. pauseAll() walks the list and sets what still runs
 * back to starting, so that its next step reports playing again.
 */
#include "engine/media/VideoPlayer.h"

#include "engine/core/Files.h"
#include "engine/core/Log.h"

namespace engine {

namespace {

constexpr const char* timer = "video";

std::vector<VideoPlayer*>& players() {  // that have been started and are not over
    static auto& players = *new std::vector<VideoPlayer*>;
    return players;
}

std::function<void()>& overListener() {
    static auto& listener = *new std::function<void()>;
    return listener;
}

}  // namespace

Ptr<VideoPlayer> VideoPlayer::create() {
    return make<VideoPlayer>();
}

VideoPlayer::VideoPlayer() = default;

VideoPlayer::~VideoPlayer() {
    finish();
}

void VideoPlayer::play() {
    if (Files::fullPath(file).empty()) logOnce("[trace]There is no video \"" + file + "\"");
    if (state == State::idle) players().push_back(this);
    state = State::starting;
    schedule(timer, 0, [this](float) { step(); });
}

void VideoPlayer::onEvent(std::function<void(VideoPlayer*, VideoEvent)> listener) {
    this->listener = std::move(listener);
}

void VideoPlayer::step() {
    if (state == State::starting) {
        state = State::playing;
        return tell(VideoEvent::playing);
    }
    // Ended before it is reported, so that a listener that calls play() again finds the player
    // idle and gets a fresh start.
    finish();
    tell(VideoEvent::completed);
}

void VideoPlayer::finish() {
    if (state == State::idle) return;
    state = State::idle;
    std::erase(players(), this);
    unschedule(timer);
    if (overListener()) overListener()();
}

void VideoPlayer::tell(VideoEvent event) {
    if (!listener) return;
    const auto held = listener;  // it may set another one
    held(this, event);
}

void VideoPlayer::cleanUp() {
    Widget::cleanUp();
    finish();
}

void VideoPlayer::pauseAll() {
    // A copy that holds the players: a listener may end or remove some of them, which changes the
    // list.
    const std::vector<Ptr<VideoPlayer>> all(players().begin(), players().end());
    for (const Ptr<VideoPlayer>& player : all) {
        if (player->state == State::idle) continue;
        player->state = State::starting;
        player->tell(VideoEvent::paused);
    }
}

void VideoPlayer::onOver(std::function<void()> listener) {
    overListener() = std::move(listener);
}

}  // namespace engine
