#include "game/login/LoginProxy.h"

#include "game/app/Singleton.h"
#include "game/basic/MessageManager.h"
#include "game/basic/ui/GenerlDialog.h"
#include "game/table/TableManager.h"

// Not built yet: the way to the servers; the player never arrives
LoginProxy::LoginProxy() = default;
void LoginProxy::DoRsp(NetPack&) {}
bool LoginProxy::fault(const pelko::CSErrorMsg&) {
    return true;
}
void LoginProxy::sendGetServerRqst(bool) {}
void LoginProxy::sendOtherRqst() {}

bool LoginProxy::checkLogin(bool prompt) {
    if (prompt) {
        const TableManager& tables = *Singleton<TableManager>::Get();
        GenerlDialog::show(tables.getText(400), tables.getText(801), false);
        Singleton<MessageManager>::Get()->sendMessage(MSG_CHANNEL_LOGIN, "1");
    }
    return false;
}
