/*
 * Reads a layout from XML into a tree of LayoutNode, which holds functions instead of live nodes:
 * one that makes the node and a list of setters to run on it. Reader finds the element's name in
 * kinds, and the tables of that kind turn each attribute into a setter. Values are parsed while
 * reading, but lengths wait for the size around the node, known only when it is built. An unknown
 * element or too deep a tree refuses the whole file, while a bad attribute costs only itself and a
 * line in the log.
 */
#include "engine/ui/LayoutData.h"

#include <algorithm>
#include <array>
#include <span>
#include <string_view>

#include "engine/core/Log.h"
#include "engine/draw/Skeleton.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/XmlValues.h"
#include "engine/ui/LayoutLengths.h"
#include "engine/ui/ListView.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Widgets.h"

namespace engine {

namespace {

using Attribute = pugi::xml_attribute;
using Setter = LayoutNode::Setter;

// The root has depth 0, so depths 0 to 64 pass and 65 fails. It bounds the recursion of read().
constexpr int deepestNode = 64;

// ---- from an attribute to a setter; none when its value makes no sense

template <class Value>
Value valueOf(Attribute attribute) {
    if constexpr (std::is_same_v<Value, std::string>) return attribute.value();
    if constexpr (std::is_same_v<Value, bool>) return attribute.as_bool();
    if constexpr (std::is_same_v<Value, int>) return attribute.as_int();
    if constexpr (std::is_same_v<Value, float>) return realOf(attribute);
    // Clamped before it becomes a byte: 300 gives 255, where a plain conversion would wrap around
    // to 44.
    if constexpr (std::is_same_v<Value, uint8_t>) return std::clamp(integerOf(attribute, 255), 0, 255);
    if constexpr (std::is_same_v<Value, Vec2>) return pairOf(attribute);
    if constexpr (std::is_same_v<Value, Colour>) return colourOf(attribute);
}

template <class T, class Set>
Setter on(Set set) {
    // A node of another type is passed over silently.
    return [set](Node& node, Size) {
        if (auto* target = dynamic_cast<T*>(&node)) set(*target);
    };
}

template <class T, class Value>
Setter setterFor(void (T::*set)(Value), Attribute attribute) {
    // The value is parsed now and kept in the setter. decay_t makes a const std::string& an own
    // string, which outlives the XML document.
    return on<T>([set, value = valueOf<std::decay_t<Value>>(attribute)](T& target) { (target.*set)(value); });
}

// The method is a template argument, so that each set<...> is a plain function whose address fits
// into a Row.
template <auto setter>
Setter set(Attribute attribute) {
    return setterFor(setter, attribute);
}

// The letters on a button.
template <auto setter>
Setter setOnTitle(Attribute attribute) {
    // The title is looked up when the setter runs, so a button without one ignores its letters.
    // The empty size is unused by the setters made here.
    return on<Button>([letters = setterFor(setter, attribute)](Button& button) {
        if (Label* title = button.title()) letters(*title, {});
    });
}

Setter setPosition(Attribute attribute) {
    const auto place = lengthsOf(attribute.value());
    // The empty setter makes readAttributes() complain about the attribute and go on with the
    // next.
    if (!place) return nullptr;
    // Lengths are worked out here, with the size around the node, so one layout fits parents of
    // different sizes.
    return [place](Node& node, Size around) { node.setPosition(place->of(around)); };
}

Setter setSize(Attribute attribute) {
    const auto size = lengthsOf(attribute.value());
    if (!size) return nullptr;
    return [size](Node& node, Size around) { node.setSize(size->sizeIn(around)); };
}

Setter setScale(Attribute attribute) {
    return [scale = pairOf(attribute, {1, 1})](Node& node, Size) { node.setScale(scale.x, scale.y); };
}

template <const char* type>
Setter setCallback(Attribute attribute) {
    // Name and type are set together, so with several of these attributes on one element the last
    // in the table decides both.
    return on<Widget>([name = std::string(attribute.value())](Widget& widget) {
        widget.setCallbackName(name);
        widget.setCallbackType(type);
    });
}

// What remains inside a border on both sides: 100 by 60 with a border of (10, 20) gives a middle
// at (10, 20) of 80 by 20.
Rect middleWithin(Size picture, Vec2 border) {
    return {border, {picture.width - 2 * border.x, picture.height - 2 * border.y}};
}

Setter setPictureBorder(Attribute attribute) {
    return on<Picture>([border = pairOf(attribute)](Picture& picture) {
        // Needs the picture to be set already, or there is no frame to measure; the table
        // therefore has it before the border.
        const SpriteFrame* frame = picture.sprite()->frame();
        if (frame) picture.setSlices(middleWithin(frame->originalSize(), border));
    });
}

Setter setButtonBorder(Attribute attribute) {
    // Measures the normal picture, which has to be set before.
    return on<Button>([border = pairOf(attribute)](Button& button) {
        button.setSlices(middleWithin(button.pictureSize(), border));
    });
}

template <class T>
Setter setShadow(Attribute attribute) {
    return on<T>([colour = colourOf(attribute, {0, 0, 0, 255})](T& text) { text.setShadow(colour); });
}

Setter setTitleShadow(Attribute attribute) {
    return on<Button>([shadow = setShadow<Label>(attribute)](Button& button) {
        if (Label* title = button.title()) shadow(*title, {});
    });
}

Setter setAlignment(Attribute attribute) {
    const auto side = lengthsOf(attribute.value());
    if (!side) return nullptr;
    // Only the relative part of each length counts. Height runs upwards but text starts at the
    // top, hence 1 - y: x 0 and y 1 give start and start, 0.5 gives the centre.
    const auto align = [](float part) {
        return part < 0.5f ? Align::start : part > 0.5f ? Align::end : Align::centre;
    };
    return on<Text>([horizontal = align(side->x.part), vertical = align(1 - side->y.part)](Text& text) {
        text.setAlignment(horizontal, vertical);
    });
}

Setter setContainer(Attribute attribute) {
    const auto size = lengthsOf(attribute.value());
    if (!size) return nullptr;
    // Relative to the view itself, not to what is around it, so the view must have its size first.
    return on<ScrollView>([size](ScrollView& view) { view.container()->setSize(size->sizeIn(view.size())); });
}

Setter playMovement(Attribute attribute) {
    return on<Skeleton>([name = std::string(attribute.value())](Skeleton& skeleton) { skeleton.play(name); });
}

// ---- what can be said about which kind of node

struct Row {
    // Has to be a string literal: readAttributes() hands data() on as text that ends with a zero.
    std::string_view attribute;
    Setter (*read)(Attribute);
};
using Rows = std::span<const Row>;

// Named arrays, since a string literal cannot be a template argument.
constexpr char byClick[] = "Click", byTouch[] = "Touch", unbound[] = "";

constexpr Row forNodes[] = {
    {"name", set<&Node::setName>},
    {"tag", set<&Node::setTag>},
    {"order", set<&Node::setOrder>},
    {"anchor", set<&Node::setAnchor>},
    {"size", setSize},
    {"position", setPosition},
    {"scale", setScale},
    {"rotation", set<&Node::setRotation>},
    {"visible", set<&Node::setVisible>},
    {"opacity", set<&Node::setOpacity>},
    {"colour", set<&Node::setColour>},
};
constexpr Row forWidgets[] = {
    {"click", setCallback<byClick>},           {"touch", setCallback<byTouch>},
    {"callback", setCallback<unbound>},        {"property", set<&Widget::setProperty>},
    {"touchable", set<&Widget::setTouchable>}, {"swallow", set<&Widget::setSwallowing>},
    {"bright", set<&Widget::setBright>},
};
constexpr Row forSprites[] = {
    {"picture", set<&Sprite::setPicture>},
};
constexpr Row forPictures[] = {
    {"picture", set<&Picture::setPicture>},
    {"border", setPictureBorder},
};
// The order matters: the picture is measured by the border, and the text makes the title that
// font, size, colour and shadow change.
constexpr Row forButtons[] = {
    {"picture", set<&Button::setNormalPicture>},
    {"pressed", set<&Button::setPressedPicture>},
    {"disabled", set<&Button::setDisabledPicture>},
    {"border", setButtonBorder},
    {"grows", set<&Button::setGrowsWhenPressed>},
    {"text", set<&Button::setTitle>},
    {"font", setOnTitle<&Label::setFont>},
    {"fontsize", setOnTitle<&Label::setFontSize>},
    {"textcolour", setOnTitle<&Label::setTextColour>},
    {"shadow", setTitleShadow},
};
// Colour stands here as well as in forNodes. This table comes first for a text, so the attribute
// colours the letters and does not reach Node::setColour.
constexpr Row forTexts[] = {
    {"font", set<&Text::setFont>},
    {"fontsize", set<&Text::setFontSize>},
    {"colour", set<&Text::setTextColour>},
    {"shadow", setShadow<Text>},
    {"align", setAlignment},
    {"text", set<&Text::setText>},
};
constexpr Row forBars[] = {
    {"picture", set<&LoadingBar::setPicture>},
    {"percent", set<&LoadingBar::setPercent>},
};
constexpr Row forCheckBoxes[] = {
    {"picture", set<&CheckBox::setBoxPicture>},
    {"mark", set<&CheckBox::setMarkPicture>},
    {"selected", set<&CheckBox::setSelected>},
};
constexpr Row forSliders[] = {
    {"picture", set<&Slider::setRailPicture>},
    {"knob", set<&Slider::setKnobPicture>},
    {"percent", set<&Slider::setPercent>},
};
constexpr Row forSkeletons[] = {
    {"play", playMovement},
};
constexpr Row forLists[] = {
    {"horizontal", set<&ListView::setHorizontal>},
    {"gap", set<&ListView::setGap>},
    {"bounce", set<&ListView::setBouncing>},
};
constexpr Row forScrollViews[] = {
    {"inner", setContainer},
    {"bounce", set<&ScrollView::setBouncing>},
};

// The limit is set before the text, whatever their order in the file. As with texts, colour means
// the letters.
constexpr Row forFields[] = {
    {"limit", set<&TextField::setLimit>},       {"text", set<&TextField::setText>},
    {"hint", set<&TextField::setHint>},         {"font", set<&TextField::setFont>},
    {"fontsize", set<&TextField::setFontSize>}, {"colour", set<&TextField::setTextColour>},
};

// ---- kinds of nodes

template <class T>
Ptr<Node> makeNode(const std::string&, Size) {
    // The parameters are there only to give all makers the same signature.
    return T::create();
}

Ptr<Node> makeSkeleton(const std::string& name, Size) {
    return Skeleton::create(name);
}

struct Kind {
    std::string_view element;
    Ptr<Node> (*make)(const std::string& source, Size around);
    // Kinds with fewer tables leave the rest as empty spans, which the loop passes over.
    std::array<Rows, 3> rows;      // set in this order; the first that knows an attribute takes it
    const char* source = nullptr;  // the attribute that it is made from
};

// For a scroll view the node's own attributes come first, because the inner size is worked out
// from the size of the view.
constexpr Kind kinds[] = {
    {"node", makeNode<Node>, {forNodes}},
    {"sprite", makeNode<Sprite>, {forSprites, forNodes}},
    {"panel", makeNode<Panel>, {forWidgets, forNodes}},
    {"picture", makeNode<Picture>, {forPictures, forWidgets, forNodes}},
    {"button", makeNode<Button>, {forButtons, forWidgets, forNodes}},
    {"text", makeNode<Text>, {forTexts, forWidgets, forNodes}},
    {"bar", makeNode<LoadingBar>, {forBars, forWidgets, forNodes}},
    {"checkbox", makeNode<CheckBox>, {forCheckBoxes, forWidgets, forNodes}},
    {"slider", makeNode<Slider>, {forSliders, forWidgets, forNodes}},
    {"list", makeNode<ListView>, {forLists, forWidgets, forNodes}},
    {"scroll", makeNode<ScrollView>, {forNodes, forWidgets, forScrollViews}},
    {"field", makeNode<TextField>, {forFields, forWidgets, forNodes}},
    {"skeleton", makeSkeleton, {forSkeletons, forNodes}, "skeleton"},
    {"layout", buildInnerLayout, {forWidgets, forNodes}, "file"},
};

// ---- reading

class Reader {
public:
    explicit Reader(const std::string& file) : file(file) {}

    bool read(pugi::xml_node element, LayoutNode& node, int depth) const {
        const Kind* kind = kindOf(element.name());
        if (!kind) return fail(std::string("unknown kind <") + element.name() + ">");
        if (depth > deepestNode) return fail("too deep");

        // A missing attribute gives an empty source and does not stop the reading.
        const std::string source = kind->source ? element.attribute(kind->source).value() : "";
        // The source is copied into the function, which is called long after the XML is gone.
        node.make = [make = kind->make, source](Size around) { return make(source, around); };
        node.isPlacedByMiddle = kind->make != makeSkeleton;
        readAttributes(element, *kind, node);
        for (const pugi::xml_node child : element.children()) {
            // Comments and loose text between the elements are skipped.
            if (child.type() != pugi::node_element) continue;
            // The child is filled in place. The reference stays good, since the recursion adds
            // only to the child's own children.
            if (!read(child, node.children.emplace_back(), depth + 1)) return false;
        }
        return true;
    }

private:
    static const Kind* kindOf(std::string_view element) {
        const auto found = std::find_if(std::begin(kinds), std::end(kinds),
                                        [element](const Kind& kind) { return kind.element == element; });
        return found == std::end(kinds) ? nullptr : found;
    }

    void readAttributes(pugi::xml_node element, const Kind& kind, LayoutNode& node) const {
        std::vector<std::string_view> known;
        if (kind.source) known.push_back(kind.source);
        for (const Rows& rows : kind.rows) {
            for (const Row& row : rows) {
                const Attribute attribute = element.attribute(row.attribute.data());
                // An attribute that an earlier table has taken, or that names the source, is left
                // out here.
                if (!attribute || std::count(known.begin(), known.end(), row.attribute)) continue;
                known.push_back(row.attribute);
                // Setters are lined up in the order of the tables, not of the file, so the order
                // of the attributes in a layout makes no difference.
                if (Setter setter = row.read(attribute)) {
                    node.setters.push_back(std::move(setter));
                } else {
                    complain(element, attribute, "makes no sense");
                }
            }
        }
        // A second pass from the side of the element finds what no table asked for, such as a
        // misspelt name.
        for (const Attribute attribute : element.attributes()) {
            if (!std::count(known.begin(), known.end(), attribute.name())) {
                complain(element, attribute, "is unknown here");
            }
        }
    }

    void complain(pugi::xml_node element, Attribute attribute, const char* what) const {
        logOnce("Layout " + file + ": <" + element.name() + "> " + attribute.name() + "=\"" +
                attribute.value() + "\" " + what);
    }

    bool fail(const std::string& why) const {
        logOnce("Layout damaged: " + file + ": " + why);
        return false;
    }

    // Only a reference: the path must outlive the reader, as it does in readLayout().
    const std::string& file;
};

}  // namespace

std::shared_ptr<const LayoutNode> readLayout(const std::string& path) {
    pugi::xml_document document;
    if (!readXml(path, document)) return nullptr;
    const auto root = std::make_shared<LayoutNode>();
    // A tree that failed halfway is dropped whole. A document without a root element has an empty
    // name here and fails as an unknown kind.
    return Reader(path).read(document.document_element(), *root, 0) ? root : nullptr;
}

}  // namespace engine
