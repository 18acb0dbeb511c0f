#pragma once

#include <sstream>
#include <string>
#include <vector>

#include "game/basic/MessageHandler.h"

class MessageBuildDestroy;

// A condition for one of the level's stars: undecided at first, then achieved or failed. Buildings are kept
// by their keys, since their objects are replaced.
class BaseStar : public MessageHandler {
public:
    enum EndTag : int { undecided = -1, failed = 0, achieved = 1 };

    virtual void init(std::stringstream& parameters) { parameters >> number; }
    virtual void update() {}  // every frame
    void onReceiveMassage(GameMessage* message) final;
    void registerMessageType();

    virtual int getStarTag() const = 0;
    std::string getStarText() const;
    virtual std::string getIconString() const { return "ui/LevelDetail/LevelDetail_blei.png"; }
    int getEndTag() const { return endTag; }
    void setEndTag(int tag);  // tells the battle page when it changes

protected:
    virtual void onWin() {}
    virtual void onOwnerChange(const MessageBuildDestroy&) {}
    virtual void onProduct(int /*buildKey*/) {}
    virtual void onUpgrade(int /*buildKey*/) {}

    bool isDecided() const { return endTag != undecided; }
    void settle(bool success) { setEndTag(success ? achieved : failed); }
    void achieveUnlessFailed() {
        if (!isDecided()) setEndTag(achieved);
    }

    int number = 0;  // the condition's N

private:
    int endTag = undecided;
};
