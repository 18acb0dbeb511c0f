/*
 * Shows the lost level with an animated figure, a star node and a glow, and leads on to the level
 * map or a restart through LevelRestart. The stars are created once in init and reset each time
 * the window is shown.
 */
#include "game/ui/dialogs/FailDialog.h"

#include "game/app/Singleton.h"
#include "game/basic/SoundManager.h"
#include "game/basic/ui/PageFunction.h"

FailDialog::FailDialog() : LevelRestart(static_cast<Window&>(*this)) {}

bool FailDialog::init() {
    engine::Node* const root = loadUI("ui/FailDialog.csb");
    if (!root) return false;
    onLocateClickCallback(root);

    setAnimation("fla_shibai");
    engine::Node* const centre = getCenter() ? getCenter() : root;
    mStars = StarLvNode::create();
    centre->add(mStars, 10);
    const auto glow = engine::Skeleton::create("fla_shibai_ADDITIVE");
    glow->setBlend(engine::Blend::additive);
    glow->onMovement([this](engine::Skeleton* armature, engine::MovementEvent event,
                            const std::string& movement) { windowAniCallback(armature, event, movement); });
    // The glow is added at depth 11, over the stars at 10.
    centre->add(glow, 11);
    setPopType(POP_OWN);
    return true;
}

void FailDialog::onShow() {
    if (mStars) mStars->resetStarStr();
}

void FailDialog::onMenuItemAction(std::string name, engine::Widget*) {
    eMusicType sound = EFFECT_CLICK;
    if (name == "onResultBack") {
        Singleton<PageFunction>::Get()->gotoFunction(PAGE_SELECT_LEVEL);
        setShow(false);
        sound = EFFECT_BACK;
    } else if (name == "onResult" && !restartLevel()) {
        return;
    }
    Singleton<SoundManager>::Get()->playMusicEffect(sound, false);
}
