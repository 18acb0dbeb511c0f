/*
 * Sends the requests of the activities and works on their answers. Each send method fills one
 * message of C2ServerMsg, and DoRsp sorts what comes back by the part that is present. Sign-in and
 * mail answers go on to ActControl, while open kinds, recharge stages, rewards and the newcomers'
 * pack are handled here. Rewards are granted only when an answer reports success; a refusal is
 * told to the player and followed by a request for the current state.
 */
#include "game/act/ActProxy.h"

#include "engine/core/Log.h"
#include "game/act/ActControl.h"
#include "game/act/ActPanel.h"
#include "game/app/shortcuts.h"
#include "game/basic/postMessage.h"
#include "game/basic/ui/ePageType.h"
#include "game/net/sendRequest.h"
#include "game/net/toCount.h"
#include "game/table/TableManager.h"
#include "game/ui/dialogs/GiftAwardDialog.h"
#include "game/user/UserObj.h"
#include "game/user/changeDiamonds.h"

using engine::log;
using pelko::C2ServerMsg;

namespace {

ActControl& control() {
    return *Singleton<ActControl>::Get();
}

void grant(int giftId) {
    player().receveGift(giftId);
    GiftAwardDialog::showDialogByGiftId(giftId);
}

}  // namespace

ActProxy::ActProxy() {
    // From here on answers reach DoRsp through the NetManager, which is given this very object.
    Singleton<NetManager>::Get()->listen(*this);
}

// ---- Requests

void ActProxy::sendQueryActLogin() {
    sendRequest(pelko::CMD_SEVENDAYSIGNLIST, &C2ServerMsg::mutable_sevendaysignlist_req, [](auto&) {});
}

void ActProxy::sendGetActLogin() {
    if (!Singleton<NetManager>::Get()->askOnce(pelko::CMD_SEVENDAYSIGN)) return;
    sendRequest(pelko::CMD_SEVENDAYSIGN, &C2ServerMsg::mutable_sevendaysign_req, [](auto&) {});
}

void ActProxy::sendGetOpenActivity() {
    sendRequest(pelko::CMD_GETOPENACTIVITY, &C2ServerMsg::mutable_getopenactivity_req, [](auto&) {});
    // Runs right after sending, without waiting for the answer, so it works with the data at hand.
    control().doRechargeCheck();
}

void ActProxy::sendGetActivityData() {
    sendRequest(pelko::CMD_GETACTIVITYDATA, &C2ServerMsg::mutable_getactivitydata_req, [](auto&) {});
}

void ActProxy::sendReceiveActivityReward(int type) {
    // The type is part of the key, so the kinds are asked for separately.
    if (!Singleton<NetManager>::Get()->askOnce(pelko::CMD_RECEIVEACTIVITYREWARD, type)) return;
    // Any type other than the first two is treated as ACT_RECHARGE, so callers have to pass one of
    // these three kinds.
    const int id = type == ACT_FIRST_CHARGE   ? control().getFirstId()
                   : type == ACT_DAILY_CHARGE ? control().getDailyId()
                                              : control().getRechargeId();
    const RechargeData* const row = tables().getRechargeData(id);
    sendRequest(pelko::CMD_RECEIVEACTIVITYREWARD, &C2ServerMsg::mutable_receiveactivityreward_req,
                [&](auto& request) {
                    request.set_type(static_cast<uint32_t>(type));
                    request.set_id(static_cast<uint32_t>(id));
                    // With no table row for the id, stage 1 is sent.
                    request.set_stage(row ? static_cast<uint32_t>(row->getStageId()) : 1);
                });
}

void ActProxy::sendBuyActNewerGift(int id) {
    if (!Singleton<NetManager>::Get()->askOnce(pelko::CMD_BUYNEWBIEGIFT)) return;
    sendRequest(pelko::CMD_BUYNEWBIEGIFT, &C2ServerMsg::mutable_buynewbiegift_req,
                [&](auto& request) { request.set_id(static_cast<uint32_t>(id)); });
}

void ActProxy::sendGetMail(int mailNo) {
    sendRequest(pelko::CMD_GETMAIL, &C2ServerMsg::mutable_getmail_req,
                [&](auto& request) { request.set_getnum(static_cast<uint32_t>(mailNo)); });
}

bool ActProxy::sendDelMail(const std::vector<int>& ids) {
    // The result tells the caller whether this request went out. On false ActMail leaves its
    // earlier claim untouched, because the next answer belongs to that one.
    if (!Singleton<NetManager>::Get()->askOnce(pelko::CMD_DELMAIL)) return false;
    constexpr bool behindSpinner = true;
    sendRequest(
        pelko::CMD_DELMAIL, &C2ServerMsg::mutable_delmail_req,
        [&](auto& request) {
            for (const int id : ids) request.add_id(static_cast<uint32_t>(id));
        },
        behindSpinner);
    return true;
}

// ---- Answers

void ActProxy::DoRsp(NetPack& pack) {
    const pelko::S2ClientMsg& reply = pack.getS2CMsg();
    // The first part found decides and the rest of the chain is skipped; a pack with none of these
    // parts is ignored.
    if (reply.has_sevendaysignlist_resp()) {
        log("[trace]ActProxy has_sevendaysignlist_resp");
        // Stored before ActControl is told, because the pages read the list from here through
        // getSevenDaySiginList.
        mSevenDaySignList = reply.sevendaysignlist_resp();
        control().doRueryActLogin();
    } else if (reply.has_sevendaysign_resp()) {
        log("[trace]ActProxy has_sevendaysign_resp");
        control().doGetActLogin(reply.sevendaysign_resp());
    } else if (reply.has_getopenactivity_resp()) {
        doOpenActivity(reply.getopenactivity_resp());
    } else if (reply.has_getactivitydata_resp()) {
        doActivityData(reply.getactivitydata_resp());
    } else if (reply.has_receiveactivityreward_resp()) {
        doActivityReward(reply.receiveactivityreward_resp());
    } else if (reply.has_buynewbiegift_resp()) {
        doBuyNewerGift(reply.buynewbiegift_resp());
    } else if (reply.has_getmail_resp()) {
        control().doGetMail(reply.getmail_resp());
    } else if (reply.has_delmail_resp()) {
        control().doDeleMail(reply.delmail_resp());
    } else if (reply.has_noticemail_req()) {
        // This one is a request from the server, not an answer to anything sent above.
        control().doNoticeMail();
    }
}

// A kind that this version of the game doesn't know has no page, so it stays out. Where a reward waits other
// answers have told.
void ActProxy::doOpenActivity(const pelko::CSGetOpenActivityResp& reply) {
    // The new set is gathered aside and replaces the old one in one go, so kinds that the reply no
    // longer names disappear.
    std::map<int, bool> open;
    const auto add = [&open](int type) { open[type] = control().checkActCanGetByType(type); };
    // Mail is open whatever the server lists.
    add(ACT_MAIL);
    // Taken back first, so the offer ends when the reply doesn't mention the pack.
    control().setIsNewerGiftOpened(false);
    for (const pelko::CSOpenActivityInfo& activity : reply.openactivityinfo()) {
        if (activity.type() == ACT_NEWER_PACKS) control().setIsNewerGiftOpened(true);
        // The pack itself is no tab: it only sets the flag that goes to its button below. Types
        // above it are left out altogether.
        if (activity.type() < ACT_NEWER_PACKS) add(static_cast<int>(activity.type()));
    }
    control().getActTypeEff() = open;
    // Sent after the loop, when the flag has its final value.
    postMessage(MSG_BTN_CONTROL, PAGE_NEWER_PACKS, control().getIsNewerGiftOpened());
}

void ActProxy::doActivityData(const pelko::CSGetActivityDataResp& reply) {
    control().setDailyCount(toCount(reply.daycount()));
    control().setRechargeCount(toCount(reply.rechargecount()));
    for (const pelko::CSActivityInfo& stage : reply.activityinfo()) {
        RechargeData* const row = tables().getRechargeData(static_cast<int>(stage.id()));
        // A stage that the table doesn't have is skipped, and the others are still taken over.
        if (!row) continue;
        row->setStageId(static_cast<int>(stage.stage()));
        row->setIsGet(static_cast<int>(stage.status()));
    }
    // Must follow the loop, so that the check finds both counts and the state of each listed stage
    // up to date.
    control().doRechargeCheck();
}

void ActProxy::doActivityReward(const pelko::CSReceiveActivityRewardResp& reply) {
    if (reply.ret() != 0) {
        GiftAwardDialog::tellRefusal();
        // Nothing is granted or marked; the stages are asked for again, so that the table gets the
        // server's view.
        return sendGetActivityData();
    }
    if (RechargeData* const row = tables().getRechargeData(static_cast<int>(reply.id()))) {
        // The row is marked before the kind's current stage is looked up below, so that the lookup
        // already sees this one as taken.
        row->setIsGet(STAGE_TAKEN);
        grant(row->getReward());
    }
    const int type = static_cast<int>(reply.type());
    control().getCurrRechargeData(type);
    // There may be no window by now. If there is one, it redraws only when this kind is on show,
    // and its tab is left where it is.
    if (ActPanel* const window = control().getActPanel()) window->updateUI(type);
}

void ActProxy::doBuyNewerGift(const pelko::CSBuyNewbieGiftResp& reply) {
    if (reply.ret() != 0) {
        GiftAwardDialog::tellRefusal();
        return sendGetOpenActivity();
    }
    if (const NewPlayGiftData* const pack = tables().getNewPlayGiftDataByType(1)) {
        // Declared before the grant and the charge and destroyed after both, so it spans the whole
        // purchase.
        const UserObj::OneSave save(player());
        grant(pack->giftId);
        // The price goes in as a negative change: a pack for 60 changes the diamonds by -60.
        changeDiamonds(-pack->price, "ActProxy::DoRsp");
    }
    // The pack is sold once, so the offer is withdrawn and its button told right away, without
    // asking the server for the open kinds.
    control().setIsNewerGiftOpened(false);
    postMessage(MSG_BTN_CONTROL, PAGE_NEWER_PACKS, 0);
}
