/*
 * Builds a tiled map as battle.tmx from a list of spots and has the shared map handler read it, so
 * that a test can lay out its ground in a line or two. writeMap only provides the file; loadMap
 * also drops the old map data and builds the new.
 */
#pragma once

#include "battle/BattleStage.h"
#include "game/battle/MapHandler.h"

// A battle stage whose map may hold way points, obstacles and turned objects.
class MapStage : public BattleStage {
protected:
    struct Spot {
        int uid;
        std::string type;
        engine::Rect box;  // lower-left corner, before rotation
        std::string exits = "";
        float rotation = 0;
        int build = 0;
    };

    void writeMap(const std::vector<Spot>& spots, const std::string& autoPath = "") {
        std::string objects;
        for (const Spot& spot : spots) {
            // The file counts y downwards from the top edge while a box counts upwards from the
            // bottom, so a box whose top lies 100 below the design height gets y='100'.
            objects += text(
                "<object id='1' type='%s' x='%g' y='%g' width='%g' height='%g' rotation='%g'><properties>"
                "<property name='ObjUid' value='%d'/><property name='ObjAdjList' value='%s'/>"
                "<property name='BuildId' value='%d'/></properties></object>",
                spot.type.c_str(), spot.box.left(), engine::designSize.height - spot.box.top(),
                spot.box.size.width, spot.box.size.height, spot.rotation, spot.uid, spot.exits.c_str(),
                spot.build);
        }
        const std::string property = "<property name='AutoPath' value='" + autoPath + "'/>";
        resource("battle.tmx",
                 "<map orientation='orthogonal' width='128' height='72' tilewidth='10' tileheight='10'>"
                 "<properties>" +
                     (autoPath.empty() ? "" : property) + "</properties><objectgroup name='objects'>" +
                     objects + "</objectgroup></map>");
    }

    // The map alone, without a battle.
    void loadMap(const std::vector<Spot>& spots, const std::string& autoPath = "") {
        writeMap(spots, autoPath);
        // The handler is a singleton, so objects of an earlier map could still be in it.
        map.cleanMapData();
        map.createMap("battle.tmx");
    }

    MapHandler& map = *Singleton<MapHandler>::Get();
};
