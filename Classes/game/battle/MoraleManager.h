#pragma once

#include <map>
#include <string>

#include "game/basic/MessageHandler.h"
#include "game/battle/eCampType.h"

// The morale of the camps, 0 to 100: fights and captures move it, it sinks by itself, and its level grants
// buffs. The first levels have none (see LevelFeatures.h): there nothing happens.
class MoraleManager : public MessageHandler {
public:
    enum Compute : int { plain = 0, scaled = 1 };  // scaled: by the band in which the camp's morale lies

    MoraleManager();
    void onReceiveMassage(GameMessage* message) override;

    // source: the key of the building that the change is shown to come from, 0: none.
    void registMoraleMessage(eCampType camp, float value, int compute, int source);
    void update(float seconds);
    float getMoraleValueByCamp(eCampType camp) const;  // -1: the camp has none yet
    void clearMorale();                                // a new battle
    void cleanMoraleManager() { clearMorale(); }       // the end of the program

    void addMorale(eCampType camp, float value, int compute);
    bool addMoraleValue(eCampType camp, float value, int compute);  // false: the camp has none yet
    void createMoraleValue(eCampType camp, float value, int compute);
    void addMoraleBuff(eCampType camp, float morale);
    void removeMoraleBuff(eCampType camp);
    void onShowMorale(eCampType camp, float morale);
    void onShowMoraleEffect(eCampType camp, float morale);
    void createMoraleTimer(eCampType camp, float seconds);

private:
    struct MoraleRefreshInfo {
        float morale = 0;  // the first value may lie outside 0 to 100, until the next change
        int level = 0;     // the one whose buffs the camp has
        std::string timer;
    };
    std::map<eCampType, MoraleRefreshInfo> records;
    int sourceId = 0;
};
