#pragma once

#include <jni.h>

#include "host/Settings.h"

// The app's Java side, which answers for the channel. Without a machine (null) it answers the login itself,
// with a failed one: the game then goes on offline.
class JavaSide {
public:
    JavaSide(JavaVM* machine, const Settings& settings);

    void answer();                 // once a frame, before its updates
    bool isRestartWanted() const;  // once the game has ended

private:
    jclass activity = nullptr;  // null without a machine
    jmethodID answerWaiting = nullptr;
    Settings settings;
    bool loginWaits = false;
};
