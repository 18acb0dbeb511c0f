/*
 * Tells whether the player has the energy for a match and sells him more. offerEnergy asks, its
 * answer leads to buyEnergy, and that sends the purchase or opens the shop. The table row for the
 * next purchase follows from how many he has already made.
 */
#include "game/ui/dialogs/matchEnergy.h"

#include "game/app/FormatText.h"
#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/basic/ui/GenerlDialog.h"
#include "game/basic/ui/PageFunction.h"
#include "game/net/NetManager.h"
#include "game/pvp/PvpControl.h"
#include "game/table/TableManager.h"
#include "game/ui/PropsControl.h"
#include "game/user/UserObj.h"

namespace {

constexpr int mostToBuyAt = 948, energyItem = 1001;
constexpr int textEnergy = 702, textBuyTitle = 902, textBuyEnergy = 903, textAtLimit = 908;

const PowerBuy* nextPurchase() {
    return tables().getPowerBuy(player().getEnergyBuyCount());
}

}  // namespace

bool hasEnergyForMatch() {
    return player().getPvpPower() >= energyPerMatch;
}

void offerEnergy() {
    const PowerBuy* const purchase = nextPurchase();
    if (!purchase) return;
    const auto buy = [purchase](engine::Widget*) {
        const bool isNext = purchase == nextPurchase();  // else it was under way, and has come meanwhile
        // If the count of purchases has moved on, the question named an old offer, so he is asked
        // again with the new one.
        isNext ? buyEnergy() : offerEnergy();
    };
    GenerlDialog::ask(text(textBuyTitle), formatText(text(textBuyEnergy), purchase->getEnergyNum()), buy);
}

void buyEnergy() {
    // At 948 he may still buy, at 949 no more.
    if (player().getPvpPower() > mostToBuyAt) {
        return GenerlDialog::tell(text(textEnergy) + text(textAtLimit));
    }
    const PowerBuy* const purchase = nextPurchase();
    if (!purchase) return;
    const int price = purchase->getEnergyNum();
    const bool canPay = player().getGoldCoin() >= price;
    // The way to the shop needs no connection; without one, a purchase leaves the question open.
    if (canPay && !Singleton<NetManager>::Get()->checkConnect()) return;
    GenerlDialog::hide();
    if (canPay) {
        Singleton<PropsControl>::Get()->sendBuyPropRqst(energyItem, price, 1);
    } else {
        Singleton<PageFunction>::Get()->gotoFunction(PAGE_SHOP);
    }
}
