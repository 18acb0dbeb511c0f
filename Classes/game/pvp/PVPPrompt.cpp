/*
 * Loads a prompt's layout, hangs the loser's animation on its mCenter node if there is one, and
 * leads back to the lobby. load must succeed before onShow, which plays mLoser.
 */
#include "game/pvp/PVPPrompt.h"

#include "engine/ui/Find.h"
#include "game/app/Singleton.h"
#include "game/basic/ui/PageFunction.h"

bool PVPPrompt::load(const std::string& layout) {
    engine::Node* const root = loadUI(layout);
    if (!root) return false;
    onLocateClickCallback(root);
    mLoser = engine::Skeleton::create("fla_fail");
    mLoser->setAnchor({0.5f, 0.5f});
    if (auto* const centre = engine::find<engine::Node>(root, "mCenter")) centre->add(mLoser);
    return true;
}

void PVPPrompt::backToLobby() {
    Singleton<PageFunction>::Get()->gotoFunction(PAGE_SELECT_WORLD);
    Singleton<PageFunction>::Get()->gotoFunction(PAGE_PVP);
}
