#pragma once

#include "game/battle/eBulidType.h"
#include "game/battle/eCampType.h"
#include "game/battle/eExpressType.h"

class MapObject;

// Places a building on the map.
struct BuildInfo {
    MapObject* mapObject = nullptr;       // where it stands; the map owns it
    int active = 0;                       // nonzero: can be picked, and counts among the active buildings
    int attrId = 0;                       // its BuildAttr row: kind x 1000 + level
    int people = 0;                       // soldiers at the start
    eCampType camp = ECAMP_TYPE_Neutral;  // who owns it now
    eExpressType express = EEXPRESS_TYPE_Neutral;
    eBulidType type = EBUILD_TYPE_None;
    int insId = 0;  // its BuildIns row, and its key in every table of the battle

    void init(int insId);  // from that row; without one nothing changes
};
