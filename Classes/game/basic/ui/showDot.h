#pragma once

#include "engine/stage/Node.h"

// The red dot on an entry behind which something waits, at this place of it.
void showDot(engine::Node& entry, bool show, engine::Vec2 place);
