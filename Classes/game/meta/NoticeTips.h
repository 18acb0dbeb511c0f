#pragma once

#include "engine/stage/Layer.h"
#include "game/basic/ui/StringLabel.h"

// The bar near the top of the screen through which announcements run, one after the other.
class NoticeTips : public engine::Layer {
public:
    static engine::Ptr<NoticeTips> create() { return engine::make<NoticeTips>(); }
    bool init() override;
    void startNotice();  // the first one that waits; without any the bar hides

private:
    void setTipsMove();
    void callback();  // it has run through

    engine::Ptr<StringLabel> mLabel;
    engine::Colour mColour;  // of a text that chooses none
    bool mBusy = false;
};
