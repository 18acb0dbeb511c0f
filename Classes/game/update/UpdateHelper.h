#pragma once

#include <string>

// Folders for the resource update. Answers are 0, or below when it failed.
namespace UpdateHelper {

std::string GetPath(const std::string& path);  // the folder of a file; empty when the path names none
int MakeDirs(const std::string& path);         // with all above it
int RemoveDir(const std::string& path);        // with all in it; a link goes, but not what it leads to
void RemoveParts(const std::string& folder);   // unfinished files, in all folders below as well

// Where the path leads, ".." and all: true when that is below the folder.
bool IsBelow(const std::string& folder, const std::string& path);

}  // namespace UpdateHelper
