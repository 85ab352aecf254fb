#pragma once

#include "tools/draw_assets/source.h"

namespace sounds {

// What a file in assets/sound/ says; see "A sound" in assets/README.md.
struct Note {
    std::string instrument;
    std::string where;
    double start = 0;  // in seconds, as the length
    double length = 0;
    double pitch = 60;
    double level = 1;
    double pan = 0;  // -1 left to 1 right
};

struct Score {
    std::vector<Note> notes;
    double length = 0;  // up to where the last bar ends
    bool loops = false;
    double room = .15;      // how much of the hall is heard
    double loudness = -20;  // in LUFS
};

Score ReadScore(const art::fs::path& path);  // art::HasFailed() tells whether it is complete

}  // namespace sounds
