/*
 * Declares the listener that sends a gift code to the server and handles the reply.
 */
#pragma once

#include <string>

#include "game/net/BaseProxy.h"

// Redeems gift codes.
class ActivationProxy : public BaseProxy {
public:
    ActivationProxy();
    void DoRsp(NetPack& pack) override;
    bool fault(const pelko::CSErrorMsg& error) override;

    void sendGiftCodeRqst(const std::string& code);  // as typed
};
