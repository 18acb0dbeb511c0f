/*
 * Numbers the effects of props from 1 to 8; no effect is 8, not 0.
 */
#pragma once

// What a prop does.
enum ePropType : int {
    EPROP_TYPE_ToBarracks = 1,
    EPROP_TYPE_ToInstitute = 2,
    EPROP_TYPE_ToTurret = 3,
    EPROP_TYPE_FullPeople = 4,
    EPROP_TYPE_AddTime = 5,
    EPROP_TYPE_Cook = 6,
    EPROP_TYPE_Freeze = 7,
    EPROP_TYPE_None = 8,
};
