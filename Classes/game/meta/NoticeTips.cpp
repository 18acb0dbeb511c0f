/*
 * Runs the waiting announcements through a bar, one at a time. The list belongs to NoticeControl,
 * and its front entry is the one on display: startNotice shows it, setTipsMove moves it, and
 * callback drops it and starts the next. While mBusy is set, a running text isn't started again.
 */
#include "game/meta/NoticeTips.h"

#include <cmath>

#include "engine/stage/Actions.h"
#include "engine/ui/Find.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/Text.h"
#include "game/app/Singleton.h"
#include "game/meta/NoticeControl.h"

namespace {

constexpr float start = 1000;  // right of the bar
constexpr float secondsForThatWay = 11;

NoticeControl::NoticeList& waiting() {
    return Singleton<NoticeControl>::Get()->getNoticeLampArray();
}

}  // namespace

// The layout's text is the pattern for what runs in its place.
bool NoticeTips::init() {
    const auto root = engine::loadLayout("ui/NoticeTips.csb");
    const auto* const bar = engine::find<engine::Node>(root, "Sprite_4");
    auto* const scroll = engine::find<engine::Node>(bar, "ScrollView_1");
    auto* const pattern = engine::find<engine::Text>(scroll, "Text_Tips");
    if (!pattern) return false;
    root->setAnchor({0.5f, 0.5f});
    add(root);
    pattern->setVisible(false);
    mLabel = StringLabel::create();
    mLabel->setSingleLine(true);
    mLabel->setWidth(bar->size().width);
    mLabel->setTextSize(static_cast<int>(pattern->fontSize()));
    mLabel->setFontName(pattern->font());
    mColour = pattern->textColour();
    mLabel->setAnchor(pattern->anchor());
    mLabel->setPosition(pattern->position());
    scroll->add(mLabel);
    return true;
}

void NoticeTips::startNotice() {
    setVisible(!waiting().empty());
    // An emptied list also frees the bar, so the next notice can start even if the last text never
    // reached its callback.
    if (waiting().empty()) mBusy = false;
    if (waiting().empty() || mBusy) return;
    mBusy = true;
    PowerString text;
    text.init(waiting().front()->getNoticeContent());
    mLabel->setTextColor(mColour);
    mLabel->setPowerString(text);
    setTipsMove();
}

void NoticeTips::setTipsMove() {
    mLabel->setVisible(true);
    // Actions of an earlier run would move the label as well and call callback a second time.
    mLabel->stopActions();
    mLabel->setX(start);
    const float width = std::trunc(mLabel->size().width);
    // A text 500 wide travels 1500 in trunc(5.5) + 11 = 16 seconds, so longer texts get more time
    // and the pace stays nearly the same.
    const float seconds = std::trunc(width / start * secondsForThatWay) + secondsForThatWay;
    mLabel->run(engine::sequence({engine::moveBy(seconds, {-(start + width), 0}), engine::wait(1),
                                  engine::call([this] { callback(); })}));
}

void NoticeTips::callback() {
    mLabel->setVisible(false);
    mLabel->setX(start);
    if (!waiting().empty()) waiting().erase(waiting().begin());
    // Must be cleared before startNotice, which would otherwise return without starting the next
    // text.
    mBusy = false;
    startNotice();
}
