#pragma once

#include <vector>

#include "engine/core/Geometry.h"
#include "engine/core/Object.h"
#include "game/battle/MapCustomData.h"

// A rotated rectangle on the map: the place of a building, a way point or an obstacle. Together they form the
// graph on which formations find their way.
class MapObject : public engine::Object {
public:
    enum Type : int { none, building, wayPoint, obstacle };

    // corner: the lower-left one before rotation. rotation: degrees clockwise about the upper-left corner.
    // Null without uid or type.
    static engine::Ptr<MapObject> create(int uid, Type type, engine::Vec2 corner, engine::Size size,
                                         float rotation);
    MapObject(int uid, Type type, engine::Vec2 corner, engine::Size size, float rotation);
    bool init() override;

    int getUid() const { return uid; }
    Type getType() const { return type; }
    bool isVisible() const { return visible; }
    void setVisible(bool show) { visible = show; }

    engine::Vec2 getPosition() const { return position; }  // the centre, after rotation
    engine::Size getSize() const { return size; }
    float getRadiusA() const { return size.width / 2; }
    float getRadiusB() const { return size.height / 2; }
    engine::Vec2 getLTPoint() const { return leftTop; }
    engine::Vec2 getRTPoint() const { return rightTop; }
    engine::Vec2 getLBPoint() const { return leftBottom; }
    engine::Vec2 getRBPoint() const { return rightBottom; }

    engine::Vec2 convertWorldToLocal(engine::Vec2 point) const {  // from the centre, along the sides
        return {(point - position).dot(right), (point - position).dot(up)};
    }
    bool containsPoint(engine::Vec2 point) const;  // of a building its ellipse, of a way point nothing

    void addAdjcency(MapObject* other);  // a way leads there; each object once
    const std::vector<MapObject*>& getAdjcencyList() const { return adjacency; }
    void setMapCustomData(const engine::Ptr<MapCustomData>& custom) { data = custom; }
    MapCustomData* getMapCustomData() const { return data; }

private:
    int uid;
    Type type;
    engine::Vec2 corner, position;
    engine::Size size;
    float rotation;
    bool visible = true;
    engine::Vec2 leftTop, rightTop, leftBottom, rightBottom;
    engine::Vec2 right, up;  // along the sides, of length 1
    std::vector<MapObject*> adjacency;
    engine::Ptr<MapCustomData> data;
};
