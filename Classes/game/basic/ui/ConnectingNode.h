#pragma once

#include "game/app/Value.h"
#include "game/basic/ui/Window.h"

// The spinner while the network waits for an answer. Closes itself when the answer is there or the wait is
// over, but stays long enough to be seen.
class ConnectingNode : public Window {
public:
    static engine::Ptr<ConnectingNode> create() { return engine::make<ConnectingNode>(); }
    bool init() override;
    bool _initWindow(Priority priority, engine::Widget* host) override;

    void setShow(bool show) override;
    void update(float seconds) override;
    void hide();

    VALUE(int, CurrTaskId, -1);

private:
    void reset();

    float mElapsed = 0;  // since it was opened
    engine::Node* mSpinner = nullptr;
    bool mIsIdle = true;  // the spinner doesn't turn yet
};
