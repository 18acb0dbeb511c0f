#include "game/meta/EarlyPayments.h"

#include <cstdlib>
#include <sstream>

#include "game/app/Singleton.h"
#include "game/basic/MessageManager.h"
#include "game/basic/ScreenMessages.h"
#include "game/user/StoreFile.h"
#include "game/user/UserObj.h"

namespace {

const std::string fileName = "payments.txt";

UserObj& player() {
    return *Singleton<UserObj>::Get();
}

}  // namespace

// The last run may have been killed when it had just credited them.
EarlyPayments::EarlyPayments() : mPayments(StoreFile::read(fileName)) {
    if (!mPayments.empty() && mPayments == player().getCreditedPayments()) keep("");
    Singleton<MessageManager>::Get()->regisiterMessageHandler(MSG_SHOP_PAY_COMPLENT, this);
}

void EarlyPayments::onReceiveMassage(GameMessage* message) {
    const auto* const payment = dynamic_cast<MessageShopPayComplent*>(message);
    if (payment) {
        keep(mPayments + std::to_string(payment->getProductId()) + " " + payment->getOrderId() + "\n");
    }
}

void EarlyPayments::handOver(const std::function<void(int product)>& credit) {
    Singleton<MessageManager>::Get()->removeMessageHandler(this);
    if (mPayments.empty()) return;
    {
        const UserObj::OneSave save(player());
        player().setCreditedPayments(mPayments);
        std::istringstream payments(mPayments);
        for (std::string payment; std::getline(payments, payment);) credit(std::atoi(payment.c_str()));
    }
    keep("");
}

void EarlyPayments::keep(const std::string& payments) {
    mPayments = payments;
    StoreFile::write(fileName, mPayments);
    if (mPayments.empty()) player().setCreditedPayments("");
}
