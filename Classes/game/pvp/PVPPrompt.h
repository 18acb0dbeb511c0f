#pragma once

#include "engine/draw/Skeleton.h"
#include "game/basic/ui/Window.h"

// A prompt to somebody who is out of a match: a crying loser, and the way back to the lobby.
class PVPPrompt : public Window {
public:
    void onShow() override { mLoser->play("play"); }

    static void backToLobby();  // over the hub; leaving the battle page ends the battle

protected:
    bool load(const std::string& layout);

private:
    engine::Ptr<engine::Skeleton> mLoser;
};
