#pragma once

#include "game/statistics/AnalyticsAgent.h"

// The service that follows missions and payments. It knows the player by his device.
class TalkingDataAgent : public AnalyticsAgent {
public:
    TalkingDataAgent() : AnalyticsAgent("com/vomar/channel/Analytics$TalkingData") {}

    bool initilized() {  // the Java side starts the service itself
        call("setAccount", {ask("getDeviceId")});
        return true;
    }

    void onEvent(const std::string& name, const Parameters& parameters = {}) {
        call("onEvent", {name, parameters});
    }
    void missionBegin(const std::string& mission) { call("missionBegin", {mission}); }
    void missionFailed(const std::string& mission, const std::string& cause) {
        call("missionFailed", {mission, cause});
    }

    void itemPurchase(const std::string& item, int count, double price) {
        call("itemPurchase", {item, count, price});
    }
    void itemUse(const std::string& item, int count) { call("itemUse", {item, count}); }

    void virtualCurrencyChargeRequest(const std::string& orderId, const std::string& product, double amount,
                                      const std::string& currency, double virtualAmount,
                                      const std::string& payType) {
        call("virtualCurrencyChargeRequest", {orderId, product, amount, currency, virtualAmount, payType});
    }
    void virtualCurrencyChargeSuccess(const std::string& orderId) {
        call("virtualCurrencyChargeSuccess", {orderId});
    }
    void virtualCurrencyReward(double amount, const std::string& reason) {
        call("virtualCurrencyReward", {amount, reason});
    }
};
