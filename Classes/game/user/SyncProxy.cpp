/*
 * Turns the open lists and the player's numbers into requests, and takes the server's answers
 * apart. Lists come from SyncControl and are cut to what a frame holds; DoRsp passes the confirmed
 * keys back to it, and it then sends what was left over. For the player's numbers, mTold remembers
 * what was last told, so that takeOverStock can add what changed before the answer came. The save
 * record is either adopted or merged, and the requests that had to wait for it follow. A fault
 * also ends that wait.
 */
#include "game/user/SyncProxy.h"

#include <google/protobuf/io/coded_stream.h>

#include <algorithm>
#include <cstdlib>

#include "SaveData.pb.h"
#include "engine/core/Log.h"
#include "game/act/ActControl.h"
#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/app/splitStr.h"
#include "game/basic/postMessage.h"
#include "game/login/LoginProxy.h"
#include "game/meta/EarlyPayments.h"
#include "game/net/sendRequest.h"
#include "game/net/toCount.h"
#include "game/user/SyncControl.h"
#include "game/user/UserObj.h"

using engine::log;
using pelko::C2ServerMsg;

namespace {

// That leaves 15 bytes for what surrounds the list.
constexpr size_t mostBytes = 65520;  // of a list in a frame, whose length word ends at 65535

SyncControl& control() {
    return *Singleton<SyncControl>::Get();
}

// Sends the list, in its order, as far as a frame holds it.
template <class Request>
void sendBatch(int command, Request* (C2ServerMsg::*inEnvelope)(), const Request& open) {
    sendRequest(command, inEnvelope, [&open](Request& request) {
        constexpr size_t tag = 1;
        size_t size = 0;
        for (const auto& entry : open.data()) {
            const auto length = static_cast<uint32_t>(entry.ByteSizeLong());
            // What an entry takes inside the list: one byte of tag, its length as a varint, and
            // its bytes. One of 100 bytes adds 102, one of 200 adds 203, as lengths from 128 on
            // need a second byte.
            size += tag + google::protobuf::io::CodedOutputStream::VarintSize32(length) + length;
            // Checked before the entry is copied, so the batch stays within the bound. The rest
            // remains in the caller's list and goes out once this part is confirmed.
            if (size > mostBytes) break;
            *request.add_data() = entry;
        }
    });
}

// Read wide, so that no number turns into another one that happens to be a key. No number: 0.
std::vector<int64_t> numbers(const std::string& list) {
    std::vector<int64_t> keys;
    // 4294967297 stays what it is; cut to 32 bits it would be 1 and could confirm the wrong entry.
    for (const std::string& piece : splitStr(list, ",")) keys.push_back(strtoll(piece.c_str(), nullptr, 10));
    return keys;
}

}  // namespace

SyncProxy::SyncProxy() {
    Singleton<NetManager>::Get()->listen(*this);
}

// ---- Requests

void SyncProxy::sendSyncPlayerInfoRqst() {
    const int connection = Singleton<LoginProxy>::Get()->getConnects();
    // Answers to requests of an earlier connection no longer come, so the count starts again with
    // a new one.
    const int before = connection == mTold.connection ? mTold.unanswered : 0;
    // Noted before the request leaves: takeOverStock measures later gains and losses against these
    // values.
    mTold = {player().getGoldCoin(), player().getPvpPower(), before + 1, connection};
    sendRequest(pelko::CMD_SYCPLAYERINFO, &C2ServerMsg::mutable_sycplayerinfo_req, [](auto& request) {
        request.set_diamond(static_cast<uint32_t>(player().getGoldCoin()));
        request.set_power(static_cast<uint32_t>(player().getPvePower()));
        request.set_energy(static_cast<uint32_t>(player().getPvpPower()));
        request.set_energyslot(static_cast<uint32_t>(player().getPvpPowerLimit()));
    });
}

void SyncProxy::sendChangeName(const std::string& name) {
    sendRequest(pelko::CMD_CHANGENAME, &C2ServerMsg::mutable_changename_req,
                [&](auto& request) { request.set_name(name); });
}

void SyncProxy::sendChangePlayerIcon(int icon) {
    sendRequest(pelko::CMD_CHANGEPLAYERICON, &C2ServerMsg::mutable_changeplayericon_req,
                [&](auto& request) { request.set_iconid(static_cast<uint32_t>(icon)); });
}

void SyncProxy::sendSyncSaveDataRqst() {
    // Only a new player has to wait for the record. While this is set, SyncControl holds back the
    // player's numbers; the answer or a fault clears it.
    player().setAwaitsRecord(player().isNew());
    sendRequest(pelko::CMD_GETPLAYERDATA, &C2ServerMsg::mutable_getplayerdata_req, [](auto&) {});
}

void SyncProxy::sendUploadSaveDataRqst(const std::string& record) {
    sendRequest(pelko::CMD_SYNCPLAYERDATA, &C2ServerMsg::mutable_syncplayerdata_req,
                [&](auto& request) { request.set_playerdata(record); });
}

// Uses the bound of sendBatch, so that SyncControl can tell from the list whether the last batch
// was cut short.
bool SyncProxy::fitsFrame(const google::protobuf::MessageLite& open) {
    return open.ByteSizeLong() <= mostBytes;
}

void SyncProxy::sendSyncUsePropRqst(const pelko::CSSycItemReq& open) {
    sendBatch(pelko::CMD_SYCITEM, &C2ServerMsg::mutable_sycitem_req, open);
}

void SyncProxy::sendSyncCheckPointRqst(const pelko::CSSycPointReq& open) {
    sendBatch(pelko::CMD_SYCPOINT, &C2ServerMsg::mutable_sycpoint_req, open);
}

void SyncProxy::sendSyncGetDiamondRecRqst(const pelko::CSSycRechargeReq& open) {
    sendBatch(pelko::CMD_SYCRECHARGE, &C2ServerMsg::mutable_sycrecharge_req, open);
}

void SyncProxy::sendSyncUseDiamondRqst(const pelko::CSSycConsumeDiamondDataReq& open) {
    sendBatch(pelko::CMD_CONSUMEDIAMONDDATA, &C2ServerMsg::mutable_consumediamonddata_req, open);
}

// ---- Answers

// The message that is there decides, never the command: the server sends some under either of two.
void SyncProxy::DoRsp(NetPack& pack) {
    const pelko::S2ClientMsg& reply = pack.getS2CMsg();
    if (reply.has_openbigstage_resp()) {
        log("[trace]SyncProxy::DoRsp openbigstage");
    } else if (reply.has_changename_resp()) {
        postMessage(MSG_CHANGE_NAME, reply.changename_resp().ret());
    } else if (reply.has_gmcmd_req()) {
        control().doGmCmdRsp(reply.gmcmd_req());
    } else if (reply.has_sycplayerinfo_resp()) {
        doSyncPlayerInfoRsp(reply.sycplayerinfo_resp());
    } else if (reply.has_sycrecharge_resp()) {
        const auto& taken = reply.sycrecharge_resp();
        // On any other result the entries stay open and go out again with the next request of
        // their kind. The same holds for the three lists below.
        if (taken.ret() == 0) control().clearDiamondGetData(splitStr(taken.idlist(), ","));
        Singleton<ActControl>::Get()->getActProxy()->sendGetActivityData();  // there may be a present for it
    } else if (reply.has_consumediamonddata_resp()) {
        const auto& taken = reply.consumediamonddata_resp();
        if (taken.ret() == 0) control().clearDiamondUseData(numbers(taken.idlist()));
    } else if (reply.has_sycpoint_resp()) {
        const auto& taken = reply.sycpoint_resp();
        if (taken.ret() == 0) control().clearSyncCheckPointRsp(numbers(taken.points()));
    } else if (reply.has_sycitem_resp()) {
        const auto& taken = reply.sycitem_resp();
        if (taken.ret() == 0) control().clearSyncUsePropRsp(numbers(taken.idlist()));
    } else if (reply.has_changeplayericon_resp()) {
        // Known, but nothing is left to do.
        return;
    } else if (reply.has_rechargecallback_resp()) {
        const auto& payment = reply.rechargecallback_resp();
        log("[trace]  product id = %u,   orderId = %s", payment.id(), payment.orderid().c_str());
        Singleton<EarlyPayments>::Get()->add(static_cast<int>(payment.id()), payment.orderid());
    } else if (reply.has_syncplayerdata_resp()) {
        log("[trace]SyncControl::doUploadSaveDataRsp %u", reply.syncplayerdata_resp().ret());
    } else if (reply.has_getplayerdata_resp()) {
        doSyncSavaDataRsp(reply.getplayerdata_resp());
    }
}

bool SyncProxy::fault(const pelko::CSErrorMsg& error) {
    log("[trace]SyncProxy::fault %u", error.errcode());
    // With the count at 0, the next answer is taken as it stands, without any difference added.
    mTold.unanswered = 0;  // it may have been the answer
    if (player().getAwaitsRecord()) goOnWithoutRecord();
    return true;
}

// A server that leaves something out doesn't know it: the player keeps his own.
void SyncProxy::doSyncPlayerInfoRsp(const pelko::CSSycPlayerInfoResp& reply) {
    // The server's number is stored one higher: 0 becomes 1.
    if (reply.has_energybuycount()) player().setEnergyBuyCount(toCount(reply.energybuycount()) + 1);
    player().setPlayerTitle(toCount(reply.playertitle()));
    if (reply.has_name()) player().setPlayerName(reply.name());
    if (reply.has_changenamecount()) player().setChangeNameCount(toCount(reply.changenamecount()));
    postMessage(MSG_CHANGE_NAME, 1);
    // Has to come before the messages below, since the first of them carries the new number of
    // diamonds.
    takeOverStock(reply);
    postMessage(MSG_MONEY_CHANGE, 1, 2, 0, 0, player().getGoldCoin());
    postMessage(MSG_MONEY_CHANGE);
    postMessage(MSG_ENERGY_CHANGE);
}

// The answer counts for the moment of its request: what was gained or spent since stays. Of several under way
// the last one counts.
void SyncProxy::takeOverStock(const pelko::CSSycPlayerInfoResp& reply) {
    int diamondsSince = 0, energySince = 0;
    if (mTold.unanswered > 0) {
        // With two requests under way, the first answer only lowers the count from 2 to 1. The
        // second is used, and it is the one that mTold's values belong to.
        if (--mTold.unanswered > 0) return;
        // If 100 were told and 70 are left, the difference is -30: an answer of 150 then gives
        // 120. An answer of 20 would give -10, which is raised to 0 below.
        diamondsSince = player().getGoldCoin() - mTold.diamonds;
        energySince = player().getPvpPower() - mTold.energy;
    }
    // After the count has been lowered, so that it stays right for later answers.
    if (player().isNew()) return;  // the copy that is to come has both as well
    player().setPvpPower(std::max(toCount(reply.energy()) + energySince, 0));
    if (reply.has_diamond()) {
        player().setGoldCoin(std::max(toCount(reply.diamond()) + diamondsSince, 0), true);
    }
}

void SyncProxy::doSyncSavaDataRsp(const pelko::CSGetPlayerDataResp& reply) {
    if (reply.ret() != 0) {
        log("[trace]SyncControl::doSyncSavaDataRsp resp.ret is 1");
        // No result is posted to the page here; its countdown still runs and brings up the
        // question.
        return goOnWithoutRecord();
    }
    // Without save data on the device the server's copy is taken whole. Otherwise the two are
    // merged, and the result is uploaded if the merge calls for it.
    if (player().checkNoSavaData()) {
        control().resetSyncSaveData(reply.playerdata());
    } else {
        pelko::UserData theirs;
        theirs.ParsePartialFromString(reply.playerdata());  // of an empty one nothing is taken
        control().compareSyncSaveData(theirs);
    }
    // Cleared only after the record is in place, and before the requests that follow: as long as
    // it is set, the player's numbers aren't sent.
    player().setAwaitsRecord(false);
    Singleton<LoginProxy>::Get()->sendOtherRqst();
    // The pages may stand already: the player didn't wait.
    postMessage(MSG_POWER_CHANGED);
    postMessage(MSG_REFRESH_STAR);
    postMessage(MSG_PROP_USER_DATA);
    postMessage(MSG_CHANGE_PLAYER_ICON, player().getPlayerIconID());
    // Posted last, as it makes the waiting page go on to the hub, where the data should already be
    // in place.
    postMessage(MSG_RQST_RESULT, pelko::CMD_GETPLAYERDATA, 0);
}

// A page that waits for the record offers to ask again. In the hub all goes on.
void SyncProxy::goOnWithoutRecord() {
    player().setAwaitsRecord(false);
    // While the page still waits, the other requests are held back: asking again may yet bring the
    // record, and they follow it then.
    if (control().checkSyncSaveDataOver()) Singleton<LoginProxy>::Get()->sendOtherRqst();
}
