#pragma once

// A field of a table record with its getter, and with a setter as well. The default value may follow the
// name.
#define TABLE_COLUMN(type, name, ...) \
public:                               \
    virtual type get##name() const {  \
        return m##name;               \
    }                                 \
                                      \
private:                              \
    type m##name {                    \
        __VA_ARGS__                   \
    }

#define TABLE_FIELD(type, name, ...)     \
public:                                  \
    virtual void set##name(type value) { \
        m##name = value;                 \
    }                                    \
    TABLE_COLUMN(type, name, __VA_ARGS__)
