#pragma once

// The one instance of T: every manager and controller is reached through Get(). Made on first use, on the
// render thread, and kept until the process ends.
template <class T>
class Singleton {
public:
    static T* Get() {
        if (!ms_instance) ms_instance = new T;
        return ms_instance;
    }

private:
    static inline T* ms_instance = nullptr;
};
