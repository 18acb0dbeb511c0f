/*
 * Checks that reading settings takes over each value of the right kind and leaves the defaults for
 * what is missing, of a wrong type or unreadable.
 */
#include "host/Settings.h"

#include <gtest/gtest.h>

#include "TestFolder.h"

namespace {

TEST(SettingsTest, TakesWhatIsThereAndKeepsTheRest) {
    const TestFolder folder;
    const Settings settings = Settings::read(folder.write(
        "settings.json", R"({"resourceKey": "secret", "channel": {"id": 23, "operator": "none", "openId": 5},
                             "device": {"version": "1.2", "screen": {"width": 1920, "height": 1080.5}},
                             "servers": []})"));
    EXPECT_EQ(settings.resourceKey, "secret");
    EXPECT_EQ(settings.channel.id, 23);
    // The file has a text where a number belongs, and a number for openId, so both keep their
    // defaults.
    EXPECT_EQ(settings.channel.operatorId, Settings().channel.operatorId);
    EXPECT_EQ(settings.channel.openId, "");
    EXPECT_EQ(settings.device.version, "1.2");
    EXPECT_EQ(settings.device.screen, (engine::Size{1920, 1080.5f}));
    EXPECT_EQ(settings.servers.login, "");

    // Nothing, a broken object, a list and a bare number: none of them gives an object to read
    // from.
    for (const char* text : {"", "{", "[]", "7"}) {
        EXPECT_EQ(Settings::read(folder.write("settings.json", text)).channel.operatorId, 999) << text;
    }
}

}  // namespace
