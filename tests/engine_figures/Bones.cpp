/*
 * Checks skeletons on a running scene: how their bones carry nodes and pictures, where bones lie,
 * and how skeleton files are registered, inherited and refused. Each test writes its own XML
 * through FilesOfATest, creates a Skeleton by name and steps the stage with play(). The expected
 * positions follow from the positions, scales and frame rates in that XML, so a change there moves
 * the numbers below it.
 */
#include "Board.h"
#include "engine/draw/Sprite.h"
#include "engine/stage/Touches.h"

using namespace engine;

namespace {

class Bones : public OnStage {};

// The way of every dialog: its root rides on the board that hangs beside it.
TEST_F(Bones, CarryADialog) {
    files.write("fla_board.xml", R"(
        <skeleton rate="10" size="600 400">
          <bone name="board"/> <bone name="carrier" position="0 50"/>
          <movement name="born" frames="10"> <key scale="0"/> <key scale="1"/> </movement>
          <movement name="end" frames="2"> <key at="2" scale="0"/> </movement>
        </skeleton>)");
    const auto window = Node::create(), root = Node::create(), button = Node::create();
    window->setPosition(640, 360);
    button->setName("mClose");
    button->setPosition(100, 0);
    root->setName("root");
    root->add(button);
    window->add(root);
    scene->add(window);

    int taps = 0;
    const auto listener = make<TouchListener>();
    listener->began = [&](const Touch& touch) {
        const bool hit = button->fromWorld(touch.position).length() < 10;
        taps += hit;
        return hit;
    };
    Touches::get().listen(button, listener);

    const auto board = Skeleton::create("fla_board");
    window->add(board);
    // From here on root hangs on the bone and takes over its position and scale, while searches
    // from the window must still find the nodes inside it.
    board->bone("carrier")->setPicture(root, 0);
    EXPECT_EQ(board->bone("carrier")->picture(), root.get());
    EXPECT_EQ(window->findTag(root->tag())->name(), "fla_board");  // no longer the window's own child
    EXPECT_EQ(window->findDeep("mClose"), button.get());
    EXPECT_TRUE(button->isOnStage());

    // "born" has 10 frames at a rate of 10 and so lasts one second. Half a second in, the scale is
    // 0.5, and the button lies at 640 + 100 * 0.5 = 690 and 360 + 50 * 0.5 = 385.
    board->play("born");
    play(0.5f);
    EXPECT_NEAR(button->toWorld({}).x, 690, 1);
    EXPECT_NEAR(button->toWorld({}).y, 385, 1);
    play(1);
    // At full scale the button is at 640 + 100 = 740 and 360 + 50 = 410, so this touch meets its
    // centre.
    Touches::get().dispatch(TouchPhase::began, 1, {740, 410});
    EXPECT_EQ(taps, 1);

    // Leaving with clean-up keeps the way back open.
    window->removeFromParent();
    EXPECT_FALSE(button->isOnStage());
    scene->add(window);
    // The second tap counts only if the listener, the carried root and the finished movement's
    // scale have all outlived the removal.
    Touches::get().dispatch(TouchPhase::began, 1, {740, 410});
    EXPECT_EQ(taps, 2);

    // A board that hangs inside the root cannot carry it.
    const auto inner = Skeleton::create("fla_board");
    root->add(inner);
    inner->bone("carrier")->setPicture(root, 0);
    EXPECT_EQ(root->parent(), board->bone("carrier"));
}

TEST_F(Bones, ShowOneOfTheirPictures) {
    files.write("a.svg", svg(10, 10, ""));
    files.write("b c.svg", svg(20, 10, ""));
    files.write("fla_flag.xml", R"(
        <skeleton>
          <bone name="flag" picture="a.png, b c.png"/>
          <movement name="wave"> <bone name="flag"> <key at="6" picture="1"/> </bone> </movement>
          <movement name="stand"/>
        </skeleton>)");
    const auto flag = Skeleton::create("fla_flag");
    scene->add(flag);
    Bone& bone = *flag->bone("flag");
    EXPECT_EQ(bone.picture()->size(), (Size{10, 10}));

    flag->play("wave");
    play(1);
    EXPECT_EQ(bone.picture()->size(), (Size{20, 10}));
    flag->play("stand");  // what a movement chose ends with it
    EXPECT_EQ(bone.picture()->size(), (Size{10, 10}));

    const auto badge = Sprite::create();
    // This puts the badge in the place of a.png at index 0, and later calls of showPicture(0)
    // bring back the badge.
    bone.setPicture(badge, 0);
    flag->play("stand");
    EXPECT_EQ(bone.picture(), badge.get());
    // Index -1 shows nothing. The badge leaves the stage but stays with the bone.
    bone.showPicture(-1);  // what the code chose doesn't
    flag->play("stand");
    EXPECT_EQ(bone.picture(), nullptr);
    EXPECT_FALSE(badge->isOnStage());
    bone.showPicture(0);
    EXPECT_EQ(bone.picture(), badge.get());

    // Whoever takes the picture away has it for himself.
    badge->removeFromParent();
    // The one reference left is the test's own: the bone has to let go of a picture that is taken
    // from it.
    EXPECT_EQ(badge->references(), 1);
    EXPECT_EQ(bone.picture(), nullptr);
    bone.showPicture(1);
    EXPECT_EQ(bone.picture()->size(), (Size{20, 10}));

    // A skeleton as a picture has movements of its own.
    const auto child = Skeleton::create("fla_flag");
    // An index beyond the listed pictures is accepted too.
    bone.setPicture(child, 5);
    EXPECT_EQ(bone.skeleton(), child.get());
}

TEST_F(Bones, PlaceSignsFromTheSkeletonsOwnOrigin) {
    files.write("fla_house.xml", R"(
        <skeletons>
          <skeleton name="fla_house" size="100 80" origin="50 10">
            <bone name="DW" position="5 60"/>
            <bone name="roof" position="0 50"> <bone name="smoke" position="10 20"/> </bone>
            <movement name="born"> <key scale="0"/> <key scale="1"/> </movement>
          </skeleton>
        </skeletons>)");
    const auto house = Skeleton::create("fla_house");
    house->setPosition(200, 100);
    house->setScale(0.5f);
    scene->add(house);
    EXPECT_EQ(house->size(), (Size{100, 80}));
    // The origin lies on the node's position: 200 - 50 * 0.5 = 175 and 100 - 10 * 0.5 = 95.
    EXPECT_EQ(house->boundingBox(), (Rect{{175, 95}, {50, 40}}));
    EXPECT_EQ(house->bone("DW")->toWorld({}), (Vec2{202.5f, 130}));
    // origin() adds up the positions along the parent bones, (0, 50) + (10, 20), and leaves out
    // the skeleton's own position and scale.
    EXPECT_EQ(house->bone("smoke")->origin(), (Vec2{10, 70}));
    // The movement starts at scale 0, yet origin() has to keep giving the place from the
    // skeleton's data, not the animated one.
    house->play("born");
    EXPECT_EQ(house->bone("DW")->origin(), (Vec2{5, 60}));

    // An anchor set by hand replaces the origin for placing the whole figure: 200 - 100 * 0.5 *
    // 0.5 = 175, and y starts at 100. The bones' origins stay as they were.
    house->setAnchor({0.5f, 0});
    EXPECT_EQ(house->boundingBox(), (Rect{{175, 100}, {50, 40}}));
    EXPECT_EQ(house->bone("DW")->origin(), (Vec2{5, 60}));
    EXPECT_EQ(house->bone("none"), nullptr);
    // A name without data still gives a Skeleton, of size 100 by 100, which remembers the name it
    // was asked for.
    EXPECT_EQ(Skeleton::create("fla_none")->size(), (Size{100, 100}));
    EXPECT_EQ(Skeleton::create("fla_none")->figure(), "fla_none");
}

TEST_F(Bones, ComeFromRegisteredFiles) {
    files.write("set.xml", R"(
        <skeletons rate="10">
          <skeleton name="red" size="10 20"> <bone name="a" position="3"/> <bone name="b"/>
            <movement name="go" frames="10"> <bone name="b"> <key/> <key position="10 0"/> </bone> </movement>
            <movement name="back" like="go" loop="yes"/>
          </skeleton>
          <skeleton name="blue" like="red"> <bone name="a" scale="2"/> </skeleton>
        </skeletons>)");
    Skeletons& all = Skeletons::get();
    all.add("set.xml");
    all.add("set.png", "set.plist", "set.xml");
    // The file was added twice, so one remove has to leave it registered for "blue". Further down,
    // a remove more than there were adds must do no harm.
    all.remove("set.xml");
    const auto blue = Skeleton::create("blue");
    all.remove("set.xml");
    all.remove("set.xml");
    EXPECT_EQ(Skeleton::create("red")->movementCount(), 0);

    scene->add(blue);  // living ones go on
    blue->setName("mFigure");
    EXPECT_EQ(blue->figure(), "blue");
    blue->play("back");
    play(1.5f);
    // "blue" takes the position from "red" and adds its own scale. The single number 3 stands for
    // both x and y.
    EXPECT_EQ(blue->bone("a")->position(), (Vec2{3, 3}));
    EXPECT_EQ(blue->bone("a")->scale(), 2);
    // A round lasts one second, so after 1.5 seconds the second round is at its middle, halfway
    // from 0 to 10.
    EXPECT_NEAR(blue->bone("b")->position().x, 5, 0.1f);

    float progress = 0;
    all.addLater("set.xml", [&](float done) { progress = done; });
    // The callback must not come from inside addLater(), but from a later step of the stage.
    EXPECT_EQ(progress, 0);
    play(0.1f);
    EXPECT_EQ(progress, 1);
    EXPECT_TRUE(Skeleton::create("red")->hasMovement("go"));
}

TEST_F(Bones, OfDamagedFilesAreNotThere) {
    const std::string whole = R"(<skeleton><bone skeleton="fla_4"/></skeleton>)";
    // The 30 characters end inside the value of the skeleton attribute, which leaves an unclosed
    // tag.
    const std::string texts[] = {"", whole.substr(0, 30), "<map/>", "\1\2\3"};
    for (int i = 0; i < 4; ++i) {
        const std::string name = "fla_" + std::to_string(i);
        files.write(name + ".xml", texts[i]);
        // Clearing the log for each round makes the count below mean one message for each file.
        files.log.clear();
        Skeletons::get().add(name + ".xml");
        EXPECT_EQ(files.log.size(), 1u) << texts[i];
        EXPECT_EQ(Skeleton::create(name)->size(), (Size{100, 100}));
    }
    files.write("fla_4.xml", whole);  // holds itself
    EXPECT_EQ(Skeleton::create("fla_4")->size(), (Size{100, 100}));
}

}  // namespace
