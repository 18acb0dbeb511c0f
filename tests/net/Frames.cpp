/*
 * Checks NetPack's frames byte by byte in both directions. A frame to the server is a length word,
 * a command, two fixed words, the envelope and a checksum; one from the server is only length,
 * command and envelope. Words are big-endian, and the length counts what follows it.
 */
#include <gtest/gtest.h>

#include <string>

#include "game/net/NetPack.h"

using namespace std::string_literals;

namespace {

std::string frameOf(NetPack& pack) {
    std::string frame(pack.csByteSize(), '\0');
    EXPECT_TRUE(pack.SerializeToArray(frame.data()));
    return frame;
}

}  // namespace

TEST(Frames, haveTheChecksumOfTheServers) {
    // Bytes count as signed, and the sums wrap at 32 bits before they are taken modulo 65521: the
    // byte 0x80 gives 1 - 128 = -127, which is 2^32 - 127 and leaves 98 = 0x62. With 5553 bytes
    // the sums are also reduced once on the way, after 5552.
    const struct {
        std::string bytes;
        uint32_t checksum;
    } cases[] = {
        {"", 1},
        {"abc", 0x024D0127},
        {"\x00\x01\x00\x01"s, 0x00080003},
        {"\xFF", 0},
        {"\x80", 0x00620062},
        {"\x80\x80\x80", 0xFDD5FF53},
        {std::string(5553, '\xFF'), 0xBC96EB22},
    };
    const NetPack pack;
    for (const auto& [bytes, checksum] : cases) {
        EXPECT_EQ(pack.adler32(bytes.data(), int(bytes.size())), checksum) << bytes.size();
    }
    EXPECT_EQ(pack.adler32(nullptr, 5), 1u);
}

TEST(Frames, goToTheServerWithHeadAndChecksum) {
    NetPack pack;
    pack.getMsgHead().command = pelko::CMD_HEARTBEAT;
    // The length 10 is command, fixed words and checksum. The checksum covers the fixed words and
    // the envelope but not the head, so here it equals that of 00 01 00 01 above.
    EXPECT_EQ(frameOf(pack), "\x00\x0A\x01\xF5\x00\x01\x00\x01\x00\x08\x00\x03"s);
    pack.getC2SMsg().mutable_heartbeat_req();
    EXPECT_EQ(frameOf(pack), "\x00\x0C\x01\xF5\x00\x01\x00\x01\x22\x00\x00\x52\x00\x25"s);

    pack.Clear();
    EXPECT_EQ(pack.getMsgHead().length, 0u);
    EXPECT_EQ(frameOf(pack), "\x00\x0A\x00\x00\x00\x01\x00\x01\x00\x08\x00\x03"s) << "the fixed words stay";
}

TEST(Frames, areRefusedWhenIncompleteOrTooLongForTheLengthWord) {
    NetPack pack;
    std::string frame(70000, '\0');
    pack.getC2SMsg().mutable_changename_req();
    EXPECT_FALSE(pack.SerializeToArray(frame.data())) << "the name is required";

    // 65535 less 10 for command, fixed words and checksum.
    constexpr int longestEnvelope = 65525;
    // Tag and length of the inner message, then of the name; both lengths need three bytes as
    // varints.
    constexpr int tags = 2 + 3 + 1 + 3;
    std::string& name = *pack.getC2SMsg().mutable_changename_req()->mutable_name();
    name.assign(longestEnvelope - tags, 'x');
    EXPECT_TRUE(pack.SerializeToArray(frame.data()));
    EXPECT_EQ(frame.substr(0, 2), "\xFF\xFF");
    name += 'x';
    EXPECT_FALSE(pack.SerializeToArray(frame.data()));
}

TEST(Frames, fromTheServerAreReadOnlyWhenThereWhole) {
    const std::string beat = "\x00\x06\x01\xF5\x22\x02\x08\x00"s;
    const struct {
        std::string bytes;
        bool isRead;
        uint32_t length;
        int command;
    } cases[] = {
        {beat, true, 6, 501},
        {beat + "more", true, 6, 501},
        {beat.substr(0, 7), false, 6, 501},
        {beat.substr(0, 3), false, 0, 0},
        {"\x00\x02\x07\xD9"s, true, 2, 2009},
        {"\x00\x01\x07\xD9"s, false, 1, 2009},
        {"\xFF\xFF\xFF\xFF"s, false, 65535, 65535},
        {"\x00\x04\x01\xF5\x22\x00"s, false, 4, 501},      // a required field is missing
        {"\x00\x05\x01\xF5\x5A\x01\x07"s, true, 5, 501},   // a field that nobody knows
        {"\x00\x05\x01\xF5\x22\x02\x08"s, false, 5, 501},  // cut inside the envelope
    };
    for (const auto& [bytes, isRead, length, command] : cases) {
        // A new pack each time, since the head is filled in even when a frame is refused, and the
        // case with three bytes expects zeros.
        NetPack pack;
        EXPECT_EQ(pack.ParseFromArray(bytes.data(), unsigned(bytes.size())), isRead)
            << testing::PrintToString(bytes);
        EXPECT_EQ(pack.getMsgHead().length, length);
        EXPECT_EQ(pack.getMsgHead().command, command);
        if (isRead) {
            EXPECT_EQ(pack.scByteSize(), int(length) + 2);
        }
    }
}
