/*
 * Checks when a video player tells its events and that it falls silent once removed. The file does
 * not exist in the test folder, so the player starts in one frame and completes in the next, which
 * gives "03".
 */
#include "Screen.h"
#include "engine/media/VideoPlayer.h"

using namespace engine;

// Writes down what a player tells: 0 playing, 1 paused, 2 stopped, 3 completed.
class Videos : public Screen {
protected:
    Videos() : video(place(VideoPlayer::create(), {640, 360}, {1315.6f, 740})) {
        video->setFile("opening.mp4");
        video->play();
        // Set after play(), so an event told during that call would be missed.
        video->onEvent([this](VideoPlayer*, VideoEvent event) {
            events += static_cast<char>('0' + static_cast<int>(event));
            if (react) react(event);
        });
    }

    Ptr<VideoPlayer> video;
    std::string events;
    std::function<void(VideoEvent)> react;
};

TEST_F(Videos, TellInLaterFramesThatTheyPlayAndAreCompleted) {
    EXPECT_EQ(events, "");
    step();
    EXPECT_EQ(events, "0");
    step();
    EXPECT_EQ(events, "03");
    run(1);
    EXPECT_EQ(events, "03");
    video->play();
    run(1);
    EXPECT_EQ(events, "0303");
    EXPECT_EQ(logged.size(), 1u) << "the missing file";
}

TEST_F(Videos, PauseInTheBackgroundAndGoOnAfterwards) {
    step();
    VideoPlayer::pauseAll();
    // Pausing tells at once, without a frame; later frames go on by themselves and add "03".
    EXPECT_EQ(events, "01");
    run(1);
    EXPECT_EQ(events, "0103");
    VideoPlayer::pauseAll();
    EXPECT_EQ(events, "0103") << "it is over";
}

// The opening video removes itself when it is paused, and the background may take its layer away.
TEST_F(Videos, TellNothingAfterTheirRemoval) {
    react = [this](VideoEvent event) {
        if (event != VideoEvent::paused) return;
        scene->removeAll();
        // Lets go of the player inside its own callback, so pauseAll() must bear losing it on the
        // way.
        video = nullptr;
    };
    step();
    VideoPlayer::pauseAll();
    EXPECT_EQ(video, nullptr);
    run(1);
    VideoPlayer::pauseAll();
    EXPECT_EQ(events, "01");
}
