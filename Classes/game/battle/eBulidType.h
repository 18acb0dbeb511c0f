/*
 * Numbers the kinds of building, with 0 for no kind.
 */
#pragma once

enum eBulidType : int {
    EBUILD_TYPE_None = 0,
    EBUILD_TYPE_Barracks = 1,
    EBUILD_TYPE_Turret = 2,
    EBUILD_TYPE_Institute = 3,
    EBUILD_TYPE_Creeps = 4,
};
