#pragma once

#include <array>
#include <map>

#include "engine/draw/Skeleton.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "game/basic/MessageHandler.h"
#include "game/basic/ui/GameScene.h"
#include "game/ui/LevelButton.h"

// The level map: a land that scrolls sideways, with a place for every level of the campaign. A tap makes the
// bun jump there, and once it has landed the dialog before the level opens.
//
// The layout says where a level stands: a point in "MapPoint" of its map page, with the level's id as its
// property. A point without a row in the table, or on another page than the row says, stays empty.
class SelectLevelPage : public GameScene, public MessageHandler {
public:
    static engine::Ptr<SelectLevelPage> create() { return engine::make<SelectLevelPage>(); }
    SelectLevelPage();
    bool init() override;

    void onEnter() override;
    void onLeave() override;
    void onShow() override;
    void onClose() override;
    using GameScene::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;
    void onReceiveMassage(GameMessage* message) override;

    // The land
    void touchMovePanel(float x);  // where it begins, from the window's left edge: 0 or less
    void scrollTo(int level);      // to the middle of the window, as far as the land reaches

    // The levels
    int getNextCheckPt(int level) const;  // of the main line, opened by this one; -1: none
    void RefreshBg(int level);
    void getGift(int level);

    // The bun
    void initPanelMove();  // sends it to the level to play next
    void baozhiJump(engine::Vec2 place, bool openDialog);

    void powerTip();
    void onAddPowerCallBack(engine::Widget* sender);  // sells power

private:
    static constexpr int pageCount = 5, layerCount = 5;
    struct Level {
        engine::Widget* point;
        engine::Ptr<LevelButton> button;
    };

    // Building the page
    bool findMap();
    void createLayers();
    void createForeground();
    void initMapLevelInfo();
    void initLevelInfo(engine::Widget* point, int page);
    void createMarkers();
    void createPowerBar();

    engine::Vec2 placeOf(int level) const;       // the middle of its point, on the map
    engine::Vec2 landingPlace(int level) const;  // where the bun stands there
    void onBunMovement(engine::MovementEvent event, const std::string& movement);
    void chooseLevel(int level);
    void tellWhyLocked(int level) const;
    void refreshLevels();
    void offerPower();
    void goBack();

    engine::Ptr<engine::Node> root;
    engine::ScrollView* scroll = nullptr;
    engine::Node* map = nullptr;
    float pageWidth = 0;
    std::array<engine::Node*, layerCount> layers{};  // the foreground, then what lies ever further behind
    std::array<engine::Node*, pageCount> pages{};
    std::array<bool, pageCount> hasLevels{};
    std::map<int, Level> levels;  // by id

    engine::Ptr<engine::Skeleton> bun, marker, lock;
    int marked = 0;            // the one to play next
    bool opensDialog = false;  // once the bun has landed

    engine::Text *powerText = nullptr, *powerTipText = nullptr;
    bool tipIsDue = true;
};
