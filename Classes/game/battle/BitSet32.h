#pragma once

#include <cstdint>

// 32 flags in one word, addressed by masks.
class BitSet32 {
public:
    BitSet32(uint32_t bits = 0) : bits(bits) {}

    void set(uint32_t mask) { bits |= mask; }
    void clear() { bits = 0; }
    void clear(uint32_t mask) { bits &= ~mask; }
    bool test(uint32_t mask) const { return (bits & mask) != 0; }  // any of them

private:
    uint32_t bits;
};
