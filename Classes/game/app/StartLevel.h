#pragma once

// Selects a level and opens its battle directly, without hub and login. Answers whether there is such a
// level.
bool startLevel(int checkPointId);
