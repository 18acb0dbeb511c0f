#pragma once

#include <cstdint>
#include <utility>
#include <vector>

namespace engine {

// Every random number of the game that may differ between two runs comes from here, so that a seed repeats a
// run. Seeded by the clock until seed() is called.
class Random {
public:
    static void seed(uint32_t seed);                 // both streams
    static int integer(int lowest, int highest);     // uniform, both ends included
    static float real(float lowest, float highest);  // uniform, both ends included
    template <class T>
    static void shuffle(std::vector<T>& list) {
        for (int i = static_cast<int>(list.size()) - 1; i > 0; --i) std::swap(list[i], list[integer(0, i)]);
    }

    // A stream of its own, the 48-bit sequence of srand48 and lrand48: its users reseed it with the time and
    // must not touch the numbers above.
    static void seedSequence(int32_t seed);
    static int32_t nextInSequence();  // 0 to 2^31 - 1
};

}  // namespace engine
