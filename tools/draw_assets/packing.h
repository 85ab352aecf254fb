#pragma once

#include "tools/draw_assets/table.h"

namespace art {

struct Spot {
    int x = 0;
    int y = 0;
};

// The places of a product's frames in its picture.
struct Packing {
    int width = 0;
    int height = 0;
    int margin = 0;           // around each frame, filled with its edge pixels
    std::vector<Spot> spots;  // in the order of the frames
};

// Frames that do not fit fail the run.
Packing Pack(const Product& product);

}  // namespace art
