/*
 * Presents a won level and leads on from it. init builds the parts that stay, the star panel and
 * the glow; onShow refreshes the panel, adds an animation chosen by the stars won and starts
 * everything with "born"; onClose removes that animation. The buttons lead to the level map,
 * either directly or after moving on to the next level.
 */
#include "game/ui/dialogs/ResultDialog.h"

#include "game/app/GamePrecedure.h"
#include "game/app/Singleton.h"
#include "game/balance/BalanceControl.h"
#include "game/basic/SoundManager.h"
#include "game/basic/postMessage.h"
#include "game/basic/ui/PageFunction.h"
#include "game/guide/GuideManager.h"
#include "game/meta/AchieveControl.h"
#include "game/meta/eDayMission.h"
#include "game/table/TableManager.h"
#include "game/user/UserObj.h"

namespace {

// Read anew at each call, so after a successful nextLevel it gives the level moved to.
int currentLevel() {
    return Singleton<GamePrecedure>::Get()->getCurMapInfo()->checkPointId;
}

}  // namespace

bool ResultDialog::init() {
    engine::Node* const root = loadUI("ui/ResultDialogWin.csb");
    if (!root) return false;
    onLocateClickCallback(root);

    setAnimation("fla_shengli");
    engine::Node* const centre = getCenter() ? getCenter() : root;
    mStars = StarLvNode::create();
    centre->add(mStars, 10);
    mStarCentre = root->findName("mCenter_1");
    mGlow = createEffect("fla_shengli_ADDITIVE");
    mGlow->setBlend(engine::Blend::additive);
    centre->add(mGlow, 11);
    setPopType(POP_OWN);
    return true;
}

// It goes on with "stand" as the window's own animation does.
engine::Ptr<engine::Skeleton> ResultDialog::createEffect(const std::string& name) {
    auto effect = engine::Skeleton::create(name);
    // The callback keeps a bare pointer to the dialog, so an effect must not go on playing after
    // the dialog is gone.
    effect->onMovement([this](engine::Skeleton* armature, engine::MovementEvent event,
                              const std::string& movement) { windowAniCallback(armature, event, movement); });
    return effect;
}

void ResultDialog::onEnter() {
    ActionWindow::onEnter();
    Singleton<AchieveControl>::Get()->TipAchieveComplent();
    Singleton<UserObj>::Get()->saveToFile();
    Singleton<GuideManager>::Get()->registGuideMessage(currentLevel(), 1, SITUATION_VICTORY, getUIRoot(),
                                                       getUIRoot());
}

void ResultDialog::onShow() {
    if (mStars) mStars->resetStarStr();
    initStar();
    getArmature()->play("born");
    mGlow->play("born");
    postMessage(MSG_DAY_MISSION, MISSION_LEVEL);
}

void ResultDialog::initStar() {
    if (!mStarCentre) return;
    const int possible = Singleton<TableManager>::Get()->getCheckPointStars(currentLevel());
    const int won = Singleton<BalanceControl>::Get()->getStarNum();
    // With 2 of 3 possible stars the name is "fla_shengji_3xing2". A level without stars has an
    // animation of its own.
    const auto stars = createEffect(possible == 0 ? "fla_shengli_zi"
                                                  : "fla_shengji_" + std::to_string(possible) + "xing" +
                                                        std::to_string(won));
    stars->play("born");
    mStarCentre->add(stars);
}

void ResultDialog::onClose() {
    // initStar adds a new animation at each showing; without this they would pile up on one
    // another.
    if (mStarCentre) mStarCentre->removeAll();
}

void ResultDialog::onMenuItemAction(std::string name, engine::Widget*) {
    // While the guide holds its lock a tap does nothing, not even a sound.
    if (Singleton<GuideManager>::Get()->getGuideLock()) return;
    eMusicType sound = EFFECT_CLICK;
    if (name == "onResultNext") {
        goOn();
        setShow(false);
    } else if (name == "onResultBack") {
        Singleton<GuideManager>::Get()->unRegistGuideMessage(false);
        Singleton<PageFunction>::Get()->gotoFunction(PAGE_SELECT_LEVEL);
        setShow(false);
        sound = EFFECT_BACK;
    }
    Singleton<SoundManager>::Get()->playMusicEffect(sound, false);
}

// The level map then taps the next level.
void ResultDialog::goOn() {
    // This has to come before currentLevel is read below, since the message must name the next
    // level and not the one just won.
    const bool hasNext = Singleton<GamePrecedure>::Get()->nextLevel();
    Singleton<PageFunction>::Get()->gotoFunction(PAGE_SELECT_LEVEL);
    if (hasNext) {
        postMessage(MSG_ACHIEVE_GOTO, currentLevel());
    }
}
