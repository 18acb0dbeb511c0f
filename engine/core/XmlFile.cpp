/*
 * Reads a file through Files, so search paths and decode hook apply, and parses it as XML.
 */
#include "engine/core/XmlFile.h"

#include "engine/core/Files.h"
#include "engine/core/Log.h"

namespace engine {

bool readXml(const std::string& file, pugi::xml_document& document) {
    const std::string text = Files::read(file);
    if (text.empty()) {
        logOnce("File missing or empty: " + file);
        return false;
    }
    // load_buffer parses a copy, so the document may outlive the text.
    const auto result = document.load_buffer(text.data(), text.size());
    if (!result || !document.document_element()) {
        logOnce("File damaged: " + file + ": " + result.description());
        return false;
    }
    return true;
}

}  // namespace engine
