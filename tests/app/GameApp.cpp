/*
 * Runs the game frame by frame with step and watches it from outside: through the pages it asks
 * for, the countdowns it starts, the search paths it sets and whether music is playing. App
 * records the type of each page message in opened, which most tests compare at the end. Time is
 * passed in by the tests, so long waits need no real time.
 */
#include "game/app/GameApp.h"

#include <SDL_mixer.h>
#include <gmock/gmock.h>

#include "TestGame.h"
#include "game/app/GamePrecedure.h"
#include "game/app/shortcuts.h"
#include "game/basic/BattleMessages.h"
#include "game/basic/ResManager.h"
#include "game/basic/SoundManager.h"
#include "game/basic/TimeCalculator.h"
#include "game/basic/ui/ePageType.h"
#include "game/battle/BattleControl.h"
#include "game/login/VideoManager.h"
#include "game/user/UserObj.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class App : public TestGame {
protected:
    App() {
        pages.react = [this](GameMessage* message) {
            // The cast needs no null check because the listener subscribes to MSG_PAGE alone.
            opened.push_back(dynamic_cast<MessagePage*>(message)->getPageType());
        };
    }

    std::vector<int> opened;
    Listener pages{{MSG_PAGE}};
};

TEST_F(App, StartsWithTheLogo) {
    GameApp app;
    EXPECT_TRUE(app.launched());
    step();
    EXPECT_THAT(opened, ElementsAre(PAGE_LOGO));
}

TEST_F(App, PausesALevelThatNobodyPlaysButNoMatch) {
    GameApp app;
    GamePrecedure& game = *Singleton<GamePrecedure>::Get();
    // Only the two rows without a match ask for the pause page, hence two pages in all. Frames
    // stop for the background but not for a mere loss of focus.
    for (const auto& [match, away] : {std::pair{true, true}, {true, false}, {false, true}, {false, false}}) {
        Singleton<BattleControl>::Get()->setIsPvp(match);
        game.preEnterGame();
        game.setGameIng(true);
        game.setIncheckPoint(!match);
        away ? app.toBackground() : app.focusLost();
        EXPECT_EQ(engine::Stage::get().areFramesStopped(), away);
        EXPECT_EQ(game.getGameIng(), match);
        if (away) app.toForeground();
        // Coming back does not resume a paused level; a match was never interrupted.
        EXPECT_EQ(game.getGameIng(), match);
        step();
        game.preEndGame();
        EXPECT_FALSE(game.getIncheckPoint());
    }
    EXPECT_THAT(opened, ElementsAre(PAGE_PAUSE, PAGE_PAUSE));
}

TEST_F(App, MayBeEndedInTheBackground) {
    GameApp app;
    player().setSaveDataOffLine(true);
    player().setPlayerIconID(7);
    app.toBackground();
    // The icon is read through a second object and without any further call to the app, so
    // toBackground itself must have saved it.
    UserObj next;
    next.initUserObj();
    EXPECT_EQ(next.getPlayerIconID(), 7);
}

TEST_F(App, SearchesUpdatesFirst) {
    resource("GameRecourcePath.csv", "id,path\n2,b\n1,a\n");
    engine::Files::setSearchPaths({""});
    ResManager& resources = *Singleton<ResManager>::Get();
    resources.setResourcePath();
    resources.setUpdateResPath();
    const std::string root = directory + "resources/", updates = directory + "saves//data/Resources/";
    // Update folders come before the installed ones. The two groups run in opposite order: b
    // before a among the updates, a before b under the root, where the bare root also precedes its
    // subfolders.
    EXPECT_THAT(engine::Files::searchPaths(),
                ElementsAre(updates + "b/", updates + "a/", updates, root, root + "a/", root + "b/"));
}

TEST_F(App, LeavesTheLoadingWhenTablesPicturesAndVideoAreDone) {
    ResManager& resources = *Singleton<ResManager>::Get();
    VideoManager& video = *Singleton<VideoManager>::Get();
    Singleton<GamePrecedure>::Get();
    video.setVideoState(VideoManager::VS_PLAYING);
    resources.asyncLoadCsvData();
    resources.syncLoadData();
    for (int frame = 0; frame < 100; ++frame) step();
    // The unfinished video alone holds the loading here: progress stays just below 1 and no page
    // opens until the state becomes completed.
    EXPECT_GT(resources.getProgress(), 0.98f);
    EXPECT_LT(resources.getProgress(), 1);
    EXPECT_THAT(opened, IsEmpty());
    video.setVideoState(VideoManager::VS_COMPLETED);
    for (int frame = 0; frame < 3; ++frame) step();
    EXPECT_THAT(opened, ElementsAre(PAGE_SELECT_WORLD));
    EXPECT_FALSE(Singleton<UserObj>::Get()->checkNoSavaData());
}

// Marching is heard once in three seconds; what a battle left behind is never played.
TEST_F(App, DelayedSoundsWaitForTheirCountdown) {
    SoundManager& sound = *Singleton<SoundManager>::Get();
    Singleton<GamePrecedure>::Get();
    const char* march = "soldier_walk_sound";
    sound.delayPlayEffect(EFFECT_MARCH1, 1);
    step();
    EXPECT_FALSE(countdowns().hasKey(march));
    step(1);
    // The sound starts its countdown at the full 3 s in the frame where its delay runs out.
    EXPECT_EQ(countdowns().getTimeLeft(march), 3);
    sound.delayPlayEffect(EFFECT_MARCH2, 0);
    step(1);
    // The second march is due at once but finds the countdown running. A value of 2 shows that it
    // did not restart it at 3.
    EXPECT_EQ(countdowns().getTimeLeft(march), 2);

    sound.delayPlayEffect(EFFECT_MARCH3, 1);
    // Clears the running countdown while the third march is still waiting. Had that sound
    // survived, the step of 5 s would have played it and set the key again.
    countdowns().cleanData();
    step(5);
    EXPECT_FALSE(countdowns().hasKey(march));
}

// A track plays in a cycle of its own: it waits 2 s, plays 30, is silent for 10.
TEST_F(App, MusicPlaysAndPauses) {
    // Has to be set before SDL opens its audio, so that no sound device is needed.
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    resource("Music.csv", "\n\n-100,world,2,10,30,1,long.wav\n");
    // The length is given because the literal contains zero bytes, at the first of which the
    // string would otherwise end.
    std::string wave(
        "RIFF\x24\x7d\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x40\x1f\0\0\x40\x1f\0\0\1\0\x08\0data\0\x7d\0\0", 44);
    resource("long.wav", wave + std::string(32000, '\x80'));
    loadTables();
    SoundManager& sound = *Singleton<SoundManager>::Get();
    std::string heard;
    const auto listen = [&](int periods) {
        for (; periods > 0; --periods) {
            sound.update(2);
            heard += Mix_PlayingMusic() ? '#' : '.';
        }
    };
    sound.playMusicBg(MUSIC_WORLD);
    listen(24);
    // Each mark stands for 2 s. The first update uses up the wait, then 15 marks make 30 s of
    // music and 5 make 10 s of silence. The music returns without a second wait, which would have
    // added a sixth dot.
    EXPECT_EQ(heard, "###############.....####");

    sound.setIsPlayMusicBg(false);
    sound.stopMusicBg();
    sound.setIsPlayMusicBg(true);   // a new track starts the cycle, this does not
    sound.playMusicBg(MUSIC_SHOP);  // there is none
    heard.clear();
    listen(8);
    // These 16 s outlast both the wait and the silence, so the dots mean that the cycle has
    // stopped and not that it is pausing.
    EXPECT_EQ(heard, "........");
}

}  // namespace
