#pragma once

#include <string>

#include "engine/ui/Panel.h"

// A panel that takes its content from a layout file, or from a part of a loaded layout. The screens of today
// don't build on it.
class BaseLayout : public engine::Panel {
public:
    static engine::Ptr<BaseLayout> create();
    bool init() override;
    std::string describe() const override { return "BaseLayout"; }

    engine::Panel* getRootLayout() const { return rootLayout; }
    void setRootLayout(const engine::Ptr<engine::Panel>& layout);  // takes its size, not the layout itself
    bool isUIInited() const { return uiInited; }

    virtual void initLayoutFromJsonFile(const std::string& path);
    virtual void initLayoutWithUI(const engine::Ptr<engine::Panel>& layout);  // takes the layout's place
    virtual void initLayoutWithUICopy(engine::Panel* layout);

    static std::string currentPath(
        const std::string& path);  // "ui/a.json" of old is "ui_v2/a.ExportJson" now

private:
    engine::Ptr<engine::Panel> rootLayout;
    bool uiInited = false;
};
