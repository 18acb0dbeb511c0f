/*
 * Answers four kinds of upload with a result of 0 and the keys of all entries received, joined by
 * commas. Levels are also written into the player's progress and payments into his customer
 * record, while items and spent diamonds are only acknowledged.
 */
#include "Features.h"

// What the client did offline. The server takes all of it and names what it has taken.

using namespace pelko;

namespace {

std::string text(const std::string& key) {
    return key;
}
std::string text(uint32_t key) {
    return std::to_string(key);
}

// The key is a pointer to a getter of the entry, and what it returns picks the overload of text.
// Ids 3 and 7 give "3,7", no entries give an empty string.
template <class Entries, class Key>
std::string keysOf(const Entries& entries, Key key) {
    std::string keys;
    for (const auto& entry : entries) keys += (keys.empty() ? "" : ",") + text((entry.*key)());
    return keys;
}

void items(Question& question) {
    CSSycItemResp& answer = *question.answer.mutable_sycitem_resp();
    answer.set_ret(0);
    answer.set_idlist(keysOf(question.message.sycitem_req().data(), &ItemData::itemid));
}

void levels(Question& question) {
    for (const PointData& level : question.message.sycpoint_req().data()) {
        // The index creates the progress of a player who has none yet.
        question.world.progress[question.player->uin].wins.emplace(level.pointid(), level.recordtime());
    }
    CSSycPointResp& answer = *question.answer.mutable_sycpoint_resp();
    answer.set_ret(0);
    answer.set_points(keysOf(question.message.sycpoint_req().data(), &PointData::pointid));
}

void recharges(Question& question) {
    CSSycRechargeResp& answer = *question.answer.mutable_sycrecharge_resp();
    answer.set_ret(0);
    // The list comes from the request, not from what is stored: an order that was told before is
    // named again, though the customer counts it once.
    answer.set_idlist(keysOf(question.message.sycrecharge_req().data(), &SycRechargeData::order));
    for (const auto& payment : question.message.sycrecharge_req().data())
        question.player->customer.pay(payment);
}

void spentDiamonds(Question& question) {
    CSSycConsumeDiamondDataResp& answer = *question.answer.mutable_consumediamonddata_resp();
    answer.set_ret(0);
    answer.set_idlist(keysOf(question.message.consumediamonddata_req().data(), &ConsumeDiamondData::id));
}

constexpr Handler handlers[] = {
    {CMD_SYCITEM, items},
    {CMD_SYCPOINT, levels},
    {CMD_SYCRECHARGE, recharges},
    {CMD_CONSUMEDIAMONDDATA, spentDiamonds},
};

}  // namespace

extern const Feature syncFeature;
const Feature syncFeature = {.handlers = handlers};
