#pragma once

#include "tools/draw_assets/bitmap.h"
#include "tools/draw_assets/table.h"

namespace art {

// The frames whose names contain "part", side by side with their names, to get an overview of a table.
Bitmap ContactSheet(const std::vector<Product>& products, const std::string& part, double zoom);

}  // namespace art
