/*
 * Passes chat lines from the server to ChattingControl and sends the player's own lines and his
 * questions about others. Both kinds of answer arrive in DoRsp, which goes by the message that is
 * present.
 */
#include "game/social/ChattingProxy.h"

#include "engine/core/Log.h"
#include "game/net/sendRequest.h"
#include "game/social/ChattingControl.h"
#include "game/ui/dialogs/showPlayerCard.h"

using namespace pelko;

ChattingProxy::ChattingProxy() {
    Singleton<NetManager>::Get()->listen(*this);
}

void ChattingProxy::DoRsp(NetPack& pack) {
    const S2ClientMsg& reply = pack.getS2CMsg();
    if (reply.has_pvpchat_resp()) {
        Singleton<ChattingControl>::Get()->addMessage(reply.pvpchat_resp());
    } else if (reply.has_queryplayerinfo_resp()) {
        // The answer may come after the chat was closed; then no card opens.
        const bool isInChat = Singleton<ChattingControl>::Get()->getChattingDialogPtr();  // still
        if (isInChat) showPlayerCard(reply.queryplayerinfo_resp());
    }
}

bool ChattingProxy::fault(const CSErrorMsg& error) {
    constexpr uint32_t notSaid = 10001;
    // Code 10001 only adds a line to the log; the result is true for each code.
    if (error.errcode() == notSaid) engine::log("[trace]ChattingProxy::fault !");
    return true;
}

void ChattingProxy::sendChattingRpst(int channel, const std::string& content, int id) {
    // The lambda holds content by reference, so it must run before this method returns.
    sendRequest(CMD_PVPCHAT, &C2ServerMsg::mutable_pvpchat_req, [&](auto& request) {
        request.set_channel(static_cast<uint32_t>(channel));
        request.set_content(content);
        request.set_id(static_cast<uint32_t>(id));
    });
}

void ChattingProxy::sendQueryPlayerInfoRpsr(int64_t uin) {
    sendRequest(CMD_QUERYPLAYERINFO, &C2ServerMsg::mutable_queryplayerinfo_req,
                [&](auto& request) { request.set_uin(static_cast<uint64_t>(uin)); });
}
