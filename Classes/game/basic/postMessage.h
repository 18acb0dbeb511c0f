#pragma once

#include <string>
#include <type_traits>

#include "game/app/Singleton.h"
#include "game/basic/MessageManager.h"

template <class Field>
std::string fieldToText(const Field& field) {
    if constexpr (std::is_convertible_v<Field, std::string>) {
        return field;
    } else {
        return std::to_string(field);
    }
}

// Posts a notice with these fields as its payload: numbers, enums or words, in the order in which its class
// reads them.
template <class... Fields>
void postMessage(eMessageType id, const Fields&... fields) {
    std::string payload;
    ((payload += fieldToText(fields) + ' '), ...);
    if (!payload.empty()) payload.pop_back();
    Singleton<MessageManager>::Get()->sendMessage(id, payload);
}
