/*
 * Reads a creeps point; an empty list cell leaves it with no creeps.
 */
#include "game/table/CreepsPointTable.h"

#include "game/app/HelperFunc.h"

void CreepsPoint::readline(TableRow& row) {
    std::string list;
    row >> id >> prob >> interval >> list;
    if (!list.empty()) creepsList = HelperFunc::tokenize_2int(list, "+");
}
