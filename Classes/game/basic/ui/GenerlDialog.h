#pragma once

#include <string>

// The shared message box.
class GenerlDialog {
public:
    static void show(const std::string& title, const std::string& text, bool withClose);
    static void hide();
};
