#pragma once

#include <optional>
#include <string_view>
#include <vector>

namespace sounds {

// Pitches are semitones; 60 is C4, the middle of the piano.
std::optional<int> ReadPitch(std::string_view name);  // "F#4", "Bb3"
double Frequency(double pitch);

struct Chord {
    int bass = 0;
    std::vector<int> tones;  // any octave
};
std::optional<Chord> ReadChord(std::string_view name);  // "Bm7", "D/F#"

// The first one at or above the pitch that has the tone's name.
int Above(int low, int tone);
// The chord's nth tone from the pitch upwards, the first being 1: so one chord flows into the next.
int Above(int low, const Chord& chord, int nth);

}  // namespace sounds
