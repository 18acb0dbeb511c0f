#pragma once

#include <map>
#include <vector>

#include "game/act/ActItem.h"
#include "game/act/ActLayout.h"
#include "game/basic/ui/Window.h"

// The activities window: a tab for each kind that was open when it was made, and the page of the chosen one.
// It belongs to ActControl.
class ActPanel : public Window {
public:
    static engine::Ptr<ActPanel> create() { return engine::make<ActPanel>(); }
    static void addSheets();  // of the pictures on the pages
    bool init() override;
    void onLeave() override;
    void setShow(bool show) override;
    using Window::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;

    void setTypeIdx(int type);  // chooses a tab; a kind without one changes nothing
    void updateUI(int type);    // news of a kind: the player stays where he is
    void updateTab(int type);   // a reward waits there, or none any more
    void delMail(const std::vector<int>& codes);
    ActLayout* getActLayout(int type) const;  // null while nobody has looked at it
    engine::Ptr<ActLayout> createActLayout(int type) const;

private:
    void buildTabs(engine::Node* root);
    void addGuideAnchors(const engine::Node* root);
    void updateContent();

    engine::Node* mHolder = nullptr;  // of the current page
    std::map<int, engine::Ptr<ActItem>> mTabs;
    std::map<int, engine::Ptr<ActLayout>> mPages;
    int mType = 0;  // on show; 0 at first, whether it is open or not
};
