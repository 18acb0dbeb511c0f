#pragma once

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

    virtual int getCurrTaskId() const { return mCurrTaskId; }
    virtual void setCurrTaskId(int command) { mCurrTaskId = command; }

private:
    void reset();

    int mCurrTaskId = -1;
    float mElapsed = 0;  // since it was opened
    engine::Node* mSpinner = nullptr;
    bool mIsIdle = true;  // the spinner doesn't turn yet
};
