/*
 * Flies gained items from a point to a receiver, which is shown from the first addItem() on.
 * addReceiver() has to come first, since items are ignored without a receiver. Each item puts one
 * entry into a queue and runs flight(), near whose end arrive() takes one entry off;
 * removeReceiver() hides the receiver only when the queue is empty. A partner that is not kept is
 * hidden while items are on their way.
 */
#include "game/basic/ui/ActionGain.h"

#include "engine/core/Random.h"
#include "engine/draw/Particles.h"
#include "engine/draw/Sprite.h"
#include "engine/stage/Actions.h"
#include "engine/ui/Find.h"

using engine::Vec2;

namespace {

constexpr int itemOrder = 10;
constexpr int flashTag = 11;

engine::Ptr<engine::Action> flyTo(Vec2 goal) {
    constexpr float seconds = 0.5f;
    return engine::together(
        {engine::easeIn(engine::moveTo(seconds, goal), 2), engine::scaleBy(seconds, 0.8f)});
}

}  // namespace

bool ActionGain::init() {
    // With a layer of their own, items and particles can be cleared together without touching the
    // receiver.
    mItemLayer = engine::Node::create();
    add(mItemLayer, itemOrder);
    return Node::init();
}

void ActionGain::addReceiver(eReceiverType type, const engine::Ptr<engine::Node>& receiver, Vec2 position,
                             bool keepPartner, engine::Node* partner) {
    if (mReceiver || !receiver) return;
    mType = type;
    mReceiver = receiver;
    mReceiverPosition = position;
    mKeepPartner = keepPartner;
    mPartner = partner;
    mReceiver->setPosition(position);
    mReceiver->setVisible(false);
    add(mReceiver);
}

void ActionGain::addItem(const std::string& frameName, Vec2 start, int32_t amount, int32_t countStart) {
    addItem(engine::Sprite::create(frameName), start, amount, countStart);
}

void ActionGain::addItem(const engine::Ptr<engine::Node>& item, Vec2 start, int32_t amount,
                         int32_t countStart) {
    if (!mReceiver || !item) return;
    showPartner(false);
    mReceiver->setVisible(true);
    // An empty queue marks a new flight, so this has to be tested before the push below. The
    // countStart of items that join a running flight is ignored.
    if (mType == RECEIVER_COUNT && mPending.empty()) {
        mCount = countStart;
        mCountText = engine::find<engine::Text>(mReceiver, "Text_1");
        showCount();
    }
    mPending.push(amount);

    item->setPosition(start);
    mItemLayer->add(item);
    item->stopActions();
    item->run(flight(start));
}

// Out of the start in a curve to the ground, two little hops, and on to the receiver.
engine::Ptr<engine::Action> ActionGain::flight(Vec2 start) {
    const int way = -engine::Random::integer(0, 160);
    const auto turn = static_cast<float>(engine::Random::integer(0, 360));
    // From a start of (300, 400) with a way of -100, the ground is (200, 200) and the top (250,
    // 500). The whole sequence takes 3 seconds.
    const Vec2 ground = start + Vec2{static_cast<float>(way), -200};
    const Vec2 top = start + Vec2{static_cast<float>(way / 2), 100};
    return engine::sequence({
        engine::together({engine::curveTo(0.5f, top, ground, ground), engine::rotateBy(0.5f, turn)}),
        engine::moveTo(0.4f, ground + Vec2{-1, 15}),
        engine::moveTo(0.4f, ground),
        engine::moveTo(0.4f, ground + Vec2{1, 10}),
        engine::moveTo(0.4f, ground),
        engine::wait(0.3f),
        engine::callWithNode([this](engine::Node* item) { addParticles(item); }),
        flyTo(mReceiverPosition),
        engine::wait(0.1f),
        engine::call([this] { arrive(); }),
        engine::removeSelf(),
    });
}

void ActionGain::addParticles(engine::Node* item) {
    const auto particles = engine::Particles::create("solider_return.plist");
    particles->setPosition(item->position());
    mItemLayer->add(particles, -1);
    // The same flyTo() keeps the particles with the item; their longer wait lets them outlast it
    // by 0.2 seconds.
    particles->run(engine::sequence({flyTo(mReceiverPosition), engine::wait(0.3f), engine::removeSelf()}));
}

// The list may have been cleared while the thing was on its way: then it counts for nothing.
void ActionGain::arrive() {
    if (mType == RECEIVER_COUNT && !mPending.empty()) {
        mCount += mPending.back();
        showCount();
    }
    if (!mPending.empty()) mPending.pop();
    // A counting receiver may be hidden at once, while a bouncing one has to wait for the end of
    // its bounce, whose last step calls removeReceiver().
    if (mType == RECEIVER_COUNT) {
        removeReceiver();
    } else {
        bounceReceiver();
    }
}

void ActionGain::bounceReceiver() {
    // An arrival during a bounce starts it anew. The one broken off may have left the scale
    // anywhere between 1 and 1.3, hence the reset to 1, and its pending removeReceiver() is made
    // up for by the new sequence.
    mReceiver->stopActions();
    mReceiver->run(engine::sequence({
        engine::setScaleStep(1),
        engine::scaleTo(0.2f, 1.3f),
        engine::scaleTo(0.2f, 1),
        engine::call([this] { removeReceiver(); }),
    }));
    const auto flash = engine::Skeleton::create("fla_TB");
    flash->play("play");
    flash->setPosition(mReceiver->size().width / 2, mReceiver->size().height / 2);
    mReceiver->removeTag(flashTag);
    mReceiver->add(flash, 1, flashTag);
}

void ActionGain::removeReceiver() {
    if (!mPending.empty() || !mReceiver) return;
    showPartner(true);
    mReceiver->removeTag(flashTag);
    mReceiver->setVisible(false);
}

void ActionGain::stopActionGain() {
    showPartner(true);
    mItemLayer->removeAll();
    // Entries left behind would have no item to take them off, and would keep removeReceiver()
    // from hiding the receiver and addItem() from taking a new countStart.
    clearItemList();
}

void ActionGain::showPartner(bool show) {
    if (mPartner && !mKeepPartner) mPartner->setVisible(show);
}

void ActionGain::showCount() {
    if (mCountText) mCountText->setText(std::to_string(mCount));
}
