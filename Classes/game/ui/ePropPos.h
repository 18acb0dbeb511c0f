#pragma once

// The places of the prop bar, from the left.
enum ePropPos : int { EPROP_POS_1 = 1, EPROP_POS_2, EPROP_POS_3 };
