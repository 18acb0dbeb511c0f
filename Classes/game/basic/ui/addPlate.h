#pragma once

#include "engine/ui/Text.h"

// A dark plate behind a text that floats over anything.
void addPlate(engine::Text& text);
