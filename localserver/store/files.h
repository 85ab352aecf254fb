#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace localserver {

using Path = std::filesystem::path;

std::optional<std::string> ReadFile(const Path& path);                   // none above a gigabyte
std::vector<Path> ListFiles(const Path& folder, const char* extension);  // "1.9" comes before "1.10"

// Afterwards the file holds all of the new content or all of the old, whatever happens. Only its owner may read it.
bool ReplaceFile(const Path& path, std::string_view content);

}  // namespace localserver
