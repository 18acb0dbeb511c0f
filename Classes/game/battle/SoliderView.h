#pragma once

#include "engine/draw/Sprite.h"

class Solider;

// How a soldier looks: the walking animation of its camp, and the ghost that it leaves.
class SoliderView : public engine::Node {
public:
    static engine::Ptr<SoliderView> create(Solider* solider);
    explicit SoliderView(Solider* solider) : solider(solider) {}
    bool init() override;
    void cleanUp() override;

    void refresh();  // without the animation nothing is shown
    void pause();    // its walk, too
    void resume();
    void face(bool left);
    void show(bool visible);
    engine::Vec2 getWorldPosition() const;
    void playDeadAni();

private:
    Solider* solider;
    engine::Ptr<engine::Sprite> sprite;
};
