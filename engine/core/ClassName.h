#pragma once

#include <string>
#include <typeinfo>

namespace engine {

std::string className(const std::type_info& type);  // as the source has it, for log lines

}  // namespace engine
