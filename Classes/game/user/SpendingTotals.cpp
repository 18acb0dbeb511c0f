/*
 * Keeps one running total of payments for the day and one for the month inside the save record.
 * Both functions let compare decide whether the stored totals still belong to the time given: add
 * starts a stale one again at 0, while passes leaves it out and changes nothing.
 */
#include "game/user/SpendingTotals.h"

#include "SaveData.pb.h"
#include "game/user/CVTime.h"

namespace {

struct Period {
    bool sameDay, sameMonth;
};

// The month total names only its month; its year is that of the last day total.
Period compare(const pelko::CostData& totals, const CVTime& now) {
    if (totals.costday() == 0) return {false, false};
    const CVTime last(static_cast<time_t>(totals.costday()));
    // A payment on 10 March and one on 12 March a year later share the month number; the year
    // keeps the old total from growing on.
    const bool sameYear = last.GetYear() == now.GetYear();
    return {sameYear && last.GetMonth() == now.GetMonth() && last.GetDay() == now.GetDay(),
            sameYear && totals.costmonth() == static_cast<uint64_t>(now.GetMonth())};
}

}  // namespace

namespace SpendingTotals {

void add(pelko::CostData& totals, uint64_t now, uint32_t amount) {
    const CVTime time(static_cast<time_t>(now));
    const Period period = compare(totals, time);  // before the day, which tells the year, is renewed
    if (!period.sameDay) {
        totals.set_costday(now);
        totals.set_costmoney(0);
    }
    if (!period.sameMonth) {
        totals.set_costmonth(static_cast<uint64_t>(time.GetMonth()));
        totals.set_costmonthmoney(0);
    }
    totals.set_costmoney(totals.costmoney() + amount);
    totals.set_costmonthmoney(totals.costmonthmoney() + amount);
}

bool passes(const pelko::CostData& totals, uint64_t now, uint32_t amount, uint32_t dayLimit,
            uint32_t monthLimit) {
    const Period period = compare(totals, CVTime(static_cast<time_t>(now)));
    // Reaching a limit is allowed: with 40 paid and a limit of 50, 10 more goes through and 11
    // doesn't.
    return (period.sameMonth && totals.costmonthmoney() + amount > monthLimit) ||
           (period.sameDay && totals.costmoney() + amount > dayLimit);
}

}  // namespace SpendingTotals
