/*
 * Fetches the hours of the free power or energy and claims the gift. Replies are written into the
 * PowerGiftControl singleton first; only then is an open PowerDialog redrawn and a message for
 * PAGE_POWER posted, so that whoever reads the control finds the new values. A refused claim leads
 * to a new query, which brings the control back in line with the server.
 */
#include "game/act/PowerGiftProxy.h"

#include "engine/core/Log.h"
#include "game/act/PowerGiftControl.h"
#include "game/basic/postMessage.h"
#include "game/basic/ui/ePageType.h"
#include "game/meta/eDayMission.h"
#include "game/net/sendRequest.h"
#include "game/net/toCount.h"
#include "game/table/TableManager.h"
#include "game/ui/dialogs/GiftAwardDialog.h"
#include "game/ui/dialogs/PowerDialog.h"
#include "game/user/UserObj.h"

using pelko::C2ServerMsg;

namespace {

enum eGift : uint32_t { GIFT_POWER = 1, GIFT_ENERGY = 2 };
constexpr int portion = 50;
constexpr int textEnjoy = 9007;
constexpr uint32_t errorTraced = 10001;

PowerGiftControl& control() {
    return *Singleton<PowerGiftControl>::Get();
}

}  // namespace

// PowerGiftControl holds this proxy as a member, so this runs before the body of that constructor.
// Nothing here may go through control() yet.
PowerGiftProxy::PowerGiftProxy() {
    Singleton<NetManager>::Get()->listen(*this);
}

void PowerGiftProxy::sendGetPowerActivityDataRqst() {
    sendRequest(pelko::CMD_GETPOWERENERGYACTIVITY, &C2ServerMsg::mutable_getpowerenergyactivitydata_req,
                [](auto&) {});
}

void PowerGiftProxy::sendReceivePowerEnergyRqst(int type) {
    if (!Singleton<NetManager>::Get()->askOnce(pelko::CMD_RECEIVEPOWERENERGY)) return;
    sendRequest(pelko::CMD_RECEIVEPOWERENERGY, &C2ServerMsg::mutable_receivepowerenergy_req,
                [type](auto& request) {
                    // PowerGiftControl passes its own ActID as the type, so a claim made there
                    // carries the same number in both fields.
                    request.set_id(static_cast<uint32_t>(control().getActID()));
                    request.set_type(static_cast<uint32_t>(type));
                });
}

void PowerGiftProxy::DoRsp(NetPack& pack) {
    const pelko::S2ClientMsg& reply = pack.getS2CMsg();
    if (reply.has_receivepowerenergy_resp()) {
        doReceive(reply.receivepowerenergy_resp());
    } else if (reply.has_getpowerenergyactivity_resp()) {
        doActivityData(reply.getpowerenergyactivity_resp());
    }
}

void PowerGiftProxy::doActivityData(const pelko::CSGetPowerEnergyActivityResp& reply) {
    control().setIsOpen(static_cast<int>(reply.isopen()));
    control().setActID(static_cast<int>(reply.id()));
    control().setIsGet(static_cast<int>(reply.status()));
    control().setActStartTime(toCount(reply.starttime()));
    control().setActEndTime(toCount(reply.endtime()));
    // Null unless the dialog is shown. It is redrawn after all five values are set, never between
    // them.
    if (PowerDialog* const dialog = control().getPowerDialogPtr()) dialog->onShow();
    postMessage(MSG_ACHIEVE_TIP, PAGE_POWER, reply.status());
    postMessage(MSG_BTN_CONTROL, PAGE_POWER, reply.isopen() != 0);
}

// A gift that this version of the game doesn't know counts as taken all the same.
void PowerGiftProxy::doReceive(const pelko::CSReceivePowerEnergyResp& reply) {
    // A refusal returns before the player, the mission or the control is touched.
    if (reply.ret() != 0) {
        GiftAwardDialog::tellRefusal();
        return sendGetPowerActivityDataRqst();
    }
    UserObj& player = *Singleton<UserObj>::Get();
    if (reply.type() == GIFT_POWER) player.addPvePower(portion, false);
    if (reply.type() == GIFT_ENERGY) player.addPvpPower(portion, false);
    postMessage(MSG_DAY_MISSION, MISSION_SNACK);
    // From here on the control offers no gift, until the next activity data sets the value again.
    control().setIsGet(0);
    if (PowerDialog* const dialog = control().getPowerDialogPtr()) {
        dialog->setIsGet(1);
        dialog->onShow();
        Window::showTextTip(Singleton<TableManager>::Get()->getText(textEnjoy));
    }
    // The same message that doActivityData posts with the server's status, here with 0 because the
    // gift has just been taken.
    postMessage(MSG_ACHIEVE_TIP, PAGE_POWER, 0);
}

bool PowerGiftProxy::fault(const pelko::CSErrorMsg& error) {
    if (error.errcode() == errorTraced) engine::log("[trace]PowerGiftProxy::fault !");
    return true;
}
