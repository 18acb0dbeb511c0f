#pragma once

// What is given and shown like a prop, but isn't one. All other items are props.
enum eItem : int { ITEM_DIAMONDS = 20001, ITEM_POWER = 20002, ITEM_ENERGY = 20003 };
