/*
 * Plays the update scene from its start to the loading of resources, with the updater's real
 * thread running beside it. The tests write settings or data files into the saves folder, show the
 * scene and step it frame by frame until a text, the loading progress or an opened screen tells
 * that it has moved on. The addresses in the settings refuse connections, so no network is needed.
 */
#include "screens/GameScreen.h"

#include <unistd.h>

#include <fstream>

#include "engine/ui/Find.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Text.h"
#include "game/guide/GuideManager.h"
#include "game/login/VideoManager.h"
#include "game/update/UpdateMgrImp.h"
#include "game/update/UpdateScene.h"
#include "game/update/UpdateView.h"

using engine::findBelow;

namespace {

class UpdateScreen : public GameScreen {
protected:
    void open(const std::string& settings) {
        // In front, so that the update.json written next is found before the app's own. It must be
        // there before the scene is shown.
        engine::Files::addSearchPathInFront(saves.path);
        std::ofstream(saves.path + "/update.json") << settings;
        engine::Stage::get().show(scene);
        step();
    }
    // Until the line at the lower edge says this: the update has a thread of its own.
    void waitFor(const std::string& words) {
        // Sleeping leaves time to the update's thread, and each step lets the scene take over its
        // progress.
        while (status() != words) {
            usleep(1000);
            step();
        }
    }
    std::string status() const { return findBelow<engine::Text>(scene, "statusText")->text(); }

    engine::Ptr<UpdateScene> scene = UpdateScene::create();
};

TEST_F(UpdateScreen, LeadsOnToTheLoadingWithoutANetwork) {
    open(R"({"config": {"url": "http://127.0.0.1:1/"}, "message": {"loadRes": "Loading", "success": 1}})");
    waitFor("Loading");
    EXPECT_FALSE(UpdateMgrImp::getInstance()->getUpdateThread()->joinable());
    run(0.5f);
    EXPECT_GT(Singleton<ResManager>::Get()->getProgress(), 0.2f);

    const auto* bar = findBelow<engine::Picture>(scene, "loadingFontImg");
    const auto* percent = findBelow<engine::Text>(scene, "loadingText");
    EXPECT_GT(bar->size().width, 0.2f * 958);
    const struct {
        float percentage, width;
        const char* text;
    } cases[] = {{4.9f, 47.9f, "4%"}, {5, 47.9f, "5%"}, {50.5f, 483.79f, "50%"}, {100, 958, "100%"}};
    // The full bar is 958 wide, so 50.5 percent gives 483.79. It doesn't get shorter than at 5
    // percent, hence 47.9 for 4.9, while the text drops the fraction and says 4%.
    for (const auto& [percentage, width, text] : cases) {
        dynamic_cast<UpdateView*>(scene->childrenInOrder()[0].get())->setPercentage(percentage);
        EXPECT_NEAR(bar->size().width, width, 0.001f);
        EXPECT_EQ(percent->text(), text);
    }
}

TEST_F(UpdateScreen, AnUpdatedTutorialTeachesInTheSameStart) {
    constexpr int newStep = 349;
    std::ofstream(saves.path + "/Guide.csv") << "names\nremarks\n1,1," << newStep << "\n";
    Singleton<VideoManager>::Get()->setVideoState(VideoManager::VS_COMPLETED);
    open(R"({"config": {"url": "http://127.0.0.1:1/"}})");
    while (opened.empty()) {
        usleep(1000);
        step();
    }
    // A step missing from the table would be reported as finished, so false proves that the new
    // Guide.csv was read.
    EXPECT_FALSE(Singleton<GuideManager>::Get()->checkGuideFinish(newStep)) << "unknown ones count as done";
}

TEST_F(UpdateScreen, LeadsOnUnseenWithoutItsLayout) {
    std::ofstream(saves.path + "/Update.csb") << "<panel";
    open(R"({"config": {"url": "http://127.0.0.1:1/"}})");
    // With a broken layout there is no status text to wait for, so the progress has to show that
    // loading began.
    while (Singleton<ResManager>::Get()->getProgress() == 0) {
        usleep(1000);
        step();
    }
}

TEST_F(UpdateScreen, StaysWithoutItsSettings) {
    // With the root moved, no intact update.json is left to fall back on. The layouts are added
    // again, since the scene needs its status text.
    engine::Files::setResourceRoot(saves.path);  // where the app's own are
    engine::Files::addSearchPath(std::string(RESOURCES) + "/layouts");
    open("{");
    waitFor("1004");
    run(2);
    EXPECT_EQ(status(), "1004");
    EXPECT_EQ(Singleton<ResManager>::Get()->getProgress(), 0);
}

}  // namespace
