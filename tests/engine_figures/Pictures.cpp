/*
 * Checks what progress displays, tile maps and particles really paint, and what data a map gives
 * about its objects. The painting tests draw into a Canvas and turn the lower left corner into a
 * short pattern with look(), which they compare with the expected one. The map data tests need no
 * stage and read properties, objects and log messages directly.
 */
#include "Board.h"
#include "engine/draw/Particles.h"
#include "engine/draw/ProgressDisplay.h"
#include "engine/draw/TileMap.h"
#include "engine/stage/Actions.h"

using namespace engine;

namespace {

class Pictures : public OnStage {
protected:
    // What of a 20 x 20 picture with its corner at (0, 0) is seen, a letter for each 5 x 5 field.
    std::string look(Node& node) {
        // The fields are read from the top row down, near the middle of each. The canvas counts y
        // from above, so the picture's rows are 700 to 719, and the first samples lie at 702, in
        // columns 2, 7, 12 and 17.
        canvas.draw(node);
        std::string fields;
        for (int row = 0; row < 4; ++row) {
            for (int column = 0; column < 4; ++column)
                fields += canvas.at(column * 5 + 2, 719 - 20 + row * 5 + 3) ? '#' : '.';
            fields += ' ';
        }
        return fields;
    }

    Canvas canvas{1280, 720, true};
};

TEST_F(Pictures, ShowProgress) {
    const auto white = Sprite::create();
    white->setTexture(pixels(20, 20, std::vector<uint32_t>(400, 0xFFFFFFFF)));
    const auto bar = ProgressDisplay::Kind::bar, radial = ProgressDisplay::Kind::radial;
    const struct {
        const char* what;
        ProgressDisplay::Kind kind;
        float percent;
        Vec2 rate, fixed;
        bool reversed;
        const char* look;
    } cases[] = {
        {"nothing", bar, -3, {0, 0}, {0, 0}, false, ".... .... .... .... "},
        {"everything", bar, 120, {1, 0}, {0, 0}, false, "#### #### #### #### "},
        {"from the left", bar, 50, {1, 0}, {0, 0}, false, "##.. ##.. ##.. ##.. "},
        {"from the right", bar, 25, {1, 0}, {1, 0}, false, "...# ...# ...# ...# "},
        {"from the bottom", bar, 25, {0, 1}, {0, 0}, false, ".... .... .... #### "},
        {"from the middle", bar, 50, {1, 1}, {0.5f, 0.5f}, false, ".... .##. .##. .... "},
        {"clockwise", radial, 25, {}, {0.5f, 0.5f}, false, "..## ..## .... .... "},
        {"three quarters", radial, 75, {}, {0.5f, 0.5f}, false, "..## ..## #### #### "},
        {"counter-clockwise", radial, 50, {}, {0.5f, 0.5f}, true, "##.. ##.. ##.. ##.. "},
    };
    for (const auto& c : cases) {
        const auto display = ProgressDisplay::create(nullptr, c.kind);
        display->setPercent(c.percent);
        // NAN must be ignored and leave the percentage set before it.
        display->setPercent(NAN);
        display->setRate(c.rate);
        display->setFixedPoint(c.fixed);
        display->setReversed(c.reversed);
        // The display is placed by its centre, so the 20 x 20 picture covers (0, 0) to (20, 20),
        // the part that look() reads.
        display->setPosition(10, 10);
        EXPECT_EQ(look(*display), ".... .... .... .... ") << c.what;  // the picture comes later
        display->setPicture(white);
        EXPECT_EQ(look(*display), c.look) << c.what;
    }
}

TEST_F(Pictures, OfAMapLieWhereTheFileHasThem) {
    // Tiles: 1 is white in its upper-left quarter only, 2 is a file of its own.
    files.write("maps/tiles.svg", svg(10, 10, "<rect width='5' height='5' fill='white'/>"));
    files.write("full.svg", svg(10, 10, "<rect width='10' height='10' fill='white'/>"));
    // Picture paths count from the file that names them: "../full.png" leads from maps/ to the
    // full.svg written above, which is found although a .png is asked for.
    files.write("maps/outer.tsx",
                R"(<tileset tilewidth="10" tileheight="10"> <tile id="0"><image source="../full.png"/>
        </tile></tileset>)");
    const auto map = [](const std::string& data) {
        return R"(<map orientation="orthogonal" width="2" height="2" tilewidth="10" tileheight="10">
            <tileset firstgid="1" tilewidth="10" tileheight="10"><image source="tiles.png"/></tileset>
            <tileset firstgid="2" source="outer.tsx"/> <layer>)" +
               data + "</layer></map>";
    };
    const struct {
        const char* what;
        std::string data;
        const char* look;
    } cases[] = {
        {"CSV", R"(<data encoding="csv">1,2,0,1</data>)", "#.## ..## ..#. .... "},
        {"elements", R"(<data><tile gid="1"/><tile gid="2"/><tile/><tile gid="1"/></data>)",
         "#.## ..## ..#. .... "},
        {"base64", R"(<data encoding="base64"> AQAAAAIAAAAAAAAAAQAAAA== </data>)", "#.## ..## ..#. .... "},
        {"mirrored, upside down, both, turned to the right",
         R"(<data encoding="csv">2147483649,1073741825,3221225473,2684354561</data>)",
         ".#.. ..#. ...# .#.. "},
        {"unknown tiles, too few", R"(<data encoding="csv">7,99999999999,2</data>)", ".... .... ##.. ##.. "},
    };
    for (const auto& c : cases) {
        // Every case uses the same file name, so the map shown has to come from the text written
        // last.
        files.write("maps/map.tmx", map(c.data));
        const auto shown = TileMap::create("maps/map.tmx");
        ASSERT_TRUE(shown) << c.what;
        EXPECT_EQ(look(*shown), c.look) << c.what;
    }
}

TEST_F(Pictures, OfParticlesFlyAndEndAfterTheirActions) {
    files.write("spark.svg", svg(20, 40, "<rect width='20' height='40' fill='white'/>"));
    files.write("sparks.plist", R"(<particles picture="spark.png" burst="1" rate="0" seconds="0.1" life="0.3"
        direction="90" speed="100" opacity="255" trail="yes"/>)");
    // An effect whose file is missing must still exist, run its actions and remove itself, as game
    // code may wait for the callback.
    const auto sparks = Particles::create("sparks.plist"), nothing = Particles::create("none.plist");
    int landed = 0;
    for (const auto& effect : {sparks, nothing}) {
        effect->setRemovesItself(true);
        effect->setPosition(5, 10);
        effect->run(sequence({moveBy(0.5f, {0, 200}), call([&] { ++landed; })}));
        scene->add(effect);
    }
    play(0.1f);
    // The effect rises by 400 a second, but the spark stays at its height and flies at 100 a
    // second. Its centre has gone from x = 5 to about 15, and being 20 wide it leaves the first
    // column, read at x = 2, empty.
    EXPECT_GT(sparks->position().y, 40);
    EXPECT_EQ(look(*scene),
              ".### .### .### .### ");  // left behind by the effect, on its own way to the right
    play(0.35f);
    EXPECT_TRUE(sparks->isOver());
    EXPECT_EQ(look(*scene), ".... .... .... .... ");
    // The particles are over after 0.45 seconds, but the move lasts 0.5, so both effects have to
    // wait for their actions before they remove themselves.
    EXPECT_EQ(scene->childCount(), 2);
    play(0.1f);
    EXPECT_EQ(landed, 2);
    EXPECT_EQ(scene->childCount(), 0);
}

TEST(Maps, GiveObjectsFromTheLowerLeftCorner) {
    const FilesOfATest files;
    files.write("map.tmx", R"(
        <map width="10" height="5" tilewidth="20" tileheight="20">
          <properties><property name="AutoPath" type="bool" value="true"/> <property name="Off" value="false"/>
            <property name="Lines">a
b</property></properties>
          <group offsetx="5"> <objectgroup name="objects" offsety="10">
            <object id="7" type="BD" x="10.5" y="20" width="30" height="40" rotation="90">
              <properties><property name="ObjUid" value="3"/><property name="ObjAdjList" value="4,5"/></properties>
            </object>
            <object id="2" class="WP" x="0" y="0"/>
            <object id="1" gid="1" x="0" y="100" width="20" height="20"/>
          </objectgroup> </group>
        </map>)");
    const auto map = TileMap::create("map.tmx");
    ASSERT_TRUE(map);
    EXPECT_EQ(map->mapSize(), (Size{10, 5}));
    EXPECT_EQ(map->tileSize(), (Size{20, 20}));
    EXPECT_EQ(map->size(), (Size{200, 100}));
    EXPECT_TRUE(map->properties().flag("AutoPath"));
    EXPECT_FALSE(map->properties().flag("Off"));
    EXPECT_FALSE(map->properties().flag("Missing"));
    EXPECT_EQ(map->properties().text("Lines"), "a\nb");

    EXPECT_EQ(map->objects("other"), nullptr);
    const auto& objects = *map->objects("objects");
    ASSERT_EQ(objects.size(), 3u);
    // The offsets of the group and of the object layer add up: 10.5 + 5 = 15.5.
    EXPECT_EQ(objects[0].real("x"), 15.5f);
    // The file counts y downwards from the top, the map upwards from the bottom, and the object is
    // given by its lower edge: 100 - (20 + 10) - 40 = 30.
    EXPECT_EQ(objects[0].real("y"), 30);
    EXPECT_EQ(objects[0].integer("width"), 30);
    EXPECT_EQ(objects[0].real("rotation"), 90);
    EXPECT_EQ(objects[0].integer("ObjUid"), 3);
    EXPECT_EQ(objects[0].text("ObjAdjList"), "4,5");
    // The attribute "class" is read as "type" too.
    EXPECT_EQ(objects[1].text("type"), "WP");
    EXPECT_EQ(objects[1].real("y"), 90);
    EXPECT_FALSE(objects[1].has("width"));
    EXPECT_EQ(objects[1].integer("ObjUid"), 0);
    // Here the height isn't taken off: 100 - (100 + 10) = -10.
    EXPECT_EQ(objects[2].real("y"), -10);  // an object with a tile stands on its position
}

TEST(Maps, ThatAreDamagedAreNotThere) {
    FilesOfATest files;
    const std::string texts[] = {
        "",
        "<map width='2' height=",
        "<skeleton/>",
        "<map/>",
        "<map width='1e9' height='1e9' tilewidth='20' tileheight='20'/>",
        "<map orientation='hexagonal' width='2' height='2' tilewidth='20' tileheight='20'/>"};
    for (int i = 0; i < 6; ++i) {
        const std::string name = std::to_string(i) + ".tmx";
        files.write(name, texts[i]);
        files.log.clear();
        EXPECT_FALSE(TileMap::create(name)) << texts[i];
        EXPECT_EQ(files.log.size(), 1u) << texts[i];
    }
}

}  // namespace
