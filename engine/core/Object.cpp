#include "engine/core/Object.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>
#include <typeinfo>

#include "engine/stage/Scheduler.h"

namespace engine {

Object::~Object() {
    if (scheduled) Scheduler::get().cancelAll(this);
}

std::string Object::describe() const {
    int status = 0;
    const std::unique_ptr<char, decltype(&std::free)> name(
        abi::__cxa_demangle(typeid(*this).name(), nullptr, nullptr, &status), &std::free);
    return name ? name.get() : typeid(*this).name();
}

void Object::die() {
    // Destructors may hold the object once more and let go of it again: that must not end it twice.
    count = 1 << 30;
    delete this;
}

}  // namespace engine
