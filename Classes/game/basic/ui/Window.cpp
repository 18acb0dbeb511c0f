/*
 * Keeps one dialog per key and moves it on and off the screen. Create makes a window, has
 * _initWindow put it into a wrapper and then stores it in CACHE_WINDOWS. From there on setShow is
 * the switch: through Add and Remove it hangs the wrapper in its host or takes it off, keeps
 * ALL_WINDOWS in step and has the level held or let go. Remove also leaves the shade's opacity and
 * the time behind for the fadeShade of the next window. The text tips use none of this and go to
 * the stage's overlay.
 */
#include "game/basic/ui/Window.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/stage/Actions.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Touches.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/Text.h"
#include "game/app/GamePrecedure.h"
#include "game/app/Singleton.h"
#include "game/basic/ui/Screen.h"
#include "game/basic/ui/addPlate.h"
#include "game/table/TableManager.h"

// The lists outlive the program's own end: a window and its wrapper hold each other for good.
engine::Ptr<engine::Widget> Window::LAYER_UIMANAGER_LAYER;
std::vector<Window*>& Window::ALL_WINDOWS = *Singleton<std::vector<Window*>>::Get();
std::map<std::string, engine::Ptr<Window>>& Window::CACHE_WINDOWS =
    *Singleton<std::map<std::string, engine::Ptr<Window>>>::Get();

namespace {

engine::Vec2 screenCentre() {
    const engine::Size window = engine::Stage::get().windowSize();
    return {window.width / 2, window.height / 2};
}

// Of the window that was closed last.
uint8_t lastShade = 0;
double closedAt = 0;

// In the middle of the screen, above everything.
engine::Ptr<engine::Text> createTip(const std::string& text) {
    constexpr int tipOrder = 1000;
    const auto tip = engine::Text::create(text, "font.TTF", 36);
    tip->setTextColour({111, 254, 22, 255});
    tip->setShadow({0, 0, 0, 255}, {1, -1});
    tip->setPosition(screenCentre());
    addPlate(*tip);
    if (engine::Node* overlay = engine::Stage::get().overlay()) overlay->add(tip, tipOrder);
    return tip;
}

// Most of the way it can be read.
engine::Ptr<engine::Action> fadeLate(float seconds) {
    return engine::easeIn(engine::fadeOut(seconds), 4);
}

}  // namespace

// The cache takes the window only after _initWindow has succeeded, so a key that failed is tried
// again at the next call. The cached Ptr is what keeps the returned raw pointer valid.
Window* Window::Create(const std::string& key) {
    if (Window* const known = find(key)) return known;
    const engine::Ptr<Window> window = createWithName(key);
    if (!window || !window->_initWindow(PRIORITY_NORMAL, nullptr)) return nullptr;
    CACHE_WINDOWS[key] = window;
    return window.get();
}

engine::Ptr<Window> Window::createWithName(const std::string& key) {
    return makeScreen<Window>(key);
}

Window* Window::find(const std::string& key) {
    const auto known = CACHE_WINDOWS.find(key);
    return known == CACHE_WINDOWS.end() ? nullptr : known->second.get();
}

bool Window::isOpen(const std::string& key) {
    const Window* const window = find(key);
    return window && window->isShow();
}

// Goes through the cache, so a window that came from createWithName alone isn't reached.
void Window::setAllWindowHide() {
    for (const auto& [key, window] : CACHE_WINDOWS) {
        if (window->isShow()) window->setShow(false);
    }
}

bool Window::_initWindow(Priority priority, engine::Widget* host) {
    mShow = false;
    mPriority = priority;
    // The shared layer is read here once: a window made before that layer exists keeps a null
    // host, and Add then hangs it nowhere.
    mHost = host ? host : LAYER_UIMANAGER_LAYER.get();
    mWrapper = engine::loadLayout("GenerlPage.csb");
    // A bare node has no mShade; Remove and fadeShade both allow for that.
    if (!mWrapper) mWrapper = engine::Node::create();
    addChildCenter(this);
    mWrapper->add(this);
    mWrapper->setOrder(priority);
    return true;
}

// Works with the size that the node has now; a later change of size doesn't centre it again. On a
// screen of 960 x 640 a node of 400 x 300 goes to (280, 170).
void Window::addChildCenter(engine::Node* node) {
    const engine::Size window = engine::Stage::get().windowSize(), size = node->size();
    node->setPosition((window.width - size.width) / 2, (window.height - size.height) / 2);
}

void Window::setShow(bool show) {
    // Leaving early keeps onShow and onClose in pairs and the level from being held twice by one
    // window.
    if (show == mShow) return;
    if (show) {
        Add(this);
        mShow = true;
        onShow();
    } else {
        Remove(this);
        mShow = false;
        // By now the wrapper is off its host and isShow() says false, so onClose sees the window
        // as closed.
        onClose();
    }
}

void Window::Add(Window* window) {
    // A thumb that rests on what lies below would press there when it lifts.
    engine::Touches::get().cancel(engine::Stage::get().scene());
    if (window->mHost) window->mHost->add(window->mWrapper);
    if (std::find(ALL_WINDOWS.begin(), ALL_WINDOWS.end(), window) == ALL_WINDOWS.end()) {
        ALL_WINDOWS.push_back(window);
    }
    Singleton<GamePrecedure>::Get()->holdLevel(window);
}

void Window::Remove(Window* window) {
    const engine::Node* const shade = window->mWrapper->findName("mShade");
    if (shade && shade->isVisible()) {
        lastShade = shade->opacity();
        closedAt = engine::Clock::running();
    }
    // The window's own Ptr keeps the wrapper alive without a parent, ready for the next Add.
    window->mWrapper->removeFromParent();
    std::erase(ALL_WINDOWS, window);
    Singleton<GamePrecedure>::Get()->letGo(window);
}

// One that takes the place of another goes on from its shade: between them it would flash.
void Window::fadeShade(bool in) {
    constexpr double atOnce = 0.15;
    engine::Node* const shade = mWrapper->findName("mShade");
    if (!shade) return;
    shade->stopActions();
    // If the last shade went at 10.00 with opacity 180, a fade that begins at 10.10 starts from
    // 180, one at 10.20 from 0. Fading out starts from whatever opacity the shade has.
    if (in) shade->setOpacity(engine::Clock::running() - closedAt < atOnce ? lastShade : 0);
    shade->run(in ? engine::fadeIn(0.12f) : engine::fadeOut(0.2f));
}

// Changes neither mShow nor ALL_WINDOWS and calls no onShow or onClose, so a window hidden this
// way still counts as open.
void Window::setWindowLayoutEnable(bool enable) {
    mWrapper->setVisible(enable);
}

bool Window::isWindowLayoutEnable() const {
    return mWrapper->isVisible();
}

void Window::showTextTip(const std::string& text, engine::Vec2) {
    createTip(text)->run(engine::sequence(
        {engine::together({engine::moveBy(2, {0, 250}), fadeLate(2)}), engine::removeSelf()}));
}

void Window::showTextTip(const std::map<int32_t, int32_t>& gains) {
    const TableManager& tables = *Singleton<TableManager>::Get();
    const std::string received = tables.getText(417);
    float delay = 0;
    for (const auto& [itemId, count] : gains) {
        const auto tip =
            createTip(received + " [" + tables.getItemName(itemId) + "]X " + std::to_string(count));
        // All tips are made at once in the same place; those that still wait must not be seen.
        tip->setScale(0);
        tip->setOpacity(0);
        tip->run(engine::sequence({
            engine::wait(delay),
            engine::together({engine::scaleTo(0.4f, 1), engine::fadeIn(0.4f)}),
            engine::wait(0.2f),
            engine::together({engine::moveBy(1.6f, {0, 200}), fadeLate(1.6f)}),
            engine::removeSelf(),
        }));
        // As long as a tip takes to appear and rest, 0.4 + 0.2: the next one comes up just when
        // this one starts to rise. Three tips start at 0, 0.6 and 1.2 seconds.
        delay += 0.6f;
    }
}
