/*
 * Shows a fresh scene on the stage before each test and lets play() pass time in frames of 1/60
 * second, so play(0.5f) makes 30 steps.
 */
#pragma once

#include "engine/draw/Skeleton.h"
#include "engine/stage/Stage.h"
#include "engine_draw/Canvas.h"

// A running scene, stepped by hand.
class OnStage : public testing::Test {
protected:
    void SetUp() override {
        engine::Stage::get().show(scene);
        engine::Stage::get().step(0);
    }
    void play(float seconds) {
        for (int frame = 0; frame < std::lround(seconds * 60); ++frame) engine::Stage::get().step(1 / 60.0f);
    }

    FilesOfATest files;
    engine::Ptr<engine::Scene> scene = engine::Scene::create();
};
