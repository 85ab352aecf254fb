#pragma once

#include <string>
#include <string_view>

// Files that the player would miss. Failures are logged.
namespace engine {

// Replaces the file in one step, readable only by this user. After a failure the former file is still there.
bool SaveFile(const std::string& path, std::string_view content);

// Renames it to PATH.damaged1, or to the next free number.
bool SetDamagedFileAside(const std::string& path);

}  // namespace engine
