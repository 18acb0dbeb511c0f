#include "engine/core/Object.h"

#include "engine/core/ClassName.h"
#include "engine/stage/Scheduler.h"

namespace engine {

Object::~Object() {
    if (scheduled) Scheduler::get().cancelAll(this);
}

std::string Object::describe() const {
    return className(typeid(*this));
}

void Object::die() {
    // Destructors may hold the object once more and let go of it again: that must not end it twice.
    count = 1 << 30;
    delete this;
}

}  // namespace engine
