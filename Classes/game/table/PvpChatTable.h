/*
 * Holds the chat phrases, reachable by id or by group. The groups are filled as the rows are read
 * and point to the same records as the index by id.
 */
#pragma once

#include "game/table/KeyedTable.h"

// A phrase for the quick chat of a match.
struct PvpChat {
    int id = 0;
    int type = 0;  // group; 5: the fixed phrases
    std::string typeName;
    std::string text;
    int extra5 = 5;

    void readline(TableRow& row) { row >> id >> type >> typeName >> text >> extra5; }
};

class PvpChatTable : public KeyedTable<PvpChat, &PvpChat::id> {
public:
    using Groups = std::map<int, std::vector<const PvpChat*>>;

    PvpChatTable();

    void readline(TableRow& row) override;

    const PvpChat* getPvpChat(int id) const { return find(id); }
    // Null for a type without rows, so a vector that is returned has at least one phrase.
    const std::vector<const PvpChat*>* getChatType(int type) const;
    const Groups& getPvpChatMap() const { return groups; }

private:
    Groups groups;
};
