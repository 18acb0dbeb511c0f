/*
 * Builds enciphered resource files in memory and checks that decodeXXTEA restores them, refuses
 * damaged or foreign ones, and works as the decode hook of engine::Files. The helpers stack up:
 * encipher scrambles whole words, head makes the 25 bytes in front, and enciphered joins both with
 * the leftover bytes. The resource key is global state, so each test sets it before decoding.
 */
#include "game/app/Decode.h"

#include <gtest/gtest.h>

#include <array>
#include <cstring>
#include <vector>

#include "TestGame.h"
#include "engine/core/Files.h"

namespace {

// The other direction, as the tool that packs resources has it.
void encipher(std::vector<uint32_t>& words, const std::array<uint32_t, 4>& key) {
    // At least one word is required, because back() and the division both fail on an empty vector.
    // Two words get 6 + 52 / 2 = 32 rounds.
    const size_t count = words.size();
    uint32_t sum = 0, before = words.back();
    for (size_t rounds = 6 + 52 / count; rounds > 0; --rounds) {
        sum += 0x9E3779B9;
        for (size_t at = 0; at < count; ++at) {
            const uint32_t next = words[(at + 1) % count];
            // Words change in place, and the last one mixes with word 0 as already changed in this
            // round. A decoder must therefore undo words and rounds in reverse order.
            before = words[at] += (((before >> 5) ^ (next << 2)) + ((next >> 3) ^ (before << 4))) ^
                                  ((sum ^ next) + (key[(at & 3) ^ ((sum >> 2) & 3)] ^ before));
        }
    }
}

std::string head(uint32_t payload, char algorithm = 2) {
    std::string bytes = "Brenlow-Tolva";
    bytes.resize(16);
    bytes += algorithm;
    bytes.append(reinterpret_cast<const char*>(&payload), 4);
    return bytes + "junk";
}

std::string enciphered(const std::string& plain, const std::string& keyText) {
    if (plain.size() < 4) return head(plain.size()) + plain;
    std::array<uint32_t, 4> key = {};
    // The key text may have at most 16 bytes; a shorter one leaves the rest of the key zero.
    std::memcpy(key.data(), keyText.data(), keyText.size());
    std::vector<uint32_t> words(plain.size() / 4);
    std::memcpy(words.data(), plain.data(), words.size() * 4);
    encipher(words, key);
    std::string bytes(reinterpret_cast<const char*>(words.data()), words.size() * 4);
    // Bytes that do not fill a word stay plain: a text of 21 bytes has 20 enciphered and 1
    // appended as it is.
    return head(plain.size()) + bytes + plain.substr(bytes.size());
}

struct Answer {
    bool done;
    std::string plain;
};

Answer decode(const std::string& file) {
    unsigned char* output = nullptr;
    uint32_t length = 0;
    const bool done =
        decodeXXTEA(reinterpret_cast<const unsigned char*>(file.data()), file.size(), &output, &length);
    EXPECT_EQ(done, output != nullptr);
    Answer answer{done, std::string(reinterpret_cast<char*>(output), length)};
    // The caller owns the output and releases it with free, after the text has been copied. An
    // empty result still needs a non-null output, since the check above ties it to success.
    std::free(output);
    return answer;
}

TEST(Decode, GivesBackWhatWasEnciphered) {
    setResourceKey("0123456789");
    std::string plain;
    // Runs through 0 to 20 without 4 to 7, then 40, 80 and 160, so every remainder after whole
    // words occurs.
    for (size_t length = 0; length < 300; length = length < 20 ? length + 1 : length * 2) {
        if (length / 4 == 1) continue;  // the cipher takes two words or more
        while (plain.size() < length) plain += static_cast<char>(plain.size() * 37);
        const Answer answer = decode(enciphered(plain, "0123456789"));
        EXPECT_TRUE(answer.done);
        EXPECT_EQ(answer.plain, plain) << length;
    }
    // A published test vector: two zero words under a key of zeros.
    setResourceKey(std::string(16, '\0'));
    EXPECT_EQ(decode(head(8) + "\xab\x04\x37\x05\x80\x8c\x5d\x57").plain, std::string(8, '\0'));
}

TEST(Decode, LeavesOtherFilesAlone) {
    setResourceKey("0123456789");
    const std::string whole = enciphered("a text of some length", "0123456789");
    std::string otherSignature = whole;
    otherSignature[14] = 'x';
    // The cut file is one byte short of the 25-byte head, and the changed signature differs only
    // in its zero padding. The largest length must not wrap: 25 added to it in 32 bits gives 24,
    // which would seem to fit.
    const std::string cases[] = {
        "",
        "id,name\n",
        whole.substr(0, 24),
        otherSignature,
        head(4, 1) + "data",
        head(5) + "data",
        head(~0u) + "data",
    };
    for (const std::string& file : cases) EXPECT_FALSE(decode(file).done) << file;
    setResourceKey("");
    EXPECT_FALSE(decode(whole).done);
}

class DecodedFiles : public TestGame {};

TEST_F(DecodedFiles, AreReadAsPlainText) {
    setResourceKey("0123456789");
    engine::Files::setDecodeHook(decodeXXTEA);
    resource("a.csv", enciphered("1010,1,Bakery", "0123456789"));
    resource("empty.csv", enciphered("", "0123456789"));
    EXPECT_EQ(engine::Files::read("a.csv"), "1010,1,Bakery");
    EXPECT_EQ(engine::Files::read("empty.csv"), "");
}

}  // namespace
