#pragma once

#include <algorithm>
#include <vector>

namespace engine {

// The things of one kind that move by themselves. They may come, go and die while a frame steps them; what
// comes then waits for the next frame.
template <class T>
class StepList {
public:
    void add(T* thing) { things.push_back(thing); }  // once only
    void remove(T* thing) {
        const auto found = std::find(things.begin(), things.end(), thing);
        if (found == things.end()) return;
        if (stepping)
            *found = nullptr;
        else
            things.erase(found);
    }
    template <class Step>
    void forEach(Step step) {
        stepping = true;
        const size_t count = things.size();
        for (size_t i = 0; i < count; ++i)
            if (things[i]) step(*things[i]);
        stepping = false;
        std::erase(things, nullptr);
    }
    bool isStepping() const { return stepping; }
    size_t size() const { return things.size(); }

private:
    std::vector<T*> things;
    bool stepping = false;
};

}  // namespace engine
