#pragma once

#include "engine/stage/Node.h"
#include "game/act/PowerGiftProxy.h"

class PowerDialog;

// Free power or energy at certain hours, which the server sets: knows them and counts down to them.
class PowerGiftControl : public engine::Node {
public:
    PowerGiftControl();
    void sendGetPowerActivityDataRqst() { mProxy.sendGetPowerActivityDataRqst(); }    // when the hours are
    void sendReceivePowerEnergyRqst() { mProxy.sendReceivePowerEnergyRqst(mActID); }  // takes the gift
    void updateTime(float seconds);

#define GIFT_VALUE(type, name, start)    \
public:                                  \
    virtual type get##name() const {     \
        return m##name;                  \
    }                                    \
    virtual void set##name(type value) { \
        m##name = value;                 \
    }                                    \
                                         \
private:                                 \
    type m##name = start

    GIFT_VALUE(int, IsOpen, 0);                         // 1 during the hours
    GIFT_VALUE(int, ActID, 1);                          // 1 power for levels, 2 energy for matches
    GIFT_VALUE(int, IsGet, 0);                          // 1 while the gift can be taken
    GIFT_VALUE(int, ActStartTime, 0);                   // seconds until it can be taken
    GIFT_VALUE(int, ActEndTime, 0);                     // seconds until the hours are over
    GIFT_VALUE(PowerDialog*, PowerDialogPtr, nullptr);  // while it is shown
#undef GIFT_VALUE

    PowerGiftProxy mProxy;
};
