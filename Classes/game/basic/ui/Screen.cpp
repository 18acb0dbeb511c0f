/*
 * Looks up the screen table by key or page number.
 */
#include "game/basic/ui/Screen.h"

#include <algorithm>

namespace {

template <class Value>
const Screen* findBy(const Value& value, auto member) {
    // The span is only a view, so the pointer returned leads into the table itself.
    const auto screens = allScreens();
    const auto found = std::ranges::find(screens, value, member);
    return found == screens.end() ? nullptr : &*found;
}

}  // namespace

const Screen* findScreen(std::string_view key) {
    return findBy(key, &Screen::key);
}

const Screen* findScreen(ePageType page) {
    // Entries without a number share PAGE_NONE, so it identifies none.
    return page == PAGE_NONE ? nullptr : findBy(page, &Screen::page);
}
