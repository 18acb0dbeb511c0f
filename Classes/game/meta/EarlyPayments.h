#pragma once

#include <functional>
#include <optional>
#include <string>

// Payments that the shop hasn't credited yet. Nobody asks for one again, so each is in a file of its own from
// the moment when it is heard of: behind the channel's page no frames run, perhaps for minutes, and right
// after the login there is no shop yet, while the server may tell of what was paid in an earlier run.
class EarlyPayments {
public:
    EarlyPayments();  // at launch, once the player's record is loaded

    // On the disk before the call returns. One without a channel was told by the server.
    void add(int product, const std::string& order, std::optional<int> channel = {});
    bool hasShop() const { return mHasShop; }
    void openShop();  // from now on MSG_SHOP_PAY_COMPLENT tells of each, now of those that wait
    void handOver(const std::function<bool(int product)>& credit);  // what it answers false to waits on

private:
    void announce(const std::string& payments) const;
    void keep(const std::string& payments);

    std::string mPayments;  // a line each: product, order, and the channel if there is one
    bool mHasShop = false;
};
