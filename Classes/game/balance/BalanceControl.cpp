#include "game/balance/BalanceControl.h"

// Not built yet: the rules
void BalanceControl::startCheckPoint(int) {}
void BalanceControl::update() {}
void BalanceControl::doCheckPtEnd(bool, bool) {}
void BalanceControl::clean() {}
void BalanceControl::onReceiveMassage(GameMessage*) {}

float BalanceControl::getTimeLeft() const {
    return -1;
}
