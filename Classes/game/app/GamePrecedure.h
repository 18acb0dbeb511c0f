#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <vector>

#include "engine/stage/Node.h"

struct CheckPoint;
class Window;

// The map of the current or next battle.
struct GameInfo {
    int32_t checkPointId = 0;
    std::string mapFile;
    int32_t mapDataId = 0;
    std::string backgroundFile;
    bool canUpgrade = false;  // upgrades are offered in this level
};

// Drives the game from frame to frame, and leads into and out of a battle: select a level, enter, pause,
// resume, end.
class GamePrecedure {
public:
    GamePrecedure();
    virtual ~GamePrecedure() = default;

    bool init();
    virtual void update(float seconds);  // every frame, before all other updates

    const GameInfo* getCurMapInfo() const { return &mCurMap; }  // read in place: a selection changes it
    bool selectLevel(int checkPointId);
    bool selectPvpMap(int matchType, int mapNumber);
    bool nextLevel();

    // A battle: the page that shows it calls these in turn.
    bool preEnterGame();
    void enterGame();
    void preEndGame();

    // Two ways to pause, each undone only by its own resume: for dialogs and the background, and for a step
    // of the tutorial, which goes on moving itself. The battle runs, and its clock goes, while neither is in
    // force.
    void setGameIng(bool running);
    void enableGameRunning(bool running);
    bool getGameIng() const { return mGameIng; }

    // Dialogs may hold the battle together, one lying on the other: it goes on when the last one lets go.
    void hold(const Window* dialog);       // nothing, unless there is a battle
    void holdLevel(const Window* dialog);  // no match waits, and no level that is decided
    void letGo(const Window* dialog);      // nothing, unless it holds the battle

    bool getEnterGame() const { return mEnterGame; }
    void setEnterGame(bool entered) { mEnterGame = entered; }
    virtual bool getIncheckPoint() const { return mIncheckPoint; }
    virtual void setIncheckPoint(bool running) { mIncheckPoint = running; }

private:
    void setCurMap(const CheckPoint& level);
    void setPauses(bool byDialog, bool byGuide);
    void endAllPauses();

    GameInfo mCurMap;
    bool mGameIng = false;       // a battle is running
    bool mEnterGame = false;     // from the loading of the battle page until the battle is torn down
    bool mIncheckPoint = false;  // the battle is a level, not a match, and not decided yet
    bool mDialogPause = false, mGuidePause = false;
    std::vector<engine::Ptr<engine::Node>> mStill;  // whose actions wait for the end of both
    std::set<const Window*> mHolders;
};
