#include "engine/java/Java.h"
#include "game/login/VideoManager.h"
#include "game/update/UpdateMgrImp.h"
#include "screens/GameScreen.h"

namespace {

class Logo : public GameScreen {
protected:
    Logo() {
        engine::Java::setStandIn([this](const std::string& method, const auto&) {
            logins += method == "callLogin";
            return std::nullopt;
        });
    }
    ~Logo() override { engine::Java::setStandIn(nullptr); }

    static bool hasLeft() { return UpdateMgrImp::getInstance()->getIsUpdateSceneShow(); }
    static VideoManager& video() { return *Singleton<VideoManager>::Get(); }

    int logins = 0;  // that the channel was asked for
};

TEST_F(Logo, GrowsAndThenAsksTheChannelOnce) {
    go(PAGE_LOGO);
    const engine::Node* const logo = engine::Stage::get().scene()->findDeep("bg_1");
    ASSERT_TRUE(logo);
    EXPECT_NEAR(logo->scale(), 0.8f, 0.02f);
    run(0.2f);
    EXPECT_FLOAT_EQ(logo->scale(), 1);
    run(1.2f);
    // No request after 0.2 + 1.2 = 1.4 seconds, one after 1.6, and no second one in three more.
    EXPECT_EQ(logins, 0);
    run(0.2f);
    EXPECT_EQ(logins, 1);
    run(3);
    EXPECT_EQ(logins, 1);
}

TEST_F(Logo, IsLeftWhenTheVideoPlays) {
    go(PAGE_VIDEO);
    EXPECT_EQ(video().getVideoState(), VideoManager::VS_PLAYING);
    EXPECT_FALSE(hasLeft());
    step();
    EXPECT_TRUE(hasLeft());
    run(0.1f);
    EXPECT_EQ(video().getVideoState(), VideoManager::VS_COMPLETED);
}

TEST_F(Logo, IsLeftWhenTheBackgroundTakesTheVideoAway) {
    go(PAGE_VIDEO);
    ASSERT_FALSE(hasLeft());
    app.toBackground();
    EXPECT_TRUE(hasLeft());
    EXPECT_EQ(video().getVideoState(), VideoManager::VS_COMPLETED);
    EXPECT_EQ(video().getVideoLayer(), nullptr);
}

}  // namespace
