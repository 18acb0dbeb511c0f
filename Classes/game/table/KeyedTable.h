#pragma once

#include <algorithm>
#include <deque>
#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/Log.h"
#include "game/table/TableReader.h"

// What the tables share. A record T has default values and a readline that lists its columns; the table keeps
// its records where they are until it dies, so that pointers to them stay valid.

// Records in file order.
template <class T>
class ListTable : public TableReader {
public:
    explicit ListTable(const char* fileName, int headerLines = 2)
        : fileName(fileName), headerLines(headerLines) {}

    bool init() override {
        init(fileName);
        return true;
    }
    bool init(const std::string& path) { return parse(path, headerLines); }
    void readline(TableRow& row) override { rows.emplace_back().readline(row); }

protected:
    // The first record whose value (a member or a getter) equals the wanted one, or null.
    template <class Value, class Wanted>
    const T* findFirst(Value value, Wanted wanted) const {
        for (const T& row : rows) {
            if (std::invoke(value, row) == wanted) return &row;
        }
        return nullptr;
    }

    std::deque<T> rows;
    const char* const fileName;

private:
    int headerLines;
};

// Records found by a key, which is a member or a getter of theirs. Of two records with one key the first is
// found. Keys are compared as unsigned numbers unless told otherwise.
template <class T, auto key, class Key = unsigned>
class KeyedTable : public ListTable<T> {
public:
    using ListTable<T>::ListTable;

    void readline(TableRow& row) override {
        ListTable<T>::readline(row);
        addToIndex(this->rows.back());
    }

protected:
    // Sorted by key. The files are too, so that nearly every record goes to the end.
    using Index = std::vector<std::pair<Key, T*>>;

    void addToIndex(T& record) {
        const auto id = static_cast<Key>(std::invoke(key, std::as_const(record)));
        const auto place = index.empty() || index.back().first < id ? index.end() : placeOf(id);
        if (place == index.end() || place->first != id) {
            index.emplace(place, id, &record);
        } else {
            engine::log("[warn]%s: a second row %d, the first one counts", this->fileName,
                        static_cast<int>(id));
        }
    }
    T* find(int id) const {
        const auto place = placeOf(static_cast<Key>(id));
        return place != index.end() && place->first == static_cast<Key>(id) ? place->second : nullptr;
    }
    template <class Row = const T>
    std::map<Key, Row*> list() const {
        return {index.begin(), index.end()};
    }

    Index index;

private:
    typename Index::const_iterator placeOf(Key id) const {
        return std::lower_bound(index.begin(), index.end(), id,
                                [](const auto& entry, Key wanted) { return entry.first < wanted; });
    }
};
