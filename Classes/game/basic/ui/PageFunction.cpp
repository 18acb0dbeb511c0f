/*
 * Opens pages and dialogs on request and keeps the nodes that lie above them. gotoFunction()
 * checks the number and posts MSG_PAGE; onReceiveMassage() takes the message, drops a request for
 * the current page and lets openPage() choose between a scene, an overlay layer and a dialog.
 * GameScenes go through showPage(), which closes the old page, loads the new one and then puts it
 * on the stage. The diamond panel, the network tip and the gain layers are made on first use and
 * kept in members.
 */
#include "game/basic/ui/PageFunction.h"

#include <string>

#include "ClientSvrMsg.pb.h"
#include "engine/core/Log.h"
#include "engine/stage/Actions.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Find.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/Text.h"
#include "game/app/Singleton.h"
#include "game/basic/BattleMessages.h"
#include "game/basic/MessageManager.h"
#include "game/basic/SoundManager.h"
#include "game/basic/postMessage.h"
#include "game/basic/ui/Screen.h"
#include "game/basic/ui/Window.h"
#include "game/login/LoginProxy.h"
#include "game/net/NetManager.h"
#include "game/table/TableManager.h"

namespace {

// The cast is unchecked: a scene's user data has to be null or the GameScene that belongs to it.
GameScene* pageOf(const engine::Scene* scene) {
    return scene ? static_cast<GameScene*>(scene->userData()) : nullptr;
}

// Above every scene.
void addToOverlay(const engine::Ptr<engine::Node>& node) {
    if (engine::Node* overlay = engine::Stage::get().overlay()) overlay->add(node);
}

// Makes the layer at the first call and adds it to the overlay only then; later calls return the
// same one.
ActionGain* gainLayer(engine::Ptr<ActionGain>& layer) {
    if (!layer) {
        layer = ActionGain::create();
        addToOverlay(layer);
    }
    return layer.get();
}

}  // namespace

PageFunction::PageFunction() {
    Singleton<MessageManager>::Get()->regisiterMessageHandler(MSG_PAGE, this);
}

bool PageFunction::checkMassage(ePageType page) const {
    return (page >= 1 && page <= PAGE_SYNC) || findScreen(page);
}

bool PageFunction::isSence(ePageType page) const {
    return page >= PAGE_LOGO && page <= PAGE_GAME;
}

bool PageFunction::gotoFunction(ePageType page) {
    if (!checkMassage(page)) {
        engine::log("[warn]PageFunction::gotoFunction there is no page %d", page);
        return false;
    }
    // True means that the request is posted, not that the page is open.
    postMessage(MSG_PAGE, page);
    return true;
}

void PageFunction::onReceiveMassage(GameMessage* message) {
    const auto* request = dynamic_cast<MessagePage*>(message);
    if (!request) return;
    const ePageType page = request->getPageType();
    engine::log("[trace]PageFunction::onReceiveMassage,massageType=[%d]", page);
    // openPage() makes only the two selection pages, the game and the PvP dialog current. The
    // others leave mCurrentPage alone, so a repeated request opens them again.
    if (page == mCurrentPage) return;
    openPage(page);
    postMessage(MSG_OPEN_UI, page);
}

// The cases that name a page count on an entry for it in the screen table; only the default case
// copes with a null one.
void PageFunction::openPage(ePageType page) {
    const Screen* const screen = findScreen(page);
    switch (page) {
        case PAGE_LOGO:
            if (const auto logo = makeScreen<engine::Scene>(screen->key)) engine::Stage::get().show(logo);
            return;
        case PAGE_VIDEO:
            if (const auto video = makeScreen<engine::Layer>(screen->key)) addToOverlay(video);
            return;
        case PAGE_SELECT_WORLD:
        case PAGE_SELECT_LEVEL:
            openScene(*screen, true);
            mCurrentPage = page;
            return Singleton<SoundManager>::Get()->playMusicBg(screen->music);
        case PAGE_GAME:
            // Without a page the panel is just hidden and not moved to another scene.
            setDiamondPanel(false, nullptr);
            openScene(*screen, false);
            mCurrentPage = page;
            return;
        case PAGE_SYNC:
            openScene(*screen, false);
            return;
        default:
            if (screen) return openDialog(*screen);
            engine::log("[warn]PageFunction::openPage there is no page %d", page);
    }
}

bool PageFunction::openScene(const Screen& screen, bool withDiamonds) {
    GameScene* const page = GameScene::Create(screen.key);
    if (!page) return false;
    showPage(page->getScene());
    // The one panel is added to the scene of the page just made; the pages opened without it leave
    // it out here.
    if (withDiamonds) setDiamondPanel(true, page);
    return true;
}

void PageFunction::openDialog(const Screen& screen) {
    Window* const window = Window::Create(screen.key);
    if (!window) return engine::log("[warn]PageFunction::openDialog there is no %s", screen.key);
    window->setShow(true);
    if (screen.needsNetwork) showNoNetWorkTip(0);
    if (screen.page == PAGE_PVP) mCurrentPage = screen.page;
    SoundManager& sounds = *Singleton<SoundManager>::Get();
    if (screen.music) sounds.playMusicBg(screen.music);
    if (screen.page == PAGE_FAIL) {
        sounds.setBackgroundMusicVolume(0.1f);
        sounds.playMusicEffect(EFFECT_FAIL, false);
    }
}

// The old page hears that it is left before the new one loads, and the new one has the host of the dialogs
// before its scene runs. What the start had to say is first seen there, such as why the server refused the
// player.
void PageFunction::showPage(engine::Scene* scene) {
    // A scene without a GameScene in its user data is ignored, before anything is done to the old
    // page.
    GameScene* const page = pageOf(scene);
    if (!page) return;
    GameScene* const left = pageOf(engine::Stage::get().coming());
    if (left) {
        left->unload();
        left->onClose();
        // Set only when there was a page to leave; the first page leaves PerGameScene as it is.
        GameScene::PerGameScene = left;
    }
    GameScene::CurGameScene = page;
    // The callback holds raw pointers, so page and scene must both still exist when the load is
    // done. CurGameScene already names the new page by then, although its scene is put on the
    // stage only here.
    page->loadAsync([page, scene] {
        page->resetWindowManager();
        engine::Stage::get().show(scene);
        page->onShow();
    });
    if (left) Window::setAllWindowHide();
    // Nor may the player's next diamonds buy what he lacked them for there.
    Singleton<MessageManager>::Get()->removeMessageHandler(MSG_AFTER_BUY_DIAMOND);
}

MoneyBuyNode* PageFunction::getDiamondPanel() {
    if (!mDiamondPanel) {
        mDiamondPanel = MoneyBuyNode::create();
        // Hidden at first, so that asking for the panel doesn't make it appear.
        if (mDiamondPanel) mDiamondPanel->setVisible(false);
    }
    return mDiamondPanel.get();
}

void PageFunction::setDiamondPanel(bool show, GameScene* page) {
    constexpr int abovePage = 99;
    MoneyBuyNode* const panel = getDiamondPanel();
    if (!panel) return;
    panel->setVisible(show);
    if (page) page->getScene()->add(panel, abovePage);
}

void PageFunction::showNoNetWorkTip(int kind) {
    if (kind != 0 && kind != pelko::CMD_SEVENDAYSIGN && kind != pelko::CMD_MISSIONCOMPLETE) return;
    if (Singleton<NetManager>::Get()->IsConnect()) return;
    // Comes before the layout is loaded, so LoginProxy is asked to try again even when the tip
    // can't be shown.
    Singleton<LoginProxy>::Get()->tryAgain();
    if (!mNoNetworkTip) {
        mNoNetworkTip = engine::loadLayout("NoNetworkTips.csb");
        if (!mNoNetworkTip) return;
        addToOverlay(mNoNetworkTip);
    }
    if (auto* text = engine::find<engine::Text>(mNoNetworkTip, "TipsLabel")) {
        text->setFontSize(18);
        text->setText(Singleton<TableManager>::Get()->getText(1001));
    }
    const engine::Size window = engine::Stage::get().windowSize();
    // The moves are relative, so a tip that is still on its way is stopped and put back to its
    // start first; otherwise the distances would add up. One run takes two seconds: in a window
    // 600 high it goes from 600 down to 555, waits there and returns to 600.
    mNoNetworkTip->stopActions();
    mNoNetworkTip->setPosition(window.width - 160, window.height);
    mNoNetworkTip->setOpacity(0);
    mNoNetworkTip->run(engine::sequence({
        engine::together({engine::moveBy(0.5f, {0, -45}), engine::fadeIn(0.2f)}),
        engine::wait(1),
        engine::together({engine::moveBy(0.5f, {0, 45}), engine::fadeOut(0.5f)}),
    }));
}

// Each kind of gain has a layer of its own, so what one caller does on its layer leaves the other
// two alone.
ActionGain* PageFunction::getActionPowerLayer() {
    return gainLayer(mPowerLayer);
}

ActionGain* PageFunction::getActionDiamondLayer() {
    return gainLayer(mDiamondLayer);
}

ActionGain* PageFunction::getActionPackageLayer() {
    return gainLayer(mPackageLayer);
}
