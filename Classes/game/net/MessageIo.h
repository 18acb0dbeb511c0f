#pragma once

#include <string>

namespace google::protobuf {
class MessageLite;
}

// The one way in which records and envelopes become bytes. A message that lacks a required field is refused
// with a log line: left to itself, the runtime would end the game.
namespace MessageIo {

bool write(const google::protobuf::MessageLite& message, std::string& bytes);
bool write(const google::protobuf::MessageLite& message, void* out, int size);  // false as well: out of room

}  // namespace MessageIo
