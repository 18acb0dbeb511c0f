#pragma once

// The window that sells one prop.
// Not built yet: the window
class ShopDetailed {
public:
    static void show(int /*propId*/) {}
};
