#pragma once

// The energy that a match costs, for every window that leads into one.
bool hasEnergyForMatch();
void offerEnergy();  // asks the player whether he wants to buy some
void buyEnergy();    // leads to the shop when he can't pay
