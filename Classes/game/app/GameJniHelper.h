#pragma once

// Calls to the Java side that have nothing to do with the channel.
class GameJniHelper {
public:
    static GameJniHelper* getInstance();
    void restartGame();  // after an update of the program itself
};
