#pragma once

#include <string>

namespace engine {

enum class TextEvent { opened, closed, inserted, deleted };  // 0 to 3

// A text that the player types into, once it has the keyboard. Only Return closes the keyboard with an event:
// a tap on "send" must still find the text. Leaving the stage and opening another text do it silently.
class TypedText {
public:
    virtual ~TypedText();

    const std::string& text() const { return content; }
    virtual void setText(const std::string& text);  // tells nobody
    int length() const;                             // in characters
    void setLimit(int characters);                  // 0: none
    int limit() const { return most; }

    void openKeyboard();
    void closeKeyboard();  // silently
    bool hasKeyboard() const;

protected:
    virtual void textEvent(TextEvent event) = 0;  // after the change
    virtual void keyboardGone() {}                // silently or not

private:
    friend class TextInput;
    void insert(const std::string& typed);
    void erase();
    void enter();

    std::string content;
    int most = 0;
};

}  // namespace engine
