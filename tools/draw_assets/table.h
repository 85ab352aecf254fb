#pragma once

#include "tools/draw_assets/templates.h"

namespace art {

struct Frame {
    std::string where;
    std::string name;
    int width = 0;
    int height = 0;
    Drawing drawing;
};

// One picture file that a table asks for, with the files that describe it.
struct Product {
    enum Kind { kSheet, kAnimation, kPicture, kStrip, kFont };

    Kind kind = kSheet;
    std::string where;
    fs::path path;    // below the game's folder
    Values settings;  // those of its kind, all numbers
    std::vector<Frame> frames;
};

// Faults fail the run.
std::vector<Product> ReadTable(const fs::path& path, const Templates& templates);

}  // namespace art
