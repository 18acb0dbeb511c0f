#pragma once

#include <pugixml.hpp>
#include <string>

namespace engine {

// Reads a file that holds XML. Missing, damaged or without its root: false, and one log line.
bool readXml(const std::string& file, pugi::xml_document& document);

}  // namespace engine
