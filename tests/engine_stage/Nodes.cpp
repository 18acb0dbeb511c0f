/*
 * Checks how nodes form a tree: where their points land in the world, how children are ordered,
 * found, removed and drawn, and which hooks they hear on the way on and off the stage. The hook
 * tests build a small tree under a running scene, change it, and compare what the nodes have
 * written to a story since the last look. A story is declared ahead of its nodes, because they
 * hold it by reference and may still write when they die. Some hooks change the very tree that is
 * calling them, so the expected lines also pin down the order of the walk.
 */
#include "Story.h"
#include "engine/draw/Painter.h"

namespace {

// Unequal even to itself, so a setter that kept it would fail the equality checks below.
constexpr float notANumber = std::numeric_limits<float>::quiet_NaN();

void expectNear(Vec2 a, Vec2 b) {
    EXPECT_NEAR(a.x, b.x, 1e-3);
    EXPECT_NEAR(a.y, b.y, 1e-3);
}

// The node carries its own order: an add without one leaves it in force, as for the twins with 5
// that land between -1 and 7.
Ptr<Node> named(const std::string& name, int order = 0) {
    const Ptr<Node> node = Node::create();
    node->setName(name);
    node->setOrder(order);
    return node;
}

Story names(const std::vector<Ptr<Node>>& nodes) {
    Story result;
    for (const Ptr<Node>& node : nodes) result.push_back(node->name());
    return result;
}

// Sends child operations on to a content layer, as the pages do.
struct Page : Layer {
    bool init() override {
        content = Layer::create();
        // Must name the Node version: the override below would hand the content layer to itself.
        Node::addChild(content, 0, 0);
        return Layer::init();
    }
    // The shorter add calls end here too, so page->add(button, 0, 7) puts the button under the
    // content.
    void addChild(const Ptr<Node>& child, int order, int tag) override {
        content->addChild(child, order, tag);
    }
    Node* findTag(int tag) const override { return content->findTag(tag); }
    int childCount() const override { return content->childCount(); }
    void remove(Node* child, bool cleanUp) override { content->remove(child, cleanUp); }
    void removeAll(bool cleanUp) override { content->removeAll(cleanUp); }
    Ptr<Layer> content;
};

// Paints nothing, as the drawing test reads its results from Drawn. Calling everything visible
// keeps nodes from being left out for lying outside the view.
struct NoPainter : Painter {
    void picture(const SpriteFrame&, Size, const Transform&, Colour, Blend, bool, bool) override {}
    void triangles(const Texture*, const Corner*, int, const int*, int, Blend, bool) override {}
    void dim(Colour, const std::vector<std::vector<Vec2>>&) override {}
    void pushClip(const Rect&) override {}
    void popClip() override {}
    bool isVisible(const Rect&) const override { return true; }
};

struct Drawn : Node {
    Drawn(Story& story, std::string name) : story(story) { setName(std::move(name)); }
    // Place and opacity arrive with those of the ancestors already worked in, so a line shows the
    // final values.
    void draw(Painter&, const Transform& toWorld, float opacity) override {
        char line[100];
        std::snprintf(line, sizeof line, "%s %g,%g %.2f", name().c_str(), toWorld.tx, toWorld.ty, opacity);
        story.push_back(line);
    }
    Story& story;
};

}  // namespace

TEST(Node, PlacesItsContentByAnchorScaleAndRotation) {
    const Ptr<Node> parent = Node::create(), child = Node::create();
    parent->setPosition(100, 50);
    parent->setScale(2);
    parent->add(child);
    child->setSize({40, 20});
    child->setAnchor({0.5f, 0.5f});
    child->setPosition(30, 10);
    // The corner lies (-20, -10) from the anchor, which sits at (30, 10), so at (10, 0) in the
    // parent; doubled and moved by (100, 50) that is (120, 50).
    expectNear(child->toWorld(Vec2{0, 0}), {120, 50});
    child->setRotation(90);  // clockwise: the left end is on top now
    // Measured from the anchor the point is (-20, 0); the turn makes it (0, 20), the parent sees
    // (30, 30) and the world (160, 110).
    expectNear(child->toWorld(Vec2{0, 10}), {160, 110});
    expectNear(child->fromWorld({160, 110}), {0, 10});
    expectNear(child->toWorldFromAnchor({0, 0}), {160, 70});
    expectNear(child->fromWorldToAnchor({160, 70}), {0, 0});
    // The box is in the parent's space and not scaled by it: turned, the 40 by 20 node is 20 wide
    // and 40 high around (30, 10).
    expectNear(child->boundingBox().origin, {20, -10});
    expectNear({child->boundingBox().size.width, child->boundingBox().size.height}, {20, 40});
    child->setRotation(0);
    child->setScale(-1, 1);
    // Mirrored about the anchor, the left corner moves to the right: x is 30 + 20 = 50 in the
    // parent and 200 in the world.
    expectNear(child->toWorld(Vec2{0, 0}), {200, 50});
}

TEST(Node, KeepsWhatItIsGivenAndIgnoresWhatIsNoNumber) {
    const Ptr<Node> node = Node::create();
    // Compared exactly, not nearly: a place must come back bit for bit, however small or large.
    for (const Vec2 place : {Vec2{0.1f, 1e-30f}, Vec2{123456.789f, -0.3f}}) {
        node->setPosition(place);
        EXPECT_EQ(node->position(), place);
    }
    const Vec2 place = node->position();
    node->setX(notANumber);
    // One bad coordinate turns down the whole pair, so the good 1 must not get through either.
    node->setPosition(1, std::numeric_limits<float>::infinity());
    node->setScale(notANumber);
    node->setRotation(notANumber);
    node->setAnchor({0, notANumber});
    node->setWidth(notANumber);
    EXPECT_EQ(node->position(), place);
    // A plain shift is left, so neither the scale nor the rotation has taken the bad value.
    EXPECT_EQ(node->toParent(), (Transform{1, 0, 0, 1, place.x, place.y}));
    node->setTag(INT32_MIN);
    EXPECT_EQ(node->tag(), INT32_MIN);
}

// Windows skip the layer's own initialisation, so that centring puts their corner at the screen's centre; the
// tutorial gives its full-screen layers an anchor.
TEST(Node, ALayerStandsOnItsCornerAndIsEmptyUntilInitialised) {
    Layer bare;
    EXPECT_EQ(bare.size(), Size{});
    const Ptr<Layer> layer = Layer::create();
    EXPECT_EQ(layer->size(), designSize);
    layer->setAnchor({0.5f, 0.5f});
    layer->setPosition(10, 20);
    // A plain node would put its middle here; a layer keeps its corner on its position whatever
    // its anchor.
    expectNear(layer->toWorld(Vec2{0, 0}), {10, 20});
    layer->setScale(0.5f);
    expectNear(layer->toWorld(Vec2{640, 360}), {650, 380});  // the anchor is the pivot
}

TEST(Node, OrdersFindsAndRemovesChildren) {
    const Ptr<Node> root = named("root");
    const Ptr<Node> top = named("top"), first = named("first"), second = named("twin", 5);
    root->add(top, 7);
    root->add(second);
    root->add(first, -1, 42);
    root->add(named("twin", 5));
    EXPECT_THAT(names(root->childrenInOrder()), ElementsAre("first", "twin", "twin", "top"));
    EXPECT_EQ(root->findName("twin"), second);
    // A changed order counts as a new arrival among equals: "first" goes behind "top", which had 7
    // before it.
    first->setOrder(7);
    EXPECT_THAT(names(root->childrenInOrder()), ElementsAre("twin", "twin", "top", "first"));
    EXPECT_EQ(root->findTag(42), first);
    EXPECT_EQ(root->findName("twi"), nullptr);

    top->add(named("deep"));
    top->findName("deep")->add(named("label"));
    second->add(named("label"), 0, 1);
    // Both labels are called the same, but the one under "twin" is two levels down and the one
    // under "deep" three. findName looks at direct children only.
    EXPECT_EQ(root->findDeep("label"), second->findTag(1)) << "the nearest level first";
    EXPECT_EQ(root->findName("label"), nullptr);

    // Takes one of the two twins; the other is still there at the end.
    root->removeName("twin");
    root->removeTag(42);
    // From here on nothing is left to remove: no child has tag 43, "first" is already out and the
    // root has no parent. Each call must pass quietly.
    root->removeTag(43);
    root->remove(first);
    root->removeFromParent();
    EXPECT_THAT(names(root->childrenInOrder()), ElementsAre("twin", "top"));
    EXPECT_EQ(first->parent(), nullptr);
    root->removeAll();
    EXPECT_EQ(root->childCount(), 0);
}

TEST(Node, RefusesNothingAndItsOwnAncestors) {
    Story lines;
    setLogListener([&](const std::string& line) { lines.push_back(line); });
    const Ptr<Node> board = named("board"), root = named("root"), centre = named("mCenter");
    board->add(root);
    root->add(centre);
    // Would close a ring from board through root and centre back to board. This and the two adds
    // after it are refused with one log line each.
    centre->add(board);
    centre->add(centre);
    centre->add(nullptr);
    // The listener writes to a local, so it has to go before the test ends.
    setLogListener(nullptr);
    EXPECT_EQ(lines.size(), 3u);
    EXPECT_EQ(board->parent(), nullptr);
    EXPECT_EQ(centre->parent(), root);
    EXPECT_EQ(centre->childCount(), 0);
}

TEST(Node, PagesRedirectChildOperationsButTheTreeSeesTheRealChildren) {
    Story story;
    const Ptr<Scene> scene = runningScene();
    Ptr<Page> page = make<Page>();
    page->add(make<Telling<>>(story, "button"), 0, 7);
    EXPECT_EQ(page->childCount(), 1);
    // Asked past the override, the page has one child of its own, the content layer.
    EXPECT_EQ(page->Node::childCount(), 1);
    EXPECT_EQ(page->findTag(7)->parent(), page->content);
    scene->add(page);
    // The hooks walk the real tree, through the content layer, and so reach a button that the page
    // never held itself.
    EXPECT_THAT(told(story), ElementsAre("button enters", "button has entered"));
    scene->remove(page);
    EXPECT_THAT(told(story), ElementsAre("button leaves", "button is cleaned up"));
    // The page goes and takes its content along, which held the last reference to the button.
    page = nullptr;
    EXPECT_THAT(told(story), ElementsAre("button dies"));
}

TEST(Node, DrawsChildrenInOrderWithPlaceAndFading) {
    Story story;
    NoPainter painter;
    const Ptr<Scene> scene = runningScene();
    const Ptr<Node> panel = make<Drawn>(story, "panel");
    panel->setPosition(100, 0);
    panel->setOpacity(51);
    scene->add(panel);
    // Added in the reverse of their drawing order, so that only sorting can give the expected
    // lines.
    for (const auto& [name, order] : {std::pair{"front", 2}, {"text", 0}, {"shade", -1}}) {
        const Ptr<Node> child = make<Drawn>(story, name);
        child->setPosition(static_cast<float>(order), 5);
        panel->add(child, order);
    }
    panel->findName("text")->setOpacity(127);
    Stage::get().draw(painter);
    // Children with a negative order come before their parent, the others after it. Opacity runs
    // to 255 and multiplies down the tree: 51 gives 0.20, and 127 within it 0.498 * 0.2 = 0.10.
    EXPECT_THAT(told(story),
                ElementsAre("shade 99,5 0.20", "panel 100,0 0.20", "text 100,5 0.10", "front 102,5 0.20"));
    panel->findName("front")->setOrder(-2);
    panel->findName("text")->setVisible(false);
    panel->setX(0);
    Stage::get().draw(painter);
    EXPECT_THAT(told(story), ElementsAre("front 2,5 0.20", "shade -1,5 0.20", "panel 0,0 0.20"));
}

// The battle layer is a member of a singleton: it goes in and out of the tree, and dies at exit where it is.
TEST(Node, AMemberMayDieInTheTree) {
    const Ptr<Node> page = Node::create();
    {
        Layer battle;
        for (int i = 0; i < 2; ++i) {
            // The page must let go of the layer without deleting it, since it lives on the stack;
            // the second round shows that it can return.
            page->add(&battle);
            page->removeAll();
        }
        page->add(&battle);
        EXPECT_EQ(page->childCount(), 1);
    }
    // The layer took itself out of the page while dying, so no dangling child is left.
    EXPECT_EQ(page->childCount(), 0);
}

// Marching rows drop their soldiers in the clean-up hook, the update screen adds its view in the enter hook.
TEST(Node, HooksMayChangeTheChildren) {
    Story story;
    const Ptr<Scene> scene = runningScene();
    const auto screen = make<Telling<>>(story, "screen"), row = make<Telling<>>(story, "row");
    const auto view = make<Telling<>>(story, "view"), soldier = make<Telling<>>(story, "soldier");
    screen->add(row);
    screen->add(soldier);
    // Runs while the screen is still entering its children. The view comes in at once because the
    // screen already counts as on stage; the soldier has not entered yet, so it is cleaned up
    // without leaving, and then enters below the row.
    row->entering = [&] {
        screen->add(view);
        screen->remove(soldier);
        row->add(soldier);
    };
    // Empties both lists while the removal of the screen is walking through them.
    row->cleaning = [&] {
        screen->removeAll();
        row->removeAll();
        row->removeFromParent();
    };
    scene->add(screen);
    EXPECT_THAT(told(story), ElementsAre("row enters", "view enters", "soldier is cleaned up",
                                         "soldier enters", "screen enters", "soldier has entered",
                                         "row has entered", "view has entered", "screen has entered"));
    screen->removeFromParent();
    EXPECT_EQ(screen->childCount() + row->childCount(), 0);
    EXPECT_FALSE(soldier->isOnStage() || view->isOnStage() || row->isOnStage());
    // The hooks refer to the locals of this test and must not be called once those are going.
    screen->cleaning = row->cleaning = row->entering = nullptr;
}

// Whoever is told of the stage stands on it, and hears of it in order.
TEST(Node, AHookMayTakeItsParentAway) {
    Story story;
    const Ptr<Scene> scene = runningScene();
    const Ptr<Node> waiting = Node::create();
    const auto dialog = make<Telling<>>(story, "dialog");
    const auto first = make<Telling<>>(story, "first"), second = make<Telling<>>(story, "second");
    dialog->add(first);
    dialog->add(second);
    for (const Ptr<Node>& home : {Ptr<Node>(), waiting, Ptr<Node>(scene)}) {
        bool isNew = true;
        first->entering = [&] {
            // Only the first call of a round moves the dialog. Going back to the scene lets
            // "first" enter again, and without the flag that would never end.
            if (std::exchange(isNew, false)) home ? home->add(dialog) : dialog->removeFromParent();
        };
        scene->add(dialog);
        const bool isBack = home == scene;
        EXPECT_EQ(dialog->isOnStage(), isBack);
        EXPECT_EQ(second->isOnStage(), isBack);
        // Once if the dialog came back to the scene, otherwise not at all: the broken-off first
        // entry must not finish later.
        EXPECT_EQ(std::ranges::count(told(story), "second has entered"), isBack);
    }

    first->entering = nullptr;
    dialog->onLeave();  // by hand
    told(story);
    // The dialog is still in the scene but off the stage, so the newcomer hears nothing yet.
    dialog->add(make<Telling<>>(story, "late"));
    EXPECT_THAT(told(story), IsEmpty());
    dialog->onEnter();
    // Entering by hand does not repeat "has entered" for those that had it; only the late one
    // still lacks it and gets it right after entering.
    EXPECT_THAT(told(story), ElementsAre("first enters", "second enters", "late enters", "late has entered",
                                         "dialog enters"));
}

// A soldier that is taken off the field puts itself back among those that wait.
TEST(Node, AHookMayGiveItsNodeANewPlace) {
    Story story;
    const Ptr<Scene> scene = runningScene();
    const Ptr<Node> field = Node::create(), waiting = Node::create();
    scene->add(field);
    const auto soldier = make<Telling<>>(story, "soldier");
    soldier->cleaning = [&] { waiting->add(soldier); };
    field->add(soldier);
    soldier->removeFromParent();
    // The removal must not clear the parent after the hook has set a new one.
    EXPECT_EQ(soldier->parent(), waiting);
    EXPECT_EQ(field->childCount(), 0);
    EXPECT_FALSE(soldier->isOnStage());
    soldier->cleaning = nullptr;
}
