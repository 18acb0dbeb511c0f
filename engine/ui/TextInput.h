#pragma once

#include <string>

namespace engine {

class TypedText;

// The keyboard, as the host feeds it. Without a text that has opened it, nothing happens.
class TextInput {
public:
    static TextInput& get();
    bool isOpen() const { return receiver; }

    void type(const std::string& text);  // UTF-8
    void backspace();
    void enter();  // Return

private:
    friend class TypedText;
    TextInput() = default;
    TypedText* receiver = nullptr;
};

}  // namespace engine
