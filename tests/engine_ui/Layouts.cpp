/*
 * Checks how texts become lengths and how XML layouts become trees of nodes. Tests write their
 * files into the fixture's own folder with file(), register pictures by name, and then call
 * loadLayout(), whose result is compared node by node. What the engine logs on the way lands in
 * the fixture's logged list, so several tests compare that list too. Pictures have to be
 * registered before the layout that names them is loaded, since sizes are taken from them.
 */
#include "engine/ui/Layouts.h"

#include <sstream>

#include "Screen.h"
#include "engine/draw/Skeleton.h"
#include "engine/ui/LayoutLengths.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Widgets.h"

using namespace engine;

class Layouts : public Screen {
protected:
    // Searches the whole tree below root, not just its direct children. A missing name and a node
    // of another type both end as null here, because dynamic_cast keeps a null pointer null;
    // either way the name is reported.
    template <class T>
    static T* find(const Ptr<Node>& root, const char* name) {
        auto* found = dynamic_cast<T*>(root->findDeep(name));
        EXPECT_TRUE(found) << name;
        return found;
    }
};

// Across comes first, then up, measured from the lower-left corner. In 400 x 200, "25% 100%-20"
// gives 0.25 * 400 = 100 and 200 - 20 = 180. A lone number counts for both axes, while a lone edge
// leaves the other axis in the middle: "top" is (200, 200) and "left" is (0, 100).
TEST_F(Layouts, PlacesAndSizes) {
    const struct {
        const char* text;
        Vec2 inParent;  // of 400 x 200
    } cases[] = {
        {"120 40", {120, 40}},
        {"7", {7, 7}},
        {" -5.5,  3 ", {-5.5f, 3}},
        {"centre", {200, 100}},
        {"centre 40", {200, 40}},
        {"25% 100%-20", {100, 180}},
        {"right-60 top-30", {340, 170}},
        {"left+10 bottom+5", {10, 5}},
        {"top", {200, 200}},
        {"left", {0, 100}},
        {"top-20", {200, 180}},
    };
    for (const auto& [text, inParent] : cases) {
        const auto lengths = lengthsOf(text);
        // Has to stop the test, as the next line dereferences the result.
        ASSERT_TRUE(lengths) << text;
        EXPECT_EQ(lengths->of({400, 200}), inParent) << text;
    }
    // Near misses must be refused as a whole instead of being read in part. "top left" fails
    // although both words are known, because the horizontal one has to come first.
    for (const char* text :
         {"", " ", "here", "1 2 3", "top left", "5px 3", "50%% 1", "nan 1", "left+ 3", "--5"}) {
        EXPECT_FALSE(lengthsOf(text)) << text;
    }
}

TEST_F(Layouts, EverythingThatAFileSaysIsKept) {
    picture("ui/a.png", 40, 20);
    picture("ui/b.png", 30, 30);
    file("ui/All.csb", R"(<?xml version="1.0"?>
        <panel size="100%" name="root"> <!-- a page -->
          <sprite name="sprite" picture="ui/a.png" tag="-2147483648" position="10 20" anchor="0 1" scale="2 -1"
                  order="-3" opacity="128" colour="#ff8000" rotation="45"/>
          <button name="button" picture="ui/a.png" touch="onGo" property="damianban 1" swallow="no" bright="no"
                  text="Go" fontsize="30" textcolour="#102030"/>
          <text name="text" text="One&#10;two" fontsize="18" colour="#01020380" visible="no"/>
          <picture name="picture" picture="ui/a.png" click="onIcon" touchable="no" size="50% 30"/>
          <bar name="bar" picture="ui/b.png" percent="37.5"/>
          <checkbox name="box" picture="ui/b.png" mark="ui/a.png" selected="yes"/>
          <list name="list" size="100 300" gap="10"> <panel size="80 50" name="first"/> <panel size="80 50"/> </list>
          <skeleton name="figure" skeleton="fla_unknown"/>
        </panel>)");
    const Ptr<Node> root = loadLayout("ui/All.csb");
    ASSERT_TRUE(root);
    // The root has no parent, so its 100% is taken of the design size.
    EXPECT_EQ(root->size(), designSize);
    EXPECT_EQ(root->position(), Vec2());
    EXPECT_EQ(root->anchor(), Vec2());

    const auto* sprite = find<Sprite>(root, "sprite");
    // The lowest int is the edge case for reading a number: its digits without the sign do not fit
    // into an int.
    EXPECT_EQ(sprite->tag(), INT_MIN);
    EXPECT_EQ(sprite->position(), (Vec2{10, 20}));
    EXPECT_EQ(sprite->anchor(), (Vec2{0, 1}));
    EXPECT_EQ(sprite->scaleX(), 2);
    EXPECT_EQ(sprite->scaleY(), -1);
    EXPECT_EQ(sprite->rotation(), 45);
    EXPECT_EQ(sprite->order(), -3);
    EXPECT_EQ(sprite->opacity(), 128);
    // Six hex digits leave the colour opaque, so alpha is 255. With eight, as in the text below,
    // the last two are alpha: 80 is 128.
    EXPECT_EQ(sprite->colour(), (Colour{255, 128, 0, 255}));
    // The size comes from the picture and stays 40 x 20 despite the scale of 2 and -1.
    EXPECT_EQ(sprite->size(), (Size{40, 20}));

    const auto* button = find<Button>(root, "button");
    EXPECT_EQ(button->callbackName() + " " + button->callbackType(), "onGo Touch");
    EXPECT_EQ(button->property(), "damianban 1");
    EXPECT_FALSE(button->isSwallowing());
    EXPECT_FALSE(button->isBright());
    EXPECT_EQ(button->position(), (Vec2{640, 360})) << "the middle unless it says otherwise";
    EXPECT_EQ(button->title()->text(), "Go");
    EXPECT_EQ(button->title()->style().fontSize, 30);
    EXPECT_EQ(button->title()->style().colour, (Colour{16, 32, 48, 255}));

    const auto* text = find<Text>(root, "text");
    // The line break is written as a character reference because XML turns a plain one inside an
    // attribute into a space.
    EXPECT_EQ(text->text(), "One\ntwo");
    EXPECT_EQ(text->fontSize(), 18);
    EXPECT_EQ(text->textColour(), (Colour{1, 2, 3, 128}));
    EXPECT_FALSE(text->isVisible());

    const auto* picture = find<Picture>(root, "picture");
    // Half of the root's width of 1280, and a fixed height of 30.
    EXPECT_EQ(picture->size(), (Size{640, 30}));
    EXPECT_EQ(picture->callbackType(), "Click");
    EXPECT_FALSE(picture->isTouchable());
    EXPECT_EQ(find<LoadingBar>(root, "bar")->percent(), 37.5f);
    EXPECT_TRUE(find<CheckBox>(root, "box")->isSelected());
    EXPECT_EQ(find<ListView>(root, "list")->itemCount(), 2);
    // Items hang from the top of the list: 300 high less 50 for the item puts its lower edge at
    // 250.
    EXPECT_EQ(find<Panel>(root, "first")->boundingBox(), (Rect{{0, 250}, {80, 50}}));
    EXPECT_TRUE(find<Skeleton>(root, "figure"));
    // Comparing the whole log also proves that nothing else in the file caused a message. The
    // unknown skeleton is reported, yet its node exists.
    EXPECT_EQ(logged, std::vector<std::string>{"No skeletal animation fla_unknown"});
}

// An included file's root takes the place of the layout element, and attributes given there win
// over its own: the tag 8 replaces 3, while mBuy_2 keeps 3. A file that is missing leaves no node,
// and a file that includes itself must not keep the loader from finishing.
TEST_F(Layouts, ALayoutInALayout) {
    file("Buy.csb", R"(<panel size="100 40" name="Buy" tag="3"><button name="mButton"/></panel>)");
    file("Shop.csb", R"(<node>
        <layout file="Buy.csb" name="mBuy_1" position="-50 0" tag="8"/>
        <layout file="Buy.csb" name="mBuy_2"/>
        <layout file="None.csb" name="mBuy_3"/>
        <layout file="Shop.csb"/>
        </node>)");
    const Ptr<Node> root = loadLayout("Shop.csb");
    ASSERT_TRUE(root);
    Node* first = root->findName("mBuy_1");
    ASSERT_TRUE(first && root->findName("mBuy_2"));
    ASSERT_TRUE(first->findName("mButton")) << "its children are direct ones";
    EXPECT_EQ(first->findName("mButton")->parent()->name(), "mBuy_1");
    EXPECT_EQ(first->tag(), 8);
    EXPECT_EQ(root->findName("mBuy_2")->tag(), 3);
    // An included panel is placed by its middle: -50 - 100 / 2 = -100 across and 0 - 40 / 2 = -20
    // up.
    EXPECT_EQ(first->boundingBox(), (Rect{{-100, -20}, {100, 40}}));
    EXPECT_FALSE(root->findName("mBuy_3"));
}

TEST_F(Layouts, ATreeIsNewEachTimeAndItsFileReadOnce) {
    file("Cell.csb", "<panel size='10 10'><text name='mText' text='a'/></panel>");
    const Ptr<Node> first = loadLayout("Cell.csb");
    // The file is spoilt after the first load, so the second can succeed only from what was kept
    // in memory.
    file("Cell.csb", "<broken");
    const Ptr<Node> second = loadLayout("Cell.csb");
    ASSERT_TRUE(first && second);
    // Changing one tree must not show in the other, so the two may share no nodes.
    find<Text>(first, "mText")->setText("changed");
    EXPECT_EQ(find<Text>(second, "mText")->text(), "a");

    // A download that is searched first takes its place.
    file("update/Cell.csb", "<panel name='new'/>");
    // What was kept for Cell.csb must not outlive a change of the search paths; the same name now
    // leads to another file.
    Files::addSearchPathInFront("update");
    EXPECT_EQ(loadLayout("Cell.csb")->name(), "new");
}

TEST_F(Layouts, WhatWasShippedStandsInForADamagedDownload) {
    Files::addSearchPathInFront("update");
    // The first entry spells out std::pair because the element type is deduced from it; the bare
    // braces after it take no part in that. Each kind of damage has a file name of its own, so
    // nothing kept from one round can answer for the next.
    for (const auto& [name, text] :
         {std::pair{"Empty.csb", ""}, {"Cut.csb", "<panel name='cu"}, {"Other.csb", "<html/>"}}) {
        file(name, "<panel name='shipped'/>");
        file(std::string("update/") + name, text);
        const Ptr<Node> page = loadLayout(name);
        ASSERT_TRUE(page) << name;
        EXPECT_EQ(page->name(), "shipped");
    }
}

TEST_F(Layouts, DamagedFilesAreNotThereAndLoggedOnce) {
    // Well-formed, but nested 10000 deep, and expected to be refused just like the broken files.
    std::string deep;
    for (int i = 0; i < 10000; ++i) deep += "<node>";
    for (int i = 0; i < 10000; ++i) deep += "</node>";
    // Binary.csb passes its length, 4 bytes and the 7 of the element, because its zero byte would
    // otherwise end the string early.
    const std::pair<const char*, std::string> files[] = {
        {"Empty.csb", ""},
        {"Cut.csb", "<node><button name='mBu"},
        {"Open.csb", "<node><button>"},
        {"Binary.csb", std::string("\x01\x00\xff\xfe<node/>", 11)},
        {"Other.csb", "<html><body/></html>"},
        {"Inside.csb", "<node><buton/></node>"},
        {"Deep.csb", deep},
    };
    for (const auto& [name, text] : files) {
        file(name, text);
        logged.clear();
        EXPECT_FALSE(loadLayout(name)) << name;
        // The second attempt must fail as well but add no message, so a failure has to be
        // remembered.
        EXPECT_FALSE(loadLayout(name)) << name;
        EXPECT_EQ(logged.size(), 1u) << name;
    }
    // For these two just the null result is laid down, not whether anything is logged.
    EXPECT_FALSE(loadLayout("Missing.csb"));
    EXPECT_FALSE(loadLayout(""));
}

// Mistakes in attributes do not cost the node: the button is built, and there is one message for
// the unknown attribute and one for the unreadable position.
TEST_F(Layouts, AnUnknownAttributeIsToldToItsWriter) {
    file("Typo.csb", "<node><button name='b' colr='#ffffff' position='middle of nowhere'/></node>");
    EXPECT_TRUE(loadLayout("Typo.csb")->findName("b"));
    ASSERT_EQ(logged.size(), 2u);
    // The messages are joined so that their order does not matter.
    EXPECT_NE((logged[0] + logged[1]).find("colr"), std::string::npos);
    EXPECT_NE((logged[0] + logged[1]).find("nowhere"), std::string::npos);
}

// The page that describes the format shows a dialog and the cell that it uses.
TEST_F(Layouts, TheExampleOfTheDescriptionWorks) {
    std::ifstream page(RESOURCES "/formats/layouts.md");
    std::vector<std::string> examples;
    bool inside = false;
    for (std::string line; std::getline(page, line);) {
        if (line.starts_with("```")) {
            // An xml fence opens an example. Any other fence line, a closing one included, ends
            // it, so blocks in other languages are passed over.
            inside = line == "```xml";
            if (inside) examples.emplace_back();
        } else if (inside) {
            examples.back() += line + "\n";
        }
    }
    // Guards the three indices below, and also fails if the page could not be opened, since no
    // example is found then.
    ASSERT_EQ(examples.size(), 3u);
    picture("ui/general/panel.png", 120, 120);
    picture("ui/general/button_green.png", 60, 60);
    picture("ui/general/close.png", 40, 40);
    picture("ui/general/cell.png", 110, 110);
    file("ui/Small.csb", examples[0]);
    file("ui/RewardDialog.csb", examples[1]);
    file("ui/RewardCell.csb", examples[2]);
    EXPECT_TRUE(loadLayout("ui/Small.csb"));

    const Ptr<Node> dialog = loadLayout("ui/RewardDialog.csb");
    ASSERT_TRUE(dialog);
    // The examples may use no unknown attribute or missing picture, as that would be logged.
    EXPECT_EQ(logged, std::vector<std::string>());
    dialog->setPosition(640, 360);  // as the game does it
    scene->add(dialog);
    // Gives a node's own rectangle in world coordinates, whatever parents lie between it and the
    // scene.
    const auto worldOf = [&](const char* name) {
        const Node* node = find<Node>(dialog, name);
        return node->toWorld().bounds({{}, node->size()});
    };
    // The board is centred on the dialog's position: 330 + 620 / 2 = 640 and 150 + 420 / 2 = 360.
    EXPECT_EQ(worldOf("mBoard"), (Rect{{330, 150}, {620, 420}}));
    EXPECT_EQ(worldOf("mReward1"), (Rect{{455, 305}, {110, 110}}));
    EXPECT_EQ(worldOf("mClose").centre(), (Vec2{930, 550}));
    std::string next;
    find<Button>(dialog, "mNext")->onClick([&](Widget* sender) { next = sender->callbackName(); });
    // Counted from the board's lower-left corner, 434 to the right and 60 up.
    tap({330 + 434, 150 + 60});
    EXPECT_EQ(next, "onNext");
}
