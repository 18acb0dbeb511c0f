#pragma once

#include <map>
#include <optional>
#include <string>

namespace engine {

using PropertyList = std::map<std::string, std::string>;

// Reads a dictionary of texts, written as a property list:
//     <plist><dict> <key>1</key><string>Rice</string> <key>2</key><string>Dumpling</string> </dict></plist>
// Nothing when the file is missing or of another form.
std::optional<PropertyList> readPropertyList(const std::string& file);

}  // namespace engine
