/*
 * Builds a map button from the layout that fits a level and sets its parts from the level table
 * and the player's record. create() picks the layout, stores root and id, and ends with refresh(),
 * which can be called again whenever the record changes. refresh() looks the level up by id each
 * time and passes the stars to setLevelStar() and the present to offerGift(). A click on the
 * present runs the function given to onGift().
 */
#include "game/ui/LevelButton.h"

#include "engine/draw/Skeleton.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/Text.h"
#include "game/app/shortcuts.h"
#include "game/table/TableManager.h"
#include "game/user/UserObj.h"

namespace {

constexpr int firstLevel = 1010;
constexpr int firstOfWorld2 = 2000, lastOfWorld2 = 2999;
constexpr unsigned boss = 2;             // a kind of level
constexpr unsigned book = 1, story = 2;  // markers

const char* layoutOf(const CheckPoint& level) {
    if (LevelButton::isMainLine(level.id)) {
        return level.levelKind == boss ? "LevelBossButton.csb" : "LevelButton.csb";
    }
    // Among the side levels the last digit decides: 1011 gets the first layout, 1012 and the
    // others the second.
    return level.id % 10 == 1 ? "LevelBossButton1.csb" : "LevelBossButton2.csb";
}

}  // namespace

bool LevelButton::isPlayable(int level) {
    return level == firstLevel || player().getCheckPointState(level) != LEVEL_LOCKED;
}

engine::Ptr<LevelButton> LevelButton::create(const CheckPoint& level) {
    auto button = engine::make<LevelButton>();
    button->root = engine::loadLayout(layoutOf(level));
    if (!button->root) return nullptr;
    button->id = level.id;
    button->add(button->root);
    const bool isPlain = isMainLine(level.id) && level.levelKind != boss;
    // In this range side levels and boss levels get another picture, provided their layout has the
    // sprite.
    if (level.id >= firstOfWorld2 && level.id <= lastOfWorld2 && !isPlain) {
        auto* dish = dynamic_cast<engine::Sprite*>(button->root->findName("mOpenSpr"));
        if (dish) dish->setPicture("ui/Map/Map_sushi.png");
    }
    // Needs root and id, so it comes after both are set.
    button->refresh();
    return button;
}

void LevelButton::onGift(std::function<void()> taken) {
    giftTaken = std::move(taken);
}

// Each kind of button has its own parts; what one lacks is left out.
void LevelButton::refresh() {
    const CheckPoint* level = tables().getCheckPointByID(id);
    // A level that is not in the table leaves the button as it was.
    if (!level) return;
    const bool playable = isPlayable(id);

    if (auto* bookmark = dynamic_cast<engine::Widget*>(root->findName("mBook"))) {
        bookmark->setVisible(level->marker == book);
        bookmark->setBright(playable);
    }
    if (engine::Node* scene = root->findName("mStory")) scene->setVisible(level->marker == story);
    if (engine::Node* lock = root->findName("Sprite_1")) lock->setVisible(!playable);
    if (auto* name = dynamic_cast<engine::Text*>(root->findName("mLevelText"))) name->setText(level->name);
    if (auto* dish = dynamic_cast<engine::Widget*>(root->findName("mBg"))) {
        dish->setHighlighted(player().getCheckPointState(id) == LEVEL_PASSED);
    }
    setLevelStar(player().getCheckPointStar(id));
    offerGift(*level);
}

// One, two and three stars are three groups, each with its own places.
void LevelButton::setLevelStar(int count) {
    constexpr int most = 3;
    // With a count of 2, mStar_2_1 and mStar_2_2 are shown and the stars of groups 1 and 3 hidden.
    // A count of 0 matches no group, so all are hidden.
    for (int group = 1; group <= most; ++group) {
        for (int place = 1; place <= group; ++place) {
            engine::Node* star =
                root->findName("mStar_" + std::to_string(group) + "_" + std::to_string(place));
            if (star) star->setVisible(group == count);
        }
    }
}

void LevelButton::offerGift(const CheckPoint& level) {
    auto* gift = dynamic_cast<engine::Widget*>(root->findName("mGift"));
    if (!gift) return;
    // Four things must hold: the level has a gift, it is passed, its full number of stars is won,
    // and the award has not been received yet.
    const bool waits = level.giftId != 0 && player().getCheckPointState(id) == LEVEL_PASSED &&
                       player().getCheckPointStar(id) >= level.getStarCount() &&
                       !player().getReceiveAward(id);
    gift->setVisible(waits);
    // The glow added below doubles as a mark that the gift is set up, so a repeated refresh() adds
    // no second one. The widget must therefore come from the layout without children.
    if (!waits || gift->childCount() > 0) return;
    const auto glow = engine::Skeleton::create("fla_libaotexiao_ADDITIVE");
    glow->setBlend(engine::Blend::additive);
    glow->setPosition(gift->size().width / 2, gift->size().height / 2);
    glow->play("play");
    gift->add(glow);
    gift->onClick([this](engine::Widget*) {
        // Looked up at the click, because create() has already run refresh() before a caller can
        // use onGift().
        if (giftTaken) giftTaken();
    });
}
