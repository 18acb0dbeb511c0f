#pragma once

#include "game/act/ActProxy.h"

// The activities behind the hub's gift button: sign-in days, recharge rewards and mail.
// Not built yet: the activities; without a server none is open
class ActControl {
public:
    bool checkCurrActCanGet() const { return false; }  // some reward waits to be taken

    virtual bool getisCanAutoShow() const { return mCanAutoShow; }
    virtual void setisCanAutoShow(bool show) { mCanAutoShow = show; }
    void sendGetMail(int /*mailNo*/) {}  // asks for the mails after this number
    ActProxy* getActProxy() { return &mProxy; }

private:
    bool mCanAutoShow = true;
    ActProxy mProxy;
};
