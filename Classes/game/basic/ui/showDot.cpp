/*
 * Adds or removes a single dot, recognised by its tag; showing it again neither adds a second one
 * nor moves the first.
 */
#include "game/basic/ui/showDot.h"

#include "engine/draw/Skeleton.h"

void showDot(engine::Node& entry, bool show, engine::Vec2 place) {
    constexpr int tag = 100;
    if (!show) return entry.removeTag(tag);
    if (entry.findTag(tag)) return;
    const auto dot = engine::Skeleton::create("fla_HongDian");
    dot->setPosition(place);
    dot->play("play");
    entry.add(dot, 1, tag);
}
