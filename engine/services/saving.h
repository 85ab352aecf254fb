#pragma once

#include <string>
#include <string_view>

// Files whose loss the player would notice. Failures are logged.
namespace engine {

// Replaces the file in one step, with one that only this user may read. After a failure the former file still stands.
bool SaveFile(const std::string& path, std::string_view content);

// Renames it to PATH.damaged1, or to the next number that is free.
bool SetDamagedFileAside(const std::string& path);

}  // namespace engine
