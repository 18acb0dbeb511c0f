/*
 * Compares the type of the index's first entry only; null if it differs.
 */
#include "game/table/NewPlayGiftTable.h"

const NewPlayGiftData* NewPlayGiftTable::getNewPlayGiftDataByType(int type) const {
    if (index.empty()) return nullptr;
    const NewPlayGiftData* first = index.front().second;
    return first->type == type ? first : nullptr;
}
