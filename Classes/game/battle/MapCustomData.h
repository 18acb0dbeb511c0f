#pragma once

#include "engine/core/Object.h"

// What a map object may carry.
class MapCustomData : public engine::Object {};

// The building that stands on a map object.
class MapBuildingData : public MapCustomData {
public:
    static engine::Ptr<MapBuildingData> create() { return engine::make<MapBuildingData>(); }

    int getBuildingId() const { return buildingId; }  // its BuildIns row
    void setBuildingId(int id) { buildingId = id; }

private:
    int buildingId = 0;
};
