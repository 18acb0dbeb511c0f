/*
 * Takes stock of the screen once, in the constructor, and compares two such stocks afterwards. The
 * stage draws itself with this object as its painter, which yields the pictures; a walk through
 * the nodes of scene and overlay then yields the words. Both end up in one map of counts. The
 * areas of the pictures are kept while drawing, so that a lesson's lights can be matched with what
 * was drawn before them.
 */
#pragma once

#include <algorithm>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "engine/draw/Painter.h"
#include "engine/draw/SpriteFrame.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Widgets.h"
#include "engine_ui/Sketch.h"
#include "game/app/Singleton.h"
#include "game/basic/ui/StringLabel.h"
#include "game/battle/BattleControl.h"

// What the screen shows at this moment, and how many of each: words, and pictures by their names, grey or
// turned. Places don't count, nor whether they lie beyond the edge.
class Inventory : engine::Painter {
public:
    using Things = std::map<std::pair<std::string, std::string>, int>;  // by folder, or "words", and name

    Inventory() {
        engine::Stage::get().draw(*this);
        read(engine::Stage::get().scene());
        read(engine::Stage::get().overlay());
    }
    const Things& things() const { return counts; }

    // A line for each folder.
    std::string changesSince(const Things& before) const {
        // The key is sign and folder, and '+' sorts before '-', so all that was added comes before
        // all that has gone.
        std::map<std::string, std::string> lines;
        const auto tell = [&lines](const char* sign, const Things& from, const Things& to) {
            for (const auto& [thing, count] : to) {
                const auto known = from.find(thing);
                // Only a surplus is told; the second call, with the sides swapped, finds the
                // losses. From 3 to 5 of a thing gives "2 name" under plus, from 0 to 1 just
                // "name".
                const int more = known == from.end() ? count : count - known->second;
                if (more <= 0) continue;
                std::string& line = lines[sign + thing.first];
                line += line.empty() ? ": " : ", ";
                line += (more > 1 ? std::to_string(more) + ' ' : "") + thing.second;
            }
        };
        tell("  + ", before, counts);
        tell("  - ", counts, before);
        std::string all;
        for (const auto& [start, things] : lines) all += start + things + '\n';
        return all;
    }

private:
    void picture(const engine::SpriteFrame& frame, engine::Size size, const engine::Transform& toWorld,
                 engine::Colour, engine::Blend, bool flipX, bool grey) override {
        const std::string& name = frame.name().empty() ? frame.texture()->key() : frame.name();
        if (name.empty()) return;  // a letter
        // A negative determinant means that the transform mirrors the picture. Mirrored by both
        // transform and flipX it looks as before and isn't turned; nor is it after half a
        // rotation, where a and d are both -1.
        const bool isTurned = (toWorld.a * toWorld.d < toWorld.b * toWorld.c) != flipX;
        // Kept in world coordinates, to be comparable with the holes of a dimmed screen.
        drawn.push_back({add(name, grey, isTurned), toWorld.bounds({{}, size})});
    }
    void triangles(const engine::Texture* texture, const engine::Corner*, int, const int*, int, engine::Blend,
                   bool grey) override {
        add(texture ? texture->key() : "colour", grey, false);
    }
    // A lesson's lights, and what is wholly in them.
    void dim(engine::Colour, const std::vector<std::vector<engine::Vec2>>& holes) override {
        for (const auto& hole : holes) {
            ++counts[{"light", "on"}];
            const engine::Rect light = boundsOf(hole);
            for (const auto& [name, area] : drawn) {
                // Two opposite corners are enough, as both areas are upright rectangles. A hole of
                // another shape counts with its bounds.
                const bool isLit = light.contains(area.origin) && light.contains({area.right(), area.top()});
                if (isLit) ++counts[{"light", name}];
            }
        }
    }
    void pushClip(const engine::Rect&) override {}
    void popClip() override {}
    bool isVisible(const engine::Rect&) const override { return true; }

    std::string add(std::string name, bool isGrey, bool isTurned) {
        // Cuts the file's ending. Without a dot rfind gives npos, and min turns that into the
        // length, so nothing is erased.
        name.erase(std::min(name.size(), name.rfind('.')));
        constexpr size_t stepDigits = 3;
        const bool isSoldier = name.starts_with("soliderAtlas");
        // The last three characters are the step of the march; without them all steps are one
        // thing.
        if (isSoldier) name.erase(name.size() - stepDigits);
        const size_t end = name.rfind('/');
        const std::string folder = end == std::string::npos ? "figures" : name.substr(0, end);
        // A grey, mirrored "a/b.png" becomes "grey turned b" in folder "a". Without a slash, end +
        // 1 wraps round to 0 and the whole name stays.
        name = (isGrey ? "grey " : "") + ((isTurned ? "turned " : "") + name.substr(end + 1));
        // How many march, blink or glow, and with how many digits they are counted, changes all the time.
        const bool isCrowd =
            isSoldier || name.starts_with("eyes_") || name.starts_with("spark") || name == "qipaoshuzi";
        int& count = counts[{folder, name}];
        count = isCrowd ? 1 : count + 1;
        return name;
    }

    void read(const engine::Node* node) {
        // A hidden or fully transparent node hides its children too, so the walk stops here.
        if (!node || !node->isVisible() || node->opacity() == 0) return;
        addWords(wordsOf(node));
        const bool hasLetters = dynamic_cast<const StringLabel*>(node);  // each a text of its own
        for (const auto& child : node->childrenInOrder()) {
            if (!hasLetters) {
                read(child.get());
                continue;
            }
            // The letters are joined again to one text for each child of the label; counted singly
            // they would say nothing.
            std::string line;
            for (const auto& letter : child->childrenInOrder()) line += wordsOf(letter.get());
            addWords(line);
        }
    }
    static std::string wordsOf(const engine::Node* node) {
        if (const auto* text = dynamic_cast<const engine::Text*>(node)) return text->text();
        if (const auto* label = dynamic_cast<const engine::Label*>(node)) return label->text();
        if (const auto* digits = dynamic_cast<const engine::DigitLabel*>(node)) return digits->text();
        const auto* button = dynamic_cast<const engine::Button*>(node);
        return button && button->title() ? button->title()->text() : "";
    }
    void addWords(std::string words) {
        if (words.empty()) return;
        // A line break within a text would tear the line that changesSince writes for a folder.
        std::ranges::replace(words, '\n', ' ');
        if (!Singleton<BattleControl>::Get()->getBuildList().empty()) {  // its numbers change all the time
            std::ranges::replace_if(
                words, [](char c) { return c >= '0' && c <= '9'; }, '0');
            // Only neighbouring zeros merge, double letters stay: "Hill 1250/99" becomes "Hill
            // 0000/00" and then "Hill 0/0". So neither the value nor its length makes a
            // difference.
            const auto [end, last] =
                std::ranges::unique(words, [](char a, char b) { return a == '0' && b == '0'; });
            words.erase(end, last);
        }
        ++counts[{"words", '"' + words + '"'}];
    }

    Things counts;
    // Names as add returns them, without folder, in the order of drawing. Triangles are counted
    // but not kept here, so no light shows them.
    std::vector<std::pair<std::string, engine::Rect>> drawn;
};
