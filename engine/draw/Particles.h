#pragma once

#include <memory>
#include <string>

#include "engine/stage/Node.h"

namespace engine {

// Many small pictures that are born, fly and fade, from a ".plist" (format: Resources/formats/particles.md).
// A missing file gives an empty effect, never null.
class Particles : public Node {
public:
    static Ptr<Particles> create(const std::string& plist);
    ~Particles() override;

    void setRemovesItself(bool removes);  // when the last particle is gone and its own actions are over
    bool isOver() const;                  // nothing flies any more, and nothing will

    void draw(Painter& painter, const Transform& toWorld, float opacity) override;

private:
    Particles();
    void step(float seconds);
    void emit(float seconds);

    struct State;
    std::unique_ptr<State> state;
};

}  // namespace engine
