/*
 * Fetches the number of wins in a row and claims the reward for them. Both answers go into
 * WinnerControl first and are shown afterwards by showNews. A refused claim leads back to asking
 * for the value, which brings the state here in line with the server's.
 */
#include "game/pvp/WinnerProxy.h"

#include "engine/core/Log.h"
#include "game/basic/postMessage.h"
#include "game/basic/ui/ePageType.h"
#include "game/net/sendRequest.h"
#include "game/net/toCount.h"
#include "game/pvp/WinnerControl.h"
#include "game/ui/dialogs/GiftAwardDialog.h"
#include "game/ui/dialogs/WinnerDialog.h"
#include "game/user/UserObj.h"
#include "game/user/changeDiamonds.h"

using namespace pelko;

namespace {

WinnerControl& streak() {
    return *Singleton<WinnerControl>::Get();
}

// The message goes out even when the dialog is closed.
void showNews(bool claimedNow) {
    if (WinnerDialog* const dialog = streak().getWinnerDialogPtr()) dialog->updateUI(claimedNow);
    postMessage(MSG_ACHIEVE_TIP, PAGE_WINNER, 0);
}

}  // namespace

WinnerProxy::WinnerProxy() {
    Singleton<NetManager>::Get()->listen(*this);
}

void WinnerProxy::DoRsp(NetPack& pack) {
    const S2ClientMsg& reply = pack.getS2CMsg();
    if (reply.has_streakwinvalue_resp()) takeValue(reply.streakwinvalue_resp());
    if (reply.has_streakwinget_resp()) takeReward(reply.streakwinget_resp());
}

bool WinnerProxy::fault(const CSErrorMsg& error) {
    constexpr uint32_t noReward = 10001;
    // The code only decides whether a line is logged; the result is true for all of them.
    if (error.errcode() == noReward) engine::log("[trace]WinnerProxy::fault !");
    return true;
}

void WinnerProxy::sendWinnerValueRqst() {
    sendRequest(CMD_STREAKWINVALUE, &C2ServerMsg::mutable_streakwinvalue_req, [](auto& request) {
        request.set_uin(static_cast<uint32_t>(Singleton<UserObj>::Get()->getUin()));
    });
}

void WinnerProxy::sendGetRqst(int winnerCount) {
    // A claim that askOnce turns down is dropped without a word to the caller.
    if (!Singleton<NetManager>::Get()->askOnce(CMD_STREAKWINGET)) return;
    sendRequest(CMD_STREAKWINGET, &C2ServerMsg::mutable_streakwinget_req,
                [&](auto& request) { request.set_streakwinvalue(static_cast<uint32_t>(winnerCount)); });
}

void WinnerProxy::takeValue(const CSStreakWinValueResp& reply) {
    streak().setWinnerCount(toCount(reply.streakwinvalue()));
    streak().setGetWinnerCount(toCount(reply.getwinvalue()));
    // Either sign is enough: with ret 0 and getwinvalue 7 the reward counts as claimed, and
    // getCanGet says no.
    streak().setIsGet(reply.ret() != 0 || reply.getwinvalue() != 0);
    showNews(false);
}

void WinnerProxy::takeReward(const CSStreakWinGetResp& reply) {
    // Here 0 means that the claim was refused. No diamonds are added, and the answer to the new
    // request sets the count and isGet afresh.
    if (reply.ret() == 0) {
        GiftAwardDialog::tellRefusal();
        return sendWinnerValueRqst();
    }
    changeDiamonds(toCount(reply.diamondvalue()), "WinnerProxy::DoRsp");
    streak().setIsGet(true);
    // The reply isn't asked for the number of wins; it is the count held here when the answer
    // arrives.
    streak().setGetWinnerCount(streak().getWinnerCount());
    showNews(true);
}
