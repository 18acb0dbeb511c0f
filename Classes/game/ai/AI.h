/*
 * Ties a Policy to one camp; the owner calls update, and a message ends the play.
 */
#pragma once

#include <memory>

#include "game/ai/Policy.h"
#include "game/basic/MessageHandler.h"
#include "game/battle/eCampType.h"

// Plays one camp, until the level has ended.
class AI : public MessageHandler {
public:
    static std::unique_ptr<AI> create(eCampType camp);
    AI();
    bool init(eCampType camp);

    void update(float seconds);
    void onReceiveMassage(GameMessage* message) override;
    eCampType getCampType() const { return camp; }

private:
    Policy policy;
    // Nothing sets this back, so another level needs a new AI.
    bool stopped = false;
    eCampType camp = ECAMP_TYPE_None;
};
