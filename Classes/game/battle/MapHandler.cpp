/*
 * Loads a battle map and finds the shortest ways on it. createMap() reads the tile map, turns its
 * object group into map objects linked as a graph, and then groups the buildings among them into
 * camps. Searches by uid go through a store of known paths and run an A* search over the graph
 * only the first time. cleanMapData() gives everything up again and also runs on destruction.
 */
#include "game/battle/MapHandler.h"

#include <algorithm>
#include <deque>
#include <unordered_map>

#include "engine/core/Log.h"
#include "game/app/HelperFunc.h"
#include "game/battle/AStarNode.h"

namespace {

const std::map<std::string, MapObject::Type> types = {
    {"BD", MapObject::building}, {"WP", MapObject::wayPoint}, {"OC", MapObject::obstacle}};

engine::Ptr<MapObject> makeObject(const engine::MapValues& values) {
    const auto type = types.find(values.text("type"));
    // A type text that is not in the table becomes none, which MapObject::init() refuses, so the
    // result is null and the caller logs it.
    const auto object =
        MapObject::create(values.integer("ObjUid"), type == types.end() ? MapObject::none : type->second,
                          {values.real("x"), values.real("y")}, {values.real("width"), values.real("height")},
                          values.real("rotation"));
    if (object && object->getType() == MapObject::building) {
        const auto data = MapBuildingData::create();
        data->setBuildingId(values.integer("BuildId"));
        object->setMapCustomData(data);
    }
    return object;
}

// Parents lead from the goal back to the start, hence the reversal.
MapHandler::Path wayTo(const AStarNode* goal) {
    MapHandler::Path path;
    for (const AStarNode* node = goal; node; node = node->getParent()) {
        path.push_back(node->getObj()->getPosition());
    }
    std::reverse(path.begin(), path.end());
    return path;
}

}  // namespace

MapHandler::MapHandler() = default;

MapHandler::~MapHandler() {
    cleanMapData();
}

void MapHandler::createMap(const std::string& file) {
    tileMap = engine::TileMap::create(file);
    if (!tileMap) {
        engine::log("[error]MapHandler::createMap Create tilemap falied, filename is %s", file.c_str());
        return;
    }
    parseMapData(tileMap);
    // Needs the parsed objects, because the buildings are found through their custom data.
    loadBuildInfo();
}

// Works in two passes: an exit list may name an object that comes later in the group, so links are
// made only once all objects exist. Links go one way; a way back needs an entry in the other
// object's list.
bool MapHandler::parseMapData(engine::TileMap* map) {
    const auto* group = map ? map->objects("objects") : nullptr;
    if (!group) return false;
    engine::log("[trace]MapHandler::parseMapData object group size :%d", static_cast<int>(group->size()));

    std::vector<std::pair<MapObject*, std::string>> loaded;  // with the uids that each one leads to
    for (const engine::MapValues& values : *group) {
        const auto object = makeObject(values);
        if (!object) {
            engine::log("[error]MapHandler::parseMapData create failed, map object uid : %d",
                        values.integer("ObjUid"));
        } else if (objects.try_emplace(object->getUid(), object).second) {
            loaded.emplace_back(object, values.text("ObjAdjList"));
        } else {
            engine::log("[warn]MapHandler::parseMapData a second map object has the uid : %d",
                        object->getUid());
        }
    }

    const bool everyWay = map->properties().flag("AutoPath");
    for (const auto& [object, exits] : loaded) {
        // Links each object to all others, so 4 objects get 12 links; exit lists are ignored then.
        if (everyWay) {
            for (const auto& [other, otherExits] : loaded) {
                if (other != object) object->addAdjcency(other);
            }
        } else if (!exits.empty()) {
            for (const int uid : HelperFunc::tokenize_2int(exits, ",")) {
                // An unknown uid arrives as null, which addAdjcency() logs and skips.
                if (uid != object->getUid()) object->addAdjcency(getMapObject(uid));
            }
        } else if (object->getType() == MapObject::building) {
            engine::log("[warn]MapHandler::parseMapData no way leads from map object uid : %d",
                        object->getUid());
        }
    }
    return true;
}

void MapHandler::loadBuildInfo() {
    // The neutral camp exists even on a map without neutral buildings; the others are created with
    // their first building.
    camps[ECAMP_TYPE_Neutral] = Camp::createCamp(ECAMP_TYPE_Neutral);
    for (const auto& [uid, object] : objects) {
        const auto* data = dynamic_cast<MapBuildingData*>(object->getMapCustomData());
        BuildInfo info;
        if (data) info.init(data->getBuildingId());
        // Objects without building data, such as way points, end here as well.
        if (info.insId == 0) continue;
        info.mapObject = object;
        info.active = 1;
        Camp*& camp = camps[info.camp];
        if (!camp) camp = Camp::createCamp(info.camp);
        camp->addBuild(&info);
    }
}

void MapHandler::cleanMapData() {
    engine::log("[trace] MapHandler::cleanMapData called.");
    // The map holds plain pointers, so the camps must be deleted by hand before it is cleared.
    for (const auto& [type, camp] : camps) delete camp;
    camps.clear();
    objects.clear();
    // Paths are stored by uid, and the next map may use the same uids for other places.
    knownPaths.clear();
    tileMap = nullptr;
}

MapObject* MapHandler::getMapObject(int uid) const {
    const auto object = objects.find(uid);
    return object == objects.end() ? nullptr : object->second.get();
}

MapHandler::Path MapHandler::searchPath(int sourceUid, int targetUid) {
    const auto [known, isNew] = knownPaths.try_emplace({sourceUid, targetUid});
    // An empty result is remembered too, so a vain search is not repeated. Links added after the
    // first search do not change a stored path.
    if (isNew) known->second = searchPath(getMapObject(sourceUid), getMapObject(targetUid));
    return known->second;
}

// Of two ways of the same length it takes the one whose nodes the heap puts first: on every device the same,
// as all players of a match must see the same march.
MapHandler::Path MapHandler::searchPath(MapObject* source, MapObject* target) const {
    if (!source || !target) return {};
    const engine::Vec2 goal = target->getPosition();
    std::deque<engine::Ptr<AStarNode>> open;
    std::unordered_map<int, engine::Ptr<AStarNode>> closed;
    const auto isFarther = [](const auto& a, const auto& b) { return a->getF() > b->getF(); };
    open.push_back(AStarNode::create(source));
    open.front()->calculateH(goal);

    // Ends when the target is closed, not when it is first seen, since a shorter way to it may
    // still turn up while it is open. With source and target the same, the path is that single
    // position.
    while (!open.empty() && !closed.contains(target->getUid())) {
        // Rebuilt each round, because taking the front away and lowering G in place both disturb
        // the heap order.
        std::make_heap(open.begin(), open.end(), isFarther);
        const engine::Ptr<AStarNode> node = open.front();
        open.pop_front();
        closed.try_emplace(node->getObj()->getUid(), node);

        for (MapObject* next : node->getObj()->getAdjcencyList()) {
            if (next->getType() == MapObject::obstacle || closed.contains(next->getUid())) continue;
            const float step = node->getObj()->getPosition().distance(next->getPosition());
            const auto known = std::find_if(open.begin(), open.end(),
                                            [next](const auto& each) { return each->getObj() == next; });
            // An open node is changed only for a truly shorter way: with a known G of 120, a way
            // of 70 + 40 replaces it, while one of exactly 120 does not.
            if (known != open.end() && node->getG() + step >= (*known)->getG()) continue;
            engine::Ptr<AStarNode> found = known == open.end() ? AStarNode::create(next) : *known;
            found->setParent(node);
            found->calculateG(node->getG(), step);
            // A node that was already open keeps its H, which was worked out for the same place
            // and goal.
            if (known != open.end()) continue;
            found->calculateH(goal);
            open.push_back(std::move(found));
        }
    }
    const auto end = closed.find(target->getUid());
    return end == closed.end() ? Path() : wayTo(end->second);
}
