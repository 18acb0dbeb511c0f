/*
 * Reads a reward: three amounts, then five cells that may each name a prop and its count.
 */
#include "game/table/GiftTable.h"

#include "game/app/splitStr.h"

void GiftAward::readline(TableRow& row) {
    row >> id >> diamond >> pvePower >> pvpPower;
    for (int cell = 0; cell < 5; ++cell) {
        std::string item;
        row >> item;
        const std::vector<int> parts = splitStrToInt(item, "+");
        // "7+3" gives items[7] = 3. A cell without exactly two numbers is skipped, and a prop
        // named twice keeps its first count.
        if (parts.size() == 2) items.try_emplace(parts[0], parts[1]);
    }
}
