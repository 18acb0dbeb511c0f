/*
 * Sends requests and hands out answers, while Session works on the socket. SendPkg checks the
 * command against the current server, encodes the pack and queues the frame. RecvPkg cuts incoming
 * bytes into frames, updates what waits for an answer, and then lets DoOneCmd find the proxy in
 * mCmdListenerMap. askOnce and RecvPkg share mAsked: the first enters a request, the second
 * strikes it out once it is answered. A proxy has to be registered before its answers come; only a
 * message that comes unasked is kept for another try.
 */
#include "game/net/NetManager.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/core/ClassName.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/stage/Stage.h"
#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/basic/ui/GenerlDialog.h"
#include "game/basic/ui/PageFunction.h"
#include "game/login/LoginProxy.h"
#include "game/net/BaseProxy.h"
#include "game/net/CommandTable.h"
#include "game/net/NetPack.h"
#include "game/net/Session.h"
#include "game/table/TableManager.h"
#include "game/user/UserObj.h"

using namespace pelko;

namespace {

Session& session() {
    return *Singleton<Session>::Get();
}

std::string nameOf(const BaseProxy& proxy) {
    return engine::className(typeid(proxy));
}

void showError(int code) {
    if (const ErrorCode* error = Singleton<TableManager>::Get()->getErrorCodeByID(code)) {
        GenerlDialog::tell(error->text);
    } else {
        engine::log("[warning]NetManager::DoOneCmd,not find erroCode:%d", code);
    }
}

// Nobody has to ask for it, so it may come before the class that listens.
bool comesUnasked(int command) {
    return std::ranges::any_of(commandTable(), [command](const Command& row) {
        return row.id == command && row.proxy && !row.request;
    });
}

// All players of a match hear of a prop, but only the one who uses it has asked.
bool isForAnother(const S2ClientMsg& message) {
    return message.has_pvpuseitem_resp() &&
           static_cast<uint32_t>(message.pvpuseitem_resp().uin()) != player().getUin();
}

}  // namespace

int NetManager::RegCmdListener(int command, BaseProxy* proxy, bool overwrite) {
    if (!proxy) {
        engine::log("[error]NetManager::RegCmdListener, Fail to reg cmd target %d, pstProxy is null",
                    command);
        return -1;
    }
    // An existing entry stays as it is, so a proxy that comes again, as for a command with two
    // rows in the table, changes nothing and gets 0.
    const auto [entry, isNew] = mCmdListenerMap.try_emplace(command, proxy);
    if (isNew) {
        engine::log("[trace]reg cmd %d -> %s success", command, nameOf(*proxy).c_str());
    } else if (entry->second != proxy) {
        engine::log("[warning]cmd %d's function now is %s,tobe reg is %s", command,
                    nameOf(*entry->second).c_str(), nameOf(*proxy).c_str());
        if (!overwrite) return 0;
        entry->second = proxy;
        engine::log("[trace]update cmd %d -> %s", command, nameOf(*proxy).c_str());
    }
    return 0;
}

void NetManager::listen(BaseProxy& proxy) {
    for (const Command& command : commandTable()) {
        if (command.proxy && nameOf(proxy) == command.proxy) RegCmdListener(command.id, &proxy, false);
    }
}

void NetManager::delCmdListener(int command) {
    mCmdListenerMap.erase(command);
}

// Sending

void NetManager::GenRqstMsgHead(MsgHead& head, int command) {
    head.command = command;
}

void NetManager::SendPkg(NetPack& pack, bool, bool wait) {
    const int command = pack.getMsgHead().command;
    if (!checkCmd2Server(command)) return;

    // SerializeToArray isn't told how much room there is, so the buffer must have the size that
    // csByteSize counts for this very pack.
    Session::PacketData frame(pack.csByteSize());
    if (!pack.SerializeToArray(frame.data())) {
        engine::log("[error]fail to encode message %d!", command);
        return;
    }
    PageFunction& pages = *Singleton<PageFunction>::Get();
    // Only after the encoding has succeeded, or the player would wait for a request that never
    // left. The reset takes away the IsAccepted of the previous wait before the page opens.
    if (wait) {
        mConnectingEvent.resetEvent();
        mConnectingEvent.setCurrTaskId(command);
        pages.gotoFunction(PAGE_CONNECTING);
    }
    pages.showNoNetWorkTip(command);
    session().sendPacket(std::move(frame), command);
}

bool NetManager::checkCmd2Server(int command) {
    const auto state = Singleton<LoginProxy>::Get()->getServerState();
    // Integer division: 200 to 299 give 2 and pass in any state, while 300 gives 3 and has to face
    // the check below.
    const bool isForDirectory = command / 100 == 2;
    if (command == CMD_HEARTBEAT || isForDirectory) return true;

    const bool isLogin = command == CMD_LOGIN;
    // A login is refused only in SERVER_GAME, and everything else that gets here only in
    // SERVER_DIRECTORY.
    const auto refusedBy = isLogin ? LoginProxy::SERVER_GAME : LoginProxy::SERVER_DIRECTORY;
    if (state != refusedBy) return true;
    engine::log("[error]NetManager::checkCmd2Server curState:%d cmdid:%d-tarState:%d!", state, command,
                isLogin ? LoginProxy::SERVER_LOGIN : LoginProxy::SERVER_GAME);
    return false;
}

// A server that was silent for so long won't answer any more. But without an answer to the heartbeat the
// question may still be on its way.
bool NetManager::askOnce(int command, int thing) {
    constexpr double longestWait = 7;
    LoginProxy& login = *Singleton<LoginProxy>::Get();
    if (!login.checkLogin(true) || !checkConnect()) return false;
    const double now = engine::Clock::now();
    const bool isLineSilent = login.getSendStart() != 0;
    // With a send start of 0, an entry made at 100 still blocks at 107, since 7 isn't more than 7,
    // and is gone at 108. With any other send start it stays, whatever its age.
    std::erase_if(mAsked, [=](const Asked& asked) {
        return !isLineSilent && std::abs(now - asked.time) > longestWait;
    });
    const bool isAsked = std::ranges::any_of(mAsked, [command, thing](const Asked& asked) {
        return asked.command == command && asked.thing == thing;
    });
    if (!isAsked) mAsked.push_back({command, thing, now});
    return !isAsked;
}

// The connection

void NetManager::InitNetConnection(const std::string& host, unsigned short port) {
    session().connect(host, port);
}

void NetManager::DisConnect() {
    session().disconnect();
    mAsked.clear();  // what hasn't arrived by now never will
    Singleton<LoginProxy>::Get()->setServerState(LoginProxy::SERVER_NONE);
}

void NetManager::ReConnect() {
    session().reconnect();
}

bool NetManager::IsConnect() const {
    return session().getConnOk();
}

bool NetManager::checkConnect() const {
    Singleton<PageFunction>::Get()->showNoNetWorkTip(0);
    return IsConnect();
}

bool NetManager::IsConnecting() const {
    return session().isConnecting();
}

// Receiving

void NetManager::RecvPkg(const void* data, int length) {
    const char* in = static_cast<const char*>(data);
    const char* const end = in + length;
    NetPack pack;
    const MsgHead& head = pack.getMsgHead();
    constexpr double justNow = 3;
    while (in < end) {
        pack.Clear();
        // The pack gets all that is left and takes just the first frame from it. One that can't be
        // parsed ends the loop, so those behind it are dropped too.
        if (!pack.ParseFromArray(in, unsigned(end - in))) {
            engine::log("[fault]%s,parse S2ClientMsg fail! cmd=%d", "RecvPkg", head.command);
            return;
        }
        in += head.frameSize();
        // Before the frame is dealt with: that may begin to wait for another one.
        if (head.command == mConnectingEvent.getCurrTaskId()) mConnectingEvent.setIsAccepted(1);
        // Entries are matched by command alone, oldest first: if things 3 and 4 were asked in that
        // order, the first answer strikes out 3.
        const auto asked = std::ranges::find(mAsked, head.command, &Asked::command);
        if (asked != mAsked.end() && !isForAnother(pack.getS2CMsg())) mAsked.erase(asked);
        // The old time is read and replaced in one step; a command without an earlier answer reads
        // 0. Answers at 50 and 52 count as again, at 50 and 53 no longer. This must be settled
        // before DoOneCmd, whose proxy may ask isAnsweredAgain.
        const double now = engine::Clock::now(), last = std::exchange(mAnswered[head.command], now);
        mIsAnsweredAgain = std::abs(now - last) < justNow;
        Singleton<LoginProxy>::Get()->setIsAccepted(true);
        DoOneCmd(pack);
    }
}

void NetManager::DoOneCmd(NetPack& pack) {
    const int command = pack.getMsgHead().command;
    const auto entry = mCmdListenerMap.find(command);
    BaseProxy* const proxy = entry == mCmdListenerMap.end() ? nullptr : entry->second;

    if (pack.getS2CMsg().has_error_msg()) {
        const CSErrorMsg& error = pack.getS2CMsg().error_msg();
        engine::log("[trace]NetManager::DoOneCmd cmdid=%d,errorcode=%d", command, error.errcode());
        // The proxy sees the error first, and its result decides whether the player is told.
        // Without a proxy the error is only logged.
        if (proxy && proxy->fault(error)) showError(error.errcode());
    } else if (proxy) {
        engine::log("[trace]NetManager::DoOneCmd recv packet. cmd:%d!", command);
        proxy->DoRsp(pack);
    } else if (comesUnasked(command)) {  // the game still loads
        // The pack is copied, because RecvPkg clears its own for the next frame. If there is still
        // no proxy by then, the message is put off once more.
        engine::Stage::get().later([this, pack]() mutable { DoOneCmd(pack); });
    } else {
        engine::log("[warning]NetManager::DoOneCmd,not find cmd %d's function", command);
    }
}
