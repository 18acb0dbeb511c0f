/*
 * Checks reference counting with a class that counts its own deaths, for objects from make() and
 * on the stack.
 */
#include "engine/core/Object.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace engine;

namespace {

struct Soldier : Object {
    explicit Soldier(int* dead, bool fit = true) : dead(dead), fit(fit) {}
    ~Soldier() override {
        ++*dead;
        // Raises and drops the count during destruction, which must not start a second one.
        const Ptr<Soldier> lastLook = this;
    }
    bool init() override { return Object::init() && fit; }
    int* dead;
    bool fit;
};

}  // namespace

TEST(Object, LivesAsLongAsItIsHeld) {
    int dead = 0;
    Ptr<Soldier> soldier = make<Soldier>(&dead);
    EXPECT_EQ(soldier->references(), 1);
    std::vector<Ptr<Object>> row = {soldier, soldier};
    EXPECT_EQ(soldier->references(), 3);
    soldier = nullptr;
    row.erase(row.begin());
    EXPECT_EQ(dead, 0);
    row.clear();
    EXPECT_EQ(dead, 1) << "once, though its destructor holds it again";

    // A failing init() gives null, and the soldier already built is destroyed, hence 2.
    EXPECT_FALSE(make<Soldier>(&dead, false));
    EXPECT_EQ(dead, 2);
}

TEST(Object, MembersAndStackObjectsAreNeverDeleted) {
    int dead = 0;
    {
        Soldier soldier(&dead);
        { const Ptr<Soldier> look = &soldier; }
        EXPECT_EQ(dead, 0);
        // The object's own first reference stays, so look going away cannot bring the count to 0.
        EXPECT_EQ(soldier.references(), 1);
    }
    EXPECT_EQ(dead, 1);
}

TEST(Object, TellsItsClass) {
    int dead = 0;
    EXPECT_THAT(make<Soldier>(&dead)->describe(), testing::EndsWith("Soldier"));
}
