#pragma once

#include <cstdint>
#include <string>
#include <type_traits>
#include <variant>
#include <vector>

using TextValue = std::variant<int64_t, double, std::string>;

std::string fillText(const std::string& text, const std::vector<TextValue>& values);

// Fills values into a text of the text table, of a layout or of any other file that an update can replace:
//   formatText(tables.getText(803), place)
// Only a directive that fits the next value is filled in; "%%" becomes "%", and all else is copied.
template <class... Values>
std::string formatText(const std::string& text, const Values&... values) {
    [[maybe_unused]] const auto value = []<class T>(const T& given) -> TextValue {
        if constexpr (std::is_floating_point_v<T>) {
            return static_cast<double>(given);
        } else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) {
            return static_cast<int64_t>(given);
        } else {
            return std::string(given);
        }
    };
    return fillText(text, {value(values)...});
}
