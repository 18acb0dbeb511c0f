#include "game/basic/ui/PageFunction.h"

#include <map>
#include <string>

#include "engine/core/Log.h"
#include "engine/stage/Actions.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/Text.h"
#include "game/app/Singleton.h"
#include "game/basic/BattleMessages.h"
#include "game/basic/MessageManager.h"
#include "game/basic/SoundManager.h"
#include "game/basic/ui/Window.h"
#include "game/net/NetManager.h"
#include "game/table/TableManager.h"

namespace {

struct Dialog {
    const char* key;
    bool needsNetwork = false;
    eMusicType music = eMusicType(0);  // 0: as before
};

const std::map<ePageType, Dialog> dialogs = {
    {PAGE_FAIL, {"FailDialog.csb"}},
    {PAGE_RESULT, {"ResultDialog.csb"}},
    {PAGE_PVP_RESULT, {"PVPResult.csb"}},
    {PAGE_LEVEL, {"LevelDialog.csb"}},
    {PAGE_PROP_NO_SET, {"PropNoSetDilog.csb"}},
    {PAGE_PAUSE, {"PauseDialog.csb"}},
    {PAGE_GENERL, {"GenerlDialog.csb"}},
    {PAGE_SHOP, {"ShopDialog.csb", true, MUSIC_SHOP}},
    {PAGE_SET, {"SetDialog.csb"}},
    {PAGE_PVP, {"PVPDialog.csb", true, MUSIC_PVP}},
    {PAGE_PVP_WATCH, {"PVPWatchDialog.csb"}},
    {PAGE_PVP_ROOM_BACK, {"PVPRoomBackDialog.csb"}},
    {PAGE_ACHIEVE, {"AchieveNode.csb", true}},
    {PAGE_WINNER, {"WinnerDialog.csb"}},
    {PAGE_PROP, {"ProDialog.csb"}},
    {PAGE_ACT, {"ActNode.csb", true}},
    {PAGE_ACT_LOGIN, {"ActLoginPanel.csb", true}},
    {PAGE_RANKING, {"RankingDialog.csb", true}},
    {PAGE_GIFT_AWARD, {"GiftAwardNode.csb"}},
    {PAGE_FAIL_PROMPT, {"FailPrompt.csb"}},  // there is no such dialog: nothing is shown
    {PAGE_SET_NAME, {"SetNameDialog.csb"}},
    {PAGE_CONNECTING, {"ConnectingNode.csb"}},
    {PAGE_BACKPACK, {"backpackDialog.csb"}},
    {PAGE_DAY_TASK, {"DayTaskNode.csb", true}},
    {PAGE_POWER, {"PowerDialog.csb"}},
    {PAGE_NEWER_PACKS, {"ActNewerPacksDialog.csb"}},
    {PAGE_CHATTING, {"ChattingDialog.csb"}},
    {PAGE_FRIEND, {"FriendPanel.csb"}},
    {PAGE_SET_HEAD, {"SetHeadDialog.csb"}},
    {PAGE_PVP_ROOM, {"PVPRoom.csb"}},
};

GameScene* pageOf(const engine::Scene* scene) {
    return scene ? static_cast<GameScene*>(scene->userData()) : nullptr;
}

// Above every scene.
void addToOverlay(const engine::Ptr<engine::Node>& node) {
    if (engine::Node* overlay = engine::Stage::get().overlay()) overlay->add(node);
}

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

PageFunction::~PageFunction() {
    Singleton<MessageManager>::Get()->removeMessageHandler(this);
}

bool PageFunction::checkMassage(ePageType page) const {
    return page >= 1 && page <= PAGE_SYNC;
}

bool PageFunction::isSence(ePageType page) const {
    return page >= PAGE_LOGO && page <= PAGE_GAME;
}

bool PageFunction::gotoFunction(ePageType page) {
    if (!checkMassage(page)) return false;
    Singleton<MessageManager>::Get()->sendMessage(MSG_PAGE, std::to_string(page));
    return true;
}

void PageFunction::onReceiveMassage(GameMessage* message) {
    const auto* request = dynamic_cast<MessagePage*>(message);
    if (!request) return;
    const ePageType page = request->getPageType();
    engine::log("[trace]PageFunction::onReceiveMassage,massageType=[%d]", page);
    if (page == mCurrentPage) return;
    openPage(page);
    Singleton<MessageManager>::Get()->sendMessage(MSG_OPEN_UI, std::to_string(page));
}

void PageFunction::openPage(ePageType page) {
    SoundManager& sounds = *Singleton<SoundManager>::Get();
    switch (page) {
        // Not built yet: LogoScene, the first one to run, and VideoLayer, on the overlay
        case PAGE_LOGO:
        case PAGE_VIDEO:
            return;
        case PAGE_SELECT_WORLD:
            openScene("SelectWorldPage.csb", true);
            mCurrentPage = page;
            return sounds.playMusicBg(MUSIC_WORLD);
        case PAGE_SELECT_LEVEL:
            // Not built yet: SelectLevelPage; the selected level begins at once
            if (!openScene("SelectLevelPage.csb", true)) gotoFunction(PAGE_GAME);
            mCurrentPage = page;
            return sounds.playMusicBg(MUSIC_LEVELS);
        case PAGE_GAME:
            setDiamondPanel(false, nullptr);
            openScene("GamePage.csb", false);
            mCurrentPage = page;
            return;
        case PAGE_SYNC:
            openScene("SyncPage.csb", false);
            return;
        default:
            openDialog(page);
    }
}

bool PageFunction::openScene(const char* key, bool withDiamonds) {
    GameScene* const page = GameScene::Create(key);
    if (!page) return false;
    showPage(page->getScene());
    if (withDiamonds) setDiamondPanel(true, page);
    return true;
}

void PageFunction::openDialog(ePageType page) {
    const auto dialog = dialogs.find(page);
    if (dialog == dialogs.end()) return;
    if (Window* window = Window::Create(dialog->second.key)) window->setShow(true);
    if (dialog->second.needsNetwork) showNoNetWorkTip(0);
    if (page == PAGE_PVP) mCurrentPage = page;
    SoundManager& sounds = *Singleton<SoundManager>::Get();
    if (dialog->second.music) sounds.playMusicBg(dialog->second.music);
    if (page == PAGE_FAIL) {
        sounds.setBackgroundMusicVolume(0.1f);
        sounds.playMusicEffect(EFFECT_FAIL, false);
    }
}

// The old page hears that it is left before the new one loads, and the new one has the host of the dialogs
// before its scene runs.
void PageFunction::showPage(engine::Scene* scene) {
    GameScene* const page = pageOf(scene);
    if (!page) return;
    if (GameScene* const left = pageOf(engine::Stage::get().scene())) {
        left->unload();
        left->onClose();
        GameScene::PerGameScene = left;
    }
    GameScene::CurGameScene = page;
    page->loadAsync([page, scene] {
        page->resetWindowManager();
        engine::Stage::get().show(scene);
        page->onShow();
    });
    Window::setAllWindowHide();
}

MoneyBuyNode* PageFunction::getDiamondPanel() {
    if (!mDiamondPanel) {
        mDiamondPanel = MoneyBuyNode::create();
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
    if (kind != 0 && kind != 8002 && kind != 8203) return;
    if (Singleton<NetManager>::Get()->IsConnect()) return;
    if (!mNoNetworkTip) {
        mNoNetworkTip = engine::loadLayout("NoNetworkTips.csb");
        if (!mNoNetworkTip) return;
        addToOverlay(mNoNetworkTip);
    }
    if (auto* text = dynamic_cast<engine::Text*>(mNoNetworkTip->findName("TipsLabel"))) {
        text->setFontSize(18);
        text->setText(Singleton<TableManager>::Get()->getText(1001));
    }
    const engine::Size window = engine::Stage::get().windowSize();
    mNoNetworkTip->stopActions();
    mNoNetworkTip->setPosition(window.width - 160, window.height);
    mNoNetworkTip->setOpacity(0);
    mNoNetworkTip->run(engine::sequence({
        engine::together({engine::moveBy(0.5f, {0, -45}), engine::fadeIn(0.2f)}),
        engine::wait(1),
        engine::together({engine::moveBy(0.5f, {0, 45}), engine::fadeOut(0.5f)}),
    }));
}

ActionGain* PageFunction::getActionPowerLayer() {
    return gainLayer(mPowerLayer);
}

ActionGain* PageFunction::getActionDiamondLayer() {
    return gainLayer(mDiamondLayer);
}

ActionGain* PageFunction::getActionPackageLayer() {
    return gainLayer(mPackageLayer);
}
