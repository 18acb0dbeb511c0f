#pragma once

#include "game/table/KeyedTable.h"

// A sound. Tracks play, pause and play again; effects have only a file.
struct MusicInfo {
    int id = 0;  // eMusicType: negative
    std::string extra2;
    int startDelay = 0;  // seconds, like the two that follow
    int pauseTime = 0;
    int playTime = 0;
    float volume = 0;
    std::string fileName;

    void readline(TableRow& row) {
        row >> id >> extra2 >> startDelay >> pauseTime >> playTime >> volume >> fileName;
    }
};

class MusicTable : public KeyedTable<MusicInfo, &MusicInfo::id> {
public:
    MusicTable();

    const MusicInfo* getMusicInfoByID(int id) const { return find(id); }
};
