#pragma once

#include <functional>

#include "engine/stage/Layer.h"
#include "engine/ui/Widget.h"
#include "game/basic/MessageHandler.h"

// A prop in the backpack, with how many the player has. A tap chooses it; one that he lacks is offered for
// sale as well, and bought at once when the player gets himself the diamonds for it.
class BackPropInfoNode : public engine::Layer, public MessageHandler {
public:
    using TouchCallback = std::function<void(int propId)>;

    static engine::Ptr<BackPropInfoNode> create(int propId, int count);
    BackPropInfoNode(int propId, int count) : mPropId(propId), mCount(count) {}
    bool init() override;

    void setPropTouchCallback(TouchCallback callback) { mChosen = std::move(callback); }
    engine::Size getNodeSize() const;
    int getPropID() const { return mPropId; }
    void hideSelectFrame() { showSelectFrame(false); }

    void onReceiveMassage(GameMessage* message) override;  // bought diamonds have arrived

private:
    void onSelectCallback();
    void showSelectFrame(bool show);

    int mPropId, mCount;
    TouchCallback mChosen;
    engine::Node* mRoot = nullptr;
};
