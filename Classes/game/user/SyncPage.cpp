/*
 * Waits for the server's save record behind the page before it and shows itself only if that takes
 * long. loadAsync starts listening and calls doSyncSaveData, which asks for the record or for the
 * login that must come first, and starts the countdown. The outcome arrives in onReceiveMassage as
 * a message. An answer leads to gotoMainPage, a timeout to the box with the two buttons; one of
 * them asks again, the other goes on with the local data. gotoMainPage ends the listening and the
 * countdown.
 */
#include "game/user/SyncPage.h"

#include "ClientSvrMsg.pb.h"
#include "engine/stage/Actions.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Find.h"
#include "game/app/Singleton.h"
#include "game/basic/MessageManager.h"
#include "game/basic/ScreenMessages.h"
#include "game/basic/ui/PageFunction.h"
#include "game/basic/ui/Window.h"
#include "game/battle/BattleControl.h"
#include "game/login/LoginProxy.h"
#include "game/table/TableManager.h"
#include "game/user/SyncControl.h"
#include "game/user/UserObj.h"

namespace {

constexpr int textFailed = 12003, textGetting = 12004;

SyncControl& control() {
    return *Singleton<SyncControl>::Get();
}

}  // namespace

bool SyncPage::init() {
    engine::Node* const root = loadUI("ui/SyncLoadingScene.csb");
    if (!root || !GameScene::init()) return false;
    const engine::Size window = engine::Stage::get().windowSize();
    root->setPosition(window.width / 2, window.height / 2);

    mGetting = engine::find<engine::Node>(root, "GetDataDialog");
    mFailed = engine::find<engine::Node>(root, "GetDataFiledDialog");
    bind(mGetting, "CancelBtn", &SyncPage::onCanelSaveData);
    bind(mFailed, "EnterGameBtn", &SyncPage::onCanelSaveData);
    bind(mFailed, "ReGetBtn", &SyncPage::doSyncSaveData);

    const auto* const description = engine::find<engine::Node>(root, "BaseDesc");
    // The text and the spinner belong to neither box: both boxes share them, and show only changes
    // the words.
    mTips = engine::find<engine::Text>(description, "DialogTips");
    mSpinner = engine::find<engine::Node>(description, "LoadingSp");
    return true;
}

void SyncPage::bind(engine::Node* dialog, const char* button, void (SyncPage::*action)()) {
    // A layout without this button is accepted; the action then simply can't be reached.
    if (auto* widget = engine::find<engine::Widget>(dialog, button)) {
        widget->onClick([this, action](engine::Widget*) { (this->*action)(); });
    }
}

// Mostly the record is there before anybody could read the box. Until then the loading page stays.
bool SyncPage::loadAsync(const std::function<void()>& loaded) {
    constexpr float unseenSeconds = 0.6f;
    // Before the request, so that no answer can come while nobody listens.
    Singleton<MessageManager>::Get()->regisiterMessageHandler(MSG_RQST_RESULT, this);
    doSyncSaveData();
    engine::Scene* const before = engine::Stage::get().scene();
    if (!before) return GameScene::loadAsync(loaded);
    const auto show = [this, loaded] {
        if (!control().checkSyncSaveDataOver() && !isLeft()) loaded();
    };
    // The wait runs on the scene that stands now, as this page isn't on the stage yet. show looks
    // at the state only when the time is up: if the record has come by then, loaded is never
    // called.
    before->run(engine::sequence({engine::wait(unseenSeconds), engine::call(show)}));
    return true;
}

// Whoever isn't inside any more has to enter first; the news of that asks for the record.
void SyncPage::doSyncSaveData() {
    playLoadingAnimation(true);
    show(mGetting, textGetting);
    LoginProxy& login = *Singleton<LoginProxy>::Get();
    if (login.checkLogin(false)) {
        control().sendSyncSaveDataRqst();
    } else if (!login.isQueued()) {
        login.sendGetServerRqst(false);
    }
    // Started in all three cases, also while the login is still pending: a player in the queue
    // gets the question after the same 5 seconds.
    control().createSyncTimer();
}

void SyncPage::onReceiveMassage(GameMessage* message) {
    enum { ANSWERED, TIMED_OUT };
    const auto* result = dynamic_cast<RqstResultMessage*>(message);
    // The login that doSyncSaveData asked for is through, so the request can follow. The countdown
    // isn't started anew: login and download share its time.
    if (result && result->getID() == pelko::CMD_ENTERSERVER) control().sendSyncSaveDataRqst();
    if (!result || result->getID() != pelko::CMD_GETPLAYERDATA) return;
    // The two values match what is posted elsewhere: 0 by SyncProxy once the record is taken over,
    // 1 by SyncControl::update.
    if (result->getResult() == ANSWERED) return gotoMainPage();
    if (result->getResult() != TIMED_OUT) return;
    if (isLeft()) return onCanelSaveData();  // nobody sees the question
    playLoadingAnimation(false);
    show(mFailed, textFailed);
    control().removeSyncTimer();
}

void SyncPage::onCanelSaveData() {
    playLoadingAnimation(false);
    Singleton<UserObj>::Get()->setSaveDataOffLine(true);
    gotoMainPage();
}

// The server may have led the player back into his match. When its start comes together with the record, its
// page is yet to open.
bool SyncPage::isLeft() const {
    return CurGameScene != this || Singleton<BattleControl>::Get()->getIsPvp();
}

// The boxes of the loading end with it, also when nobody has seen this page.
void SyncPage::gotoMainPage() {
    // Taken off first, so that a late answer can't lead here a second time and pull the player out
    // of another page.
    Singleton<MessageManager>::Get()->removeMessageHandler(MSG_RQST_RESULT, this);
    control().removeSyncTimer();
    // Set before the early return, because SyncProxy also reads it to decide whether the requests
    // after the login may go out without the record.
    control().setSyncSaveDataOver(true);
    if (isLeft()) return;
    Window::setAllWindowHide();
    Singleton<PageFunction>::Get()->gotoFunction(PAGE_SELECT_WORLD);
}

void SyncPage::show(engine::Node* dialog, int text) {
    if (mTips) mTips->setText(Singleton<TableManager>::Get()->getText(text));
    for (engine::Node* box : {mGetting, mFailed}) {
        if (box) box->setVisible(box == dialog);
    }
}

void SyncPage::playLoadingAnimation(bool play) {
    if (!mSpinner) return;
    // A second call while it turns would add another rotation to the first; so the old one is
    // stopped. Half a turn in 0.3 s makes a full one in 0.6 s.
    mSpinner->stopActions();
    mSpinner->setVisible(play);
    if (play) mSpinner->run(engine::repeat(engine::rotateBy(0.3f, 180)));
}
