#include "game/login/LoginProxy.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/stage/Scheduler.h"
#include "engine/stage/Stage.h"
#include "game/act/ActControl.h"
#include "game/act/PowerGiftControl.h"
#include "game/app/ChannelApi.h"
#include "game/app/FormatText.h"
#include "game/app/GamePrecedure.h"
#include "game/app/shortcuts.h"
#include "game/basic/postMessage.h"
#include "game/basic/ui/GenerlDialog.h"
#include "game/basic/ui/PageFunction.h"
#include "game/battle/BattleControl.h"
#include "game/login/resolveHost.h"
#include "game/meta/AchieveControl.h"
#include "game/meta/DayTaskControl.h"
#include "game/net/sendRequest.h"
#include "game/pvp/PvpControl.h"
#include "game/pvp/PvpRoomControl.h"
#include "game/pvp/RankingControl.h"
#include "game/pvp/WinnerControl.h"
#include "game/social/FriendControl.h"
#include "game/user/MailData.h"
#include "game/user/SyncControl.h"
#include "game/user/UserObj.h"

using engine::log;
using engine::Scheduler;
using pelko::C2ServerMsg;

namespace {

constexpr const char *directoryTimer = "scheduleLoginServer", *fallbackTimer = "scheduleLoginServerDefault",
                     *heartBeatTimer = "updateHearBeat", *returnTimer = "comeBack";
constexpr int retries = 3;  // after the first run of either login timer
constexpr float heartBeatSeconds = 7;
constexpr int heartBeatBudget = 6, budgetOfReentry = 3;
constexpr int longestRoundTrip = 255555;  // ms

constexpr int textLoginFirst = 801, textRefused = 802, textQueued = 803, textLost = 804;

NetManager& net() {
    return *Singleton<NetManager>::Get();
}

// The player's number, which is kept 32 bits wide here.
uint32_t uin() {
    return static_cast<uint32_t>(player().getUin());
}

const ChannelApi& channel() {
    return *Singleton<ChannelApi>::Get();
}

bool hasLine() {  // or soon
    return net().IsConnect() || net().IsConnecting();
}

bool isInMatch() {
    return battle().getIsPvp();
}

// 0 when there is none, or none that a port can be.
unsigned short readPort(const std::string& text) {
    const long long port = strtoll(text.c_str(), nullptr, 10);
    return port > 0 && port <= UINT16_MAX ? static_cast<unsigned short>(port) : 0;
}

}  // namespace

LoginProxy::LoginProxy() {
    net().listen(*this);
}

bool LoginProxy::checkLogin(bool prompt) {
    const uint32_t ahead = player().getWaitNum();
    if (mHeartBeatStarted && ahead == 0 && !isQueued()) return true;
    if (mHeartBeatStarted || (prompt && isQueued())) {
        GenerlDialog::tell(formatText(text(textQueued), ahead));
    } else if (prompt) {
        GenerlDialog::tell(text(textLoginFirst));
        postMessage(MSG_CHANNEL_LOGIN, 1);
    }
    return false;
}

bool LoginProxy::isQueued() const {
    return mIsQueued && net().IsConnect();
}

// Not after a refusal: in the lobby its box would lead to the next one for ever.
void LoginProxy::tryAgain() {
    const bool isOnTheWay = hasLine() || Scheduler::get().hasTimer(this, directoryTimer) ||
                            Scheduler::get().hasTimer(this, fallbackTimer);
    if (mHeartBeatStarted || isOnTheWay || mIsRefused || isInMatch()) return;
    if (Singleton<SyncControl>::Get()->checkSyncSaveDataOver()) sendGetServerRqst(false);
}

// ---- The way in

void LoginProxy::sendGetServerRqst(bool wait) {
    // To the server, all whom the channel hasn't logged in would be one player.
    if (player().getOpenID().empty() && channel().getSession().empty()) return;

    // One tap may start it twice, and the second start would drop the line that the first one has made.
    constexpr double tooSoon = 3;
    const double now = engine::Clock::now();
    if (hasLine() && !mIsRefused && std::abs(now - mStarted) < tooSoon) return;
    mStarted = now;
    mIsRefused = false;

    player().setWaitNum(0);  // that one was in the last connection's queue
    log("[trace]LoginProxy::sendGetServerRqst 1");
    if (!mAddressTried && !player().getGameServerDir().empty()) {
        log("[trace]LoginProxy::sendGetServerRqst 2 dir is %s", player().getGameServerDir().c_str());
        mAddressTried = true;
        return sendEnterServerRqst();
    }

    log("[trace]LoginProxy::sendGetServerRqst 3");
    // Who keeps tapping waits no longer than others.
    if (!Scheduler::get().hasTimer(this, directoryTimer)) {
        const auto interval = static_cast<float>(net().getConnectingEvent()->getMaxWaitingTime());
        Scheduler::get().every(
            this, directoryTimer, interval, [this](float) { scheduleLoginServer(); }, retries);
    }
    InitNetConnection(channel().getDirURL());
    const bool isPlaying = Singleton<SyncControl>::Get()->checkSyncSaveDataOver();
    sendRequest(
        pelko::CMD_GETSERVER, &C2ServerMsg::mutable_getserver_req,
        [](auto& request) {
            request.set_openid(player().getOpenID());
            request.set_gameservername(player().getGameServerName());
            request.set_lastts(static_cast<uint32_t>(player().getLastServerTime()));
            request.set_uin(channel().isOnlineSdk() ? uin() : 0);
            request.set_version(channel().getVersion());
        },
        wait && isPlaying);
}

// The directory has been silent for as long as one waits. In the end the login server of the player's record
// gets its try, and after it the fallback host.
void LoginProxy::scheduleLoginServer() {
    constexpr int mostRetries = 2;
    if (mRetryLoginServer != mostRetries) {
        ++mRetryLoginServer;
        return sendGetServerRqst(false);
    }
    mGameServerName = player().getGameServerName();
    log("[trace]LoginProxy::scheduleLoginServer1 %s", mGameServerName.c_str());
    sendLoginRqst("");
    Scheduler::get().cancel(this, directoryTimer);
    const auto interval = static_cast<float>(net().getConnectingEvent()->getMaxWaitingTime());
    Scheduler::get().every(
        this, fallbackTimer, interval, [this](float) { scheduleLoginServerDefault(); }, retries);
}

// The name is looked up elsewhere, which can take seconds. By then an answer, or the player, may have led on.
void LoginProxy::scheduleLoginServerDefault() {
    resolveHost(mSetup.fallbackHost, [this, step = mConnects](const std::string& address) {
        if (step == mConnects) sendLoginRqst(address);
    });
}

void LoginProxy::InitNetConnection(const std::string& address) {
    log("[trace]LoginProxy::InitNetConnection addrs is %s", address.c_str());
    ++mConnects;
    mIsQueued = false;
    net().DisConnect();
    const size_t colon = address.find(':');
    const bool isWhole = colon != std::string::npos;
    const unsigned short port = isWhole ? readPort(address.substr(colon + 1)) : 0;
    if (port == 0) log("Assert failed: %s", "port must be a value");
    net().InitNetConnection(isWhole ? address.substr(0, colon) : channel().getDirURL(), port);
}

void LoginProxy::sendLoginRqst(const std::string& host) {
    constexpr const char* port = ":8083";
    InitNetConnection(host.empty() ? player().getLoginServerDir() : host + port);
    sendRequest(pelko::CMD_LOGIN, &C2ServerMsg::mutable_login_req, [this](auto& request) {
        request.set_openid(player().getOpenID());
        request.set_channelid(static_cast<uint32_t>(channel().getChannelId()));
        request.set_token(channel().getSession());
        request.set_secretkey(channel().getXGPushToken());
        request.set_gameservername(mGameServerName);
    });
    log("[trace]LoginProxy::sendLoginRqst Uin : %u, OpenID : %s, ChannelID : %d", uin(),
        player().getOpenID().c_str(), channel().getChannelId());
}

void LoginProxy::sendEnterServerRqst() {
    InitNetConnection(mGameServer.empty() ? player().getGameServerDir() : mGameServer);
    // Only somebody who has played before waits for it, and no level is interrupted.
    const bool isInLevel = Singleton<GamePrecedure>::Get()->getEnterGame() && !isInMatch();
    const bool wait =
        Singleton<SyncControl>::Get()->checkSyncSaveDataOver() && mHeartBeatStarted && !isInLevel;
    sendRequest(
        pelko::CMD_ENTERSERVER, &C2ServerMsg::mutable_enterserver_req,
        [this](auto& request) {
            request.set_uin(uin());
            request.set_openid(player().getOpenID());
            request.set_retry(mHeartBeatStarted ? 1 : 0);
            request.set_imei(channel().getImei());
            request.set_version(channel().getVersion());
        },
        wait);
}

void LoginProxy::sendDirectEnterRqst() {
    sendRequest(pelko::CMD_DIRECTENTER, &C2ServerMsg::mutable_directenter_req,
                [](auto& request) { request.set_uin(uin()); });
}

void LoginProxy::sendRegisterRqst() {
    sendRequest(pelko::CMD_REG, &C2ServerMsg::mutable_reg_req, [this](auto& request) {
        request.set_account(mSetup.account);
        request.set_pwd(mSetup.password);
    });
}

// ---- What the servers answer

// The message that is there decides, never the command.
void LoginProxy::DoRsp(NetPack& pack) {
    const pelko::S2ClientMsg& reply = pack.getS2CMsg();
    if (reply.has_reg_resp()) {
        log("[trace]LoginProxy::DoRsp register success!uin:%llu!",
            static_cast<unsigned long long>(reply.reg_resp().uin()));
    } else if (reply.has_login_resp()) {
        onLogin(reply.login_resp());
    } else if (reply.has_enterserver_resp()) {
        onEntry(reply.enterserver_resp());
    } else if (reply.has_canenter_req()) {
        sendDirectEnterRqst();
    } else if (reply.has_directenter_resp()) {
        player().setWaitNum(0);
        if (reply.directenter_resp().ret() != 0) loginSuccess();
    } else if (reply.has_queue_req()) {
        player().setWaitNum(reply.queue_req().remain_num());
    } else if (reply.has_getserver_resp()) {
        onServer(reply.getserver_resp());
    } else if (reply.has_heartbeat_resp()) {
        onHeartBeat(reply.heartbeat_resp());
    }
}

bool LoginProxy::fault(const pelko::CSErrorMsg& error) {
    constexpr uint32_t accountExists = 10001;
    if (error.errcode() == accountExists) {
        log("[trace]LoginProxy::fault register account error!account exist!");
    }
    if (mHeartBeatStarted && !mIsQueued) return true;
    mIsRefused = true;
    giveUp(textLost);
    return !isInMatch();  // there he has a box already, which leads out
}

void LoginProxy::onServer(const pelko::CSGetServerResp& reply) {
    setServerState(SERVER_DIRECTORY);
    Scheduler::get().cancel(this, directoryTimer);
    mRetryLoginServer = 0;
    mGameServerName = reply.gameservername();
    player().setLoginServerDir(reply.loginserver());
    log("[trace]LoginProxy  DoRsp loginServerDir is %s", reply.loginserver().c_str());
    sendLoginRqst("");
}

void LoginProxy::onLogin(const pelko::CSLoginResp& reply) {
    setServerState(SERVER_LOGIN);
    Scheduler::get().cancel(this, directoryTimer);
    Scheduler::get().cancel(this, fallbackTimer);
    player().setUin(static_cast<uint32_t>(reply.uin()));
    mGameServer = reply.gameserveraddr();
    player().setGameServerDir(mGameServer);
    log("[trace]LoginProxy::DoRsp game server is %s", mGameServer.c_str());
    sendEnterServerRqst();
}

void LoginProxy::onEntry(const pelko::CSEnterServerResp& reply) {
    constexpr uint32_t full = 1;
    if (reply.has_gameservername()) player().setGameServerId(reply.gameservername());
    if (reply.has_forceexit()) {
        mIsRefused = true;
        giveUp(textRefused);
        if (!isInMatch()) GenerlDialog::tell(text(textRefused));
        log("[trace]LoginProxy has_forceexit == true");
    } else if (reply.overload() == full) {
        mIsQueued = true;
        player().setWaitNum(reply.wait_num());
        log("[trace]LoginProxy enterRsp.overload() == 1");
    } else {
        loginSuccess();
    }
}

void LoginProxy::loginSuccess() {
    log("[trace]LoginProxy::loginSuccess");
    player().setWaitNum(0);
    setServerState(SERVER_GAME);
    mAddressTried = mIsRefused = mIsQueued = false;
    if (!mHeartBeatStarted) startHeartBeat();
    mConnTimes = heartBeatBudget;
    mSendStart = 0;
    mLoginSuccess = true;
    postMessage(MSG_RQST_RESULT, pelko::CMD_ENTERSERVER, 0);
    postMessage(MSG_GET_SAVE_DATA, 1);
    // Else the save record comes first, and its answer leads on. After a late login nobody else asks for it.
    SyncControl& sync = *Singleton<SyncControl>::Get();
    if (player().checkNoSavaData() || !sync.checkSyncSaveDataOver()) return;
    if (player().isNew()) return sync.sendSyncSaveDataRqst();
    sendOtherRqst();
}

void LoginProxy::sendOtherRqst() {
    log("[trace]LoginProxy::sendOtherRqst");
    SyncControl& sync = *Singleton<SyncControl>::Get();
    sync.sendSyncCheckPointRqst();
    sync.sendSyncUsePropRqst();
    sync.sendSyncPlayerInfoRqst();
    sync.sendSyncDiamond();
    mOtherRqstSent = true;
    Singleton<RankingControl>::Get()->getProxy()->sendRankInfoReg();
    ActControl& activities = *Singleton<ActControl>::Get();
    activities.getActProxy()->sendGetOpenActivity();
    activities.sendGetMail(static_cast<int>(Singleton<MailData>::Get()->getMailNo()));
    if (sync.checkSyncSaveDataOver()) {  // at the start, the notice board in the hub asks for these
        Singleton<AchieveControl>::Get()->sendQueryAchievementStatus();
        Singleton<FriendControl>::Get()->getProxy()->sendAllListRequest();
        Singleton<WinnerControl>::Get()->sendWinnerValueRqst();
    }
    sendTodayRqst();
}

void LoginProxy::sendTodayRqst() {
    if (!mOtherRqstSent || !net().IsConnect()) return;
    Singleton<DayTaskControl>::Get()->getProxy()->sendMissionListReq();
    Singleton<PowerGiftControl>::Get()->sendGetPowerActivityDataRqst();
    ActProxy& activities = *Singleton<ActControl>::Get()->getActProxy();
    activities.sendQueryActLogin();
    activities.sendGetActivityData();
}

// ---- Inside

void LoginProxy::startHeartBeat() {
    mHeartBeatStarted = true;
    Scheduler::get().every(this, heartBeatTimer, heartBeatSeconds, [this](float) { updateHearBeat(); });
}

void LoginProxy::sendHeartBeat() {
    sendRequest(pelko::CMD_HEARTBEAT, &C2ServerMsg::mutable_heartbeat_req, [](auto&) {});
    mSendStart = engine::Clock::milliseconds();
    mIsAccepted = false;
}

void LoginProxy::updateHearBeat() {
    if (mConnTimes <= 0) return giveUp(textLost);
    const bool isMissed = mSendStart != 0 && !mIsAccepted;
    if (isMissed) {
        --mConnTimes;
        if (!net().IsConnect() || mConnTimes <= budgetOfReentry) enterAgain();
    } else if (!mOtherRqstSent && Singleton<SyncControl>::Get()->checkSyncSaveDataOver()) {
        Singleton<SyncControl>::Get()->sendSyncSaveDataRqst();  // all else waits for the answer
    }
    sendHeartBeat();
}

void LoginProxy::giveUp(int reason) {
    mHeartBeatStarted = false;
    Scheduler::get().cancel(this, heartBeatTimer);
    Scheduler::get().cancel(this, returnTimer);
    net().DisConnect();  // while a silent line stands, no way back in begins
    if (!isInMatch()) {
        Singleton<PvpControl>::Get()->failSearch();
        return Singleton<PvpRoomControl>::Get()->leaveRoom();
    }
    const auto leave = [](engine::Widget*) {
        GenerlDialog::hide();
        Singleton<PageFunction>::Get()->gotoFunction(PAGE_SELECT_WORLD);
    };
    GenerlDialog::tell(text(reason), leave);
}

void LoginProxy::enterAgain() {
    if (mIsRefused) return;
    sendEnterServerRqst();
    Singleton<PvpControl>::Get()->comeBack();
    --mConnTimes;
}

// One beat without an answer is enough now. It has its time: on a good line no spinner may turn. But what has
// come while he was away says nothing of the line, so it is read first.
void LoginProxy::comeBack(double away) {
    constexpr float readingSeconds = 0.5f;
    constexpr double moment = 1;            // a program that was merely held up hasn't been left
    if (away > moment) mIsRefused = false;  // that may be long ago: he begins anew
    if (!mHeartBeatStarted) return tryAgain();
    startHeartBeat();
    const auto checkLine = [this](float) {
        if (!hasLine()) enterAgain();
        mConnTimes = std::min(mConnTimes, budgetOfReentry + 1);
        sendHeartBeat();
    };
    Scheduler::get().every(this, returnTimer, readingSeconds, checkLine, 0);
}

void LoginProxy::onHeartBeat(const pelko::CSHeartBeatResp& reply) {
    constexpr int plausible = 333;
    mCurrSignalMs = static_cast<int32_t>(engine::Clock::milliseconds() - mSendStart);
    if (mCurrSignalMs <= 0 || mCurrSignalMs > longestRoundTrip) {
        mCurrSignalMs = engine::Random::nextInSequence() % plausible;
    }
    mSendStart = 0;
    mConnTimes = heartBeatBudget;
    currSignalNum();
    Singleton<PvpControl>::Get()->doHeartbeat();
    if (reply.has_ts()) setNow(reply.ts());
}

// Nobody tells when the server's day begins; whatever its time zone, that is at a half hour. Its first word
// on the time may lead over one as well: what went by the device's clock until then is asked anew.
void LoginProxy::setNow(uint64_t serverTime) {
    constexpr uint64_t halfHour = 1800;
    const uint64_t before = player().getNowTime();
    mServerTime = serverTime;
    if (serverTime / halfHour != before / halfHour) sendTodayRqst();
}

void LoginProxy::currSignalNum() {
    int signal = 3;
    for (const int limit : {400, 800, 1300}) {
        if (mCurrSignalMs >= limit) --signal;
    }
    if (isInMatch()) postMessage(MSG_SIGNAL_CHANGE, signal != mCurrSignal ? "1" : "");
    mCurrSignal = signal;
}
