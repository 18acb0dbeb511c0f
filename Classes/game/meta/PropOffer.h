#pragma once

struct ItemBuyInfo;

// The offer by which a prop is sold, the first one in the table's order. Null: it isn't sold.
const ItemBuyInfo* findPropOffer(int propId);

// Sells it at once and tells the player. For channels without a server that would have to agree; whoever
// waited for diamonds to buy something waits no longer.
void buyPropOffline(const ItemBuyInfo& offer,
                    const char* reason);  // reason: the place in the code, for analytics

// Comes before a purchase that no server counts. True: the same one was just now, and nobody means two.
bool isDoubleTap(const void* offer);  // a row of the table that sells it
