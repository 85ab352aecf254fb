#pragma once

#include "tools/draw_assets/bitmap.h"
#include "tools/draw_assets/table.h"

namespace art {

// The frames whose names hold "part", side by side with their names, for a look at a table.
Bitmap ContactSheet(const std::vector<Product>& products, const std::string& part, double zoom);

}  // namespace art
