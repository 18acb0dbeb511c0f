/*
 * Measures, checks and builds the frames between client and server, with numbers in big-endian
 * order. A client's frame holds length, command, fixed words, envelope and checksum; the server's
 * has neither fixed words nor checksum. The length leaves out its own two bytes.
 */
#include "Frames.h"

#include <google/protobuf/io/coded_stream.h>

#include <algorithm>

#include "game/net/CommandTable.h"
#include "game/net/NetPack.h"

using namespace pelko;

namespace {

constexpr size_t checksumSize = 4;

uint32_t number(std::string_view bytes) {
    uint32_t value = 0;
    // The bytes 01 2C give 300. The cast keeps bytes above 127 from being extended with their
    // sign.
    for (const char byte : bytes) value = value << 8 | uint8_t(byte);
    return value;
}

// The number of the only field in an envelope, 0 if there isn't exactly one.
int onlyField(std::string_view envelope) {
    google::protobuf::io::CodedInputStream in(reinterpret_cast<const uint8_t*>(envelope.data()),
                                              int(envelope.size()));
    constexpr uint32_t lengthDelimited = 2;
    // The low three bits are the wire type and the rest is the field: tag 26 is type 2, field 3.
    const uint32_t tag = in.ReadTag();
    uint32_t length;
    if ((tag & 7) != lengthDelimited || !in.ReadVarint32(&length)) return 0;
    return in.CurrentPosition() + length == envelope.size() ? int(tag >> 3) : 0;
}

}  // namespace

namespace Frames {

size_t sizeOf(std::string_view bytes) {
    if (bytes.size() < 2) return 0;
    // The bytes 00 0A announce a frame of 12 bytes.
    const size_t size = number(bytes.substr(0, 2)) + 2;
    return size <= bytes.size() ? size : 0;
}

std::string read(std::string_view frame, int& command, C2ServerMsg& message) {
    // The cuts below rely on this minimum.
    if (frame.size() < MsgHead::clientSize + checksumSize)
        return "a frame too short for its head and checksum";
    command = int(number(frame.substr(2, 2)));
    const std::string name = "command " + std::to_string(command) + " ";

    constexpr uint32_t fixedWords = 0x00010001;
    const std::string_view checked = frame.substr(4, frame.size() - 4 - checksumSize);
    if (number(checked.substr(0, 4)) != fixedWords) return name + "with other fixed words";
    // The sum covers the fixed words and the envelope, but not length and command.
    if (number(frame.substr(frame.size() - checksumSize)) !=
        NetPack().adler32(checked.data(), int(checked.size()))) {
        return name + "with a wrong checksum";
    }
    const std::string_view envelope = checked.substr(4);
    if (!message.ParseFromArray(envelope.data(), int(envelope.size()))) return name + "that doesn't parse";

    const int field = onlyField(envelope);
    const auto commands = commandTable();
    const bool fits = std::any_of(commands.begin(), commands.end(), [&](const Command& entry) {
        return entry.id == command && entry.request && entry.field == field;
    });
    return fits ? ""
                : name + "with field " + std::to_string(field) + " and " + std::to_string(envelope.size()) +
                      " bytes";
}

std::string write(int command, const S2ClientMsg& message) {
    // The command's two bytes count: a message of 100 bytes gets the length 102.
    const size_t length = message.ByteSizeLong() + 2;
    const char head[] = {char(length >> 8), char(length), char(command >> 8), char(command)};
    return std::string(head, sizeof head) + message.SerializeAsString();
}

}  // namespace Frames
