/*
 * Edits a UTF-8 text by whole characters and passes the keyboard from one text to the next.
 * TextInput's receiver is the only record of who has it; typed input changes the content through
 * setText, which keeps the limit, before textEvent tells of it.
 */
#include "engine/ui/TypedText.h"

#include <algorithm>
#include <utility>

#include "engine/ui/TextInput.h"

namespace engine {

namespace {

bool continues(char byte) {  // a character that began before
    return (byte & 0xC0) == 0x80;
}

int charactersIn(const std::string& text) {
    return static_cast<int>(text.size() - std::count_if(text.begin(), text.end(), continues));
}

std::string cut(const std::string& text, int characters) {
    size_t end = 0;
    for (; end < text.size(); ++end) {
        // Breaks at the first byte of the character after the limit, so none is split: "aéb" cut
        // to 2 keeps 3 bytes.
        if (!continues(text[end]) && characters-- == 0) break;
    }
    return text.substr(0, end);
}

}  // namespace

TypedText::~TypedText() {
    closeKeyboard();
}

void TypedText::setText(const std::string& text) {
    content = most > 0 ? cut(text, most) : text;
}

int TypedText::length() const {
    return charactersIn(content);
}

void TypedText::setLimit(int characters) {
    most = std::max(characters, 0);
    // A copy, as setText would otherwise read from the string it is assigning to.
    setText(std::string(content));
}

void TypedText::openKeyboard() {
    if (hasKeyboard()) return;
    TypedText* before = std::exchange(TextInput::get().receiver, this);
    // By now the receiver is the new text, so the old one no longer counts as having the keyboard.
    if (before) before->keyboardGone();
    textEvent(TextEvent::opened);
}

void TypedText::closeKeyboard() {
    if (!hasKeyboard()) return;
    TextInput::get().receiver = nullptr;
    keyboardGone();
}

bool TypedText::hasKeyboard() const {
    return TextInput::get().receiver == this;
}

void TypedText::insert(const std::string& typed) {
    const size_t before = content.size();
    setText(content + typed);
    // At the limit nothing is added, and no event is sent.
    if (content.size() > before) textEvent(TextEvent::inserted);
}

void TypedText::erase() {
    if (content.empty()) return;
    size_t end = content.size() - 1;
    while (end > 0 && continues(content[end])) --end;
    setText(content.substr(0, end));
    textEvent(TextEvent::deleted);
}

void TypedText::enter() {
    closeKeyboard();
    textEvent(TextEvent::closed);
}

}  // namespace engine
