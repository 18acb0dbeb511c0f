#pragma once

#include "engine/ui/Button.h"
#include "game/guide/BaseGuideLayer.h"

// Explains something in pages: each tap turns one, and after the last the dialog can be closed.
class DescGuideLayer : public BaseGuideLayer {
public:
    explicit DescGuideLayer(int guideType) : mGuideType(guideType) {}
    bool init() override;
    void update(float seconds) override;
    void onGuideCallback() override;

protected:
    void onTapped() override;

private:
    void open();
    void loadGuideType();
    void showPage();

    int mGuideType;  // the tag of the dialog's panel to show, 0: nothing at all
    engine::Node* mDialog = nullptr;
    engine::Button* mClose = nullptr;
    engine::Text* mPage = nullptr;
    engine::Text* mTapHint = nullptr;
    bool mTurnsPages = false;
};
