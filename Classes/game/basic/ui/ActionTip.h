#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/stage/Actions.h"

// Lines of floating text, each with a little picture, that move and fade away. Created, put in its place, and
// started with run(). Each line is a tip of its own, whose pieces move on their own.
class ActionTip : public engine::Node {
public:
    using Texts = std::vector<std::string>;

    // The action moves each piece, a copy for each; without one they move by the way and fade.
    static engine::Ptr<ActionTip> create(const std::string& text, const engine::Ptr<engine::Action>& action);
    static engine::Ptr<ActionTip> create(const Texts& texts, const engine::Ptr<engine::Action>& action);
    static engine::Ptr<ActionTip> create(const std::string& text, engine::Vec2 way, float seconds);
    static engine::Ptr<ActionTip> create(const Texts& texts, engine::Vec2 way, float seconds);
    bool init() override;
    virtual bool init(engine::Vec2 way, float seconds);

    virtual void run();  // without a text it removes itself; a second time nothing happens
    virtual void addText(const std::string& text);
    virtual void setCallBackFunc(std::function<void()> callback) { mCallback = std::move(callback); }
    virtual engine::Action* getAction() const { return mAction.get(); }
    virtual void setAction(const engine::Ptr<engine::Action>& action) { mAction = action; }
    virtual void runChildrenActions(engine::Node* node);
    virtual void runActions(engine::Node* node, bool isLast);  // the last piece takes its line away
    virtual int getFontSize() const { return mFontSize; }
    virtual void setFontSize(int size) { mFontSize = size; }  // also chooses the little picture
    using Node::run;

private:
    static engine::Ptr<ActionTip> create(const Texts& texts, const engine::Ptr<engine::Action>& action,
                                         engine::Vec2 way, float seconds);
    void addLine(const std::string& text);

    engine::Ptr<engine::Action> mAction;
    std::function<void()> mCallback;  // of a line, once its last piece is gone
    engine::Colour mColour;
    int mFontSize = 0;
    std::string mFontName;
    Texts mTexts;
    int mNextLineY = 0;
    float mTotalHeight = 0;
    bool mStarted = false;
    engine::Vec2 mWay;
    float mSeconds = 0;
};
