#pragma once

// The look of a building: 0 to 8 that of the camp of this number, 9 to 14 that of creeps of type 1 to 6.
enum eExpressType : int {
    EEXPRESS_TYPE_Neutral = 0,
    EEXPRESS_TYPE_Creeps1 = 9,
    EEXPRESS_TYPE_Creeps6 = 14,
    EEXPRESS_TYPE_Closed = 15,  // a creeps building without creeps
};
