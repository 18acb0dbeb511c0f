#pragma once

#include "engine/ui/Widget.h"
#include "game/app/Singleton.h"
#include "game/net/NetManager.h"

// For a button whose second tap would ask the server twice. It takes no taps until whoever gets the answer
// lets it, or until none is to be expected any more.
inline void restUntilAnswered(engine::Widget* button) {
    constexpr float longestWait = 7;
    if (!Singleton<NetManager>::Get()->IsConnect()) return;
    button->setTouchable(false);
    button->scheduleOnce("restUntilAnswered", longestWait, [button](float) {
        button->setTouchable(button->isBright());  // a row of a list may show something else by now
    });
}
