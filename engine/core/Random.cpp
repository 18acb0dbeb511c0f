/*
 * Two separate generators in one object made at first use: integer and real draw from the first,
 * nextInSequence from the second.
 */
#include "engine/core/Random.h"

#include <algorithm>
#include <random>

#include "engine/core/Clock.h"

namespace engine {

namespace {

struct Streams {
    std::mt19937 numbers;
    uint64_t sequence = 0;

    Streams() { seed(static_cast<uint32_t>(Clock::milliseconds())); }
    void seed(uint32_t seed) {
        numbers.seed(seed);
        seedSequence(seed);
    }
    void seedSequence(uint32_t seed) { sequence = (uint64_t{seed} << 16) + 0x330E; }
};

Streams& streams() {
    static Streams streams;
    return streams;
}

}  // namespace

void Random::seed(uint32_t seed) {
    streams().seed(seed);
}

int Random::integer(int lowest, int highest) {
    if (lowest > highest) std::swap(lowest, highest);
    // In 64 bits, as the full int range has 2^32 values. For 1 to 6 the limit below is 4294967292,
    // so the four highest numbers are drawn again.
    const uint64_t count = int64_t{highest} - lowest + 1;
    // The numbers above the last whole multiple would favour the low results: drawn again.
    const uint64_t limit = (uint64_t{1} << 32) / count * count;
    uint64_t number = streams().numbers();
    while (number >= limit) number = streams().numbers();
    return static_cast<int>(lowest + static_cast<int64_t>(number % count));
}

float Random::real(float lowest, float highest) {
    // Divided by the highest number, not by 2^32, so that the part can reach 1.
    const double part = streams().numbers() / 4294967295.0;
    return static_cast<float>(lowest + (double{highest} - lowest) * part);
}

void Random::seedSequence(int32_t seed) {
    streams().seedSequence(static_cast<uint32_t>(seed));
}

int32_t Random::nextInSequence() {
    uint64_t& sequence = streams().sequence;
    sequence = (sequence * 0x5DEECE66D + 0xB) & 0xFFFFFFFFFFFF;
    // Keeps the upper 31 of the 48 bits, so the result is never negative.
    return static_cast<int32_t>(sequence >> 17);
}

}  // namespace engine
