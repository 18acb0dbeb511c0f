#pragma once

#include <utility>
#include <vector>

// Walks the records of a table in the order of their keys.
template <class T>
class ConstMapIterator {
public:
    explicit ConstMapIterator(const std::vector<std::pair<unsigned, T*>>& records)
        : at(records.begin()), end(records.end()) {}

    bool hasMoreElements() const { return at != end; }
    const T* getNext() { return (at++)->second; }

private:
    typename std::vector<std::pair<unsigned, T*>>::const_iterator at, end;
};
