#pragma once

#include "game/act/ActivationProxy.h"

// Gift codes: what the player types, and what the server gives for it.
class ActivationControl {
public:
    void sendGiftCodeRqst(const std::string& code) { proxy.sendGiftCodeRqst(code); }

private:
    ActivationProxy proxy;
};
