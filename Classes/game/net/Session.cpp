#include "game/net/Session.h"

// Not built yet: the connection
void Session::update() {}
