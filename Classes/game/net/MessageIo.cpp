/*
 * Each writer checks the required fields itself and only then uses the Partial serializer, which
 * doesn't check them again. So an incomplete message ends in false and a log line, with nothing
 * written.
 */
#include "game/net/MessageIo.h"

#include <google/protobuf/message_lite.h>

#include "engine/core/Log.h"

using google::protobuf::MessageLite;

namespace {

bool isComplete(const MessageLite& message) {
    if (message.IsInitialized()) return true;
    engine::log("[error]MessageIo::write, a required field of %s is not set", message.GetTypeName().c_str());
    return false;
}

}  // namespace

namespace MessageIo {

bool write(const MessageLite& message, std::string& bytes) {
    return isComplete(message) && message.SerializePartialToString(&bytes);
}

bool write(const MessageLite& message, void* out, int size) {
    return isComplete(message) && message.SerializePartialToArray(out, size);
}

}  // namespace MessageIo
