#pragma once

#include "game/basic/ui/ActionWindow.h"

// The dialog before a level, in which the player fills the prop bar.
// Not built yet: the dialog; there is none to be found in the window cache
class LevelDialog : public ActionWindow {
public:
    void onClick(engine::Widget* /*cell*/, engine::TouchPhase) {}  // a touch on the list of props
};
