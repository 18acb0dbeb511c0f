/*
 * Checks who hears a touch, in what order and until when, and how layers and plain listeners are
 * reached by touches, keys and events. The fixture keeps a running scene with an overlay above it,
 * and its listeners write what they hear to a common story. A touch is offered from the top down
 * as it begins; those that claim it hear the rest of it, unless their node goes away first.
 */
#include "Story.h"
#include "engine/stage/Events.h"

namespace {

struct Screen : testing::Test {
    Screen() { Stage::get().setOverlay(overlay); }
    // The stage outlives the fixture and must not keep its overlay.
    ~Screen() override { Stage::get().setOverlay(nullptr); }

    // Puts a node with a telling listener under the parent. A bare name in the story means that
    // the listener was asked, whether or not it claims the touch; moves and ends carry a word
    // behind the name.
    Ptr<Node> touchable(Node* parent, const std::string& name, int order, bool claims,
                        bool swallows = false) {
        const Ptr<Node> node = Node::create();
        parent->add(node, order);
        node->setName(name);
        const Ptr<TouchListener> listener = make<TouchListener>();
        const auto tell = [this, name](const char* what) {
            return [this, name, what](const Touch&) { story.push_back(name + " " + what); };
        };
        // Captured by value, since the name and the answer are gone once this method returns.
        listener->began = [=, this](const Touch&) {
            story.push_back(name);
            return claims;
        };
        listener->moved = tell("moved");
        listener->ended = tell("ended");
        listener->cancelled = tell("cancelled");
        listener->swallow = swallows;
        Touches::get().listen(node, listener);
        listeners[name] = listener;
        return node;
    }

    // Listeners are asked wherever the finger lies, so one fixed place will do.
    void touch(TouchPhase phase, int finger = 0) { Touches::get().dispatch(phase, finger, {5, 5}); }
    Story tap() {
        touch(TouchPhase::began);
        touch(TouchPhase::ended);
        return told(story);
    }

    // Comes first so that it dies last: nodes held by the overlay and the scene may still write to
    // it.
    Story story;
    std::map<std::string, Ptr<TouchListener>> listeners;
    const Ptr<Layer> overlay = Layer::create();
    const Ptr<Scene> scene = runningScene();
};

}  // namespace

TEST_F(Screen, TouchesGoFromTheTopDownUntilOneSwallows) {
    const Ptr<Node> map = touchable(scene, "map", 0, true);
    const Ptr<Node> dialog = touchable(scene, "dialog", 1, true, true);
    touchable(dialog, "button", 0, true);
    touchable(dialog, "shade", -1, true);
    touchable(overlay, "tip", 0, false, true);
    // The tip would swallow but does not claim, so the touch goes on. The button claims without
    // swallowing and lets the dialog have it too; the dialog stops it, and neither the shade below
    // nor the map is asked.
    EXPECT_THAT(tap(), ElementsAre("tip", "button", "dialog", "button ended", "dialog ended"));

    dialog->setVisible(false);
    EXPECT_THAT(tap(), ElementsAre("tip", "map", "map ended")) << "nothing below a hidden node is asked";
    Touches::get().removeListeners(map);
    EXPECT_THAT(tap(), ElementsAre("tip"));
    dialog->setVisible(true);
    // Takes only the dialog's own listener: its children still hear, and with nobody swallowing
    // the touch now reaches the shade.
    Touches::get().removeListeners(dialog);
    EXPECT_THAT(tap(), ElementsAre("tip", "button", "shade", "button ended", "shade ended"));
}

// The tutorial's click layer decides inside "began" whether the button below gets the touch.
TEST_F(Screen, TheSwallowFlagCountsForTheVeryTouchThatChangesIt) {
    touchable(scene, "button", 0, true);
    touchable(scene, "guide", 1, true);
    bool isOnButton = false;
    TouchListener* guide = listeners["guide"];
    guide->began = [&, guide](const Touch&) {
        // Read only after this call has returned. On the second tap the flag still stands at true
        // from the first, and the button gets its touch only because it is changed here.
        guide->swallow = !isOnButton;
        return true;
    };
    EXPECT_THAT(tap(), ElementsAre("guide ended"));
    isOnButton = true;
    EXPECT_THAT(tap(), ElementsAre("button", "guide ended", "button ended"));
}

TEST_F(Screen, ATouchIsCancelledWhenItsNodeLeaves) {
    const auto battle = make<Telling<>>(story, "battle");
    scene->add(battle);
    touchable(battle, "soldier", 0, true);
    touch(TouchPhase::began);
    touch(TouchPhase::moved);
    battle->onLeave();  // by hand: still in the tree
    touch(TouchPhase::moved);
    told(story);
    battle->onEnter();
    told(story);
    battle->removeFromParent();
    touch(TouchPhase::ended);
    // The cancelling comes with the removal, so leaving by hand before had not ended the touch.
    // The end that follows is no longer heard.
    EXPECT_THAT(told(story), ElementsAre("battle leaves", "battle is cleaned up", "soldier cancelled"));

    scene->add(battle);
    touch(TouchPhase::began);
    told(story);
    // Another scene takes the place of this one, which ends the touch as well, but without a
    // clean-up.
    runningScene();
    touch(TouchPhase::ended);
    EXPECT_THAT(told(story), ElementsAre("battle leaves", "soldier cancelled"));
}

// Gift boxes and the opening video remove themselves, and nobody else holds them.
TEST_F(Screen, ANodeRemovedInItsOwnCallbackHearsNothingMore) {
    for (const bool atOnce : {true, false}) {
        touchable(scene, "map", 0, true);
        Ptr<Node> box = make<Telling<>>(story, "box");
        scene->add(box);
        const Ptr<TouchListener> listener = make<TouchListener>();
        // A plain pointer, because a counted one inside the listener would keep the box alive.
        Node* plain = box;
        listener->began = [=, this](const Touch&) {
            if (atOnce) plain->removeFromParent();
            // The name can still be read after the removal: the box is held until its callback is
            // over.
            story.push_back(plain->name() + " began");
            return true;
        };
        listener->moved = [=, this](const Touch&) {
            plain->removeFromParent();
            story.push_back(plain->name() + " moved");
        };
        // Claimed or not, a removed box must not even hear that its touch is cancelled.
        listener->ended = listener->cancelled = [](const Touch&) { FAIL(); };
        Touches::get().listen(box, listener);
        plain->scheduleUpdate();
        plain->run(wait(1));
        box = nullptr;
        // Neither the listener nor the update nor the action may count as a holder.
        EXPECT_EQ(plain->references(), 1)
            << "the opening video is only removed while its parent alone holds it";
        told(story);
        touch(TouchPhase::began);
        touch(TouchPhase::moved);
        touch(TouchPhase::ended);
        if (atOnce) {
            // The box was added last and is asked before the map. It dies between the two, and the
            // map still gets the whole touch.
            EXPECT_THAT(told(story), ElementsAre("box leaves", "box is cleaned up", "box began", "box dies",
                                                 "map", "map moved", "map ended"));
        } else {
            EXPECT_THAT(told(story), ElementsAre("box began", "map", "box leaves", "box is cleaned up",
                                                 "box moved", "box dies", "map moved", "map ended"));
        }
        // Clears away the map of this round, or the next one would have two.
        scene->removeAll();
    }
}

TEST_F(Screen, LayersTakeTouchesAndKeysOnRequest) {
    struct Page : Layer {
        explicit Page(Story& story) : story(story) {}
        bool onTouchBegan(const Touch& touch) override {
            story.push_back("finger " + std::to_string(touch.id));
            return true;
        }
        // Writes the way from the start and the way since the last move, which differ from the
        // second move on.
        void onTouchMoved(const Touch& touch) override {
            story.push_back("way " + std::to_string(int(touch.position.x - touch.start.x)) + " " +
                            std::to_string(int(touch.position.x - touch.previous.x)));
        }
        void onKeyReleased(int key) override { story.push_back("key " + std::to_string(key)); }
        Story& story;
    };
    const Ptr<Page> page = make<Page>(story);
    scene->add(page);
    tap();
    Stage::get().keyReleased(backKey);
    EXPECT_THAT(told(story), IsEmpty());
    page->setTouchable(true);
    page->setKeysEnabled(true);
    touch(TouchPhase::began, 0);
    touch(TouchPhase::began, 1);
    Touches::get().dispatch(TouchPhase::moved, 1, {15, 5});
    Touches::get().dispatch(TouchPhase::moved, 1, {25, 5});
    Stage::get().keyReleased(backKey);
    // The finger starts at 5, so 15 is 10 from both start and last place, and 25 is 20 from the
    // start but 10 from the last. The first finger does not mix in.
    EXPECT_THAT(told(story), ElementsAre("finger 0", "finger 1", "way 10 10", "way 20 10", "key 6"));
    page->setTouchable(false);
    touch(TouchPhase::ended, 1);
    EXPECT_THAT(tap(), IsEmpty());
}

TEST(Events, ReachAllListenersBeforeTheSenderGoesOn) {
    int sum = 0;
    onEvent("pay", [&](void* data) {
        sum += *static_cast<int*>(data);
        // Joins while the event is being passed round and must not hear this one, or the sum would
        // be 112.
        onEvent("pay", [&](void*) { sum += 100; });
    });
    onEvent("pay", [&](void* data) { sum += *static_cast<int*>(data); });
    int money = 6;
    // Both listeners run before this returns, so a pointer to a local is enough. They get it
    // untyped and must know that it is an int.
    raiseEvent("pay", &money);
    EXPECT_EQ(sum, 12);
    // An event without listeners is simply passed over.
    raiseEvent("nobody listens");
}
