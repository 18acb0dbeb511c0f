#pragma once

#include "engine/ui/Widget.h"

// Base of all dialogs.
// Not built yet: the dialogs; only their host stands
class Window {
public:
    // Hosts every dialog, and moves with them from page to page. Lives as long as the application object.
    static engine::Ptr<engine::Widget> LAYER_UIMANAGER_LAYER;
};
