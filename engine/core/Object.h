#pragma once

#include <cstddef>
#include <string>
#include <type_traits>
#include <utility>

namespace engine {

// Base of everything that is counted. A count starts at 1 and belongs to the maker: make() passes it to its
// Ptr; members, statics and objects on the stack keep it and are therefore never deleted by the engine.
// Counts are not locked: objects belong to the render thread.
class Object {
public:
    Object() = default;
    virtual ~Object();
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    virtual bool init() { return true; }            // second step of make(): false gives null
    virtual void update(float /*seconds*/) {}       // each frame, once scheduled (see Scheduler)
    virtual bool isActive() const { return true; }  // updates and timers wait while false
    virtual std::string describe() const;  // for log lines: the class name unless a class gives its own

    void retain() { ++count; }
    void release() {
        if (--count == 0) die();
    }
    int references() const { return count; }

private:
    friend class Scheduler;
    void die();

    int count = 1;
    bool scheduled = false;  // the scheduler knows this object and must hear of its end
};

// Holds a counted reference. A raw pointer only looks.
template <class T>
class Ptr {
public:
    Ptr() = default;
    Ptr(std::nullptr_t) {}
    Ptr(T* object) : target(object) {
        if (target) target->retain();
    }
    Ptr(const Ptr& other) : Ptr(other.target) {}
    Ptr(Ptr&& other) noexcept : target(std::exchange(other.target, nullptr)) {}
    template <class U>
    requires std::is_convertible_v<U*, T*> Ptr(const Ptr<U>& other) : Ptr(static_cast<T*>(other.get())) {}
    template <class U>
    requires std::is_convertible_v<U*, T*> Ptr(Ptr<U>&& other) : target(other.detach()) {}
    ~Ptr() {
        if (target) target->release();
    }

    // By value: the old target goes last, when this Ptr already has its new one.
    Ptr& operator=(Ptr other) noexcept {
        std::swap(target, other.target);
        return *this;
    }

    static Ptr adopt(T* object) {  // takes over the maker's count
        Ptr result;
        result.target = object;
        return result;
    }
    T* detach() { return std::exchange(target, nullptr); }

    T* get() const { return target; }
    T* operator->() const { return target; }
    T& operator*() const { return *target; }
    explicit operator bool() const& { return target != nullptr; }
    explicit operator bool() && { return target != nullptr; }
    operator T*() const& { return target; }
    operator T*() && = delete;  // would dangle at once: keep the Ptr

private:
    T* target = nullptr;
};

// Constructs and initialises; null when init() answers false. The way behind every create().
template <class T, class... Arguments>
Ptr<T> make(Arguments&&... arguments) {
    auto object = Ptr<T>::adopt(new T(std::forward<Arguments>(arguments)...));
    return object->init() ? object : nullptr;
}

}  // namespace engine
