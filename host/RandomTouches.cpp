/*
 * Chooses touches at random and lets the finger carry them out, one at a time over as many frames
 * as it takes. play asks choose for the next one, which prefers a wanted button and else takes
 * what spot finds. Both ways count in touched what was chosen, so that what was rarely touched
 * comes first. A non-empty "from" means that a touch is under way.
 */
#include "host/RandomTouches.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/stage/Layer.h"
#include "engine/stage/Stage.h"
#include "engine/ui/TextInput.h"
#include "game/app/Singleton.h"
#include "game/basic/ui/PageBase.h"
#include "game/guide/GuideManager.h"

using engine::Random;

namespace {

bool happens(int percent) {
    return Random::integer(1, 100) <= percent;
}

// With the page or dialog that it is part of; a building is part of none.
std::string describe(const Finger::Spot& spot) {
    // Climbs to the nearest page. The text is also a key of touched, so buttons of one name count
    // separately in pages that describe themselves differently.
    const engine::Node* node = spot.button;
    while (node && !dynamic_cast<const PageBase*>(node)) node = node->parent();
    return spot.name + " of " + (!spot.button ? "battle" : node ? node->describe() : "no page");
}

std::string write(engine::Vec2 place) {
    return std::to_string(std::lround(place.x)) + "," + std::to_string(std::lround(place.y));
}

}  // namespace

bool RandomTouches::play(double seconds, const Names& wanted) {
    constexpr size_t handful = 6;
    if (from.empty()) {
        // A pause of 3 lets three frames pass; the touch begins in the fourth.
        if (pause > 0) return --pause, true;
        const std::string touch = choose(wanted);
        engine::log("[trace]touch at %.1f s: %s", seconds, touch.c_str());
        if (last.empty() || last.back() != touch) last.push_back(touch);
        if (last.size() > handful) last.pop_front();
    }
    if (!(to.empty() ? finger.tap(from) : finger.drag(from, to))) return false;
    from.clear();
    return true;
}

std::string RandomTouches::lastTouches() const {
    std::string all;
    for (const std::string& touch : last) all += (all.empty() ? "" : "; ") + touch;
    return all;
}

// Of several that have the name one after the other: most levels are locked.
bool RandomTouches::findFirst(const Names& wanted, std::string& name) {
    const std::vector<Finger::Spot> spots = Finger::spots();
    for (const std::string& button : wanted) {
        // Points into the map, whose entries stay where they are when others are added. On a tie
        // the earlier spot stays: of the counts 2, 1, 1 the second is taken.
        int* least = nullptr;
        for (const Finger::Spot& spot : spots) {
            if (spot.name != button) continue;
            const std::string where = write(spot.place), whole = describe(spot) + " at " + where;
            int& count = touched[whole];
            if (least && count >= *least) continue;
            least = &count;
            from = where;
            name = whole;
        }
        // The order of the names decides: once one of them is found, the later ones aren't looked
        // at.
        if (least) return ++*least, true;
    }
    return false;
}

std::string RandomTouches::choose(const Names& wanted) {
    std::string what, end;
    // A lesson may insist on another one.
    const bool isLed = Singleton<GuideManager>::Get()->getIsRunning();
    if ((!isLed || happens(50)) && findFirst(wanted, what)) {
        // The end of an earlier drag may still be in there and would turn this tap into a drag.
        to.clear();
        pause = 90;  // to see what comes of it
        return what;
    }
    pause = Random::integer(0, happens(5) ? 1800 : 60);  // now and then he only watches
    engine::TextInput& keyboard = engine::TextInput::get();
    if (keyboard.isOpen() && happens(50)) {
        keyboard.type(happens(50) ? "Hello" : "\u9762 %s\\n{1:2}");
        if (happens(50)) keyboard.enter();
    }
    if (happens(2)) {
        engine::Stage::get().keyReleased(engine::backKey);
        what = "the back key, then ";
    }
    // spot appends to the text, so the back key stays in front of it.
    from = spot(what);
    to = happens(40) ? spot(end) : "";
    return what + (to.empty() ? "" : " to ") + end;
}

std::string RandomTouches::spot(std::string& name) {
    std::vector<Finger::Spot> spots = Finger::spots();
    const auto isButton = [](const Finger::Spot& spot) { return spot.button != nullptr; };
    // A spot without a button is a building, and one of them is enough to tell a battle. So
    // something is left even when the buttons are taken out.
    const bool isInBattle = !std::all_of(spots.begin(), spots.end(), isButton);
    if (isInBattle && happens(90)) std::erase_if(spots, isButton);  // else he is out of it at once
    const Finger::Spot* chosen = nullptr;
    int* least = nullptr;
    // Draws up to five times and keeps the least touched, which favours the neglected ones without
    // a fixed order.
    for (int tries = 0; tries < 5 && !spots.empty(); ++tries) {
        const Finger::Spot& spot = spots[Random::integer(0, static_cast<int>(spots.size()) - 1)];
        int& count = touched[describe(spot)];
        if (least && count >= *least) continue;
        least = &count;
        chosen = &spot;
    }
    // Stays as it is when there is no spot, and otherwise in about one case of ten, so that empty
    // places get touched too.
    engine::Vec2 place{Random::real(0, engine::designSize.width), Random::real(0, engine::designSize.height)};
    if (chosen && happens(90)) {
        ++*least;
        place = chosen->place;
        name += describe(*chosen) + " at ";
    }
    const std::string where = write(place);
    name += where;
    return where;
}
