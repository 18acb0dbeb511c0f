/*
 * Runs the activities window: a column of tabs and one page at a time in mHolder. Tabs are made
 * once in init from the kinds open at that moment, so a kind that opens later can't be chosen in
 * this window. Taps, showing the window and news from the server all lead to setTypeIdx, which
 * moves the selection and has updateContent exchange the page. Pages are made at the first look
 * and stay in mPages, so getActLayout can return one that is not on show.
 */
#include "game/act/ActPanel.h"

#include "engine/draw/SpriteFrame.h"
#include "engine/ui/Find.h"
#include "game/act/ActControl.h"
#include "game/act/ActDailyCharge.h"
#include "game/act/ActFirstCharge.h"
#include "game/act/ActLoginLayout.h"
#include "game/act/ActMail.h"
#include "game/act/ActRecharge.h"
#include "game/app/FormatText.h"
#include "game/basic/SoundManager.h"
#include "game/basic/postMessage.h"
#include "game/basic/ui/PageFunction.h"
#include "game/guide/GuideManager.h"
#include "game/user/MailData.h"
#include "game/user/UserObj.h"

namespace {

// Where the tutorial points to.
constexpr int guideAnchors[] = {9999, 10000};
constexpr int guideTargetTag = 80;
constexpr engine::Vec2 screenCentre = {640, 320};

ActControl& control() {
    return *Singleton<ActControl>::Get();
}

}  // namespace

bool ActPanel::init() {
    if (!Window::init()) return false;
    // The sheets come before the layout, so their pictures are there when it is loaded.
    addSheets();
    engine::Node* const root = loadUI("ui/ActNode.csb");
    if (!root) return false;
    onLocateClickCallback(root);
    int order = 0;
    for (const engine::Ptr<engine::Node>& child : root->childrenInOrder()) child->setOrder(order++);
    mHolder = engine::find<engine::Node>(root, "Node_1");
    if (!mHolder) return false;
    buildTabs(root);
    root->setY(-55);
    addGuideAnchors(root);
    return true;
}

void ActPanel::addSheets() {
    for (const char* sheet :
         {"ui/actSheet.plist", "ui/general_plist.plist", "ui/uiAtlas2.plist", "ui/ranking_plist.plist"}) {
        engine::SpriteFrames::get().addSheet(sheet);
    }
}

// The layout's places are filled one after the other, whichever kinds are open.
void ActPanel::buildTabs(engine::Node* root) {
    int place = 0;
    for (const auto& [type, ready] : control().getActTypeEff()) {
        // The number counts open kinds, not their types: if kinds 2 and 5 are open they get
        // ProjectNode_1 and ProjectNode_2. A place that the layout lacks still uses up its number,
        // and that kind gets no tab.
        auto* const node = engine::find<engine::Node>(root, formatText("ProjectNode_%d", ++place));
        if (!node) continue;
        const auto tab = ActItem::createByType(type);
        tab->initWithNode(node);
        node->setVisible(true);
        mTabs[type] = tab;
    }
}

void ActPanel::addGuideAnchors(const engine::Node* root) {
    const engine::Node* const target = root->findTag(guideTargetTag);
    for (const int tag : guideAnchors) {
        const auto anchor = engine::Node::create();
        // Without the target both anchors are still added under their tags, only with no position
        // set.
        if (target) anchor->setPosition(target->position() + screenCentre);
        add(anchor, 0, tag);
    }
}

void ActPanel::onLeave() {
    Window::onLeave();
    postMessage(MSG_CLOSE_PAGE);
    Singleton<UserObj>::Get()->saveToFile();
}

void ActPanel::setShow(bool show) {
    Window::setShow(show);
    if (!show) return;
    // The list of days is asked for at each showing, while the chosen page appears at once with
    // what is already known.
    control().sendQueryActLogin();
    for (const auto& [type, ready] : control().getActTypeEff()) {
        // Kinds that have opened since init have no tab and are passed over. If none has one, the
        // choice stays as it was.
        if (mTabs.contains(type)) return setTypeIdx(type);
    }
}

void ActPanel::onMenuItemAction(std::string name, engine::Widget* sender) {
    const bool closes = name == "onClose";
    Singleton<SoundManager>::Get()->playMusicEffect(closes ? EFFECT_BACK : EFFECT_CLICK, false);
    if (closes) {
        setShow(false);
        Singleton<PageFunction>::Get()->enableOptionButton(true);
    }
    if (name != "onActSelect") return;
    // The tab is two levels above the button that was tapped; a sender placed elsewhere gives null
    // and is ignored.
    const auto* const tab = dynamic_cast<ActItem*>(sender->parent()->parent());
    if (!tab) return;
    const int type = tab->getActType();
    // New mails are asked for only on coming from another tab. Another tap on the open mail tab
    // just refreshes its page from the store.
    if (type == ACT_MAIL && type != mType) {
        control().sendGetMail(static_cast<int>(Singleton<MailData>::Get()->getMailNo()));
    }
    setTypeIdx(type);
}

// ---- The current tab and its page

void ActPanel::setTypeIdx(int type) {
    const auto chosen = mTabs.find(type);
    if (chosen == mTabs.end()) return;
    const auto before = mTabs.find(mType);  // at first there may be none
    // Deselecting comes first because both may be the same tab, as after updateUI; the other way
    // round it would end up deselected.
    if (before != mTabs.end()) before->second->setSelect(false);
    mType = type;
    chosen->second->setSelect(true);
    updateContent();
}

void ActPanel::updateUI(int type) {
    // News of a kind that isn't on show needs no work here, since updateContent refreshes a page
    // whenever its tab is chosen.
    if (type == mType) setTypeIdx(type);
}

void ActPanel::updateTab(int type) {
    const auto tab = mTabs.find(type);
    if (tab != mTabs.end()) tab->second->updateUI();
}

// The pages stay as they are while they are away, so their animations go on when they come back.
void ActPanel::updateContent() {
    // A reference into the map, so a page made on the next line is stored at once. For a kind
    // without a page the entry stays null, and creating it is tried again next time.
    engine::Ptr<ActLayout>& page = mPages[mType];
    if (!page) page = createActLayout(mType);
    const pelko::CSSevenDaySignListResp& days = control().getActProxy()->getSevenDaySiginList();
    // The size is checked before the first entry is read. The guide is registered only while day
    // one is listed and unclaimed, and the page is handed over with it.
    if (mType == ACT_SIGN_IN && days.getlist_size() > 0 && !days.getlist(0).isget()) {
        Singleton<GuideManager>::Get()->registGuideMessage(0, 1, SITUATION_SIGN_IN, this, page);
    }
    // The old page leaves the holder but lives on, because mPages still owns it.
    mHolder->removeAll(false);
    if (!page) return;
    mHolder->add(page);
    // The refresh follows the adding because ActLoginLayout computes a world position while it
    // fills its cells, which needs the page in its place.
    page->updateInfo();
}

ActLayout* ActPanel::getActLayout(int type) const {
    const auto page = mPages.find(type);
    return page == mPages.end() ? nullptr : page->second.get();
}

engine::Ptr<ActLayout> ActPanel::createActLayout(int type) const {
    switch (type) {
        case ACT_SIGN_IN:
            return ActLoginLayout::create();
        case ACT_MAIL:
            return ActMail::create();
        case ACT_FIRST_CHARGE:
            return ActFirstCharge::create();
        case ACT_DAILY_CHARGE:
            return ActDailyCharge::create();
        case ACT_RECHARGE:
            return ActRecharge::create();
        default:
            return nullptr;
    }
}

// The player may look at another page by now, or have closed the window.
void ActPanel::delMail(const std::vector<int>& codes) {
    // Claims start on the mail page, so if that page was never made there is no waiting claim for
    // these codes.
    if (ActLayout* const page = getActLayout(ACT_MAIL)) page->delCell(codes);
}
