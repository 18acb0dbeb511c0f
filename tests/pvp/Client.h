#pragma once

#include <chrono>
#include <functional>
#include <string>

#include "screens/GameScreen.h"

// One player of a match: the whole game, in a process of its own. It does what the test tells it, a line
// each, and answers with a line. Its clock runs at a steady multiple of real time, the same for all players.
class Client : GameScreen {
public:
    static constexpr double speed = 10;

    explicit Client(int number);
    void run(int orders, int answers);  // until the pipe of orders ends

private:
    void TestBody() override {}
    void step();
    std::string obey(const std::string& order);
    std::string playFor(double seconds, std::function<void()> way);

    using Steady = std::chrono::steady_clock;
    Steady::time_point nextFrame;
    std::function<void()> move;
    double nextMove = 0, restAt = 0;  // by the game's clock
};
