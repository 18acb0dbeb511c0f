#pragma once

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

class Creeps;
class CreepsPoint;

// Lets creeps appear on the creeps points of the map, from time to time and by chance. No creeps stand on two
// points at once. In a match the host draws, and what the server relays appears.
class CreepsManager {
public:
    using OpenCallback = std::function<bool(const Creeps*)>;  // puts them on the point's building

    struct CreepsPointInfo {
        const CreepsPoint* point = nullptr;
        OpenCallback openCallback;
        std::string refreshKey;
        std::vector<const Creeps*> creepsList;  // who may come
        int curCreepsId = 0;                    // who stands there, 0: nobody
    };

    ~CreepsManager() { cleanup(); }

    void addCreepsPoint(int pointId, OpenCallback openCallback);
    CreepsPointInfo* getCreepsPoint(int pointId) const;  // null: not registered
    void update(float seconds);
    bool refreshCreepsPoint(CreepsPointInfo* point);  // one draw; false: nobody has come
    void syncPvpCreepsInfo(int pointId, int creepsId);
    void occupyCreepPoint(int pointId);  // the creeps are beaten
    void resetCreepPoint(int pointId);   // their building has closed: the wait begins anew
    void cleanup();

    bool isCreepsExist(int creepsId) const { return existCreepsList.contains(creepsId); }
    void addCreepsToExistingList(int creepsId) { existCreepsList.insert(creepsId); }
    void removeCreepsFromExistingList(int creepsId) { existCreepsList.erase(creepsId); }

private:
    bool openCreeps(CreepsPointInfo& point, const Creeps& creeps);
    void freePoint(CreepsPointInfo& point);

    std::map<int, std::unique_ptr<CreepsPointInfo>> pointList;
    std::set<int> existCreepsList;
};
