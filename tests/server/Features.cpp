/*
 * Holds the one list through which commands find their handlers and features hear of a player's
 * entry. A feature takes part only if it is declared here and entered in the list.
 */
#include "Features.h"

extern const Feature entryFeature, recordFeature, syncFeature, progressFeature, giftsFeature, shopFeature;
extern const Feature matchFeature, roomFeature, standingFeature;
extern const Feature chatFeature, friendFeature;

namespace {

const Feature* const all[] = {
    &entryFeature, &recordFeature,   &syncFeature, &progressFeature, &giftsFeature,  &matchFeature,
    &roomFeature,  &standingFeature, &shopFeature, &chatFeature,     &friendFeature,
};

}  // namespace

std::span<const Feature* const> features() {
    return all;
}

const Handler* findHandler(int command) {
    for (const Feature* feature : all) {
        for (const Handler& handler : feature->handlers) {
            if (handler.command == command) return &handler;
        }
    }
    return nullptr;
}

// The player counts as in before the features are told, so their hooks already see him that way.
void tellEntered(World& world, Player& player, bool isBack) {
    player.isIn = true;
    player.lostAt = 0;
    for (const Feature* feature : all) {
        if (feature->entered) feature->entered(world, player, isBack);
    }
}
