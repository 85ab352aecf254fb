#pragma once

#include <filesystem>
#include <string>

namespace localserver {

// When the servers' program, a table or a script was last changed. Servers that were started before that moment still
// follow the old rules.
std::filesystem::file_time_type LastChange(const std::string& assetFolder);

}  // namespace localserver
