#pragma once

namespace engine {

struct GraphicsAttributes {  // bits; a wish, not a condition
    int red = 8, green = 8, blue = 8, alpha = 8, depth = 24, stencil = 8;
};

// What the host starts. Order of its calls: constructor, attributes, launched once, then frames with focus
// lost, background and foreground any number of times, destructor while files, log and nodes still work.
class Application {
public:
    virtual ~Application() = default;
    virtual GraphicsAttributes graphicsAttributes() const { return {}; }
    virtual bool launched() = 0;
    virtual void focusLost() {}  // still in sight, and frames go on
    virtual void toBackground() = 0;
    virtual void toForeground() = 0;
};

}  // namespace engine
