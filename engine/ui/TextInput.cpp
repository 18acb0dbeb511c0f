/*
 * Passes what the host types to the one TypedText that holds the keyboard, and drops it when there
 * is none.
 */
#include "engine/ui/TextInput.h"

#include "engine/ui/TypedText.h"

namespace engine {

TextInput& TextInput::get() {
    // Never deleted, so texts destroyed at the end of the program can still reach it.
    static TextInput& input = *new TextInput;
    return input;
}

void TextInput::type(const std::string& text) {
    if (receiver) receiver->insert(text);
}
void TextInput::backspace() {
    if (receiver) receiver->erase();
}
void TextInput::enter() {
    if (receiver) receiver->enter();
}

}  // namespace engine
