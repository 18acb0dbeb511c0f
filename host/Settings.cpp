/*
 * Reads the settings from a JSON file over the defaults of the struct. A Group wraps one object of
 * the document and hands out its members by name; what is missing or of another kind leaves the
 * setting untouched. A file that can't be opened gives an empty text, which is a parse error: it
 * is logged, and the defaults are returned.
 */
#include "host/Settings.h"

#include <rapidjson/document.h>
#include <rapidjson/error/en.h>

#include <fstream>
#include <iterator>

#include "engine/core/Log.h"

namespace {

// A group of settings: takes over what is there and of the right kind.
class Group {
public:
    // Only points into the document, which has to outlive the group. Null stands for a group that
    // isn't there.
    explicit Group(const rapidjson::Value* values) : values(values) {}

    // A missing group gives one that finds nothing, so calls can be chained without a check.
    Group group(const char* name) const { return Group(find(name)); }
    void read(const char* name, std::string& text) const {
        const auto* value = find(name);
        if (value && value->IsString()) text.assign(value->GetString(), value->GetStringLength());
    }
    void read(const char* name, int& number) const {
        const auto* value = find(name);
        // A fraction or a number beyond the range of int, such as 5000000000, is passed over.
        if (value && value->IsInt()) number = value->GetInt();
    }
    void read(const char* name, float& number) const {
        const auto* value = find(name);
        if (value && value->IsNumber()) number = value->GetFloat();
    }

private:
    const rapidjson::Value* find(const char* name) const {
        // FindMember may only be called on an object, so a list or a text in the place of a group
        // has to be caught here.
        if (!values || !values->IsObject()) return nullptr;
        const auto member = values->FindMember(name);
        return member == values->MemberEnd() ? nullptr : &member->value;
    }

    const rapidjson::Value* values;
};

}  // namespace

Settings Settings::read(const std::string& file) {
    Settings settings;
    std::ifstream stream(file);
    const std::string text{std::istreambuf_iterator<char>(stream), {}};
    rapidjson::Document document;
    document.Parse(text.data(), text.size());
    if (document.HasParseError()) {
        engine::log("[error]The settings \"%s\" can't be read: %s", file.c_str(),
                    rapidjson::GetParseError_En(document.GetParseError()));
        return settings;
    }
    const Group all(&document);
    all.read("resourceKey", settings.resourceKey);

    const Group channel = all.group("channel");
    channel.read("id", settings.channel.id);
    channel.read("operator", settings.channel.operatorId);
    channel.read("openId", settings.channel.openId);
    channel.read("session", settings.channel.session);
    channel.read("pushToken", settings.channel.pushToken);

    const Group device = all.group("device");
    device.read("id", settings.device.id);
    device.read("version", settings.device.version);
    device.group("screen").read("width", settings.device.screen.width);
    device.group("screen").read("height", settings.device.screen.height);

    const Group servers = all.group("servers");
    servers.read("login", settings.servers.login);
    servers.read("fallbackLogin", settings.servers.fallbackLogin);
    servers.read("account", settings.servers.account);
    servers.read("password", settings.servers.password);
    return settings;
}
