#pragma once

#include <sstream>
#include <string>

#include "game/basic/MessageHandler.h"

// A condition for one of the level's stars.
class BaseStar : public MessageHandler {
public:
    enum EndTag : int { undecided = -1, failed = 0, achieved = 1 };

    ~BaseStar() override;
    virtual bool init(std::stringstream& parameters);
    virtual void update() {}  // every frame
    virtual int getStarTag() const = 0;
    virtual std::string getStarText() const = 0;
    virtual int getEndTag() const { return endTag; }
    virtual void setEndTag(int tag);  // tells the battle page when it changes
    virtual std::string getIconString() const;

    void registerMessageType();
    std::string getStarTextByTag(int textId) const;

protected:
    int number = 0;  // the condition's N

private:
    int endTag = undecided;
};

class StarFactory {
public:
    virtual ~StarFactory() = default;
    virtual BaseStar* create(std::stringstream& parameters) = 0;
};
