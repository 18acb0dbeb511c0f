#pragma once

#include <string>

// The four that nearly every feature asks all the time.
class BattleControl;
class TableManager;
class UserObj;

UserObj& player();
TableManager& tables();
BattleControl& battle();
std::string text(int id);  // for the player, from the text table
