#pragma once

// What a buff changes.
enum eBuffType : int {
    EBUFF_TYPE_None = 0,
    EBUFF_TYPE_MoveSpeed = 1,
    EBUFF_TYPE_AttackSpeed = 2,
    EBUFF_TYPE_Defence = 3,
    EBUFF_TYPE_FillPeople = 4,  // at once, some buildings of the camp
    EBUFF_TYPE_ProduceSpeed = 5,
    EBUFF_TYPE_Attack = 6,
};
