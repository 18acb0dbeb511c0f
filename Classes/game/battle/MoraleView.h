#pragma once

#include <string>

#include "engine/draw/ProgressDisplay.h"
#include "engine/draw/Skeleton.h"
#include "game/basic/MessageHandler.h"
#include "game/battle/eCampType.h"

enum MORALE_POSITION : int { MORALE_POSITION_1 = 1, MORALE_POSITION_2, MORALE_POSITION_3, MORALE_POSITION_4 };

// A camp's portrait in the battle, with its morale around it and, in a match, name and chat of its player.
class MoraleView : public engine::Node, public MessageHandler {
public:
    static engine::Ptr<MoraleView> create(eCampType camp, MORALE_POSITION position);
    MoraleView(eCampType camp, MORALE_POSITION position);
    ~MoraleView() override;

    void initWithCampType(engine::Node* slotNode);  // takes the place of this node of the page
    void changeCampType(eCampType camp);
    void onReceiveMassage(GameMessage* message) override;

    void initSelf();
    void changeIco();
    void changeIconBg(MORALE_POSITION position, bool own);
    void changeName();
    void changeChatMsg();
    void playMoraleParticle(engine::Vec2 from, engine::Vec2 to);
    void doPlayBorn();
    void doPlayStand();
    void doPlayEnd();
    void animationCallback(engine::Skeleton* skeleton, engine::MovementEvent event,
                           const std::string& movement);

private:
    eCampType camp;
    MORALE_POSITION position;
};
