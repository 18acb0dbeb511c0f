/*
 * Builds a stack of text lines, each with a picture, and animates their pieces until they remove
 * themselves. create() only collects texts and settings; run() turns them into lines, so position,
 * font size and further texts have to be set before it. A line is a child tip that addLine() fills
 * by hand and that is never started with run(): the parent sets its pieces moving through
 * runChildrenActions().
 */
#include "game/basic/ui/ActionTip.h"

#include "engine/draw/Sprite.h"
#include "engine/ui/Text.h"
#include "game/basic/ui/addPlate.h"

using engine::Ptr;

Ptr<ActionTip> ActionTip::create(const Texts& texts, const Ptr<engine::Action>& action, engine::Vec2 way,
                                 float seconds) {
    const auto tip = engine::make<ActionTip>();
    if (!tip || !tip->init(way, seconds)) return nullptr;
    tip->setAction(action);
    for (const std::string& text : texts) tip->addText(text);
    return tip;
}

Ptr<ActionTip> ActionTip::create(const std::string& text, const Ptr<engine::Action>& action) {
    return create(Texts{text}, action, {}, 0);
}

Ptr<ActionTip> ActionTip::create(const Texts& texts, const Ptr<engine::Action>& action) {
    return create(texts, action, {}, 0);
}

Ptr<ActionTip> ActionTip::create(const std::string& text, engine::Vec2 way, float seconds) {
    return create(Texts{text}, nullptr, way, seconds);
}

Ptr<ActionTip> ActionTip::create(const Texts& texts, engine::Vec2 way, float seconds) {
    return create(texts, nullptr, way, seconds);
}

bool ActionTip::init() {
    mColour = {111, 254, 22, 255};
    mFontSize = 18;
    mFontName = "fonts/font.TTF";
    return Node::init();
}

bool ActionTip::init(engine::Vec2 way, float seconds) {
    mWay = way;
    mSeconds = seconds;
    return init();
}

void ActionTip::addText(const std::string& text) {
    // A tip given nothing but empty texts thus ends up without any, and run() takes it away.
    if (!text.empty()) mTexts.push_back(text);
}

void ActionTip::run() {
    if (mStarted) return;
    if (mTexts.empty()) return removeFromParent();
    for (const std::string& text : mTexts) addLine(text);
    // The lines were laid out downwards from 0, and the lift makes the stack stand on the place it
    // was given. Three pictures 20 high put the lines at -10, -30 and -50; raised by 60, they are
    // 50, 30 and 10 above that place.
    setY(position().y + mTotalHeight);
    runChildrenActions(this);
    mStarted = true;
}

void ActionTip::addLine(const std::string& content) {
    const auto text = engine::Text::create(content, mFontName, static_cast<float>(mFontSize));
    text->setTextColour(mColour);
    text->setShadow({0, 0, 0, 255}, {1, -1});
    addPlate(*text);
    const auto icon =
        engine::Sprite::create(mFontSize == 18 ? "ui/battle/powerUp.png" : "ui/battle/Battle_arrow.png");
    const engine::Size iconSize = icon->size();
    icon->setPosition((text->size().width + iconSize.width) / 2, -2);

    // The first line goes down by half a height only, as its position is its middle, not its top
    // edge.
    const float step = mTotalHeight == 0 ? iconSize.height / 2 : iconSize.height;
    mNextLineY = static_cast<int>(static_cast<float>(mNextLineY) - step);
    mTotalHeight += iconSize.height;

    const Ptr<ActionTip> line = create(Texts{content}, mAction, mWay, mSeconds);
    line->add(text);
    line->add(icon);
    line->setPosition(-iconSize.width / 2, static_cast<float>(mNextLineY));
    add(line);
}

void ActionTip::runChildrenActions(engine::Node* node) {
    const auto children = node->childrenInOrder();
    for (const Ptr<engine::Node>& child : children) {
        auto* const line = dynamic_cast<ActionTip*>(child.get());
        if (line && line->childCount() >= 2) {
            // Called on the line and not on this tip, so that runActions() uses the line's own
            // action and the last piece removes that line alone.
            line->runChildrenActions(line);
        } else {
            runActions(child.get(), child == children.back());
        }
    }
}

void ActionTip::runActions(engine::Node* node, bool isLast) {
    std::vector<Ptr<engine::Action>> steps = {
        mAction ? mAction->copy()
                : engine::together({engine::moveBy(mSeconds, mWay), engine::fadeOut(mSeconds)}),
        engine::removeSelf(),
    };
    if (isLast) {
        // The pieces of a line run equally long, so the last one can take the line away without
        // cutting the others short.
        steps.push_back(engine::call([this] {
            const std::function<void()> callback = mCallback;  // this line may die with its removal
            removeFromParent();
            if (callback) callback();
        }));
    }
    node->run(engine::sequence(std::move(steps)));
}
