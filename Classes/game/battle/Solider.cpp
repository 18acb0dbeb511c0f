#include "game/battle/Solider.h"

engine::Ptr<Solider> Solider::create(eCampType source, eCampType target) {
    return engine::make<Solider>(source, target);
}

bool Solider::init() {
    if (camp == ECAMP_TYPE_None || target == ECAMP_TYPE_None) return false;
    view = SoliderView::create(this);
    return view.get() != nullptr;
}

engine::Vec2 Solider::getPosition() const {
    return view->getWorldPosition();
}

void Solider::doDead() {
    view->show(false);
    view->playDeadAni();
    addStatus(dead);
}
