/*
 * Loads the game's own pictures, figures, particles and sprite sheets and plays them for a moment.
 * The files are searched for in the resource folder, so a new one is covered without a change
 * here. Search paths must be set before anything is loaded, as many checks ask for files by name.
 * Besides the direct checks, files.log has to be empty at the end of a run.
 */
#include <cmath>
#include <fstream>
#include <pugixml.hpp>

#include "engine/draw/Particles.h"
#include "engine/draw/Skeleton.h"
#include "engine/draw/Sprite.h"
#include "engine/stage/Stage.h"
#include "engine_draw/Canvas.h"
#include "game/basic/ui/MyFont.h"

using namespace engine;

namespace {

// RESOURCES is a macro that the build has to define as the path of the folder.
const std::filesystem::path resources = RESOURCES;

class Art : public testing::Test {
protected:
    void SetUp() override {
        Stage::get().show(scene);
        Stage::get().step(0);
        Files::setResourceRoot(resources.string() + "/");
        std::ifstream folders(resources / "GameRecourcePath.csv");
        std::string row;
        // The first row is skipped. Of the others, what follows the first comma becomes a search
        // path: "1,ui" would add "ui". A row without a comma counts as a whole, since npos + 1 is
        // 0.
        std::getline(folders, row);
        while (std::getline(folders, row)) Files::addSearchPath(row.substr(row.find(',') + 1));
    }

    // Whole frames of a sixtieth of a second are played. Rounding keeps a float a little below its
    // value from costing a frame: 0.1 seconds are 6 frames.
    static void play(float seconds) {
        for (int frame = 0; frame < std::lround(seconds * 60); ++frame) Stage::get().step(1 / 60.0f);
    }

    // Names as the game asks for them: from the resources, or from a folder that is searched.
    static std::vector<std::string> namesOf(const std::string& folder, const std::string& ending) {
        std::vector<std::string> names;
        // The search starts in the folder, but the names are relative to the resources, so a file
        // in "figures" keeps that folder in its name.
        for (const auto& entry : std::filesystem::recursive_directory_iterator(resources / folder)) {
            if (entry.path().extension() == ending)
                names.push_back(std::filesystem::relative(entry.path(), resources).string());
        }
        return names;
    }

    bool hasEvent(const std::string& figure, const std::string& event) {
        bool told = false;
        const auto skeleton = Skeleton::create(figure);
        // The event may come in any frame and be followed by others, so the result is collected
        // with |= and not overwritten.
        skeleton->onFrame([&](Bone*, const std::string& name, int, int) { told |= name == event; });
        scene->add(skeleton);
        // The first animation gets 5 seconds, which are 300 frames. An event that comes later
        // counts as missing.
        skeleton->playIndex(0);
        play(5);
        return told;
    }

    FilesOfATest files;
    Ptr<Scene> scene = Scene::create();
};

TEST_F(Art, IsWhole) {
    for (const std::string& picture : namesOf("", ".svg"))
        EXPECT_GT(Sprite::create(picture)->size().width, 0) << picture;

    // The files are added before the first figure is created, so the order in which the folder is
    // listed doesn't matter.
    for (const std::string& name : namesOf("figures", ".xml")) Skeletons::get().add(name);
    for (const std::string& name : namesOf("figures", ".xml")) {
        pugi::xml_document document;
        ASSERT_TRUE(document.load_file((resources / name).c_str())) << name;
        const pugi::xml_node several = document.child("skeletons");
        // A file holds either several figures below <skeletons> or <skeleton> at the top. A figure
        // without a name goes by its file: "figures/a.xml" is created as "a".
        for (const pugi::xml_node figure : (several ? several : document).children("skeleton")) {
            const std::string own = figure.attribute("name").value();
            scene->add(Skeleton::create(own.empty() ? std::filesystem::path(name).stem().string() : own));
        }
    }

    for (const std::string& name : namesOf("", ".plist")) {
        pugi::xml_document document;
        ASSERT_TRUE(document.load_file((resources / name).c_str())) << name;
        if (document.child("plist")) continue;  // texts
        if (document.child("particles")) {
            scene->add(Particles::create(name));
            continue;
        }
        // A file that is neither of the two above is taken for a sheet. Once it is added, its
        // frames must be found by their own names, without that of the sheet.
        SpriteFrames::get().addSheet(name);
        for (const pugi::xml_node frame : document.child("sheet"))
            EXPECT_TRUE(SpriteFrames::get().find(frame.attribute("name").value()))
                << name << ": " << frame.attribute("name").value();
    }
    // What was added to the scene above now runs for 6 frames, so the log also holds what goes
    // wrong only in motion.
    play(0.1f);
    EXPECT_EQ(files.log, std::vector<std::string>());
}

TEST_F(Art, ShowsATextWithItsShade) {
    const auto font = MyFont::create("Food");
    ASSERT_TRUE(font);
    EXPECT_EQ(font->getText(), "Food");
    EXPECT_EQ(files.log, std::vector<std::string>());
}

// The result of a level opens with the one, soldiers are cooked with the other.
TEST_F(Art, TellsTheGameWhenItStrikes) {
    Skeletons::get().add("fla_UIeffect2.xml");
    EXPECT_TRUE(hasEvent("fla_yanhua", "atk"));
    EXPECT_TRUE(hasEvent("fla_huidie", "atk"));
}

}  // namespace
