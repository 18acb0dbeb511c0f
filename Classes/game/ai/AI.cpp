#include "game/ai/AI.h"

// Not built yet: the computer players do nothing
std::unique_ptr<AI> AI::create(eCampType camp) {
    auto ai = std::make_unique<AI>();
    return ai->init(camp) ? std::move(ai) : nullptr;
}

AI::AI() = default;
AI::~AI() = default;

bool AI::init(eCampType value) {
    camp = value;
    policy.setAITarget(this);
    return true;
}

void AI::update(float) {}
void AI::onReceiveMassage(GameMessage*) {}
