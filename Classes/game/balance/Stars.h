#pragma once

#include <memory>

#include "game/balance/BaseStar.h"

// The kinds of star conditions, by the tag that begins their text in the level table: "tag#N", or "tag#" and
// ids of BuildIns rows. Null for a tag that there isn't.
std::unique_ptr<BaseStar> createStar(int tag, std::stringstream& parameters);
