#pragma once

// A value of a class with a getter and a setter: VALUE(int, Score, 0) gives getScore(), setScore() and the
// private mScore. What follows it is private.
#define VALUE(type, name, start)         \
public:                                  \
    virtual type get##name() const {     \
        return m##name;                  \
    }                                    \
    virtual void set##name(type value) { \
        m##name = value;                 \
    }                                    \
                                         \
private:                                 \
    type m##name = start
