#pragma once

#include "game/basic/ui/Window.h"

// Describes the prop that is chosen in the prop bar.
class ProDialog : public Window {
public:
    static engine::Ptr<ProDialog> create() { return engine::make<ProDialog>(); }
    bool init() override;
    void onShow() override { initPage(); }
    void initPage();
    void backCallBack(engine::Widget*) { setShow(false); }

private:
    void setText(const char* label, const std::string& text);
};
