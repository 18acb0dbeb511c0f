/*
 * Keeps the state of the activities between the server's answers and the windows that show them.
 * Requests leave through the proxy; the do methods take in the answers, set the mark of the
 * activity concerned and refresh the window if it is open. The marks live in one map, in which a
 * missing kind counts as closed. Recharge stages are worked out from the table rows and the
 * counts, and the pages read the resulting ids from here.
 */
#include "game/act/ActControl.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "game/act/ActLoginPanel.h"
#include "game/act/ActPanel.h"
#include "game/basic/postMessage.h"
#include "game/basic/ui/ePageType.h"
#include "game/table/TableManager.h"
#include "game/ui/dialogs/GiftAwardDialog.h"
#include "game/user/CVTime.h"
#include "game/user/MailData.h"
#include "game/user/UserObj.h"

namespace {

MailData& mails() {
    return *Singleton<MailData>::Get();
}

int today() {
    return CVTime(engine::Clock::seconds()).GetDay();
}

}  // namespace

// Until the server lists them all are open: the window may be made before, and keeps its tabs.
ActControl::ActControl() {
    // Covers sign-in to mail, 0 to 4. ACT_NEWER_PACKS gets no entry, and setActCanGetByType
    // doesn't add one.
    for (int type = ACT_SIGN_IN; type < ACT_NEWER_PACKS; ++type) mActTypeEff[type] = false;
}

// Defined here because the header only declares the panel classes, while this place knows them in
// full.
ActControl::~ActControl() = default;

ActPanel* ActControl::getActPanel() {
    if (!mPanel) {
        // Comes before the window is made, because pages read their stage ids while they are being
        // set up. If the window can't be made, the next call tries again.
        doRechargeCheck();
        mPanel = ActPanel::create();
    }
    return mPanel;
}

ActLoginPanel* ActControl::getActLoginPanel() {
    if (!mLoginPanel) mLoginPanel = ActLoginPanel::create();
    return mLoginPanel;
}

void ActControl::showIfOpen(int type) {
    if (mPanel && mPanel->isShow()) mPanel->updateUI(type);
}

// ---- Where a reward waits

bool ActControl::checkCurrActCanGet() const {
    return std::any_of(mActTypeEff.begin(), mActTypeEff.end(), [](const auto& kind) { return kind.second; });
}

bool ActControl::checkActCanGetByType(int type) const {
    const auto kind = mActTypeEff.find(type);
    return kind != mActTypeEff.end() && kind->second;
}

void ActControl::setActCanGetByType(int type, bool ready) {
    const auto kind = mActTypeEff.find(type);
    // Only an existing entry is changed, so an answer about a closed kind doesn't open it. The tab
    // and the hub are told in either case.
    if (kind != mActTypeEff.end()) kind->second = ready;
    if (mPanel) mPanel->updateTab(type);
    postMessage(MSG_ACHIEVE_TIP, PAGE_ACT, 0);  // the hub asks here for the mark itself
}

// ---- Sign-in days

bool ActControl::isSameDay(int day) const {
    return today() == day;
}

void ActControl::sendQueryActLogin() {
    if (!isSameDay(mSignDay)) mProxy.sendQueryActLogin();
}

// Checks the day first, because sendQueryActLogin gives no sign of whether it sent anything.
bool ActControl::isSendQueryActLogin() {
    if (isSameDay(mSignDay)) return false;
    sendQueryActLogin();
    return true;
}

void ActControl::sendGetActLogin() {
    mProxy.sendGetActLogin();
}

void ActControl::doRueryActLogin() {
    mSignDay = today();
    const pelko::CSSevenDaySignListResp& list = mProxy.getSevenDaySiginList();
    const auto& days = list.getlist();
    // Days still to come don't count, and the limit keeps the range inside the list: with 7
    // entries, day 3 looks at three of them and day 10 at all seven.
    const auto reached = std::min(static_cast<int64_t>(list.nowday()), static_cast<int64_t>(days.size()));
    setActCanGetByType(ACT_SIGN_IN, std::any_of(days.begin(), days.begin() + reached,
                                                [](const auto& day) { return !day.isget(); }));
    showIfOpen(ACT_SIGN_IN);
    if (mLoginPanel && mLoginPanel->isShow()) mLoginPanel->updateInfo();
}

void ActControl::doGetActLogin(const pelko::CSSevenDaySignResp& reply) {
    // No day of the month is 0, so the query at the end gets past its check and fetches the list
    // anew. This happens after a refusal too.
    mSignDay = 0;
    if (reply.giftid() != 0) {
        Singleton<UserObj>::Get()->receveGift(static_cast<int>(reply.giftid()));
    } else {
        GiftAwardDialog::tellRefusal();
    }
    sendQueryActLogin();
}

// ---- Rewards for recharging

// On show is the first stage that is ready or not reached; when all are taken, the last one.
void ActControl::doRechargeCheck() {
    // 0 means that no stage has been chosen yet; check and the fallbacks below rely on it.
    mRechargeId = mDailyId = mFirstId = 0;
    const bool firstOpen = mActTypeEff.contains(ACT_FIRST_CHARGE);
    int lastDaily = 0, lastRecharge = 0;
    // Takes the rows in list order. With a count of 50 and stages at 10 (taken), 30 (ready) and
    // 100, the first is passed over, the second is shown and sets the mark, and the third only
    // updates the last id.
    const auto check = [this](const RechargeData& row, int count, int& shown, int& last) {
        const bool ready = row.getIsGet() == STAGE_READY;
        last = row.getID();
        if (shown != 0) return;
        if (ready || count < row.getRechargeNum()) shown = row.getID();
        setActCanGetByType(row.getRechargeType(), ready);
    };
    for (const auto& [id, row] : Singleton<TableManager>::Get()->getRechargeList()) {
        switch (row->getRechargeType()) {
            case ACT_DAILY_CHARGE:
                check(*row, mDailyCount, mDailyId, lastDaily);
                break;
            case ACT_RECHARGE:
                check(*row, mRechargeCount, mRechargeId, lastRecharge);
                break;
            case ACT_FIRST_CHARGE:
                // While the first recharge is closed its id stays 0.
                if (!firstOpen) break;
                if (mFirstId == 0) mFirstId = row->getID();
                setActCanGetByType(ACT_FIRST_CHARGE, row->getIsGet() == STAGE_READY);
                break;
            default:
                break;
        }
    }
    if (mDailyId == 0) mDailyId = lastDaily;
    if (mRechargeId == 0) mRechargeId = lastRecharge;
    // The pages are refreshed only now, when all three ids are settled.
    for (const int type : {ACT_FIRST_CHARGE, ACT_DAILY_CHARGE, ACT_RECHARGE}) showIfOpen(type);
}

bool ActControl::getCurrRechargeData(int type) {
    int* const shown = type == ACT_FIRST_CHARGE   ? &mFirstId
                       : type == ACT_DAILY_CHARGE ? &mDailyId
                       : type == ACT_RECHARGE     ? &mRechargeId
                                                  : nullptr;
    // Sign-in and mail have no stages, so they end here with their marks untouched.
    if (!shown) return false;
    for (const auto& [id, row] : Singleton<TableManager>::Get()->getRechargeList()) {
        // Takes the first row of this type with a higher id than the one on show: after 2 comes 3,
        // if both are of this type.
        if (row->getRechargeType() != type || row->getID() <= *shown) continue;
        *shown = row->getID();
        setActCanGetByType(type, row->getIsGet() == STAGE_READY);
        return true;
    }
    // The id stays on the last stage, so the page still has something to show.
    setActCanGetByType(type, false);
    return false;
}

// ---- Mail

void ActControl::sendGetMail(int mailNo) {
    mProxy.sendGetMail(mailNo);
}

bool ActControl::sendDelMail(const std::vector<int>& ids) {
    return mProxy.sendDelMail(ids);
}

void ActControl::doGetMail(const pelko::CSGetMailResp& reply) {
    // An answer with the number already stored is a repeat and isn't added again.
    const bool hasNews = reply.newmail() && reply.mailno() != mails().getMailNo();
    if (hasNews) mails().addNewMail(reply);
    // Without news the mark goes out only if no mail is left; older mail keeps it lit.
    if (!hasNews && mails().getMailSize() < 1) return setActCanGetByType(ACT_MAIL, false);
    doNoticeMail();
    if (hasNews) showIfOpen(ACT_MAIL);
}

void ActControl::doDeleMail(const pelko::CSDelMailResp& reply) {
    if (mPanel) mPanel->delMail({reply.ret().begin(), reply.ret().end()});
}

void ActControl::doNoticeMail() {
    setActCanGetByType(ACT_MAIL, true);
    mails().setNewMail(true);
}
