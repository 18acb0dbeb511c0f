#include "game/meta/EarlyPayments.h"

#include <cstdlib>
#include <sstream>
#include <utility>

#include "game/app/Singleton.h"
#include "game/basic/MessageManager.h"
#include "game/user/StoreFile.h"
#include "game/user/UserObj.h"

namespace {

const std::string fileName = "payments.txt";

UserObj& player() {
    return *Singleton<UserObj>::Get();
}

template <class Use>
void forEach(const std::string& payments, const Use& use) {
    std::istringstream lines(payments);
    for (std::string payment; std::getline(lines, payment);) use(payment);
}

}  // namespace

// The last run may have ended when it had just credited them.
EarlyPayments::EarlyPayments() : mPayments(StoreFile::read(fileName)) {
    const bool isCredited = player().getCreditedPayments().find(mPayments) != std::string::npos;
    if (!mPayments.empty() && isCredited) keep("");
}

void EarlyPayments::add(int product, const std::string& order) {
    const std::string payment = std::to_string(product) + " " + order + "\n";
    keep(mPayments + payment);
    if (mHasShop) announce(payment);
}

void EarlyPayments::openShop() {
    mHasShop = true;
    announce(mPayments);
}

void EarlyPayments::announce(const std::string& payments) const {
    forEach(payments, [](const std::string& payment) {
        Singleton<MessageManager>::Get()->sendMessage(MSG_SHOP_PAY_COMPLENT, payment);
    });
}

void EarlyPayments::handOver(const std::function<void(int product)>& credit) {
    if (mPayments.empty()) return;
    const std::string payments = std::exchange(mPayments, {});
    {
        const UserObj::OneSave save(player());
        player().setCreditedPayments(player().getCreditedPayments() + payments);
        forEach(payments, [&](const std::string& payment) { credit(std::atoi(payment.c_str())); });
    }
    if (player().isSaved()) keep("");  // else only the file remembers them
}

// While the file holds credited payments still, the player's record goes on naming them.
void EarlyPayments::keep(const std::string& payments) {
    mPayments = payments;
    if (StoreFile::write(fileName, mPayments)) player().setCreditedPayments("");
}
