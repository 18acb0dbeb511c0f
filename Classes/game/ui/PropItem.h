#pragma once

#include "engine/draw/ProgressDisplay.h"
#include "engine/ui/Text.h"
#include "engine/ui/Widget.h"
#include "game/ui/ePropType.h"

// A place of the prop bar: a prop's icon, how many of it the player owns, and a veil that shrinks while its
// kind cools down. A tap chooses the prop, or offers a pack when none is left.
class PropItem : public engine::Node {
public:
    static engine::Ptr<PropItem> create() { return engine::make<PropItem>(); }
    bool init() override;

    void updateUI(int id);  // shows this prop
    void updatePropNum();
    void onSelectProp();
    void setCdPercentage(float percent);  // 100: the whole wait is ahead
    ePropType getItemType() const;
    int getPropId() const { return propId; }  // 0: empty, and not to be seen
    using engine::Node::update;
    void update(engine::Object* sender);  // the player has more or fewer of the prop
    void cleanData();                     // empties it, outside matches also in the player's record
    void empty();                         // leaves the record alone

private:
    void offerPack() const;

    engine::Ptr<engine::Node> root;  // seen while a prop lies in it
    engine::Ptr<engine::ProgressDisplay> cooldown;
    int propId = 0;
    engine::Node* icon = nullptr;
    engine::Text* count = nullptr;
};
