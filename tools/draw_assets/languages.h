#pragma once

#include "tools/draw_assets/source.h"

namespace art {

// The language tables that the game loads, by file name, made from the features' texts in the folder.
std::map<fs::path, std::string> LanguageTables(const fs::path& folder);

}  // namespace art
