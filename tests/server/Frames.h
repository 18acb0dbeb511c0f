#pragma once

#include <string>
#include <string_view>

#include "ClientSvrMsg.pb.h"

// The frames of the wire as the server sees them.
namespace Frames {

size_t sizeOf(std::string_view bytes);  // of the frame that they begin with; 0: it isn't there whole

// A client's frame. Gives what is wrong with it, or nothing.
std::string read(std::string_view frame, int& command, pelko::C2ServerMsg& message);

std::string write(int command, const pelko::S2ClientMsg& message);

}  // namespace Frames
