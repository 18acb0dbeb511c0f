/*
 * Turns a gift row into a flat list of counts and item ids, and writes one entry of such a list
 * into a layout cell.
 */
#include "game/act/giftThings.h"

#include "engine/ui/Find.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Text.h"
#include "game/app/Singleton.h"
#include "game/table/TableManager.h"
#include "game/table/eItem.h"
#include "game/ui/dialogs/GiftAwardDialog.h"

std::vector<GiftThing> giftThings(int giftId) {
    const GiftAward* const gift = Singleton<TableManager>::Get()->getGiftAward(giftId);
    if (!gift) return {};
    std::vector<GiftThing> things = {
        {gift->diamond, ITEM_DIAMONDS}, {gift->pvePower, ITEM_POWER}, {gift->pvpPower, ITEM_ENERGY}};
    // Drops the fixed kinds that the gift lacks: 100 diamonds, 0 power and 5 energy leave two
    // entries. Props are added afterwards and aren't filtered.
    std::erase_if(things, [](const GiftThing& thing) { return thing.count <= 0; });
    // The table pairs put the id first, GiftThing the count.
    for (const auto& [propId, count] : gift->items) things.push_back({count, propId});
    return things;
}

void showGiftThing(const engine::Node* place, const GiftThing& thing) {
    if (auto* const number = engine::find<engine::Text>(place, "Text_1")) {
        number->setText(std::to_string(thing.count));
    }
    if (auto* const picture = engine::find<engine::Picture>(place, "Image_2"))
        picture->setPicture(GiftAwardDialog::iconOf(thing.itemId));
}
