/*
 * Shows a camp's portrait with a morale arc, a glow, a name or score and a chat bubble, spread
 * over one node of the battle page. initWithCampType puts the view into that node and initSelf
 * adds the bar and the glow beside it; the other parts are looked up through the parent. From then
 * on messages drive it: morale moves the arc, switches the glow and may send particles from a
 * building, while chat fills the bubble. changeCampType hands the same view to another camp.
 */
#include "game/battle/MoraleView.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/draw/Particles.h"
#include "engine/stage/Actions.h"
#include "engine/ui/Find.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Text.h"
#include "game/app/FormatText.h"
#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/balance/ModeResoure.h"
#include "game/basic/MessageManager.h"
#include "game/basic/ScreenMessages.h"
#include "game/basic/ui/FriendSystem.h"
#include "game/battle/BaseBuild.h"
#include "game/battle/BattleControl.h"
#include "game/pvp/PvpControl.h"
#include "game/social/ChattingControl.h"
#include "game/ui/BattleView.h"

namespace {

constexpr int partOrder = 1, partTag = 100, bubbleTag = 11, bubbleOrder = 2, particleOrder = 110;
constexpr int chatOfMatch = 2;
constexpr float barScale = 0.8f, iconScale = 0.8f, glowScale = 0.75f;
constexpr float flightSeconds = 0.5f;
constexpr float widestName = 118, phraseFromMiddle = 8;

// The bar is an arc: it starts at this percentage of the circle, and a quarter of it is full morale.
struct Style {
    const char* barPicture;
    float barStart;
    const char* glow;
    const char *ownBackground, *otherBackground;
};
// Upper arcs run from 50 percent at morale 0 to 75 at morale 100, lower ones from 75 to 100.
constexpr Style upperStyle = {"ui/battle/ui_battle_Battle_jindut.png", 50, "fla_benergyA",
                              "ui/battle/Battle_bg_9.png", "ui/battle/Battle_bg_92.png"};
constexpr Style lowerStyle = {"ui/battle/ui_battle_Battle_ju.png", 75, "fla_benergyB",
                              "ui/battle/Battle_bg_10.png", "ui/battle/Battle_bg_102.png"};
// In percent of the circle, like the bar: 20 is reached at a morale of 80, since showMorale
// divides by 4.
constexpr float glowFrom = 20;  // above the start of the bar

// Indexed by lookOf, so there must be an entry for each look from 0 to 3.
constexpr const char* icons[] = {"ui/Icon/Icon_bz.png", "ui/Icon/Icon_zz.png", "ui/Icon/Icon_hbb.png",
                                 "ui/Icon/Icon_cake.png"};

// A camp of a level and its counterpart in a match share a look: 0 to 3, -1 for all others.
int lookOf(int camp) {
    // Player (1) and Pvp1 (5) both give 0, Computer3 (4) and Pvp4 (8) both give 3; Neutral, Creeps
    // and None lie outside the range.
    return camp >= ECAMP_TYPE_Player && camp <= ECAMP_TYPE_Pvp4 ? (camp - ECAMP_TYPE_Player) % 4 : -1;
}

}  // namespace

engine::Ptr<MoraleView> MoraleView::create(eCampType camp, MORALE_POSITION position) {
    return engine::make<MoraleView>(camp, position);
}

bool MoraleView::init() {
    Singleton<MessageManager>::Get()->regisiterMessageHandler(MSG_MORALE_SHOW, this);
    Singleton<MessageManager>::Get()->regisiterMessageHandler(MSG_CHAT_MSG, this);
    return Node::init();
}

MoraleView::~MoraleView() {
    // The glow can outlive this view, and its callback holds a bare this that must not be used any
    // more.
    if (glow) glow->onMovement(nullptr);  // it belongs to the page
}

void MoraleView::initWithCampType(engine::Node* slotNode) {
    slotNode->setVisible(true);
    // The view copies the slot's position although it becomes its child: onReceiveMassage uses
    // position() as the end point of the particles.
    setPosition(slotNode->position());
    setAnchor(slotNode->anchor());
    // Must come before initSelf, which returns at once without a parent.
    slotNode->add(engine::Ptr<engine::Node>(this), partOrder, partTag);
    initSelf();
}

// The bar has the portrait's tag: the page finds the portrait, which is added first.
void MoraleView::initSelf() {
    if (!parent()) return;
    const Style& style = isUpper() ? upperStyle : lowerStyle;
    bar = engine::ProgressDisplay::create(engine::Sprite::create(style.barPicture),
                                          engine::ProgressDisplay::Kind::radial);
    bar->setReversed(true);
    bar->setScale(barScale);
    parent()->add(bar, partOrder, partTag);

    glowState = none;
    glow = engine::Skeleton::create(style.glow);
    glow->setScale(-glowScale, glowScale);
    if (place == MORALE_POSITION_2) glow->setX(glow->position().x + 1);
    glow->setVisible(false);
    glow->onMovement([this](engine::Skeleton* skeleton, engine::MovementEvent event,
                            const std::string& movement) { animationCallback(skeleton, event, movement); });
    parent()->add(glow);

    changeIco();
    changeName();
    changeIconBg(place, camp == battle().getOwnCamp());
}

void MoraleView::changeCampType(eCampType value) {
    camp = value;
    changeIco();
    changeName();
    changeIconBg(place, camp == battle().getOwnCamp());
    // changeIco has emptied the arc, so the glow starts over too; with the old state kept,
    // doPlayBorn could take the glow for running and not play it.
    glowState = none;
    if (!glow) return;
    glow->stopMovement();
    glow->setVisible(false);
}

engine::Node* MoraleView::findPart(const std::string& name) const {
    return parent() ? parent()->findName(name) : nullptr;
}

void MoraleView::changeIco() {
    const int look = lookOf(camp);
    if (look >= 0) {
        std::string icon = icons[look];
        // In a match the icon of the player replaces that of the camp; if its name is empty, the
        // picture stays as it was.
        if (battle().getIsPvp()) {
            const int id = Singleton<PvpControl>::Get()->getPvpPlayerIconId(camp);
            icon = FriendSystem::GetPlayerIconNameFromId(id);
        }
        auto* picture = dynamic_cast<engine::Picture*>(findPart("Image_15"));
        if (picture && !icon.empty()) {
            picture->setPicture(icon);
            picture->setScale(iconScale);
        }
    }
    if (bar) bar->setPercent((isUpper() ? upperStyle : lowerStyle).barStart);
}

void MoraleView::changeIconBg(MORALE_POSITION position, bool own) {
    const Style& style = position <= MORALE_POSITION_2 ? upperStyle : lowerStyle;
    auto* background = dynamic_cast<engine::Sprite*>(findPart("Sprite_1"));
    if (!background) return;
    background->setFrame(engine::SpriteFrames::get().find(own ? style.ownBackground : style.otherBackground));
}

void MoraleView::changeName() {
    const bool pvp = battle().getIsPvp();
    auto* name = dynamic_cast<engine::Text*>(findPart("mName"));
    if (name && pvp) name->setText(Singleton<PvpControl>::Get()->getPvpPlayerName(camp));
    if (name) {
        // Only shrinks: a name 236 wide gets 118 / 236 = 0.5, one 100 wide stays at 1. The text is
        // set before, because the width depends on it.
        const float scale = widestName / std::max(widestName, name->size().width);
        // In a mirrored place the negative scale turns the text back, so that it can be read.
        name->setScale(isMirrored() ? -scale : scale, scale);
        name->setVisible(pvp);
    }
    if (engine::Node* background = findPart("Image_1")) background->setVisible(pvp);
    engine::Node* bubble = parent() ? parent()->findTag(bubbleTag) : nullptr;
    if (bubble) bubble->setVisible(false);
}

void MoraleView::showScore() {
    const Camp* owner = battle().getTargetCamp(camp);
    auto* score = dynamic_cast<engine::Text*>(findPart("mName"));
    // In a match this label carries the player's name. Outside one changeName hides it, so the
    // score must be shown again after a change of camp.
    if (!owner || !score || battle().getIsPvp()) return;
    score->setText(formatText("%d/%d", static_cast<int>(owner->getResScore()), ModeResoure::winningScore));
    score->setVisible(true);
    if (engine::Node* background = findPart("Image_1")) background->setVisible(true);
}

void MoraleView::onReceiveMassage(GameMessage* message) {
    if (const auto* chat = dynamic_cast<MessageChatMsg*>(message)) {
        if (chat->getChatType() == chatOfMatch) changeChatMsg();
        return;
    }
    const auto* change = dynamic_cast<MessageMoraleShow*>(message);
    // Compares looks, not camps, so a message for Player also moves the view of Pvp1. Without the
    // check for -1, Neutral and Creeps would match each other.
    if (!change || lookOf(camp) < 0 || lookOf(change->getCampType()) != lookOf(camp)) return;
    showMorale(change->getMoraleValue());
    if (change->getSrcID() <= 0) return;
    const BaseBuild* source = battle().getTargetBuildByIns(change->getSrcID());
    if (source) playMoraleParticle(source->getPosition(), position());
}

void MoraleView::showMorale(float morale) {
    if (!bar) return;
    const float start = (isUpper() ? upperStyle : lowerStyle).barStart;
    // A morale of 60 gives 50 + 15 = 65 in an upper place and 75 + 15 = 90 in a lower one.
    const float percent = start + morale / 4;
    bar->setPercent(percent);
    percent >= start + glowFrom ? doPlayBorn() : doPlayEnd();
}

// Each portrait looks whether the newest phrase is its player's; the one that shows it takes it away.
void MoraleView::changeChatMsg() {
    auto& phrases = Singleton<ChattingControl>::Get()->getchatPvpHty();
    if (phrases.empty() || !parent()) return;
    if (Singleton<PvpControl>::Get()->getCampTypeByUid(phrases.front()->uin) != camp) return;
    // Copied before pop_front, which may free the phrase.
    const std::string phrase = phrases.front()->content;
    phrases.pop_front();

    engine::Ptr<engine::Node> bubble = parent()->findTag(bubbleTag);
    if (!bubble) {
        bubble = engine::loadLayout("ui/BubblePanel.csb");
        if (!bubble) return;
        parent()->add(bubble, bubbleOrder, bubbleTag);
        bubble->setPosition(192.27f, isUpper() ? -85 : 85);
    }
    if (auto* const background = engine::find<engine::Sprite>(bubble, "MsgBg")) {
        background->setPicture(isUpper() ? "ui/PVP/chat_up.png" : "ui/PVP/chat_down.png");
    }
    if (auto* const label = engine::find<engine::Text>(bubble, "MsgLabel")) {
        label->setText(phrase);
        label->setScaleX(isMirrored() ? -1 : 1);
        label->setY(isUpper() ? -phraseFromMiddle : phraseFromMiddle);  // away from the tail
    }
    bubble->setVisible(true);
    // The last fade may have left the bubble transparent, and one still running would dim the new
    // phrase; both are undone before the new 3 seconds of waiting and 2 of fading.
    bubble->setOpacity(255);
    bubble->stopActions();
    bubble->run(engine::sequence({engine::wait(3), engine::fadeOut(2)}));
}

// ---- the glow of a high morale

void MoraleView::playGlow(GlowState state, const std::string& movement, int loop) {
    glowState = state;
    if (!glow) return;
    glow->setVisible(true);
    glow->play(movement, -1, loop);
}

void MoraleView::doPlayBorn() {
    // Reached with every high morale value, so a glow that is rising or standing is left alone;
    // after its end it rises again.
    if (glowState != born && glowState != stand) playGlow(born, "born", -1);
}

void MoraleView::doPlayStand() {
    if (glowState != stand) playGlow(stand, "stand", 1);
}

void MoraleView::doPlayEnd() {
    // Ends only a glow that has begun; while the morale stays low nothing plays.
    if (glowState != none && glowState != end) playGlow(end, "end", -1);
}

void MoraleView::animationCallback(engine::Skeleton*, engine::MovementEvent event,
                                   const std::string& movement) {
    if (event == engine::MovementEvent::complete && movement == "born") doPlayStand();
}

void MoraleView::playMoraleParticle(engine::Vec2 from, engine::Vec2 to) {
    engine::log("[trace]endPos is %f,%f", to.x, to.y);
    const auto particle = engine::Particles::create("solider_return.plist");
    particle->setPosition(from);
    particle->setRemovesItself(true);
    const engine::Vec2 half = (to - from) / 2;
    const engine::Vec2 bulges[] = {half.turnedLeft() / 2, {}, half.turnedRight() / 2};
    // The control point is the middle of the way, or that point moved sideways by a quarter of the
    // distance: from (0, 0) to (200, 0) it is (100, 0) or 50 to either side.
    const engine::Vec2 control = from + half + bulges[engine::Random::integer(0, 2)];
    particle->run(engine::curveTo(flightSeconds, control, control, to));
    battle().getBattleView()->add(particle, particleOrder);
}
