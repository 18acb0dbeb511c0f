/*
 * Ties the life of the app to the game's services. The constructor prepares what launched() needs,
 * and launched() starts the services and opens the first page. toBackground() and toForeground()
 * are a pair: the first notes the time, stops the frames, saves and leaves a match, the second
 * starts the frames again and hands on how long the app was away.
 */
#include "game/app/GameApp.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/stage/Layer.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Widgets.h"
#include "game/act/PowerGiftControl.h"
#include "game/app/ChannelApi.h"
#include "game/app/Decode.h"
#include "game/app/GamePrecedure.h"
#include "game/app/Singleton.h"
#include "game/app/listenToServer.h"
#include "game/app/shortcuts.h"
#include "game/basic/ResManager.h"
#include "game/basic/ui/Multiresolution.h"
#include "game/basic/ui/PageFunction.h"
#include "game/basic/ui/Window.h"
#include "game/battle/BattleControl.h"
#include "game/battle/MoraleManager.h"
#include "game/guide/GuideManager.h"
#include "game/login/LoginProxy.h"
#include "game/login/VideoManager.h"
#include "game/meta/EarlyPayments.h"
#include "game/net/NetManager.h"
#include "game/pvp/PvpControl.h"
#include "game/statistics/Statistics.h"
#include "game/table/TableManager.h"
#include "game/update/UpdateMgrImp.h"
#include "game/user/SyncControl.h"
#include "game/user/UserObj.h"

namespace {

// A match whose end has come no longer counts, even while the battle is still marked as PvP.
bool isInMatch() {
    return battle().getIsPvp() && !Singleton<PvpControl>::Get()->getIsEnd();
}

}  // namespace

GameApp::GameApp() {
    // Set before launched() loads the first tables, so that enciphered files can be read from then
    // on.
    engine::Files::setDecodeHook(decodeXXTEA);
    if (!Window::LAYER_UIMANAGER_LAYER) Window::LAYER_UIMANAGER_LAYER = engine::Panel::create();
    engine::Stage::get().setOverlay(engine::Layer::create());
}

GameApp::~GameApp() {
    Singleton<MoraleManager>::Get()->cleanMoraleManager();
    engine::log("[trace]GameApp::~GameApp save the player record");
    player().saveToFile();
    UpdateMgrImp::getInstance()->stopUpdate();
    if (Window::LAYER_UIMANAGER_LAYER) {
        Window::LAYER_UIMANAGER_LAYER->removeFromParent();
        // The constructor makes a new panel only when this is null, so a stale pointer would be
        // used again.
        Window::LAYER_UIMANAGER_LAYER = nullptr;
    }
}

engine::GraphicsAttributes GameApp::graphicsAttributes() const {
    return {.red = 8, .green = 8, .blue = 8, .alpha = 8, .depth = 24, .stencil = 8};
}

// The order counts: what comes later asks what came before. Each service deals with its own failures.
bool GameApp::launched() {
    player().initUserObj();
    Singleton<EarlyPayments>::Get();
    Singleton<Statistics>::Get()->init();
    Singleton<ChannelApi>::Get()->init();
    Singleton<SyncControl>::Get()->init();
    listenToServer();
    Singleton<ResManager>::Get()->setResourcePath();
    Singleton<ResManager>::Get()->setUpdateResPath();
    tables().loadErrorCodeTables();
    Multiresolution::setDesignResolutionSize(engine::designSize.width, engine::designSize.height);
    Singleton<GamePrecedure>::Get()->init();
    // The first page opens last, when the services and paths above are in place.
    Singleton<PageFunction>::Get()->gotoFunction(PAGE_LOGO);
    return true;
}

void GameApp::focusLost() {
    GamePrecedure& game = *Singleton<GamePrecedure>::Get();
    // Only an undecided level is paused. A match cannot wait for one player, and a running
    // tutorial is left alone.
    if (game.getIncheckPoint() && !battle().getIsPvp() && !Singleton<GuideManager>::Get()->getIsRunning()) {
        game.setGameIng(false);
        Singleton<PageFunction>::Get()->gotoFunction(PAGE_PAUSE);
    }
}

void GameApp::toBackground() {
    mLeft = engine::Clock::now();
    engine::Stage::get().stopFrames();
    // Called directly, so that a level is paused here even if no loss of focus was reported.
    focusLost();
    player().saveToFile();  // the phone may end it there
    // The others fight on, and one of them has to be the host.
    if (isInMatch()) Singleton<NetManager>::Get()->DisConnect();
    // An interrupted opening video counts as seen, else the loading would wait for it.
    VideoManager& video = *Singleton<VideoManager>::Get();
    video.setVideoState(VideoManager::VS_COMPLETED);
    video.removeVideoLayer();
}

void GameApp::toForeground() {
    engine::Stage::get().startFrames();
    player().resetPower();
    // Never negative, even if the clock now shows less than at the departure.
    const double away = std::max(engine::Clock::now() - mLeft, 0.0);
    Singleton<PowerGiftControl>::Get()->updateTime(static_cast<float>(away));
    LoginProxy& login = *Singleton<LoginProxy>::Get();
    login.sendTodayRqst();
    // toBackground() has cut the connection of a match, so the player has to enter again;
    // otherwise the login only hears how long he was away.
    isInMatch() ? login.enterAgain() : login.comeBack(away);
}
