/*
 * Cuts pictures into named frames and finds them again by name. addSheet only reads names and
 * rectangles; find loads the texture and makes the frame when a name is first asked for, and keeps
 * it in the entry. picture goes through the sheets first and takes the name as that of a picture
 * file if they give nothing. The list of sheets is shared by all callers through get.
 */
#include "engine/draw/SpriteFrame.h"

#include <algorithm>
#include <unordered_map>
#include <vector>

#include "engine/core/Log.h"
#include "engine/draw/XmlValues.h"

namespace engine {

Ptr<SpriteFrame> SpriteFrame::create(const Ptr<Texture>& texture, Rect part) {
    if (!texture || !part.origin.isFinite() || !part.size.isFinite()) return nullptr;
    // What lies beside a picture belongs to another one.
    const float left = std::max(part.left(), 0.0f), top = std::max(part.bottom(), 0.0f);
    // A part from x = 90 with width 20 on a texture 100 wide is cut to a width of 10.
    const float right = std::min(part.right(), texture->size().width);
    const float bottom = std::min(part.top(), texture->size().height);
    if (left >= right || top >= bottom) return nullptr;
    auto frame = make<SpriteFrame>();
    frame->picture = texture;
    frame->region = {{left, top}, {right - left, bottom - top}};
    return frame;
}

Ptr<SpriteFrame> SpriteFrame::create(const Ptr<Texture>& texture) {
    return texture ? create(texture, {{}, texture->size()}) : nullptr;
}

namespace {

struct Entry {
    std::string picture;
    Rect part;               // without a size: the whole picture
    Ptr<SpriteFrame> frame;  // made when it is first asked for
};

struct Sheet {
    std::string file;
    std::unordered_map<std::string, Entry> frames;
};

// A missing attribute is fine and leaves the size at zero, which find reads as the whole picture;
// one that is there needs four numbers and a positive size.
bool readPart(const pugi::xml_attribute& attribute, Rect& part) {
    if (!attribute) return true;
    const std::string_view text = attribute.value();
    const char* next = text.data();
    for (float* value : {&part.origin.x, &part.origin.y, &part.size.width, &part.size.height}) {
        if (!takeNumber(next, text.data() + text.size(), *value)) return false;
    }
    return part.size.width > 0 && part.size.height > 0;
}

bool readFrames(const pugi::xml_document& document, Sheet& sheet) {
    if (!document.child("sheet")) return false;
    const std::string folder = document.child("sheet").attribute("folder").value();
    for (const pugi::xml_node& node : document.child("sheet").children("frame")) {
        const std::string name = node.attribute("name").value();
        // The folder is put in front as it stands, so it must bring its own slash at the end.
        Entry entry = {folder + node.attribute("picture").as_string(name.c_str()), {}, nullptr};
        // One bad frame rejects the whole sheet, as addSheet then stores nothing.
        if (name.empty() || !readPart(node.attribute("part"), entry.part)) return false;
        sheet.frames.insert_or_assign(name, std::move(entry));
    }
    return true;
}

}  // namespace

struct SpriteFrames::State {
    std::vector<Sheet> sheets;

    auto find(const std::string& file) {
        return std::find_if(sheets.begin(), sheets.end(), [&](const Sheet& s) { return s.file == file; });
    }
};

SpriteFrames::SpriteFrames() : state(new State) {}

SpriteFrames& SpriteFrames::get() {
    // Not deleted, so it can still be used while other static objects are destroyed.
    static auto* frames = new SpriteFrames;
    return *frames;
}

void SpriteFrames::addSheet(const std::string& plist) {
    if (state->find(plist) != state->sheets.end()) return;
    pugi::xml_document document;
    if (!readXml(plist, document)) return;
    Sheet sheet = {plist, {}};
    if (!readFrames(document, sheet)) return logOnce("No sprite sheet: " + plist);
    state->sheets.push_back(std::move(sheet));
}

void SpriteFrames::removeSheet(const std::string& plist) {
    const auto sheet = state->find(plist);
    if (sheet == state->sheets.end()) return;
    for (const auto& [name, entry] : sheet->frames) Textures::get().remove(entry.picture);
    state->sheets.erase(sheet);
}

SpriteFrame* SpriteFrames::find(const std::string& name) const {
    // The sheet that came last has the say when two know a name.
    for (auto sheet = state->sheets.rbegin(); sheet != state->sheets.rend(); ++sheet) {
        const auto found = sheet->frames.find(name);
        if (found == sheet->frames.end()) continue;
        Entry& entry = found->second;
        if (!entry.frame) {
            const Ptr<Texture> texture = Textures::get().load(entry.picture);
            entry.frame = entry.part.size == Size{} ? SpriteFrame::create(texture)
                                                    : SpriteFrame::create(texture, entry.part);
            if (entry.frame) entry.frame->title = name;
        }
        // Ends the search even if the frame couldn't be made: older sheets aren't asked, and the
        // next call tries to load again.
        return entry.frame.get();
    }
    return nullptr;
}

Ptr<SpriteFrame> SpriteFrames::picture(const std::string& name) {
    if (SpriteFrame* loaded = find(name)) return loaded;
    // Such a frame isn't kept here, so each call that gets this far makes a new one.
    auto frame = SpriteFrame::create(Ptr<Texture>(Textures::get().load(name)));
    if (frame) frame->title = name;
    return frame;
}

}  // namespace engine
