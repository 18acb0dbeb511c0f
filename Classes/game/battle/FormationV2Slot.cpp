/*
 * Ties a soldier to his place in a row and passes position, order, rotation and facing on to him.
 * putEntity() and takeEntity() keep both sides of the link in step: the soldier's pointer to the
 * slot and his view under the row. Collisions are kept per map object and summed up into one
 * sideways speed.
 */
#include "game/battle/FormationV2Slot.h"

#include <algorithm>

#include "game/battle/FormationV2Row.h"
#include "game/battle/SoliderView.h"

FormationV2Slot::~FormationV2Slot() {
    if (entity) entity->setFormationSlot(nullptr);  // a shell on its way may still hold the soldier
}

void FormationV2Slot::putEntity(const engine::Ptr<Solider>& solider) {
    if (!solider) return;
    entity = solider;
    entity->setFormationSlot(this);
    if (entity->getView()) row->add(engine::Ptr<engine::Node>(entity->getView()));
}

engine::Ptr<Solider> FormationV2Slot::takeEntity() {
    if (!entity) return nullptr;
    row->remove(entity->getView());
    entity->setFormationSlot(nullptr);
    return std::move(entity);
}

void FormationV2Slot::setRealPosition(float x, float y) {
    if (entity) entity->setLocalPosition(x, y);
    // Recorded even for an empty slot, since the row reads it back in its next update.
    realPosition = {x, y};
}

void FormationV2Slot::setLocalZOrder(int order) {
    if (entity) entity->setLocalZOrder(order);
}

void FormationV2Slot::setRotation(float degrees) {
    if (entity) entity->setLocalRotation(degrees);
}

void FormationV2Slot::setFlippedX(bool flipped) {
    if (!entity) return;
    flipped ? entity->faceLeft() : entity->faceRight();
}

// Two objects pushing the same way make 100, limited to 70; pushes from opposite sides cancel to
// 0, which the row treats as not dodging.
float FormationV2Slot::getDodgeSpeed() const {
    float sum = 0;
    for (const Dodge& dodge : dodges) sum += dodge.speed;
    return std::clamp(sum, -DodgeMaxSpeed, DodgeMaxSpeed);
}

void FormationV2Slot::addCollision(int objectUid, float speed) {
    // Replaces an earlier entry, so repeated reports of one object do not add up.
    removeCollision(objectUid);
    dodges.push_back({objectUid, speed});
}

void FormationV2Slot::removeCollision(int objectUid) {
    std::erase_if(dodges, [objectUid](const Dodge& dodge) { return dodge.objectUid == objectUid; });
}
