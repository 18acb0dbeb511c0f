#pragma once

// Animations of a building.
enum eBuildAni : int {
    EBUILD_ANI_Stand = 0,
    EBUILD_ANI_BeHurt = 1,
    EBUILD_ANI_RightSkillStart = 2,  // a barracks sends soldiers to its left
    EBUILD_ANI_RightSkillIng = 3,
    EBUILD_ANI_RightSkillEnd = 4,
    EBUILD_ANI_LeftSkillStart = 5,  // to its right
    EBUILD_ANI_LeftSkillIng = 6,
    EBUILD_ANI_LeftSkillEnd = 7,
    EBUILD_ANI_Shoot = 8,
    EBUILD_ANI_RangeStart = 10,
    EBUILD_ANI_RangeStand = 11,
    EBUILD_ANI_AddPeople = 12,
    EBUILD_ANI_ExchangeStart = 13,
    EBUILD_ANI_ExchangeEnd = 14,
    EBUILD_ANI_Loss = 15,
    EBUILD_ANI_HeavyLoss = 16,
};
