#include "game/meta/EarlyPayments.h"

#include <utility>

#include "game/app/Singleton.h"
#include "game/basic/MessageManager.h"
#include "game/basic/ScreenMessages.h"

EarlyPayments::EarlyPayments() {
    Singleton<MessageManager>::Get()->regisiterMessageHandler(MSG_SHOP_PAY_COMPLENT, this);
}

void EarlyPayments::onReceiveMassage(GameMessage* message) {
    if (const auto* payment = dynamic_cast<MessageShopPayComplent*>(message)) {
        mProducts.push_back(payment->getProductId());
    }
}

std::vector<int> EarlyPayments::handOver() {
    Singleton<MessageManager>::Get()->removeMessageHandler(this);
    return std::exchange(mProducts, {});
}
