#pragma once

#include <rapidjson/document.h>

#include <string>

// Settings and version lists, which may come from anywhere: nothing in them is taken for granted.
namespace JsonFile {

rapidjson::Document read(
    const std::string& name);  // along the search paths; an error gives null and a log line

const rapidjson::Value& member(const rapidjson::Value& object, const char* name);  // null when missing
std::string text(const rapidjson::Value& object, const char* name);                // empty when missing

}  // namespace JsonFile
