#pragma once

#include <map>

#include "game/basic/MessageHandler.h"
#include "game/battle/eCampType.h"

// The buffs of the camps, and the modifiers that come of them. Buildings and formations ask here for their
// speeds and strengths, with the plain value as argument.
class BuffManager : public MessageHandler {
public:
    BuffManager();
    void onReceiveMassage(GameMessage* message) override;
    void update(float seconds);
    void clearBuff();  // a new battle

    float getBuffAttackSpeed(eCampType camp, float value) const;
    float getBuffMoveSpeed(eCampType camp, float value) const;
    float getBuffAttack(eCampType camp, float value) const;
    float getBuffDefence(eCampType camp, float value) const;
    float getBuffProduceSpeed(eCampType camp, float value) const;
    bool getExistBuff(eCampType camp, int buffId) const;

    void addBuff(eCampType camp, int buffId);
    void removeCurBuff(eCampType camp);  // those of morale
    void setCampPeopleToFull(eCampType camp, int buffId);
    void showBuffEffect(eCampType camp, int buffId, int source);

private:
    struct BuffNode {
        float attackSpeed = 0, moveSpeed = 0, attack = 0, defence = 0, produceSpeed = 0;
        float attackSpeedRate = 0, moveSpeedRate = 0, attackRate = 0, defenceRate = 0, produceSpeedRate = 0;
    };
    std::map<eCampType, std::map<int, int>> entries;  // by key: the buff's id
    std::map<eCampType, BuffNode> modifiers;
};
