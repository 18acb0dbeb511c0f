/*
 * Runs the opening and closing of dialogs that are drawn on an animated board. _initWindow() or
 * the dialog itself loads the board with setAnimation(), which leads the board's events back here.
 * setShow() starts "born" or "end", and windowAniCallback() carries on when that movement is
 * complete: with "stand", or with close(). While "end" plays, mShow stays true and the negative
 * order alone marks the dialog as closing.
 */
#include "game/basic/ui/ActionWindow.h"

#include <array>

#include "engine/stage/Touches.h"

namespace {

constexpr int behindWrapper = -1;  // a closing dialog lies there: the wrapper takes all touches

}  // namespace

bool ActionWindow::_initWindow(Priority priority, engine::Widget* host) {
    struct Board {
        const char *armature, *bone;
    };
    static constexpr std::array<Board, 2> boards = {{
        {"fla_xiaomingban", "xiaomingban_czxczxcz"},  // POP_SMALL_BOARD
        {"fla_damianban", "damianban_ddfsdfww"},      // POP_BIG_BOARD
    }};
    // POP_OWN is 2 and lies past the two entries, so such a dialog keeps the armature it has set
    // itself.
    if (mPopType >= 0 && mPopType < static_cast<int>(boards.size())) {
        const Board& board = boards[mPopType];
        setAnimation(board.armature);
        changeBone(mArmature.get(), board.bone, getUIRoot(), 0);
    }
    return Window::_initWindow(priority, host);
}

bool ActionWindow::setAnimation(const std::string& name) {
    if (!getUIRoot()) return false;
    mArmature = engine::Skeleton::create(name);
    mArmature->onFrame(
        [this](engine::Bone* bone, const std::string& event, int originFrame, int currentFrame) {
            onWindowFrameEvent(bone, event, originFrame, currentFrame);
        });
    mArmature->onMovement(
        [this](engine::Skeleton* armature, engine::MovementEvent event, const std::string& movement) {
            windowAniCallback(armature, event, movement);
        });
    mCenter = getUIRoot()->findName("mCenter");
    engine::Node* const place = mCenter ? mCenter.get() : this;
    place->add(mArmature);
    return true;
}

void ActionWindow::changeBone(engine::Skeleton* armature, const std::string& bone, engine::Node* node,
                              int index) {
    engine::Bone* const carrier = armature ? armature->bone(bone) : nullptr;
    if (carrier && node) carrier->setPicture(node, index);
}

void ActionWindow::setShow(bool show) {
    // mShow is still true while "end" plays, so without this the next line would drop the request.
    // onClose() runs first, and the dialog then opens from the start.
    if (show && isClosing()) close();
    if (show == mShow) return;
    if (show) {
        Add(this);
        mShow = true;
        if (popsOut()) fadeShade(true);
        onActionShow();
        onShow();
        if (mArmature) mArmature->play("born");
        return;
    }
    setOrder(behindWrapper);
    engine::Touches::get().cancel(this);
    onActionClose();
    if (popsOut()) {
        // popsOut() has checked the armature. close() follows from windowAniCallback() once "end"
        // is complete.
        mArmature->play("end");
        fadeShade(false);
    } else {
        close();
    }
}

// Others stand there at once, and go at once.
bool ActionWindow::popsOut() const {
    return mArmature && mArmature->hasMovement("end");
}

void ActionWindow::close() {
    // Otherwise isClosing() would still hold at the next opening.
    setOrder(0);
    Remove(this);
    mShow = false;
    onClose();
}

void ActionWindow::windowAniCallback(engine::Skeleton* armature, engine::MovementEvent event,
                                     const std::string& movement) {
    if (event == engine::MovementEvent::complete) {
        if (movement == "end") close();
        if (movement == "born" && armature->hasMovement("stand")) armature->play("stand");
    }
    // The dialog's own hook comes last: for a completed "end" it runs after onClose().
    aniCallback(armature, event, movement);
}

void ActionWindow::onWindowFrameEvent(engine::Bone* bone, const std::string& event, int originFrame,
                                      int currentFrame) {
    onFrameEvent(bone, event, originFrame, currentFrame);
}

// Each finger acts on the button where it went down, whatever the others have pressed since.
void ActionWindow::onMenuItemAction(std::string name, engine::Widget* sender, engine::TouchPhase phase) {
    constexpr size_t prefix = 4;  // "fla_"
    if (!sender) return;
    if (phase == engine::TouchPhase::ended) return onMenuItemAction(name, sender);
    // substr() throws if the figure is shorter than the prefix, hence the check of its size.
    if (phase != engine::TouchPhase::began || !mArmature || mArmature->figure().size() < prefix) return;
    // The figure "fla_xiaomingban" and the property "ok" lead to the bone "xiaomingban_ok".
    const engine::Bone* bone = mArmature->bone(mArmature->figure().substr(prefix) + "_" + sender->property());
    engine::Skeleton* const feedback = bone ? bone->skeleton() : nullptr;
    if (feedback) feedback->play("play");
}
