#pragma once

#include "engine/draw/Sprite.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Widget.h"

// A tab of the activities window. The layout draws it; the tab takes the drawn node's place and holds it.
class ActItem : public engine::Widget {
public:
    static engine::Ptr<ActItem> createByType(int type) { return engine::make<ActItem>(type); }
    explicit ActItem(int type) : mType(type) {}

    void initWithNode(engine::Node* node);
    void updateUI();  // the red dot: a reward waits
    void setSelect(bool selected);
    int getActType() const { return mType; }

private:
    const int mType;
    engine::Ptr<engine::Node> mNode;
    engine::Picture* mBackground = nullptr;
    engine::Sprite* mTitle = nullptr;
};
