/*
 * Reads a table's file as a whole and passes it on line by line. parse() fetches the text and
 * keeps the path for the log; parseFromBuffer() drops the header lines and calls the table's own
 * readline() with a TableRow for each line after them. A faulty cell is logged and reading goes
 * on, while an exception ends it with false.
 */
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
    // A last line without a line feed makes size() + 1 one more than is left; min keeps the cut
    // within the text.
    text.remove_prefix(std::min(line.size() + 1, text.size()));
    return line;
}

}  // namespace

bool TableReader::parse(const std::string& path, int headerLines) {
    const std::string text = engine::Files::read(path);
    if (text.empty()) {
        engine::log("[warn]TableReader::parse file:%s is missing or empty", path.c_str());
        return false;
    }
    name = path;
    const bool success = parseFromBuffer(text.c_str(), headerLines);
    engine::log("[trace]TableReader::parse file:%s %s!", path.c_str(), success ? "success" : "fail");
    return success;
}

bool TableReader::parseFromBuffer(const char* buffer, int headerLines) {
    std::string_view text(buffer);
    for (int i = 0; i < headerLines; ++i) takeLine(text);
    try {
        for (int number = headerLines + 1; !text.empty(); ++number) {
            const std::string_view line = takeLine(text);
            if (line.empty()) break;
            TableRow row(line);
            readline(row);
            if (const int column = row.getFaultyColumn()) {
                engine::log("[warn]%s, line %d: column %d is empty, holds a blank or no such value",
                            name.c_str(), number, column);
            }
        }
        return true;
    } catch (const std::exception&) {
        std::fputs("Parse Table failed!", stderr);
        return false;
    }
}
