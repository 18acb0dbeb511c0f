#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "game/basic/ui/PageBase.h"

// Base of all dialogs. Each is made once, by Window::Create, and kept with everything that it shows: what
// must be fresh is set in onShow(). Shown, it hangs in its host, which moves along from page to page, and a
// level below it waits.
class Window : public PageBase {
public:
    enum Priority : int32_t { PRIORITY_NORMAL = 0 };  // order within the host; later ones lie above

    // Making and finding them, by a key such as "LevelDialog.csb". Null: there is no such dialog.
    static Window* Create(const std::string& key);
    static engine::Ptr<Window> createWithName(const std::string& key);  // a new one, neither kept nor ready
    static Window* find(const std::string& key);                        // null: nobody has made it so far
    static bool isOpen(const std::string& key);                         // answered without making it
    static void setAllWindowHide();

    Window() = default;
    explicit Window(Priority, engine::Widget* = nullptr) {}  // both count only in _initWindow
    explicit Window(engine::Widget*) {}
    virtual void staticWindow() {}
    virtual void normalClose() {}
    virtual void setShow(bool show);  // onShow() and onClose() run when this changes something
    virtual bool isShow() const { return mShow; }
    virtual void addChildCenter(engine::Node* node);                    // places it, and adds it nowhere
    virtual bool _initWindow(Priority priority, engine::Widget* host);  // null: the host of all dialogs
    void initOnce() {}

    Priority getPriority() const { return mPriority; }
    engine::Widget* getShowFromLayer() const { return mHost.get(); }
    void setWindowLayoutEnable(bool enable);  // seen or not, while it stays in its host
    bool isWindowLayoutEnable() const;

    // Texts that rise from the middle of the screen, above everything.
    static void showTextTip(const std::string& text, engine::Vec2 position = {});  // wherever: in the middle
    static void showTextTip(const std::map<int32_t, int32_t>& gains);              // item ids and counts

    // Lives as long as the application object.
    static engine::Ptr<engine::Widget> LAYER_UIMANAGER_LAYER;
    static std::vector<Window*>& ALL_WINDOWS;                          // those that are shown
    static std::map<std::string, engine::Ptr<Window>>& CACHE_WINDOWS;  // all, by key

protected:
    static void Add(Window* window);
    static void Remove(Window* window);
    void fadeShade(bool in);  // for windows that move in and out: along with them

    bool mShow = false;

private:
    engine::Ptr<engine::Node> mWrapper;  // the window is its child: the two hold each other for good
    Priority mPriority = PRIORITY_NORMAL;
    engine::Ptr<engine::Widget> mHost;
};
