/*
 * Creates a soldier together with its view and passes place, order, rotation and facing on to that
 * view, which holds the position. The view is used unchecked, so init must have succeeded first.
 */
#include "game/battle/Solider.h"

#include "game/battle/SoliderView.h"

engine::Ptr<Solider> Solider::create(eCampType source, eCampType target) {
    return engine::make<Solider>(source, target);
}

Solider::Solider(eCampType source, eCampType target) : camp(source), target(target) {}

Solider::~Solider() = default;

bool Solider::init() {
    if (camp == ECAMP_TYPE_None || target == ECAMP_TYPE_None) return false;
    view = SoliderView::create(this);
    return view.get() != nullptr;
}

engine::Vec2 Solider::getPosition() const {
    return view->getWorldPosition();
}

void Solider::setLocalPosition(float x, float y) {
    view->setPosition(x, y);
}

void Solider::setLocalZOrder(int order) {
    view->setOrder(order);
}

void Solider::setLocalRotation(float degrees) {
    view->setRotation(degrees);
}

void Solider::faceLeft() {
    view->face(true);
}

void Solider::faceRight() {
    view->face(false);
}

void Solider::doDead() {
    // Hides only the walking sprite; the ghost is added to the view itself and so stays visible.
    view->show(false);
    view->playDeadAni();
    addStatus(dead);
}
