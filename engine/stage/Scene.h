#pragma once

#include "engine/stage/Node.h"

namespace engine {

// The root of what is shown. Has the window's size. The hooks run after the scene's own step of the same
// name.
class Scene : public Node {
public:
    static Ptr<Scene> create();
    bool init() override;

    std::function<void()> entered, enterFinished, leaveBegins, left;

    void onEnter() override;
    void onEnterFinished() override;
    void onLeaveBegins() override;
    void onLeave() override;
};

}  // namespace engine
