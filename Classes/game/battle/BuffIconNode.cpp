#include "game/battle/BuffIconNode.h"

// Not built yet: the icons of buffs
void BuffIconNode::start(eCampType, eBuffType, float) {}
void BuffIconNode::update() {}
void BuffIconNode::clearNode() {}
