/*
 * Reads a JSON file and looks up its members without relying on their shape. A parse error, a
 * wrong type or a missing name ends in null or empty, so lookups can be chained without checks
 * between them.
 */
#include "game/update/JsonFile.h"

#include <rapidjson/error/en.h>

#include "engine/core/Files.h"
#include "engine/core/Log.h"

namespace JsonFile {

rapidjson::Document read(const std::string& name) {
    const std::string text = engine::Files::read(name);
    rapidjson::Document document;
    // The iterative parser doesn't call itself for each level, so deep nesting can't overflow the
    // stack.
    document.Parse<rapidjson::kParseIterativeFlag>(text.data(), text.size());  // however deep it nests
    if (document.HasParseError()) {
        engine::log("[error]json file %s,parse error %s", name.c_str(),
                    rapidjson::GetParseError_En(document.GetParseError()));
    }
    return document;
}

const rapidjson::Value& member(const rapidjson::Value& object, const char* name) {
    // Static, since a reference to it is returned.
    static const rapidjson::Value none;
    if (!object.IsObject()) return none;
    const auto member = object.FindMember(name);
    return member == object.MemberEnd() ? none : member->value;
}

std::string text(const rapidjson::Value& object, const char* name) {
    const rapidjson::Value& value = member(object, name);
    return value.IsString() ? value.GetString() : "";  // up to a zero in it, as file names end there
}

}  // namespace JsonFile
