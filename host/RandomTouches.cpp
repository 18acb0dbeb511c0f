#include "host/RandomTouches.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/stage/Layer.h"
#include "engine/stage/Stage.h"
#include "engine/ui/TextInput.h"
#include "game/basic/ui/PageBase.h"

using engine::Random;

namespace {

bool happens(int percent) {
    return Random::integer(1, 100) <= percent;
}

// The page or dialog that it is part of; a building is part of none.
std::string pageOf(const engine::Node* node) {
    if (!node) return "battle";
    while (node && !dynamic_cast<const PageBase*>(node)) node = node->parent();
    return node ? node->describe() : "no page";
}

}  // namespace

bool RandomTouches::play(double seconds) {
    if (pause > 0) return --pause, true;
    if (from.empty()) choose(seconds);
    if (!(to.empty() ? finger.tap(from) : finger.drag(from, to))) return false;
    from.clear();
    pause = Random::integer(0, happens(5) ? 1800 : 60);  // now and then he only watches
    return true;
}

void RandomTouches::choose(double seconds) {
    engine::TextInput& keyboard = engine::TextInput::get();
    if (keyboard.isOpen() && happens(50)) {
        keyboard.type(happens(50) ? "Hello" : "\u9762 %s\\n{1:2}");
        if (happens(50)) keyboard.enter();
    }
    std::string what, end;
    if (happens(2)) {
        engine::Stage::get().keyReleased(engine::backKey);
        what = "the back key, then ";
    }
    from = spot(what);
    to = happens(40) ? spot(end) : "";
    engine::log("[trace]touch at %.1f s: %s%s%s", seconds, what.c_str(), to.empty() ? "" : " to ",
                end.c_str());
}

std::string RandomTouches::spot(std::string& name) {
    std::vector<Finger::Spot> spots = Finger::spots();
    const auto isButton = [](const Finger::Spot& spot) { return spot.button != nullptr; };
    const bool isInBattle = !std::all_of(spots.begin(), spots.end(), isButton);
    if (isInBattle && happens(90)) std::erase_if(spots, isButton);  // else he is out of it at once
    const Finger::Spot* chosen = nullptr;
    int* least = nullptr;
    for (int tries = 0; tries < 5 && !spots.empty(); ++tries) {
        const Finger::Spot& spot = spots[Random::integer(0, static_cast<int>(spots.size()) - 1)];
        int& count = touched[spot.name + " of " + pageOf(spot.button)];
        if (least && count >= *least) continue;
        least = &count;
        chosen = &spot;
    }
    engine::Vec2 place{Random::real(0, engine::designSize.width), Random::real(0, engine::designSize.height)};
    if (chosen && happens(90)) {
        ++*least;
        place = chosen->place;
        name += chosen->name + " of " + pageOf(chosen->button) + " at ";
    }
    const std::string where =
        std::to_string(std::lround(place.x)) + "," + std::to_string(std::lround(place.y));
    name += where;
    return where;
}
