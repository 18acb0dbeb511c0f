#pragma once

// A field of a table record: COLUMN with a getter, FIELD with a setter as well. A start value may follow.
#define TABLE_COLUMN(type, name, ...) \
public:                               \
    virtual type get##name() const {  \
        return m##name;               \
    }                                 \
                                      \
private:                              \
    type m##name = type(__VA_ARGS__)

#define TABLE_FIELD(type, name, ...)     \
public:                                  \
    virtual void set##name(type value) { \
        m##name = value;                 \
    }                                    \
    TABLE_COLUMN(type, name, __VA_ARGS__)
