#pragma once

#include <functional>
#include <string>

// Payments that the shop hasn't credited yet. Nobody asks for one again, so each is in a file of its own from
// the moment when it is heard of: behind the channel's page no frames run, perhaps for minutes, and right
// after the login there is no shop yet, while the server may tell of what was paid in an earlier run.
class EarlyPayments {
public:
    EarlyPayments();  // at launch, once the player's record is loaded

    void add(int product, const std::string& order);  // on the disk before the call returns
    void openShop();  // from now on MSG_SHOP_PAY_COMPLENT tells of each, now of those that wait
    void handOver(const std::function<void(int product)>& credit);  // has the products of all credited

private:
    void announce(const std::string& payments) const;
    void keep(const std::string& payments);

    std::string mPayments;  // a line each: product and order
    bool mHasShop = false;
};
