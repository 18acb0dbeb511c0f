/*
 * Places a rotated rectangle on the map and answers whether a point lies in it. init() works out
 * the centre, the side directions and the four corners once, and containsPoint() measures along
 * those directions. Links to other objects are plain pointers that own nothing, so objects may
 * lead to each other in circles.
 */
#include "game/battle/MapObject.h"

#include <algorithm>

#include "engine/core/Log.h"

namespace {

constexpr float radiansPerDegree = 0.017453292f;

}  // namespace

engine::Ptr<MapObject> MapObject::create(int uid, Type type, engine::Vec2 corner, engine::Size size,
                                         float rotation) {
    return engine::make<MapObject>(uid, type, corner, size, rotation);
}

MapObject::MapObject(int uid, Type type, engine::Vec2 corner, engine::Size size, float rotation)
    : uid(uid), type(type), corner(corner), size(size), rotation(rotation) {}

bool MapObject::init() {
    if (uid == 0) return false;
    if (type == none) {
        engine::log("[error]MapObject::init Object type is none");
        return false;
    }

    // The rotation is clockwise and the angle counter-clockwise, hence the sign. A 40 by 20
    // rectangle at (0, 0) turned by 90 degrees swings about (0, 20), and its centre moves from
    // (20, 10) to (-10, 0).
    const float angle = -rotation * radiansPerDegree;
    const engine::Vec2 upperLeft = {corner.x, corner.y + size.height};
    position = engine::Rect{corner, size}.centre().turnedAbout(upperLeft, angle);

    right = engine::Vec2{1, 0}.turnedAbout({}, angle);
    up = right.turnedLeft();
    const engine::Vec2 a = right * getRadiusA(), b = up * getRadiusB();
    leftTop = position - a + b;
    rightTop = position + a + b;
    leftBottom = position - a - b;
    rightBottom = position + a - b;

    engine::log("[trace]MapObject::init uid:%d type:%d position:(%f, %f) size:(%f, %f) rotation:%f", uid,
                type, position.x, position.y, size.width, size.height, rotation);
    return true;
}

bool MapObject::containsPoint(engine::Vec2 point) const {
    const engine::Vec2 local = convertWorldToLocal(point);
    const float a = getRadiusA(), b = getRadiusB();
    switch (type) {
        case building:
            return local.x * local.x / (a * a) + local.y * local.y / (b * b) <= 1;
        case obstacle:
            return std::abs(local.x) <= a && std::abs(local.y) <= b;
        default:
            return false;
    }
}

void MapObject::addAdjcency(MapObject* other) {
    if (!other) return engine::log("[warn]MapObject::addAdjcency no such obj, from uid : %d", uid);
    if (std::any_of(adjacency.begin(), adjacency.end(),
                    [other](const MapObject* known) { return known->uid == other->uid; })) {
        engine::log("[warn]MapObject::addAdjcency obj is existed, uid : %d", other->uid);
        return;
    }
    adjacency.push_back(other);
}
