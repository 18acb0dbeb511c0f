#pragma once

#include "game/net/BaseProxy.h"

// Tells the server which steps of the tutorial are done. Nothing waits for its answer.
class GuideProxy : public BaseProxy {
public:
    GuideProxy();
    void DoRsp(NetPack&) override {}

    void sendFinishGuideID(int nodeId);
};
