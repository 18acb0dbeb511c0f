/*
 * Checks the two generators: the seeded one for ranges, and the sequence that must match lrand48()
 * number by number.
 */
#include "engine/core/Random.h"

#include <gtest/gtest.h>

#include <cstdlib>

using namespace engine;

TEST(Random, TheSequenceIsTheOneOfTheCLibraryAndAStreamOfItsOwn) {
    Random::seed(7);
    const int first = Random::integer(1, 1000000), second = Random::integer(1, 1000000);
    Random::seed(7);
    EXPECT_EQ(Random::integer(1, 1000000), first);
    for (const int32_t seed : {0, 1, 1577880000, -5, INT32_MIN}) {
        srand48(seed);
        Random::seedSequence(seed);
        for (int i = 0; i < 100; ++i) ASSERT_EQ(Random::nextInSequence(), lrand48()) << seed;
    }
    // The 500 draws from the sequence in between must not have moved the other generator on.
    EXPECT_EQ(Random::integer(1, 1000000), second);
}

TEST(Random, ReachesBothEndsOfARangeAndNothingElse) {
    Random::seed(1);
    bool seen[3] = {};
    for (int i = 0; i < 200; ++i) seen[Random::integer(-1, 1) + 1] = true;
    EXPECT_TRUE(seen[0] && seen[1] && seen[2]);
    EXPECT_EQ(Random::integer(5, 5), 5);

    double sum = 0;
    for (int i = 0; i < 10000; ++i) {
        const int number = Random::integer(1, INT32_MAX);
        ASSERT_GE(number, 1);
        sum += number / 10000.0;
        const float real = Random::real(-2, 3);
        ASSERT_TRUE(real >= -2 && real <= 3);
    }
    // The sum holds the mean of the 10000 numbers, about half of INT32_MAX.
    EXPECT_NEAR(sum / INT32_MAX, 0.5, 0.02);
    // This range has 2^32 values, a count that 32 bits cannot hold.
    Random::integer(INT32_MIN, INT32_MAX);
}
