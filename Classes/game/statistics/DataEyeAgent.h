#pragma once

#include <cstdint>

#include "game/statistics/AnalyticsAgent.h"

// The service that counts levels, diamonds and items.
class DataEyeAgent : public AnalyticsAgent {
public:
    DataEyeAgent() : AnalyticsAgent("com/vomar/channel/Analytics$DataEye") {}

    bool initilized() { return true; }  // the Java side starts the service itself
    std::string getUID() const { return ask("getUID"); }

    void onEvent(const std::string& name, const Parameters& parameters) {
        call("onEvent", {name, parameters});
    }
    void onEventBegin(const std::string& name) { call("onEventBegin", {name}); }
    void onEventEnd(const std::string& name) { call("onEventEnd", {name}); }

    void levelsBegin(const std::string& level) { call("levelsBegin", {level}); }
    void levelsComplete(const std::string& level) { call("levelsComplete", {level}); }
    void levelsFail(const std::string& level, const std::string& reason) {
        call("levelsFail", {level, reason});
    }

    void coinSetCoinNum(int64_t count, const std::string& currency) {
        call("coinSetCoinNum", {count, currency});
    }
    void coinLost(const std::string& reason, const std::string& currency, int64_t amount, int64_t change) {
        call("coinLost", {reason, currency, amount, change});
    }
    void coinGain(const std::string& reason, const std::string& currency, int64_t amount, int64_t change) {
        call("coinGain", {reason, currency, amount, change});
    }

    void itemBuy(const std::string& item, const std::string& type, int count, int64_t price,
                 const std::string& currency, const std::string& parameter) {
        call("itemBuy", {item, type, count, price, currency, parameter});
    }
    void itemGet(const std::string& item, const std::string& type, int count, const std::string& reason) {
        call("itemGet", {item, type, count, reason});
    }
    void itemConsume(const std::string& item, const std::string& type, int count, const std::string& reason) {
        call("itemConsume", {item, type, count, reason});
    }

    void virtualCurrencyPaymentSuccess(const std::string& orderId, const std::string& product, double amount,
                                       const std::string& currency, const std::string& payType) {
        call("virtualCurrencyPaymentSuccess", {orderId, product, amount, currency, payType});
    }
};
