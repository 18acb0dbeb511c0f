/*
 * Plays the countdown before a battle and releases the battle when it completes. Two skeletons are
 * prepared, one for levels and one for matches; onShow() stops both and plays the fitting one, and
 * both report to animationCallback(). update() makes the visible one follow the state of the game,
 * so visibility decides which countdown counts.
 */
#include "game/ui/GameReady.h"

#include "engine/ui/Layouts.h"
#include "engine/ui/Widget.h"
#include "game/app/GamePrecedure.h"
#include "game/app/Singleton.h"
#include "game/basic/postMessage.h"
#include "game/battle/BattleControl.h"
#include "game/ui/BattleView.h"
#include "game/ui/PropsControl.h"

bool GameReady::init() {
    root = engine::loadLayout("GenerlPage.csb");
    if (!Node::init() || !root) return false;
    // The buttons of the page below work already, and the level's goal is to be read.
    if (auto* wrapper = dynamic_cast<engine::Widget*>(root.get())) wrapper->setTouchable(false);
    if (engine::Node* shade = root->findName("mShade")) shade->setVisible(false);
    levelCountdown = createCountdown("fla_PVEdaoshu_fixed");
    matchCountdown = createCountdown("fla_daoshu_fixed");
    add(root);
    scheduleUpdate();
    return true;
}

engine::Ptr<engine::Skeleton> GameReady::createCountdown(const std::string& name) {
    const auto countdown = engine::Skeleton::create(name);
    countdown->onMovement(
        [this](engine::Skeleton* skeleton, engine::MovementEvent event, const std::string& movement) {
            animationCallback(skeleton, event, movement);
        });
    engine::Node* container = root->findName("mContainer");
    (container ? container : this)->add(countdown);
    return countdown;
}

// Hidden or not, a countdown runs on, and its end would begin the next battle.
void GameReady::stop() {
    for (engine::Skeleton* countdown : {levelCountdown.get(), matchCountdown.get()}) {
        countdown->stopMovement();
        countdown->setVisible(false);
    }
    setVisible(false);
}

void GameReady::onShow() {
    // Ends a countdown that may still be running, so that just one can complete and the battle is
    // not begun twice.
    stop();
    engine::Skeleton& countdown =
        *(Singleton<BattleControl>::Get()->getIsPvp() ? matchCountdown : levelCountdown);
    countdown.setVisible(true);
    countdown.play("play");
    setVisible(true);
}

// A pause holds actions only.
void GameReady::update(float) {
    if (!isVisible()) return;
    const bool runs = Singleton<GamePrecedure>::Get()->getGameIng();
    for (engine::Skeleton* countdown : {levelCountdown.get(), matchCountdown.get()}) {
        // Acts only when playing and running differ, so a countdown is paused or resumed once per
        // change and not in every frame.
        if (!countdown->isVisible() || countdown->isPlaying() == runs) continue;
        runs ? countdown->resumeMovement() : countdown->pauseMovement();
    }
}

void GameReady::animationCallback(engine::Skeleton*, engine::MovementEvent event, const std::string&) {
    // Other movement events also arrive here; only a full run may start the battle.
    if (event != engine::MovementEvent::complete) return;
    BattleControl& battle = *Singleton<BattleControl>::Get();
    battle.setBorning();
    Singleton<PropsControl>::Get()->initPropCd();
    battle.getBattleView()->setEnbelTouch(true);
    // Posted after births, prop cooldowns and touch are set up, so whoever hears of the start
    // finds them ready.
    postMessage(MSG_GAME_START);
    setVisible(false);
}
