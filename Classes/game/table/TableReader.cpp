#include "game/table/TableReader.h"

#include <algorithm>
#include <cstdio>
#include <exception>
#include <string_view>

#include "engine/core/Files.h"
#include "engine/core/Log.h"

namespace {

// Cuts the first line off the text, without its line feed.
std::string_view takeLine(std::string_view& text) {
    const std::string_view line = text.substr(0, text.find('\n'));
    text.remove_prefix(std::min(line.size() + 1, text.size()));
    return line;
}

}  // namespace

bool TableReader::parse(const std::string& path, int headerLines) {
    const std::string text = engine::Files::read(path);
    if (text.empty()) return false;
    const bool success = parseFromBuffer(text.c_str(), headerLines);
    engine::log("[trace]TableReader::parse file:%s %s!", path.c_str(), success ? "success" : "fail");
    return success;
}

bool TableReader::parseFromBuffer(const char* buffer, int headerLines) {
    std::string_view text(buffer);
    while (headerLines-- > 0) takeLine(text);
    try {
        while (!text.empty()) {
            const std::string_view line = takeLine(text);
            if (line.empty()) break;
            TableRow row(line);
            readline(row);
        }
        return true;
    } catch (const std::exception&) {
        std::fputs("Parse Table failed!", stderr);
        return false;
    }
}
