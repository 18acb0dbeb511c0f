#pragma once

#include "engine/stage/Application.h"

// What the engine starts: brings the services up in their order, and hears of the background and the end.
class GameApp : public engine::Application {
public:
    GameApp();
    ~GameApp() override;

    engine::GraphicsAttributes graphicsAttributes() const override;
    bool launched() override;
    void focusLost() override;
    void toBackground() override;
    void toForeground() override;

private:
    double mLeft = 0;  // when the app went to the background
};
