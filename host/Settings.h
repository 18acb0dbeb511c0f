#pragma once

#include <optional>
#include <string>

#include "engine/core/Geometry.h"

// What a phone and its channel would tell the game: host/settings.json. What is missing there keeps the
// values below.
struct Settings {
    std::string resourceKey;  // of enciphered resource files

    struct {
        int id = 0;
        int operatorId = 999;  // no accounts of its own, no payment limits
        std::string openId, session, pushToken;
    } channel;

    struct {
        std::string id, version;
        engine::Size screen = {1280, 720};
    } device;

    struct {
        std::string login;              // host:port
        std::string fallbackLogin;      // a host; the port is always the same
        std::string account, password;  // to register
    } servers;

    static Settings read(const std::string& file);
};
