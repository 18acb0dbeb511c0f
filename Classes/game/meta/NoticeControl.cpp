/*
 * Gathers announcements from a downloaded file and from the server, and shows them on a board or
 * as a running line. Board notices collect in mBoard, and mNewNotice decides whether showNotice
 * opens the dialog unasked. Lines queue in mLines; those with showings left are also in mRepeats,
 * from which a timer puts them back into the queue. The first entry of mLines counts as the
 * running one, so new lines go behind it.
 */
#include "game/meta/NoticeControl.h"

#include <algorithm>

#include "engine/core/Files.h"
#include "engine/stage/Stage.h"
#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/basic/ui/GenerlDialog.h"
#include "game/basic/ui/PageFunction.h"
#include "game/battle/BattleControl.h"
#include "game/guide/GuideManager.h"
#include "game/meta/NoticeDialog.h"
#include "game/meta/NoticeTips.h"
#include "game/table/TableManager.h"
#include "game/update/JsonFile.h"
#include "game/user/StoreFile.h"

namespace {

const std::string fileName = "Notice.csv";
constexpr int codeOk = 200;
constexpr int typeLine = 1;
constexpr int onTheBoard = 1;  // id of a row
constexpr int urgentInMatches = 2;
constexpr int textNotice = 400;

}  // namespace

// It enters by itself, so that its timer runs in every scene.
NoticeControl::NoticeControl() {
    onEnter();
    // updateNotice drops fractions of a second, so with an interval well below 1 the waiting times
    // would never grow.
    schedule("updateNotice", 1, [this](float seconds) { updateNotice(seconds); });
}

// Defined here, where NoticeTips is a complete type; the header only declares it, yet the
// destructor has to release mTips.
NoticeControl::~NoticeControl() = default;

// ---- The board's file

void NoticeControl::requestNotice() {
    const rapidjson::Document settings = JsonFile::read("update.json");
    const rapidjson::Value& config = JsonFile::member(settings, "config");
    if (!JsonFile::member(config, "url").IsString()) return;
    request(JsonFile::text(config, "url") + fileName, fileName, nullptr);
}

void NoticeControl::request(const std::string& url, const std::string& tag, void* userData,
                            Callback callback) {
    // The default callback captures this, so the control has to be alive when the answer arrives.
    if (!callback) callback = [this](const engine::HttpAnswer& answer) { onRequestSuccess(answer); };
    engine::Http::get(url, tag, userData, std::move(callback));
}

// Without an answer the last file counts, or the one that came with the game.
void NoticeControl::onRequestSuccess(const engine::HttpAnswer& answer) {
    // The writable directory goes in front before the file is looked up; otherwise a copy that
    // came with the game would be found ahead of the downloaded one.
    engine::Files::addSearchPathInFront(engine::Files::writableDirectory());
    if (answer.tag != fileName) return;
    // With other codes the body is ignored and the earlier file stays as it was.
    if (answer.code == codeOk) StoreFile::write(fileName, answer.body);
    if (engine::Files::exists(fileName)) addLocalNotice();
}

void NoticeControl::addLocalNotice() {
    tables().loadNoticeTable();
    for (const NoticeData* const row : tables().getNoticeDataVec()) {
        // Set for each row, including those that the next line keeps off the board.
        mNewNotice = true;
        if (row->getID() != onTheBoard) continue;
        std::string content = row->getNoticeContent();
        std::replace(content.begin(), content.end(), '#', ' ');
        const auto notice = engine::make<NoticeInfo>();
        notice->setNoticeContent(content);
        notice->setTitle(row->getTitle());
        notice->setNoticeCount(static_cast<uint16_t>(row->getNoticeCount()));
        mBoard.push_back(notice);
    }
}

// ---- What the server tells

void NoticeControl::addNotice(int type, const engine::Ptr<NoticeInfo>& notice) {
    // An urgent board notice opens at once and leaves mNewNotice as it is; others wait for
    // showNotice.
    if (type != typeLine) {
        mBoard.insert(mBoard.begin(), notice);
        if (notice->getIsUrgent() == 0) {
            mNewNotice = true;
        } else {
            NoticeDialog::show(notice->getTitle(), notice->getNoticeContent());
        }
        return;
    }
    // addLine has to stay first in this condition, because it is what queues the line; behind
    // another test it would be skipped whenever that test fails.
    if (addLine(notice) && notice->getIsUrgent() == urgentInMatches && battle().getIsPvp()) {
        GenerlDialog::show(
            text(textNotice), notice->getNoticeContent(),
            [this](engine::Widget* button) { onCallBack(button); }, false, false);
    }
    // The line queued above is the first showing. A count of 3 therefore repeats twice: after one
    // gap the count drops to 2, after the next to 1, and the entry leaves mRepeats.
    if (notice->getNoticeCount() > 1) mRepeats.push_back(notice);
    showNoticeTip();
}

void NoticeControl::onCallBack(engine::Widget*) {
    GenerlDialog::hide();
    Singleton<PageFunction>::Get()->gotoFunction(PAGE_SELECT_WORLD);
}

// ---- The running line

bool NoticeControl::addLine(const engine::Ptr<NoticeInfo>& notice) {
    // Slot 0 is running and mustn't be displaced. With A and B queued, an urgent U gives A, U, B.
    // With A alone it goes to the end, which is the same place, but the answer is false.
    const bool isNext = notice->getIsUrgent() != 0 && mLines.size() > 1;
    mLines.insert(isNext ? mLines.begin() + 1 : mLines.end(), notice);
    return isNext;
}

void NoticeControl::updateNotice(float seconds) {
    for (auto entry = mRepeats.begin(); entry != mRepeats.end(); ++entry) {
        NoticeInfo& notice = **entry;
        notice.setDeyTime(static_cast<uint16_t>(notice.getDeyTime() + static_cast<int>(seconds)));
        if (notice.getDeyTime() < notice.getTimeGap()) continue;
        addLine(*entry);
        notice.setNoticeCount(notice.getNoticeCount() - 1);
        notice.setDeyTime(0);
        showNoticeTip();
        if (notice.getNoticeCount() > 1) continue;
        // Erasing invalidates the iterator, so the loop can't go on from here.
        mRepeats.erase(entry);
        return;  // the others have their turn in a second
    }
}

// The tip is made at first use and kept; later calls go straight to startNotice.
void NoticeControl::showNoticeTip() {
    if (!mTips) {
        mTips = NoticeTips::create();
        engine::Node* const overlay = engine::Stage::get().overlay();
        if (!mTips || !overlay) return;
        const engine::Size window = engine::Stage::get().windowSize();
        mTips->setPosition(window.width * 0.5f, window.height * 0.92f);
        overlay->add(mTips);
    }
    mTips->startNotice();
}

// ---- The board

bool NoticeControl::showNotice(bool force) {
    // While the guide runs mNewNotice stays set, so the news is still unseen at the next call.
    if (mBoard.empty() || Singleton<GuideManager>::Get()->getIsRunning()) return false;
    if (!force && !mNewNotice) return false;
    auto* const dialog = dynamic_cast<NoticeDialog*>(Window::Create("NoticeDialog.csb"));
    if (!dialog) return false;
    if (mNewNotice) dialog->setContent(mBoard.front()->getTitle(), mBoard.front()->getNoticeContent());
    dialog->setShow(true);
    // Cleared only once the dialog is shown; if it couldn't be created, the notice still counts as
    // new.
    mNewNotice = false;
    return true;
}
