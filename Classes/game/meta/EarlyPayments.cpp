#include "game/meta/EarlyPayments.h"

#include <cstdlib>
#include <sstream>
#include <utility>

#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/app/splitStr.h"
#include "game/basic/postMessage.h"
#include "game/user/StoreFile.h"
#include "game/user/SyncControl.h"
#include "game/user/UserObj.h"

namespace {

const std::string fileName = "payments.txt";

template <class Use>
void forEach(const std::string& payments, const Use& use) {
    std::istringstream lines(payments);
    for (std::string payment; std::getline(lines, payment);) use(payment);
}

}  // namespace

// The last run may have ended when it had just credited some.
EarlyPayments::EarlyPayments() {
    const std::string file = StoreFile::read(fileName), credited = player().getCreditedPayments();
    std::string waiting;
    forEach(file, [&](const std::string& payment) {
        if (credited.find(payment + "\n") == std::string::npos) waiting += payment + "\n";
    });
    mPayments = waiting;
    if (waiting != file || !credited.empty()) keep(waiting);
}

void EarlyPayments::add(int product, const std::string& order, std::optional<int> channel) {
    std::string payment = std::to_string(product) + " " + order;
    if (channel) payment += " " + std::to_string(*channel);
    keep(mPayments + payment + "\n");
    if (mHasShop) announce(payment);
}

// The last run may have ended before it noted a payment for the server. One that is told twice counts once.
void EarlyPayments::openShop() {
    mHasShop = true;
    SyncControl& sync = *Singleton<SyncControl>::Get();
    forEach(mPayments, [&sync](const std::string& payment) {
        const std::vector<std::string> words = splitStr(payment, " ");
        if (words.size() != 3) return;
        sync.addSyncGetDiamondData(words[1], std::atoi(words[0].c_str()), std::atoi(words[2].c_str()));
    });
    sync.sendSyncGetDiamondRqst();
    announce(mPayments);
}

void EarlyPayments::announce(const std::string& payments) const {
    forEach(payments, [](const std::string& payment) { postMessage(MSG_SHOP_PAY_COMPLENT, payment); });
}

void EarlyPayments::handOver(const std::function<bool(int product)>& credit) {
    if (mPayments.empty()) return;
    std::string credited = player().getCreditedPayments(), waiting;
    {
        const UserObj::OneSave save(player());
        forEach(std::exchange(mPayments, {}), [&](const std::string& payment) {
            (credit(std::atoi(payment.c_str())) ? credited : waiting) += payment + "\n";
        });
        player().setCreditedPayments(credited);
    }
    keep(waiting);
}

// What was credited stays in the file until the player's record is saved, and the record names it until it
// has left the file.
void EarlyPayments::keep(const std::string& payments) {
    mPayments = payments;
    const std::string credited = player().getCreditedPayments(), unsaved = player().isSaved() ? "" : credited;
    if (!StoreFile::write(fileName, unsaved + mPayments) || unsaved == credited) return;
    player().setCreditedPayments("");
    player().savePlayerData();  // at once: without an order number the next payment may read the same
}
