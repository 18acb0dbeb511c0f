/*
 * Splits a stored time into calendar fields, converting it anew on each call.
 */
#include "game/user/CVTime.h"

tm* CVTime::GetLocalTm(tm* record) const {
    return record ? localtime_r(&time, record) : localtime(&time);
}

// tm counts years from 1900: 124 stands for 2024.
int CVTime::GetYear() const {
    tm fields;
    return GetLocalTm(&fields) ? fields.tm_year + 1900 : 0;
}

// tm counts months from 0.
int CVTime::GetMonth() const {
    tm fields;
    return GetLocalTm(&fields) ? fields.tm_mon + 1 : 0;
}

int CVTime::GetDay() const {
    tm fields;
    return GetLocalTm(&fields) ? fields.tm_mday : 0;
}
