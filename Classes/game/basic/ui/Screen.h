#pragma once

#include <span>
#include <string_view>

#include "engine/stage/Node.h"
#include "game/basic/SoundManager.h"
#include "game/basic/ui/ePageType.h"

// What there is to know of a page or dialog before it exists.
struct Screen {
    const char* key;                      // such as "LevelDialog.csb"
    engine::Ptr<engine::Node> (*make)();  // a new one; null: there is none
    ePageType page = PAGE_NONE;           // by which the navigator opens it; none: only its owner does
    eMusicType music = eMusicType(0);     // that begins with it; 0: as before
    bool needsNetwork = false;            // the player is told when there is no connection
};

// All of them, listed in game/Screens.cpp: it stands above the screens, while the rest of this folder knows
// none of them.
std::span<const Screen> allScreens();

const Screen* findScreen(std::string_view key);  // null: there is no such screen
const Screen* findScreen(ePageType page);

template <class Kind>
engine::Ptr<Kind> makeScreen(std::string_view key) {  // null: there is none of this kind
    const Screen* const screen = findScreen(key);
    const engine::Ptr<engine::Node> made = screen && screen->make ? screen->make() : nullptr;
    return dynamic_cast<Kind*>(made.get());
}
