/*
 * Recognises enciphered resource files by their head and deciphers their payload with one key for
 * the whole process. setResourceKey() fills that key, and decodeXXTEA() checks the head, copies
 * the payload out and has decipher() work on the copy, so the input stays unchanged. A false
 * answer leaves both outputs untouched.
 */
#include "game/app/Decode.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cstdlib>
#include <cstring>

#include "engine/core/Log.h"

static_assert(std::endian::native == std::endian::little, "words of the payload are little-endian");

namespace {

// The head of an enciphered file: signature, algorithm, length of the payload, four unused bytes.
constexpr char signature[16] = "Brenlow-Tolva";
constexpr size_t algorithmAt = 16, lengthAt = 17, headLength = 25;
constexpr unsigned char xxtea = 2;

struct Key {
    std::array<uint32_t, 4> words = {};
    bool isSet = false;
};

Key key;

// XXTEA. Each word waits for the one before it, which sets the pace.
void decipher(uint32_t* words, size_t count) {
    constexpr uint32_t delta = 0x9E3779B9;
    // Short payloads get more rounds: 2 words give 6 + 26 = 32, 53 words or more give 6. A count
    // of 0 would divide by zero.
    const auto rounds = static_cast<uint32_t>(6 + 52 / count);
    uint32_t next = words[0];
    for (uint32_t sum = rounds * delta; sum != 0; sum -= delta) {
        const uint32_t shift = (sum >> 2) & 3;
        for (size_t at = count; at-- > 0;) {
            const uint32_t before = words[at > 0 ? at - 1 : count - 1];
            const uint32_t mix = ((before >> 5 ^ next << 2) + (next >> 3 ^ before << 4)) ^
                                 ((sum ^ next) + (key.words[(at & 3) ^ shift] ^ before));
            next = words[at] -= mix;
        }
    }
}

}  // namespace

void setResourceKey(const std::string& text) {
    key = {};
    // A shorter key is filled up with zeros, and bytes after the 16th are ignored.
    std::memcpy(key.words.data(), text.data(), std::min(text.size(), sizeof key.words));
    key.isSet = !text.empty();
}

bool decodeXXTEA(const unsigned char* input, uint32_t length, unsigned char** output,
                 uint32_t* outputLength) {
    if (!input || length == 0) {
        engine::log("decodeXXTEA : Input data is null or input size is 0");
        return false;
    }
    // No log here, since a plain file is an ordinary case. The comparison covers 16 bytes, thus
    // also the three zeros behind the signature's 13 characters.
    if (length < headLength || std::memcmp(input, signature, sizeof signature) != 0) return false;
    if (input[algorithmAt] != xxtea) {
        engine::log("decodeXXTEA : Algorithm not match");
        return false;
    }
    uint32_t payload;
    std::memcpy(&payload, input + lengthAt, sizeof payload);
    // The length is at least headLength by now, so the subtraction cannot wrap around.
    if (payload > length - headLength) return false;

    // Without an output the caller learns just the length, and no key is needed.
    if (output) {
        if (!key.isSet) {
            engine::log("decodeXXTEA : no key for an enciphered file");
            return false;
        }
        // The last bytes that fill no word are stored as they are.
        void* plain = std::malloc(std::max(payload, 1u));
        if (!plain) return false;
        std::memcpy(plain, input + headLength, payload);
        // Of 10 bytes, two words are deciphered and 2 bytes stay. Under 4 bytes the word count
        // would be 0.
        if (payload >= sizeof(uint32_t)) decipher(static_cast<uint32_t*>(plain), payload / sizeof(uint32_t));
        *output = static_cast<unsigned char*>(plain);
    }
    if (outputLength) *outputLength = payload;
    return true;
}
