/*
 * Shows a spinner during a network request and closes itself. setShow() starts the clock, and
 * update() compares it with the limits of the shared ConnectingEvent: past the delay the spinner
 * turns, and on an answer or past the longest wait hide() is called.
 */
#include "game/basic/ui/ConnectingNode.h"

#include "engine/stage/Actions.h"
#include "game/app/Singleton.h"
#include "game/net/NetManager.h"

static ConnectingEvent& connectingEvent() {
    return *Singleton<NetManager>::Get()->getConnectingEvent();
}

bool ConnectingNode::init() {
    engine::Node* const root = loadUI("ui/ConnectingNode.csb");
    if (!root) return false;
    if (engine::Node* text = root->findName("ConnectingText")) text->setVisible(false);
    mSpinner = root->findName("juhua");
    reset();
    return true;
}

// It comes with every request: each would darken the screen for a second.
bool ConnectingNode::_initWindow(Priority priority, engine::Widget* host) {
    if (!Window::_initWindow(priority, host)) return false;
    if (engine::Node* shade = parent()->findName("mShade")) shade->setVisible(false);
    return true;
}

// A change of pages closes it without hide(), so each opening starts afresh.
void ConnectingNode::setShow(bool show) {
    // Asking again while it is open doesn't restart the clock.
    if (show && !isShow()) reset();
    Window::setShow(show);
    if (show) scheduleUpdate();
}

void ConnectingNode::reset() {
    mElapsed = 0;
    mIsIdle = true;
    if (!mSpinner) return;
    mSpinner->stopActions();
    mSpinner->setVisible(false);
}

void ConnectingNode::update(float seconds) {
    const ConnectingEvent& event = connectingEvent();
    mElapsed += seconds;
    const auto waited = [this](int limit) { return mElapsed > static_cast<float>(limit); };
    // Returns even if hide() finds it too early, and tries again at the next update. An answer
    // that comes before the delay is over therefore never starts the spinner.
    if (waited(event.getMaxWaitingTime()) || event.getIsAccepted()) return hide();
    if (!mIsIdle || !waited(event.getDelayTimes())) return;
    mIsIdle = false;
    if (!mSpinner) return;
    mSpinner->setVisible(true);
    mSpinner->run(engine::repeat(engine::rotateBy(0.3f, 180)));
}

void ConnectingNode::hide() {
    constexpr float shortestShow = 1.1f;
    // With an answer after 0.3 seconds, it stays open until 1.1 have passed.
    if (mElapsed < shortestShow) return;
    setShow(false);
    reset();
    connectingEvent().resetEvent();
}
