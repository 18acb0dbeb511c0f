#pragma once

#include <sstream>
#include <string>
#include <type_traits>

#include "game/basic/eMessageType.h"

// A notice of the bus. Each class reads its fields from a payload text of blank-separated words; what the
// text lacks keeps its initial value.
class GameMessage {
public:
    virtual ~GameMessage() = default;
    virtual int getMessageType() const { return -1; }
    virtual void formatMessage(std::stringstream& payload) = 0;

protected:
    // A number that cannot be read becomes 0, and the fields after it are left alone.
    template <class... Fields>
    static void read([[maybe_unused]] std::stringstream& payload, Fields&... fields) {
        (readField(payload, fields), ...);
    }

private:
    template <class Field>
    static void readField(std::stringstream& payload, Field& field) {
        if constexpr (std::is_enum_v<Field>) {
            int number = field;
            payload >> number;
            field = static_cast<Field>(number);
        } else {
            payload >> field;
        }
    }
};

// What the classes of the catalogue derive from.
template <eMessageType id>
class MessageOf : public GameMessage {
public:
    static constexpr eMessageType type = id;
    int getMessageType() const override { return id; }
};

// A field of a message with its getter and setter, and the fields of the payload in the order in which they
// are read, which is not always that of their declaration.
#define MESSAGE_FIELD(type, name, start) \
public:                                  \
    virtual type get##name() const {     \
        return name;                     \
    }                                    \
    virtual void set##name(type value) { \
        name = value;                    \
    }                                    \
                                         \
protected:                               \
    type name = start
#define MESSAGE_PAYLOAD(...)                                  \
public:                                                       \
    void formatMessage(std::stringstream& payload) override { \
        read(payload __VA_OPT__(, ) __VA_ARGS__);             \
    }

class GameMessageFactory {
public:
    virtual ~GameMessageFactory() = default;
    virtual GameMessage* create(const std::string& payload) = 0;  // never null
};

template <class Message>
class MessageFactory : public GameMessageFactory {
public:
    GameMessage* create(const std::string& payload) override {
        auto* message = new Message;
        std::stringstream text(payload);
        message->formatMessage(text);
        return message;
    }
};
