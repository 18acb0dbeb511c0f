/*
 * Turns a property list into a map: readXml loads the document, then readTexts walks its
 * dictionary two nodes at a time, as key and value are neighbours.
 */
#include "engine/core/PropertyList.h"

#include <string_view>

#include "engine/core/Log.h"
#include "engine/core/XmlFile.h"

namespace engine {

namespace {

using std::string_view;

std::optional<PropertyList> readTexts(pugi::xml_node dictionary) {
    if (!dictionary) return std::nullopt;
    PropertyList list;
    for (pugi::xml_node key = dictionary.first_child(); key;) {
        const pugi::xml_node value = key.next_sibling();
        // A key without a value meets an empty node here, so the whole list is refused. An empty
        // dictionary gives an empty list.
        if (string_view(key.name()) != "key" || string_view(value.name()) != "string") return std::nullopt;
        list[key.text().get()] = value.text().get();
        key = value.next_sibling();
    }
    return list;
}

}  // namespace

std::optional<PropertyList> readPropertyList(const std::string& file) {
    pugi::xml_document document;
    if (!readXml(file, document)) return std::nullopt;
    // A missing element gives an empty node, which readTexts turns down.
    auto list = readTexts(document.child("plist").child("dict"));
    if (!list) logOnce("\"" + file + "\" is no property list of texts");
    return list;
}

}  // namespace engine
