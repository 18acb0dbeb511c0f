#pragma once

#include "game/battle/MapObject.h"

// A map object as the search for a way sees it.
class AStarNode : public engine::Object {
public:
    static engine::Ptr<AStarNode> create(MapObject* object) { return engine::make<AStarNode>(object); }
    explicit AStarNode(MapObject* object) : object(object) {}
    bool init() override { return object != nullptr; }

    MapObject* getObj() const { return object; }
    AStarNode* getParent() const { return parent; }  // the one that the way comes from; null: it starts here
    void setParent(AStarNode* node) { parent = node; }

    void calculateG(float parentG, float step) { g = parentG + step; }
    void calculateH(engine::Vec2 goal) { h = object->getPosition().distance(goal); }
    float getG() const { return g; }      // walked from the start
    float getF() const { return g + h; }  // and, at best, on to the goal

private:
    MapObject* object;
    AStarNode* parent = nullptr;
    float g = 0, h = 0;
};
