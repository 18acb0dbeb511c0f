/*
 * Fills the dialog shown before a level and turns its buttons into actions. init() finds the parts
 * of the layout and resets the prop bar; onShow() then looks up the selected level and hands it to
 * the goals, the map and the tutorial. Buttons arrive by name in onMenuItemAction(), and a start
 * goes through restartLevel(), which opens the battle or offers power. Messages keep the prop
 * places current and carry on a start that waits for diamonds. The touch listener and that wait
 * end in onClose().
 */
#include "game/ui/dialogs/LevelDialog.h"

#include "engine/core/Log.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/TileMap.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Touches.h"
#include "engine/ui/Find.h"
#include "game/app/GamePrecedure.h"
#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/balance/BalanceControl.h"
#include "game/basic/BattleMessages.h"
#include "game/basic/MessageManager.h"
#include "game/basic/ScreenMessages.h"
#include "game/basic/SoundManager.h"
#include "game/basic/ui/GenerlDialog.h"
#include "game/basic/ui/PageFunction.h"
#include "game/battle/eBulidType.h"
#include "game/guide/GuideManager.h"
#include "game/table/TableManager.h"
#include "game/ui/PropsControl.h"
#include "game/user/UserObj.h"

// The level itself: its goals, its map, its start. The props are in LevelDialogProps.cpp.

namespace {

constexpr int textOfTarget = 100, textNoGoals = 220;
constexpr int lastLevelWithoutProps = 1069;
constexpr int promptGuide = 555;
constexpr int firstProp = 10001;
constexpr int guidePlaces[] = {81, 481, 482, 675};  // tags of what the tutorial points at

GuideManager& guide() {
    return *Singleton<GuideManager>::Get();
}

}  // namespace

LevelDialog::LevelDialog() : LevelRestart(static_cast<Window&>(*this)) {
    Singleton<MessageManager>::Get()->regisiterMessageHandler(MSG_PROP_USER_DATA, this);
    Singleton<MessageManager>::Get()->regisiterMessageHandler(MSG_PROP_USE_ALL, this);
}

bool LevelDialog::init() {
    root = loadUI("ui/LevelDialog.csb");
    if (!root) return false;
    cost = engine::find<engine::Text>(engine::find<engine::Node>(root, "mHpNode"), "Text_3");
    const auto* const board = engine::find<engine::Node>(root, "uiAtlas_Level_bg");
    target = engine::find<engine::Text>(board, "levelTarget");
    title = engine::find<engine::Text>(board, "levelName");
    autoSelect = engine::find<engine::Widget>(root, "mAutoSelect");

    list = PropViewList::create();
    engine::Node* const place = engine::find<engine::Node>(root, "mPropViewNode");
    if (!list || !place) return false;
    place->add(list);
    list->setVisible(false);
    // The bar is reset here, before onShow(), because initPropPanel() builds the places from what
    // the bar holds.
    Singleton<PropsControl>::Get()->clean();
    Singleton<PropsControl>::Get()->initSaveProp();
    setPopType(POP_BIG_BOARD);
    onLocateClickCallback(root);
    return true;
}

void LevelDialog::onShow() {
    const CheckPoint* level =
        tables().getCheckPointByID(Singleton<GamePrecedure>::Get()->getCurMapInfo()->checkPointId);
    // A level id without a row in the table leaves the dialog as it was, with no touch listener
    // added.
    if (!level) return;
    if (cost) cost->setText(std::to_string(level->powerCost));
    // The goal text is found by adding 100 to the kind of check: a checkType of 3 reads text 103.
    const TextHelper* rule = tables().getTextHelperByID(static_cast<int>(level->checkType) + textOfTarget);
    if (target && rule) target->setText(rule->text);
    if (title) title->setText(level->desc);
    createScaleMap(*level);
    addMissionTarget(level->id);
    initPropPanel();

    const auto listener = engine::make<engine::TouchListener>();
    listener->began = [this](const engine::Touch& touch) { return touchOutsideList(touch); };
    engine::Touches::get().listen(this, listener);
    createGuideNode(level->id);
}

void LevelDialog::onClose() {
    engine::Touches::get().removeListeners(this);
    Singleton<MessageManager>::Get()->removeMessageHandler(MSG_AFTER_BUY_DIAMOND, this);
}

// The kitchens of the level, each as a small sign of its owner and kind.
void LevelDialog::createScaleMap(const CheckPoint& level) {
    auto* const board = engine::find<engine::Node>(root, "mLevelMapBg");
    if (auto* const table = engine::find<engine::Picture>(board, "mTable")) {
        table->setPicture(level.background + ".jpg");
    }
    auto* const panel = engine::find<engine::Node>(board, "Panel_map");
    if (!panel) return;
    // Cleared before the map is loaded, so a level whose map or object layer is missing shows an
    // empty board and not the signs of the level before.
    panel->removeAll();
    const auto map = engine::TileMap::create(level.mapName + ".tmx");
    const auto* const objects = map ? map->objects("objects") : nullptr;
    if (!objects) return;
    // Factors from map pixels to panel units, one for each axis. A map of 30 tiles of 32 is 960
    // wide; in a panel 240 wide, across is 0.25, and an object centred at x 480 lands at 120.
    const float across = panel->size().width / (map->mapSize().width * map->tileSize().width);
    const float up = panel->size().height / (map->mapSize().height * map->tileSize().height);
    for (const engine::MapValues& object : *objects) {
        const BuildIns* build =
            object.has("BuildId") ? tables().getBuildIns(object.integer("BuildId")) : nullptr;
        // The thousands of attrId are the kind: 4012 / 1000 gives 4. EBUILD_TYPE_None has to lie
        // outside the range tested below, because build is null then and is read right after the
        // test.
        const int type = build ? build->attrId / 1000 : EBUILD_TYPE_None;
        if (type < EBUILD_TYPE_Barracks || type > EBUILD_TYPE_Institute) continue;
        const auto sign =
            engine::Sprite::create("miniBuild" + std::to_string(build->camp) + std::to_string(type) + ".png");
        sign->setPosition((object.real("x") + object.real("width") / 2) * across,
                          (object.real("y") + object.real("height") / 2) * up);
        panel->add(sign);
    }
}

// Goals fill the rows from the top, and a row missing from the layout does not use one up. With
// two goals, row 3 stays blank; with none, row 1 alone shows the centred textNoGoals line; a
// fourth goal would not be shown.
void LevelDialog::addMissionTarget(int level) {
    constexpr int rows = 3;
    constexpr float besideIcon = 551, withoutIcon = 541;
    Singleton<BalanceControl>::Get()->initCheckPtStarList(level);
    const BalanceControl::StarList& stars = Singleton<BalanceControl>::Get()->getStarList();
    auto star = stars.begin();
    for (int row = 1; row <= rows; ++row) {
        const auto* const place = engine::find<engine::Node>(root, "MissionTarget" + std::to_string(row));
        auto* const icon = engine::find<engine::Node>(place, "iconNode");
        auto* const text = engine::find<engine::Text>(place, "info");
        if (!icon || !text) continue;
        icon->removeAll();
        text->setText("");
        if (star != stars.end()) {
            icon->add(engine::Sprite::create(star->second->getIconString()));
            text->setAlignment(engine::Align::start, engine::Align::start);
            text->setX(besideIcon);
            text->setText(star->second->getStarText());
            ++star;
        } else if (stars.empty() && row == 1) {
            text->setAlignment(engine::Align::centre, engine::Align::centre);
            text->setX(withoutIcon);
            text->setText(tables().getText(textNoGoals));
        }
    }
}

// The tutorial finds its places among the children of the dialog. They count from the middle of the screen,
// where the layout comes to rest: for the moment it stands as the board's last movement has left it.
void LevelDialog::createGuideNode(int level) {
    const engine::Size window = engine::Stage::get().windowSize();
    for (const int tag : guidePlaces) {
        // Anchors of an earlier showing go first, even when the place is gone now; otherwise two
        // children would carry the same tag.
        removeTag(tag);
        const engine::Node* const place = root->findTag(tag);
        if (!place) continue;
        const auto anchor = engine::Node::create();
        // Half the window moves the origin from the middle to the corner: in a window of 960 by
        // 640, a place at (-100, 50) gets its anchor at (380, 370).
        anchor->setPosition(place->position() + engine::Vec2{window.width, window.height} / 2);
        add(anchor, 0, tag);
    }
    showPropPanel(level > lastLevelWithoutProps);

    // The prop lesson needs a prop to work with, so a player who owns none of firstProp is given
    // one. On other levels the guide is registered only if the power suffices to start.
    if (level == levelOfPropGuide) {
        if (guide().knowsProps()) return;
        if (player().getProp(firstProp) <= 0) player().addProp(firstProp, 1);
    } else if (!hasPowerForLevel()) {
        return;
    }
    guide().registGuideMessage(level, 1, SITUATION_LEVEL_DIALOG, this, root);
}

void LevelDialog::onMenuItemAction(std::string name, engine::Widget*) {
    // While the guide holds its lock, every button is ignored, closing included, and no sound is
    // played.
    if (guide().getGuideLock()) return;
    const eMusicType sound = name == "onGame" ? EFFECT_START : name == "onClose" ? EFFECT_BACK : EFFECT_CLICK;
    Singleton<SoundManager>::Get()->playMusicEffect(sound, false);
    if (name == "onGame") onGame();
    if (name == "onClose") setShow(false);
    if (name == "onAutoSelect") fillSlots();
    if (name == "onProp1") {
        guide().unRegistGuideMessage(false);
        showAddPropPanel(EPROP_POS_1);
    }
    if (name == "onProp2") showAddPropPanel(EPROP_POS_2);
    if (name == "onProp3") showAddPropPanel(EPROP_POS_3);
}

// Who leaves a place empty that could be filled is asked first.
void LevelDialog::onGame() {
    // Asked only once promptGuide is finished and an owned prop could still go into an open place.
    // The dialog closes, so the start does not continue from here.
    if (guide().checkGuideFinish(promptGuide) && checkShowAutoSelect()) {
        Singleton<PageFunction>::Get()->gotoFunction(PAGE_PROP_NO_SET);
        setShow(false);
        return;
    }
    guide().unRegistGuideMessage(false);
    engine::log("[GUIDE]### End to Send Battle message");
    // On false the offer of power stands in the same GenerlDialog, so hiding it then would take
    // the question away.
    if (restartLevel()) GenerlDialog::hide();
}

void LevelDialog::onReceiveMassage(GameMessage* message) {
    if (const auto* change = dynamic_cast<MessagePropUserData*>(message)) {
        // Id 0 names no single prop, so the places are rebuilt as a whole, though only while the
        // dialog is open.
        if (change->getPropID() == 0 && isShow()) return initPropPanel();
        list->updateView(change->getPropID());
        showCounts();
        showAutoSelect();
    } else if (const auto* used = dynamic_cast<MessagePropUseAll*>(message)) {
        for (int& prop : props) {
            if (prop == used->getPropId()) prop = 0;
        }
    } else if (dynamic_cast<MessageAfterBuyDiamond*>(message)) {
        onDiamondsBought();
    }
}

void LevelDialog::waitForDiamonds() {
    Singleton<MessageManager>::Get()->regisiterMessageHandler(MSG_AFTER_BUY_DIAMOND, this);
}

// Still too few: it waits for the next purchase. Online it waits until the server has answered.
void LevelDialog::onDiamondsBought() {
    if (player().getGoldCoin() < powerPrice) return;
    // False means no connection or a request just sent; in both cases the handler stays registered
    // and the shop stays open.
    if (!buyAndStart("LevelDialog::onReceiveMassage")) return;
    Singleton<MessageManager>::Get()->removeMessageHandler(MSG_AFTER_BUY_DIAMOND);
    if (Window* shop = Window::find("ShopDialog.csb")) shop->setShow(false);
}
