#pragma once

#include "tools/draw_assets/packing.h"

namespace art {

// Paths are below the game's folder.
fs::path PicturePath(const Product& product);
// The files that tell the engine what is in the picture, with their content.
std::map<fs::path, std::string> Descriptions(const Product& product, const Packing& packing);

}  // namespace art
