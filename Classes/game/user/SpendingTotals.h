#pragma once

#include <cstdint>

namespace pelko {
class CostData;
}

// What the player paid with real money this day and this month, for the limits that some operators set.
namespace SpendingTotals {

void add(pelko::CostData& totals, uint64_t now, uint32_t amount);

// Would this payment pass a limit? The first one of a day or month never does.
bool passes(const pelko::CostData& totals, uint64_t now, uint32_t amount, uint32_t dayLimit,
            uint32_t monthLimit);

}  // namespace SpendingTotals
