#pragma once

#include <jni.h>

#include <optional>
#include <string>
#include <vector>

#include "host/Settings.h"

// The app's Java side, which answers for the channel and hears when the opening video is over. Without a
// machine (null), or when it can't load the game's library, this class answers itself what the game can't do
// without: the login fails, and the game goes on offline.
class JavaSide {
public:
    JavaSide(JavaVM* machine, const Settings& settings);
    ~JavaSide();
    JavaSide(const JavaSide&) = delete;
    JavaSide& operator=(const JavaSide&) = delete;

    void answer();                 // once a frame, before its updates
    bool isRestartWanted() const;  // once the game has ended

private:
    bool start(JavaVM* machine);
    std::optional<std::string> standIn(const std::string& method);

    jclass activity = nullptr;  // null without a machine
    jmethodID answerWaiting = nullptr;
    Settings settings;

    // Of the stand-in.
    std::vector<void (*)(const Settings&)> answers;  // for the next frame
    bool restartWanted = false;
};
