/*
 * Lays out the land of the level map and moves it. findMap must succeed first, as it sets the
 * scroll view, the map and the page width that the other methods use. The layers are then filled
 * with figures, and the points of each map page get their level buttons, which are recorded in
 * levels. Scrolling by hand and scrollTo both end in touchMovePanel, the one place that shifts the
 * layers and hides distant pages.
 */
#include <algorithm>
#include <cstdlib>

#include "engine/core/Log.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Find.h"
#include "engine/ui/Layouts.h"
#include "game/app/Singleton.h"
#include "game/basic/ui/Window.h"
#include "game/guide/GuideManager.h"
#include "game/table/TableManager.h"
#include "game/ui/SelectLevelPage.h"

// The land of the level map: its layers, its pages with their levels, and how they scroll.

namespace {

// How far each layer moves with the land. The foreground, which lies nearest, moves furthest.
constexpr std::array<float, 5> layerSpeeds = {5 / 3.0f, 1 / 3.0f, 2 / 15.0f, 1 / 30.0f, 0};

constexpr const char* foreground = "fla_XuanGuanQ_bg0";

engine::Ptr<engine::Skeleton> playing(const std::string& figure) {
    auto skeleton = engine::Skeleton::create(figure);
    skeleton->play("play");
    return skeleton;
}

}  // namespace

bool SelectLevelPage::findMap() {
    scroll = engine::find<engine::ScrollView>(root, "ScrollViewLevel");
    map = engine::find<engine::Node>(scroll, "NodeMapLevel");
    const auto* const onePage = engine::find<engine::Node>(map, "PanelSize");
    if (!onePage) return false;
    pageWidth = onePage->size().width;
    scroll->setBouncing(false);
    // The land can be scrolled as far as the map is wide; scrollTo reads its limit from this size.
    scroll->container()->setSize(map->size());
    scroll->onScroll([this](engine::Widget*, engine::ScrollEvent) {
        // A lesson here points at the first level. Those of a level's dialog lie over land that still glides.
        const bool stays =
            Singleton<GuideManager>::Get()->getIsRunning() && !Window::isOpen("LevelDialog.csb");
        touchMovePanel(stays ? 0 : scroll->container()->position().x);
    });
    // touchMovePanel divides by the page width, so a width of 0 must fail here.
    return pageWidth > 0;
}

void SelectLevelPage::createLayers() {
    for (int i = 0; i < layerCount; ++i) {
        layers[i] = engine::find<engine::Node>(root, "NodeBg" + std::to_string(i));
        if (i > 0 && layers[i]) layers[i]->add(playing("fla_XuanGuanQ_bg" + std::to_string(i)));
    }
    createForeground();

    const auto glow = playing("fla_XuanGuanQ__ADDITIVE");
    const engine::Size window = engine::Stage::get().windowSize();
    glow->setBlend(engine::Blend::additive);
    glow->setPosition(window.width / 2, window.height / 2);
    root->add(glow, 0);
}

// One figure after the other, for as far as the foreground moves and a window more.
void SelectLevelPage::createForeground() {
    if (!layers[0]) return;
    // The foreground moves 5/3 as far as the land: a map 3000 wide needs tiles up to 5000.
    const float whole = map->size().width * layerSpeeds[0];
    // The lower limit keeps the loop below finite when the figure reports no width.
    const float width = std::max(engine::Skeleton::create(foreground)->size().width, 100.0f);
    for (float x = 0; x < whole; x += width) {
        const auto tile = playing(foreground);
        tile->setPosition(x, 0);
        layers[0]->add(tile);
    }
}

void SelectLevelPage::initMapLevelInfo() {
    for (int page = 0; page < pageCount; ++page) {
        pages[page] = engine::find<engine::Node>(map, "NodePage" + std::to_string(page + 1));
        const auto* const points = engine::find<engine::Node>(pages[page], "MapPoint");
        if (!points) continue;
        for (const auto& point : points->childrenInOrder()) {
            if (auto* const widget = dynamic_cast<engine::Widget*>(point.get())) initLevelInfo(widget, page);
        }
    }
}

void SelectLevelPage::initLevelInfo(engine::Widget* point, int page) {
    const int id = std::atoi(point->property().c_str());
    const CheckPoint* row = Singleton<TableManager>::Get()->getCheckPointByID(id);
    // The first point with an id keeps it; a second one is logged and stays empty. Pages count
    // from 1 in the table and from 0 here.
    if (!row || row->page != page + 1 || levels.contains(id)) {
        return engine::log("[warn]SelectLevelPage: level %s can't stand on page %d",
                           point->property().c_str(), page + 1);
    }
    const auto button = LevelButton::create(*row);
    if (!button) return;
    button->setPosition(point->size().width / 2, point->size().height / 2);
    button->onGift([this, id] { getGift(id); });
    point->setSwallowing(false);
    point->add(button);
    // point is a bare pointer into the layout and stays valid because the page holds root.
    levels[id] = {point, button};
    hasLevels[page] = true;
}

void SelectLevelPage::touchMovePanel(float x) {
    scroll->container()->setPosition(x, scroll->container()->position().y);
    for (int i = 0; i < layerCount; ++i) {
        if (layers[i]) layers[i]->setX(x * layerSpeeds[i]);
    }

    // With pages 1000 wide, x = -2500 gives 2, so pages 1 to 3 are candidates. The page at the
    // edge also needs levels of its own to show; its neighbours don't.
    const int first = static_cast<int>(-x / pageWidth);  // at the window's left edge
    for (int page = 0; page < pageCount; ++page) {
        const bool isNear = std::abs(page - first) <= 1;
        if (pages[page]) pages[page]->setVisible(isNear && (page != first || hasLevels[page]));
    }
}

engine::Vec2 SelectLevelPage::placeOf(int level) const {
    // at() throws for an unknown id, so callers look the level up first. The way through world
    // coordinates bridges the nodes between point and map.
    const engine::Widget* const point = levels.at(level).point;
    return map->fromWorld(point->parent()->toWorld(point->position()));
}

void SelectLevelPage::scrollTo(int level) {
    const float window = engine::Stage::get().windowSize().width;
    // In a window of 1000 and a land of 5000, end is -4000. A level at 2300 gives -1800, one at
    // 200 is held at 0, one at 4900 at -4000. The min keeps the bounds of clamp in order when the
    // land is narrower than the window.
    const float end = std::min(0.0f, window - scroll->container()->size().width);
    // A glide still under way would carry the land off again.
    scroll->stopScrolling();
    touchMovePanel(std::clamp(window / 2 - placeOf(level).x, end, 0.0f));
}
