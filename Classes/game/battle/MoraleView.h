#pragma once

#include <string>

#include "engine/draw/ProgressDisplay.h"
#include "engine/draw/Skeleton.h"
#include "game/basic/MessageHandler.h"
#include "game/battle/eCampType.h"

// Places of the battle page: 1 and 2 are the upper ones, 2 and 4 are mirrored.
enum MORALE_POSITION : int { MORALE_POSITION_1 = 1, MORALE_POSITION_2, MORALE_POSITION_3, MORALE_POSITION_4 };

// A camp's portrait in the battle, with its morale around it and, in a match, name and chat of its player.
// What the place's node lacks is not shown.
class MoraleView : public engine::Node, public MessageHandler {
public:
    static engine::Ptr<MoraleView> create(eCampType camp, MORALE_POSITION position);
    MoraleView(eCampType camp, MORALE_POSITION position) : camp(camp), place(position) {}
    ~MoraleView() override;
    bool init() override;

    void initWithCampType(engine::Node* slotNode);  // takes the place of this node of the page
    void changeCampType(eCampType camp);
    void onReceiveMassage(GameMessage* message) override;

    void initSelf();
    void changeIco();
    void changeIconBg(MORALE_POSITION position, bool own);
    void changeName();
    void changeChatMsg();
    void showScore();  // of a race, where a match has the player's name
    void playMoraleParticle(engine::Vec2 from, engine::Vec2 to);
    void doPlayBorn();
    void doPlayStand();
    void doPlayEnd();
    void animationCallback(engine::Skeleton* skeleton, engine::MovementEvent event,
                           const std::string& movement);

private:
    enum GlowState { none, born, stand, end };

    bool isUpper() const { return place <= MORALE_POSITION_2; }
    bool isMirrored() const { return place % 2 == 0; }
    engine::Node* findPart(const std::string& name) const;  // of the page; null when there is none
    void showMorale(float morale);
    void playGlow(GlowState state, const std::string& movement, int loop);

    eCampType camp;
    MORALE_POSITION place;
    engine::Ptr<engine::ProgressDisplay> bar;
    engine::Ptr<engine::Skeleton> glow;
    GlowState glowState = none;
};
