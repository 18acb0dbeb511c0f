#include "game/basic/ui/GenerlDialog.h"

#include "engine/core/Log.h"

// Not built yet: the box itself; its texts go to the log
void GenerlDialog::show(const std::string& title, const std::string& text, bool) {
    engine::log("[warn]GenerlDialog::show %s: %s", title.c_str(), text.c_str());
}

void GenerlDialog::hide() {}
