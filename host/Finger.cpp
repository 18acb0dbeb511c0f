/*
 * Turns a text such as a button's name or a building's number into a place on the screen, and
 * plays a touch there over several frames. Everything rests on one list of touchable widgets in
 * the order in which a touch reaches them; a target counts when nothing earlier in that list takes
 * the touch. press() puts the finger down, tap() and drag() then fill the way, and goOn() sends
 * one step of it per call. While the way isn't empty, the names are not looked up again.
 */
#include "host/Finger.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <vector>

#include "engine/stage/Stage.h"
#include "engine/ui/Widgets.h"
#include "game/app/Singleton.h"
#include "game/battle/BaseBuild.h"
#include "game/battle/BattleControl.h"

using engine::Node;
using engine::TouchPhase;
using engine::Vec2;
using engine::Widget;

namespace {

Vec2 middleOf(const Widget& widget) {
    return widget.toWorld({widget.size().width / 2, widget.size().height / 2});
}

// In the order in which a touch reaches them.
void collect(Node* node, std::vector<Widget*>& found) {
    if (!node || !node->isVisible()) return;
    const auto children = node->childrenInOrder();
    auto child = children.rbegin();
    // Children with orders -1, 0 and 2 are visited as 2, 0, the node itself, then -1. This relies
    // on childrenInOrder() being sorted, since the first negative order ends the loop.
    for (; child != children.rend() && (*child)->order() >= 0; ++child) collect(*child, found);
    auto* const widget = dynamic_cast<Widget*>(node);
    if (widget && widget->isTouchable()) found.push_back(widget);
    for (; child != children.rend(); ++child) collect(*child, found);
}

std::vector<Widget*> touchableWidgets() {
    std::vector<Widget*> all;
    // The overlay lies over the scene, so its widgets get the touch first.
    collect(engine::Stage::get().overlay(), all);
    collect(engine::Stage::get().scene(), all);
    return all;
}

// Whether nothing before it takes the touch of its middle; null: before all of them.
bool isInFront(const Widget* widget, Vec2 place, const std::vector<Widget*>& all) {
    for (const Widget* each : all) {
        // The widget must be hit itself too: a scrolling view may have cut off its middle.
        if (each == widget) return each->hits(place);
        if (each->isSwallowing() && each->hits(place)) return false;
    }
    return !widget;
}

bool reads(const Node* node, const std::string& text) {
    if (const auto* shown = dynamic_cast<const engine::Text*>(node)) return shown->text() == text;
    if (const auto* label = dynamic_cast<const engine::Label*>(node)) return label->text() == text;
    const auto* button = dynamic_cast<const engine::Button*>(node);
    return button && button->title() && button->title()->text() == text;
}

// On the widget itself, not on another one that lies on it, be it a greyed button.
bool shows(const Node* node, const std::string& text) {
    if (reads(node, text)) return true;
    const auto children = node->childrenInOrder();
    return std::any_of(children.begin(), children.end(), [&](const engine::Ptr<Node>& child) {
        const auto* widget = dynamic_cast<const Widget*>(child.get());
        // Text on a button or touchable widget counts for that one alone. Otherwise a touchable
        // panel would also answer to the "OK" of a button lying on it.
        const bool isOther = dynamic_cast<const engine::Button*>(widget) || (widget && widget->isTouchable());
        return child->isVisible() && !isOther && shows(child, text);
    });
}

bool isRead(const Node* node, const std::string& text) {
    if (!node || !node->isVisible()) return false;
    const auto children = node->childrenInOrder();
    return reads(node, text) || std::any_of(children.begin(), children.end(),
                                            [&](const auto& child) { return isRead(child.get(), text); });
}

bool isAbove(const Widget* one, const Widget* other) {
    constexpr float line = 20;  // buttons of one line may lie a little higher or lower
    const Vec2 a = middleOf(*one), b = middleOf(*other);
    const float lineA = std::round(a.y / line), lineB = std::round(b.y / line);
    return lineA != lineB ? lineA > lineB : a.x < b.x;
}

Widget* findButton(std::string what) {
    size_t number = 1;
    if (const size_t mark = what.rfind(" #"); mark != std::string::npos) {
        // "Play #2" becomes "Play" and 2. If no number can be read after the mark, it stays 1; 0
        // finds nothing.
        std::from_chars(what.data() + mark + 2, what.data() + what.size(), number);
        what.erase(mark);
    }
    const std::vector<Widget*> all = touchableWidgets();
    std::vector<Widget*> found;
    std::copy_if(all.begin(), all.end(), std::back_inserter(found), [&](const Widget* widget) {
        const bool isMeant = widget->name() == what || widget->callbackName() == what || shows(widget, what);
        // Covered widgets are left out before counting, so " #2" means the second that can be
        // touched now.
        return isMeant && isInFront(widget, middleOf(*widget), all);
    });
    std::stable_sort(found.begin(), found.end(), isAbove);
    return number >= 1 && number <= found.size() ? found[number - 1] : nullptr;
}

const BaseBuild* findBuilding(const std::string& what) {
    const BattleControl& battle = *Singleton<BattleControl>::Get();
    int key = 0;
    const auto [end, error] = std::from_chars(what.data(), what.data() + what.size(), key);
    // The whole text must be a number: "12" may be a building, "12a" can't. With no such building,
    // find() goes on to look for a button.
    if (error != std::errc() || end != what.data() + what.size() || !battle.isBorning()) return nullptr;
    const auto build = battle.getBuildList().find(key);
    return build == battle.getBuildList().end() ? nullptr : build->second;
}

}  // namespace

bool Finger::find(const std::string& what, Target& target) {
    // A bare place is taken as it is, without asking what lies in front.
    if (std::sscanf(what.c_str(), "%f,%f", &target.place.x, &target.place.y) == 2) return true;
    if (const BaseBuild* build = findBuilding(what)) {
        target.place = build->getPosition();
        return isInFront(nullptr, target.place, touchableWidgets());
    }
    target.button = findButton(what);
    if (target.button) target.place = middleOf(*target.button);
    return target.button != nullptr;
}

bool Finger::press(const std::string& what) {
    constexpr float still = 2;  // design units in a frame
    if (patience > 0) return --patience, false;
    const Target before = std::exchange(aim, {});
    if (!find(what, aim)) return false;
    const engine::Ptr<Widget> button = aim.button;
    // A button has to be seen in two calls running, almost at rest. Seen at x = 640, 630 and 629,
    // it is pressed at the third call. Buildings and bare places have no button and are pressed at
    // once.
    if (button && (button != before.button || aim.place.distance(before.place) > still)) return false;

    engine::Touches::get().dispatch(TouchPhase::began, 0, aim.place);
    aim.button = nullptr;
    // A button that left the stage through this very touch counts as pressed. Otherwise something
    // else took the touch: it is cancelled, and the next 20 calls just wait.
    if (!button || button->isPressed() || !button->isOnStage()) return true;
    engine::Touches::get().dispatch(TouchPhase::cancelled, 0, aim.place);
    patience = 20;
    return false;
}

bool Finger::goOn() {
    const auto [phase, place] = way.front();
    way.pop_front();
    engine::Touches::get().dispatch(phase, 0, place);
    return way.empty();
}

bool Finger::tap(const std::string& what) {
    if (!way.empty()) return goOn();
    // The release waits for the next call, so that press and release fall into different frames.
    if (press(what)) way = {{TouchPhase::ended, aim.place}};
    return false;
}

bool Finger::drag(const std::string& from, const std::string& to) {
    if (!way.empty()) return goOn();
    Target end;
    // The destination is looked up first, so the finger doesn't go down while there is nowhere to
    // drag to.
    if (!find(to, end) || !press(from)) return false;
    // From (100, 200) to (300, 400) the finger passes (200, 300), then moves to the end and is
    // lifted there, one step per call.
    const Vec2 half = (aim.place + end.place) / 2;
    way = {{TouchPhase::moved, half}, {TouchPhase::moved, end.place}, {TouchPhase::ended, end.place}};
    return false;
}

bool Finger::sees(const std::string& text) {
    return isRead(engine::Stage::get().overlay(), text) || isRead(engine::Stage::get().scene(), text);
}

std::vector<Finger::Spot> Finger::spots() {
    const std::vector<Widget*> all = touchableWidgets();
    std::vector<Spot> found;
    for (const Widget* widget : all) {
        // The callback's name is preferred here, though findButton() accepts either.
        const std::string& name = widget->callbackName().empty() ? widget->name() : widget->callbackName();
        const Vec2 place = middleOf(*widget);
        if (isInFront(widget, place, all)) found.push_back({name, place, widget});
    }
    const BattleControl& battle = *Singleton<BattleControl>::Get();
    if (!battle.isBorning()) return found;
    for (const auto& [key, build] : battle.getBuildList()) {
        const Vec2 place = build->getPosition();
        if (isInFront(nullptr, place, all)) found.push_back({std::to_string(key), place, nullptr});
    }
    return found;
}

std::string Finger::whatCanBeTouched() {
    std::string names;
    for (const Spot& spot : spots()) {
        // Buildings have no button and are left out.
        if (spot.button && !spot.name.empty()) names += (names.empty() ? "" : ", ") + spot.name;
    }
    return names.empty() ? "nothing" : names;
}
