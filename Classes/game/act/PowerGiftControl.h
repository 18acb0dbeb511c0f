#pragma once

#include "engine/stage/Node.h"
#include "game/act/PowerGiftProxy.h"
#include "game/app/Value.h"

class PowerDialog;

// Free power or energy at certain hours, which the server sets: knows them and counts down to them.
class PowerGiftControl : public engine::Node {
public:
    PowerGiftControl();
    void open();  // its window, or a word on why there is none now
    void sendGetPowerActivityDataRqst() { mProxy.sendGetPowerActivityDataRqst(); }    // when the hours are
    void sendReceivePowerEnergyRqst() { mProxy.sendReceivePowerEnergyRqst(mActID); }  // takes the gift
    void updateTime(float seconds);

    VALUE(int, IsOpen, 0);                         // 1 during the hours
    VALUE(int, ActID, 1);                          // 1 power for levels, 2 energy for matches
    VALUE(int, IsGet, 0);                          // 1 while the gift can be taken
    VALUE(int, ActStartTime, 0);                   // seconds until it can be taken
    VALUE(int, ActEndTime, 0);                     // seconds until the hours are over
    VALUE(PowerDialog*, PowerDialogPtr, nullptr);  // while it is shown

private:
    PowerGiftProxy mProxy;
};
