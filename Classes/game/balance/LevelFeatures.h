#pragma once

// What the campaign adds as it goes on: the id of the first level that has it.
constexpr int firstLevelWithMorale = 1110;
constexpr int firstLevelWithBuffIcons = 1120;  // and tips about the buffs that were won
constexpr int firstLevelWithShares = 1140;     // the buttons that choose what share of soldiers a drag sends
constexpr int firstLevelWithChatButton = 1141;

constexpr int lastLevelWithHints = 1149;  // for beginners, in the first world only
