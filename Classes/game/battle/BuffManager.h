#pragma once

#include <map>
#include <string>

#include "game/basic/MessageHandler.h"
#include "game/battle/eCampType.h"

struct BuffData;

// The buffs of the camps, and the modifiers that come of them. Buildings and formations ask here for their
// speeds and strengths, with the plain value as argument.
class BuffManager : public MessageHandler {
public:
    BuffManager();
    void onReceiveMassage(GameMessage* message) override;
    void update(float seconds);  // a buff that has run out begins anew
    void clearBuff();            // a new battle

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
    struct Modifier {
        float value = 0;  // added
        float rate = 0;   // of the last buff
    };
    struct BuffNode {
        Modifier attackSpeed, moveSpeed, attack, defence, produceSpeed;
    };
    struct BuffEntry {
        const BuffData* row;
        std::string timer;  // without a countdown it runs for good
    };
    using EntryList = std::map<int, BuffEntry>;  // by key, in the order in which they came

    static Modifier* modifierOf(BuffNode& node, int type);  // null: this type changes no stat
    float buffed(eCampType camp, Modifier BuffNode::*stat, float value) const;
    void recordBuff(eCampType camp, int buffId);
    void resetCampBuff(eCampType camp);
    void addCampBuff(eCampType camp);
    template <class Condition>
    static void endBuffs(EntryList& entries, Condition condition);

    static int mBuffKey;  // never used twice
    std::map<eCampType, EntryList> entries;
    std::map<eCampType, BuffNode> modifiers;
};
