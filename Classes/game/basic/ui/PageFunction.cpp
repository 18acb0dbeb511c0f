#include "game/basic/ui/PageFunction.h"

#include <string>

#include "engine/core/Log.h"
#include "game/app/Singleton.h"
#include "game/basic/BattleMessages.h"
#include "game/basic/MessageManager.h"

PageFunction::PageFunction() {
    Singleton<MessageManager>::Get()->regisiterMessageHandler(MSG_PAGE, this);
}

PageFunction::~PageFunction() {
    Singleton<MessageManager>::Get()->removeMessageHandler(this);
}

bool PageFunction::checkMassage(ePageType page) const {
    return page >= 1 && page <= PAGE_SYNC;
}

bool PageFunction::gotoFunction(ePageType page) {
    if (!checkMassage(page)) return false;
    Singleton<MessageManager>::Get()->sendMessage(MSG_PAGE, std::to_string(page));
    return true;
}

void PageFunction::onReceiveMassage(GameMessage* message) {
    const auto* request = dynamic_cast<MessagePage*>(message);
    if (!request) return;
    const ePageType page = request->getPageType();
    engine::log("[trace]PageFunction::onReceiveMassage,massageType=[%d]", page);
    if (page == mCurrentPage) return;
    // Not built yet: the pages and dialogs themselves
    if (page == PAGE_SELECT_WORLD || page == PAGE_SELECT_LEVEL || page == PAGE_GAME || page == PAGE_PVP) {
        mCurrentPage = page;
    }
    Singleton<MessageManager>::Get()->sendMessage(MSG_OPEN_UI, std::to_string(page));
}
