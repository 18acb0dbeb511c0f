#pragma once

#include "engine/stage/Node.h"

// The tutorial: screens report situations, and a step that fits is shown over them.
class GuideManager {
public:
    void initGuideData();  // takes the steps from their table and marks those that the player has done
    void clearGuideData() {}
    void update(float seconds);

    // gate: level id. location: the kind of the situation. The nodes are those that the step points at.
    void registGuideMessage(int gate, int level, int location, engine::Node* parent, engine::Node* scene);
    void unRegistGuideMessage(bool force);  // the player did what the step asks for

    bool getIsRunning() const { return false; }  // a step is shown
    bool getGuideLock() const { return mGuideLock; }
    void setGuideLock(bool lock) { mGuideLock = lock; }
    bool checkGuideFinish(int guideId) const;  // unknown steps count as done

private:
    bool mGuideLock = false;
};
