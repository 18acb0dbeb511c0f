/*
 * Answers purchases, and works out which recharge rewards a player can claim. The payments in his
 * Customer are the basis: pay() files them by order and day, diamonds() adds them up, and the
 * stages of the recharge table are measured against that sum. Claims are kept with their day
 * beside the payments, so that the status of a stage can be told from the two together.
 */
#include "Shop.h"

#include "Features.h"
#include "game/table/RechargeActivityTable.h"

// Props for diamonds, the newcomer's pack, and the rewards for recharging. The diamonds themselves are in the
// client's hands.

using namespace pelko;

namespace {

enum eStageStatus { CLAIMED = 0, READY = 1, NOT_REACHED = 2 };
// The order counts: the numbers go to the client as types and are compared with the recharge type
// of a stage, where DAILY_RECHARGE has to be 2.
enum eActivity { SIGN_IN, FIRST_RECHARGE, DAILY_RECHARGE, RECHARGE, MAIL, NEWCOMER_PACK };

std::map<unsigned, const RechargeData*> stages() {
    static RechargeActivityTable table;
    static const bool isRead = table.init();
    // If the table can't be read there are no stages: the list stays empty and each claim is
    // refused.
    if (!isRead) return {};
    const auto rows = table.getRechargeList();
    return {rows.begin(), rows.end()};
}

bool isReached(const RechargeData& stage, const Customer& customer, uint64_t day) {
    // A daily stage looks at one day, the others at all, for which 0 stands. After 60 diamonds
    // yesterday and 40 today, a daily stage of 100 isn't reached, but one of another type is.
    const bool daily = stage.getRechargeType() == DAILY_RECHARGE;
    return customer.diamonds(daily ? day : 0) >= uint32_t(stage.getRechargeNum());
}

// What was claimed for a day's diamonds can be claimed again on the next.
bool isClaimed(const RechargeData& stage, const Customer& customer, uint64_t day) {
    const auto claimed = customer.claimed.find(uint32_t(stage.getID()));
    if (claimed == customer.claimed.end()) return false;
    return stage.getRechargeType() != DAILY_RECHARGE || claimed->second == day;
}

void buyItem(Question& question) {
    const CSBuyITtemReq& request = question.message.buyitem_req();
    CSBuyItemResp& answer = *question.answer.mutable_buyitem_resp();
    // Grants whatever is asked and repeats item, count and price. Nothing is stored here.
    answer.set_ret(0);
    answer.set_itemid(request.itemid());
    answer.set_count(request.count());
    answer.set_price(request.price());
}

void useItem(Question& question) {
    CSUseItemResp& answer = *question.answer.mutable_useitem_resp();
    answer.set_ret(0);
    answer.set_itemid(question.message.useitem_req().itemid());
}

void openActivities(Question& question) {
    CSGetOpenActivityResp& answer = *question.answer.mutable_getopenactivity_resp();
    for (const uint32_t kind : {SIGN_IN, FIRST_RECHARGE, DAILY_RECHARGE, RECHARGE, MAIL, NEWCOMER_PACK}) {
        // Once bought, the pack is no longer offered.
        if (kind == NEWCOMER_PACK && question.player->customer.hasNewcomerPack) continue;
        answer.add_openactivityinfo()->set_type(kind);
    }
}

void activityData(Question& question) {
    const Customer& customer = question.player->customer;
    const uint64_t day = question.world.today();
    CSGetActivityDataResp& answer = *question.answer.mutable_getactivitydata_resp();
    answer.set_daycount(customer.diamonds(day));
    answer.set_rechargecount(customer.diamonds());
    for (const auto& [id, stage] : stages()) {
        CSActivityInfo& info = *answer.add_activityinfo();
        info.set_id(id);
        info.set_stage(uint32_t(stage->getStageId()));
        info.set_type(uint32_t(stage->getRechargeType()));
        // Claimed is tested first, because a claimed stage is as a rule still reached and would
        // otherwise show as ready.
        info.set_status(isClaimed(*stage, customer, day)   ? CLAIMED
                        : isReached(*stage, customer, day) ? READY
                                                           : NOT_REACHED);
    }
}

// A claim that comes again had no answer, or the player wouldn't have been able to ask: he gets it now.
void claimReward(Question& question) {
    const CSReceiveActivityRewardReq& request = question.message.receiveactivityreward_req();
    const auto all = stages();
    const auto stage = all.find(request.id());
    Customer& customer = question.player->customer;
    const uint64_t today = question.world.today();
    // The test for an unknown id has to come first, as end() has no stage to look at.
    const bool granted = stage != all.end() && isReached(*stage->second, customer, today);
    // Overwrites the day of an earlier claim, which is what closes a daily stage for today.
    if (granted) customer.claimed[request.id()] = today;
    CSReceiveActivityRewardResp& answer = *question.answer.mutable_receiveactivityreward_resp();
    answer.set_ret(granted ? 0 : 1);
    answer.set_type(request.type());
    answer.set_id(request.id());
}

// Once a player.
void buyNewcomerPack(Question& question) {
    // Sets the mark and returns its old value in one step: ret is 0 for the first purchase and 1
    // for later ones.
    const bool hadIt = std::exchange(question.player->customer.hasNewcomerPack, true);
    question.answer.mutable_buynewbiegift_resp()->set_ret(hadIt);
}

constexpr Handler handlers[] = {
    {CMD_BUYITEM, buyItem},
    {CMD_USEITEM, useItem},
    {CMD_GETOPENACTIVITY, openActivities},
    {CMD_GETACTIVITYDATA, activityData},
    {CMD_RECEIVEACTIVITYREWARD, claimReward},
    {CMD_BUYNEWBIEGIFT, buyNewcomerPack},
};

}  // namespace

void Customer::pay(const SycRechargeData& payment) {
    // An order that is reported again changes nothing, so its diamonds count once. The time is cut
    // down to a day number, to be compared with the world's today().
    payments.try_emplace(payment.order(), Payment{payment.diamond(), payment.rettime() / secondsOfDay});
}

uint32_t Customer::diamonds(uint64_t day) const {
    uint32_t sum = 0;
    for (const auto& [order, payment] : payments) {
        // Day 0 means all days, so it can't be used to ask for the payments of that day alone.
        if (day == 0 || payment.day == day) sum += payment.diamonds;
    }
    return sum;
}

extern const Feature shopFeature;
const Feature shopFeature = {.handlers = handlers};
