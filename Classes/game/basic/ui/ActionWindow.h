#pragma once

#include "engine/draw/Skeleton.h"
#include "game/basic/ui/Window.h"

enum ActionWindowPopType : int32_t {
    POP_SMALL_BOARD = 0,
    POP_BIG_BOARD = 1,
    POP_OWN = 2,  // the dialog calls setAnimation() in its init()
};

// A dialog that pops in and out: its UI root rides on a bone of an animated board. "born" plays when it
// opens, then "stand"; a closing dialog counts as shown until "end" is over. Until then it takes no touches,
// so that a double tap acts once, and opens anew when it is asked for.
class ActionWindow : public Window {
public:
    void setPopType(ActionWindowPopType type) { mPopType = type; }  // in init()
    bool setAnimation(const std::string& name);  // in the UI root's "mCenter", if there is one
    void changeBone(engine::Skeleton* armature, const std::string& bone, engine::Node* node, int index);

    void setShow(bool show) override;
    bool _initWindow(Priority priority, engine::Widget* host) override;

    // "Touch" buttons: the touch plays the button's feedback, and its end calls the handler of two arguments.
    void onMenuItemAction(std::string /*name*/, engine::Widget* /*sender*/) override {}
    void onMenuItemAction(std::string name, engine::Widget* sender, engine::TouchPhase phase) override;

    virtual void windowAniCallback(engine::Skeleton* armature, engine::MovementEvent event,
                                   const std::string& movement);
    virtual void aniCallback(engine::Skeleton*, engine::MovementEvent, const std::string& /*movement*/) {}
    virtual void onFrameEvent(engine::Bone*, const std::string& /*event*/, int /*originFrame*/,
                              int /*currentFrame*/) {}
    virtual void onActionClose() {}  // closing begins; onClose() follows when it is over
    virtual void onActionShow() {}   // before onShow()

protected:
    engine::Skeleton* getArmature() const { return mArmature.get(); }
    engine::Node* getCenter() const { return mCenter.get(); }

private:
    void onWindowFrameEvent(engine::Bone* bone, const std::string& event, int originFrame, int currentFrame);
    bool isClosing() const { return order() < 0; }
    bool popsOut() const;
    void close();

    engine::Ptr<engine::Skeleton> mArmature;
    engine::Ptr<engine::Node> mCenter;
    ActionWindowPopType mPopType = POP_SMALL_BOARD;
};
