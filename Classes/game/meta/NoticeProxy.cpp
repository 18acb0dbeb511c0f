/*
 * Turns each notice message from the server into a NoticeInfo and hands it, with its type, to
 * NoticeControl; messages without a notice are ignored.
 */
#include "game/meta/NoticeProxy.h"

#include "engine/core/Log.h"
#include "game/app/Singleton.h"
#include "game/meta/NoticeControl.h"
#include "game/net/NetManager.h"
#include "game/net/NetPack.h"

NoticeProxy::NoticeProxy() {
    Singleton<NetManager>::Get()->listen(*this);
}

void NoticeProxy::DoRsp(NetPack& pack) {
    if (!pack.getS2CMsg().has_notice_req()) return;
    const pelko::CSNoticeReq& told = pack.getS2CMsg().notice_req();
    const auto notice = engine::make<NoticeInfo>();
    notice->setIsUrgent(static_cast<uint8_t>(told.serious()));
    notice->setNoticeContent(told.content());
    // The optional fields are set only when the server sent them; otherwise the NoticeInfo keeps
    // what it started with.
    if (told.has_count()) notice->setNoticeCount(static_cast<uint16_t>(told.count()));
    if (told.has_timegap()) notice->setTimeGap(static_cast<uint16_t>(told.timegap()));
    if (told.has_title()) notice->setTitle(told.title());
    Singleton<NoticeControl>::Get()->addNotice(static_cast<int>(told.noticetype()), notice);
}

bool NoticeProxy::fault(const pelko::CSErrorMsg& error) {
    constexpr uint32_t errorTraced = 10001;
    if (error.errcode() == errorTraced) engine::log("[trace]NoticeProxy::fault !");
    // The answer is the same for the traced error and for the others.
    return true;
}
