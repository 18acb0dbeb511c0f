#pragma once

#include <span>

namespace google::protobuf {
class MessageLite;
}
namespace pelko {
class C2ServerMsg;
class S2ClientMsg;
}  // namespace pelko

// What travels under a command: a request and its answer, or a message that the server sends unasked.
struct Command {
    using Message = google::protobuf::MessageLite;

    int id;             // pelko::CS_CMD_ID, in the head of the frame
    const char* proxy;  // the class that listens to it; null: none
    int field = 0;      // the number of both fields in their envelopes; 0: nothing travels
    const Message& (*request)(const pelko::C2ServerMsg&) = nullptr;  // null: the client never asks
    const Message& (*reply)(const pelko::S2ClientMsg&) = nullptr;
};

// All commands by id. One that carries either of two messages has a row for each.
std::span<const Command> commandTable();
