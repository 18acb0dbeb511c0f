#pragma once

#include <map>
#include <string>
#include <utility>
#include <vector>

#include "engine/draw/TileMap.h"
#include "game/battle/Camp.h"
#include "game/battle/MapObject.h"

using MapObjectList = std::map<int, engine::Ptr<MapObject>>;  // by uid

// The map of the battle. Owns its objects and the camps, and through them the buildings, from createMap() to
// cleanMapData(); in between it finds the ways of the formations.
class MapHandler {
public:
    MapHandler();
    ~MapHandler();

    void createMap(const std::string& file);  // a file that cannot be read leaves everything empty
    bool parseMapData(engine::TileMap* map);  // objects and graph
    void loadBuildInfo();                     // camps and buildings
    void cleanMapData();

    const CampList& getCampList() const { return camps; }
    const MapObjectList& getMapObjectList() const { return objects; }
    MapObject* getMapObject(int uid) const;                   // null: there is none
    engine::TileMap* getTitleMap() const { return tileMap; }  // null without a map

    // The positions on the shortest way, start and goal included; empty when there is none. Ways between the
    // objects of the map are remembered until it is cleaned.
    using Path = std::vector<engine::Vec2>;
    Path searchPath(int sourceUid, int targetUid);
    Path searchPath(MapObject* source, MapObject* target) const;

private:
    engine::Ptr<engine::TileMap> tileMap;
    MapObjectList objects;
    CampList camps;
    std::map<std::pair<int, int>, Path> knownPaths;  // by source and target
};
