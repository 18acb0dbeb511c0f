/*
 * Shows one announcement, a title above a scrolling text, and starts a round of server queries
 * when the player closes it. init fills in the front notice of NoticeControl's board, and callers
 * may replace it through setContent before showing the dialog. The queries wait for a close at
 * which the player is logged in.
 */
#include "game/meta/NoticeDialog.h"

#include <algorithm>

#include "engine/ui/Find.h"
#include "game/act/ActControl.h"
#include "game/basic/SoundManager.h"
#include "game/basic/postMessage.h"
#include "game/login/LoginProxy.h"
#include "game/meta/AchieveControl.h"
#include "game/meta/NoticeControl.h"
#include "game/pvp/WinnerControl.h"
#include "game/social/FriendControl.h"

namespace {

constexpr engine::Size contentSize = {650, 10};
constexpr int fontSize = 25;
constexpr engine::Colour cocoa = {125, 74, 42, 255};
constexpr float leastHeight = 370, titleWidth = 430;

}  // namespace

bool NoticeDialog::init() {
    engine::Node* const root = loadUI("ui/NoticeDialog.csb");
    const auto* const board = engine::find<engine::Node>(root, "uiAtlas_Notice");
    mTitle = engine::find<engine::Text>(board, "Text_Title");
    mScroll = engine::find<engine::ScrollView>(board, "ScrollView_1");
    if (!mTitle || !mScroll) return false;
    mContent = StringLabel::create();
    mContent->setTextSize(fontSize);
    mContent->setFontName(mTitle->font());
    // Anchored at its top left corner, so that setContent can hang the text from the container's
    // upper edge.
    mContent->setAnchor({0, 1});
    mScroll->add(mContent);
    const NoticeControl::NoticeList& notices = Singleton<NoticeControl>::Get()->getNoticeArray();
    if (!notices.empty()) setContent(notices.front()->getTitle(), notices.front()->getNoticeContent());
    setPopType(POP_BIG_BOARD);
    onLocateClickCallback(root);
    return true;
}

void NoticeDialog::show(const std::string& title, const std::string& content) {
    auto* const dialog = dynamic_cast<NoticeDialog*>(Window::Create("NoticeDialog.csb"));
    if (!dialog) return;
    dialog->setContent(title, content);
    dialog->setShow(true);
}

void NoticeDialog::setContent(const std::string& title, const std::string& content) {
    mTitle->setText(title);
    // Long titles shrink to fit and short ones aren't enlarged: 860 wide gives 430 / 860 = 0.5,
    // while 300 wide would give 1.43 and is held at 1.
    mTitle->setScale(std::min(1.0f, titleWidth / mTitle->size().width));
    PowerString text;
    text.init(content);
    mContent->setSize(contentSize);
    mContent->setTextColor(cocoa);
    mContent->setPowerString(text);
    // The label knows its height only once the text is set. A text 200 high still gets a container
    // of 370, and the label placed at y 370 starts at the top instead of low in the view.
    const float height = std::max(static_cast<float>(mContent->getRealyHight()), leastHeight);
    mScroll->container()->setSize({mScroll->container()->size().width, height});
    mContent->setPosition(0, height);
    // Follows the resizing, since where the top lies depends on the container's height.
    mScroll->jumpToTop();
}

void NoticeDialog::onMenuItemAction(std::string name, engine::Widget*) {
    const bool closes = name == "onClose";
    // Other buttons only make the click sound.
    if (closes) {
        sendStartQueries();
        setShow(false);
        postMessage(MSG_CLOSE_PAGE);
    }
    Singleton<SoundManager>::Get()->playMusicEffect(closes ? EFFECT_BACK : EFFECT_CLICK, false);
}

// The board is the first thing that a player sees in the hub: when he has read it, the marks of the hub's
// buttons get their news.
void NoticeDialog::sendStartQueries() {
    // The login is checked before the flag is set, so closing the board while logged out doesn't
    // use up the queries; a later close can still send them.
    if (mQueriesSent || !Singleton<LoginProxy>::Get()->checkLogin(false)) return;
    mQueriesSent = true;
    Singleton<ActControl>::Get()->sendQueryActLogin();
    Singleton<AchieveControl>::Get()->sendQueryAchievementStatus();
    Singleton<ActControl>::Get()->getActProxy()->sendGetActivityData();
    Singleton<FriendControl>::Get()->getProxy()->sendAllListRequest();
    Singleton<WinnerControl>::Get()->sendWinnerValueRqst();
}
