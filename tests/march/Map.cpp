/*
 * Checks the map below the battle: the shape of its objects, the ways between them and the
 * buildings that it puts up from a file. Some tests make single objects; the others write a small
 * map with loadMap and then ask the shared map object for ways, exits or camps. The fixture
 * gathers log lines, since bad entries in a map are reported there and skipped while the rest
 * still loads.
 */
#include <gmock/gmock.h>

#include "MapStage.h"
#include "engine/core/Log.h"

using engine::Vec2;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class Map : public MapStage {
protected:
    Map() {
        engine::setLogListener([this](const std::string& line) { log += line + "\n"; });
    }
    ~Map() override {
        // The listener holds a pointer to this fixture, so it has to go first; later lines would
        // reach an object that is gone.
        engine::setLogListener(nullptr);
        map.cleanMapData();
    }

    // A way point of no size at this place.
    static Spot point(int uid, float x, float y, const std::string& exits = "") {
        return {uid, "WP", {{x, y}, {}}, exits};
    }

    std::string log;
};

void expectNear(Vec2 found, Vec2 expected, const std::string& what) {
    // Turning by an angle leaves rounding errors, hence the leeway of a thousandth.
    EXPECT_NEAR(found.x, expected.x, 1e-3) << what;
    EXPECT_NEAR(found.y, expected.y, 1e-3) << what;
}

TEST_F(Map, TurnsObjectsAboutTheirUpperLeftCorner) {
    struct Case {
        float rotation;
        Vec2 position, leftTop, rightBottom;
    };
    // The corner at (0, 20) stays where it is, and positive angles turn clockwise with y upwards.
    // At 90 degrees the centre, 50 right of the corner and 10 below, comes to lie 10 left and 50
    // below it: (-10, -30).
    for (const Case& test : std::vector<Case>{{0, {50, 10}, {0, 20}, {100, 0}},
                                              {90, {-10, -30}, {0, 20}, {-20, -80}},
                                              {-90, {10, 70}, {0, 20}, {20, 120}},
                                              {180, {-50, 30}, {0, 20}, {-100, 40}}}) {
        const auto object = MapObject::create(1, MapObject::obstacle, {0, 0}, {100, 20}, test.rotation);
        const std::string what = std::to_string(test.rotation);
        expectNear(object->getPosition(), test.position, what);
        expectNear(object->getLTPoint(), test.leftTop, what);
        expectNear(object->getRBPoint(), test.rightBottom, what);
        // Local coordinates start at the centre and turn with the object, so the corner has the
        // same ones at each angle.
        expectNear(object->convertWorldToLocal(test.leftTop), {-50, 10}, what);
    }
}

TEST_F(Map, KnowsWhatLiesInAnObject) {
    struct Case {
        MapObject::Type type;
        Vec2 point;
        bool inside;
    };
    // A building is an ellipse in its box: (95, 18) gives 0.9² + 0.8² = 1.45, more than 1, and
    // lies outside. An obstacle fills the whole box, edges included. A way point contains nothing,
    // not even its centre.
    for (const Case& test : std::vector<Case>{{MapObject::building, {100, 10}, true},
                                              {MapObject::building, {100.1f, 10}, false},
                                              {MapObject::building, {95, 18}, false},
                                              {MapObject::obstacle, {95, 18}, true},
                                              {MapObject::obstacle, {100, 20}, true},
                                              {MapObject::obstacle, {100, 20.1f}, false},
                                              {MapObject::wayPoint, {50, 10}, false}}) {
        const auto object = MapObject::create(1, test.type, {0, 0}, {100, 20}, 0);
        EXPECT_EQ(object->containsPoint(test.point), test.inside)
            << test.type << " " << test.point.x << " " << test.point.y;
    }
}

TEST_F(Map, FindsTheShortestWay) {
    //  1 --- 2 --- 3      4 is a detour, 5 an obstacle in the middle, 6 leads nowhere, nothing leads to 7
    loadMap({point(1, 0, 0, "2,4,5"),
             point(2, 100, 10, "3,6"),
             point(3, 200, 0, "1"),
             point(4, 100, 90, "3"),
             {5, "OC", {{95, -5}, {10, 10}}, "3"},
             point(6, 110, 10),
             point(7, 300, 0, "1")});
    EXPECT_THAT(map.searchPath(1, 3), ElementsAre(Vec2{0, 0}, Vec2{100, 10}, Vec2{200, 0}));
    // The one exit of 3 is 1, so the way back goes round by there.
    EXPECT_THAT(map.searchPath(3, 2), ElementsAre(Vec2{200, 0}, Vec2{0, 0}, Vec2{100, 10})) << "one way only";
    EXPECT_THAT(map.searchPath(7, 4), ElementsAre(Vec2{300, 0}, Vec2{0, 0}, Vec2{100, 90}));
    EXPECT_THAT(map.searchPath(1, 1), ElementsAre(Vec2{0, 0}));
    EXPECT_THAT(map.searchPath(5, 3), ElementsAre(Vec2{100, 0}, Vec2{200, 0})) << "may start at an obstacle";
    EXPECT_THAT(map.searchPath(1, 5), IsEmpty()) << "may not end there";
    // No exits, no way in and no such object give the same answer: an empty way.
    EXPECT_THAT(map.searchPath(6, 1), IsEmpty());
    EXPECT_THAT(map.searchPath(1, 7), IsEmpty());
    EXPECT_THAT(map.searchPath(1, 99), IsEmpty());

    // The uids are those of the old map but the places and exits aren't, so a way remembered from
    // before would show here.
    loadMap({point(1, 0, 0, "3"), point(3, 50, 0)});
    EXPECT_THAT(map.searchPath(1, 3), ElementsAre(Vec2{0, 0}, Vec2{50, 0})) << "of the new map";
}

// Players of one match see the same march only while nobody changes who of two equals comes first.
TEST_F(Map, ChoosesAmongEqualWaysByTheOrderOfTheExits) {
    const auto byWayOf = [this](const std::string& exits) {
        loadMap({point(1, 0, 0, exits), point(2, 100, 50, "4"), point(3, 100, -50, "4"), point(4, 200, 0)});
        // The second point is where the two ways differ.
        return map.searchPath(1, 4).at(1);
    };
    // Both ways are 224 units long, and the exit named last wins: 3 of "2,3".
    EXPECT_EQ(byWayOf("2,3"), (Vec2{100, -50}));
    EXPECT_EQ(byWayOf("3,2"), (Vec2{100, 50}));
}

TEST_F(Map, JoinsWhatItsFileJoins) {
    // The exits of 1 are itself, a good one, one that doesn't exist, and the good one again.
    const std::vector<Spot> spots = {point(1, 0, 0, "1,3,9,3"), point(2, 10, 0), point(3, 20, 0, "2")};
    const auto exits = [this](int uid) {
        std::vector<int> uids;
        for (const MapObject* exit : map.getMapObject(uid)->getAdjcencyList()) uids.push_back(exit->getUid());
        return uids;
    };
    loadMap(spots);
    // Of the four entries the good one remains, and once.
    EXPECT_THAT(exits(1), ElementsAre(3));
    EXPECT_THAT(log, HasSubstr("[warn]MapObject::addAdjcency obj is existed, uid : 3"));
    EXPECT_THAT(exits(2), IsEmpty());
    loadMap(spots, "false");
    EXPECT_THAT(exits(3), ElementsAre(2));
    // Now the lists in the file no longer limit the exits: 1 leads to 2 and 3 leads back to 1,
    // though neither list says so. The order is by uid.
    loadMap(spots, "true");
    EXPECT_THAT(exits(1), ElementsAre(2, 3));
    EXPECT_THAT(exits(3), ElementsAre(1, 2));
}

TEST_F(Map, PlacesTheBuildingsThatItsRowsKnow) {
    table("BuildAttr.csv", "1001,0,0,0,100,100,0,0,0,5,10,1,1,1\n");
    table("BuildIns.csv", "11,0,1001,5,8,2,2,0,0,0,0,0\n12,0,1001,5,9,1,1,0,0,0,0,0\n");
    loadTables();
    const engine::Rect box = {{0, 0}, {60, 40}};
    // One of these becomes a building: the first object 3. The others have uid 0, an unknown type,
    // a row that doesn't exist, a uid that is taken, or a type that isn't a building.
    loadMap({{0, "BD", box, "", 0, 11},
             {1, "??", box, "", 0, 11},
             {2, "BD", box, "", 0, 99},
             {3, "BD", box, "", 0, 11},
             {3, "BD", box, "", 0, 12},
             {4, "WP", box, "", 0, 12}});
    EXPECT_THAT(log, HasSubstr("[error]MapHandler::parseMapData create failed, map object uid : 0"));
    EXPECT_THAT(log, HasSubstr("[error]MapObject::init Object type is none"));
    // Row 12 would have brought in the player's camp, so its absence shows that neither the second
    // object 3 nor the way point was put up. The neutral camp is there without buildings. This has
    // to hold before at() below looks for a camp.
    ASSERT_THAT(map.getCampList(),
                ElementsAre(testing::Key(ECAMP_TYPE_Neutral), testing::Key(ECAMP_TYPE_Computer1)));
    const BuildList& builds = map.getCampList().at(ECAMP_TYPE_Computer1)->getBuildList();
    ASSERT_THAT(builds, ElementsAre(testing::Key(11)));
    EXPECT_EQ(builds.at(11)->getOwnPeople(), 8);
    // A building stands at the centre of its box, not at the corner.
    EXPECT_EQ(builds.at(11)->getPosition(), (Vec2{30, 20}));
}

// A match may name a map that this device doesn't have: nothing stands there, and nothing goes wrong.
TEST_F(Map, MayBeMissing) {
    table("CheckPoint.csv", "2,x,1,1,0,0,0,60,0,0,0,1,0,0,back,pvp_2_1,0,0,0,0,0,0,0,0,x,x\n");
    loadTables();
    // The level has its row, so choosing it succeeds even without the map.
    ASSERT_TRUE(game.selectPvpMap(2, 1));
    engine::Stage::get().show(scene);
    game.preEnterGame();
    game.enterGame();
    battle.setBorning();
    step(1);
    // Neither building exists, so the order has to come to nothing.
    send(1, 2);
    step(1);
    EXPECT_THAT(map.getCampList(), IsEmpty());
    // Without a map this is null, which whoever asks for it has to expect.
    EXPECT_EQ(map.getTitleMap(), nullptr);
    game.preEndGame();
}

}  // namespace
