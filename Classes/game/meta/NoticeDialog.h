/*
 * Declares an action window that keeps one title widget, one scroll view and one content label;
 * the static show takes both texts, and setContent takes the same pair for a window that exists
 * already.
 */
#pragma once

#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "game/basic/ui/ActionWindow.h"
#include "game/basic/ui/StringLabel.h"

// The notice board: one announcement with its title.
class NoticeDialog : public ActionWindow {
public:
    static void show(const std::string& title, const std::string& content);

    static engine::Ptr<NoticeDialog> create() { return engine::make<NoticeDialog>(); }
    bool init() override;
    void setContent(const std::string& title, const std::string& content);
    using ActionWindow::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;

private:
    void sendStartQueries();

    engine::Text* mTitle = nullptr;
    engine::ScrollView* mScroll = nullptr;
    // Held through a Ptr, unlike the two plain pointers above.
    engine::Ptr<StringLabel> mContent;
    bool mQueriesSent = false;
};
