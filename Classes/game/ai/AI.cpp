/*
 * Drives a Policy for one camp and stops it for good when the message about the level's end
 * arrives.
 */
#include "game/ai/AI.h"

#include "game/app/Singleton.h"
#include "game/basic/MessageManager.h"

std::unique_ptr<AI> AI::create(eCampType camp) {
    auto ai = std::make_unique<AI>();
    return ai->init(camp) ? std::move(ai) : nullptr;
}

AI::AI() {
    Singleton<MessageManager>::Get()->regisiterMessageHandler(MSG_CHECK_POINT_END, this);
}

bool AI::init(eCampType value) {
    camp = value;
    // The policy is given the address of this object, so an AI mustn't be copied or moved after
    // init.
    policy.setAITarget(this);
    return true;
}

void AI::update(float seconds) {
    if (!stopped) policy.update(seconds);
}

void AI::onReceiveMassage(GameMessage* message) {
    if (message->getMessageType() == MSG_CHECK_POINT_END) stopped = true;
}
