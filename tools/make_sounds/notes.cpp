/*
 * Turns the names of notes and chords into semitone numbers and those into frequencies. TakeTone
 * reads the letter and its sign for both ReadPitch and ReadChord, which judge what remains. Chord
 * tones carry no octave until Above places them at or over a given pitch.
 */
#include "tools/make_sounds/notes.h"

#include <algorithm>
#include <cmath>

namespace sounds {
namespace {

constexpr int kOctave = 12;

struct Kind {
    std::string_view name;
    std::vector<int> steps;
};
// Steps are semitones above the root; the empty name is the plain major chord.
const Kind kKinds[] = {
    {"", {0, 4, 7}},       {"m", {0, 3, 7}},        {"5", {0, 7}},          {"7", {0, 4, 7, 10}},
    {"m7", {0, 3, 7, 10}}, {"maj7", {0, 4, 7, 11}}, {"6", {0, 4, 7, 9}},    {"m6", {0, 3, 7, 9}},
    {"sus2", {0, 2, 7}},   {"sus4", {0, 5, 7}},     {"add9", {0, 2, 4, 7}}, {"dim", {0, 3, 6}},
};

// Takes "F", "F#" or "Fb" off the front.
std::optional<int> TakeTone(std::string_view& text) {
    // A letter's position is its semitone above C, with blanks for the black keys: C is 0, F is 5,
    // B is 11. A blank in the text must be refused, or it would be found here. The result may
    // leave the octave: "Cb" gives -1 and "B#" gives 12.
    constexpr std::string_view kLetters = "C D EF G A B";
    const size_t tone = text.empty() || text[0] == ' ' ? text.npos : kLetters.find(text[0]);
    if (tone == text.npos) return std::nullopt;
    text.remove_prefix(1);
    const int shift = text.empty() ? 0 : text[0] == '#' ? 1 : text[0] == 'b' ? -1 : 0;
    if (shift != 0) text.remove_prefix(1);
    return static_cast<int>(tone) + shift;
}

}  // namespace

std::optional<int> ReadPitch(std::string_view name) {
    const std::optional<int> tone = TakeTone(name);
    if (!tone || name.size() != 1 || name[0] < '0' || name[0] > '8') return std::nullopt;
    // "F#4" is 6 + 12 * 5 = 66, and "Bb3" is 10 + 12 * 4 = 58.
    return *tone + kOctave * (name[0] - '0' + 1);
}

double Frequency(double pitch) {
    // Pitch 69 is A4 at 440 Hz, and 12 semitones double the frequency.
    return 440 * std::exp2((pitch - 69) / kOctave);
}

std::optional<Chord> ReadChord(std::string_view name) {
    const std::optional<int> root = TakeTone(name);
    if (!root) return std::nullopt;
    Chord chord{*root, {}};
    // The bass after a slash replaces the root as bass but leaves the tones alone: "D/F#" has bass
    // 6 and tones 2, 6 and 9.
    if (const size_t slash = name.find('/'); slash != name.npos) {
        std::string_view bass = name.substr(slash + 1);
        const std::optional<int> tone = TakeTone(bass);
        if (!tone || !bass.empty()) return std::nullopt;
        chord.bass = *tone;
        name = name.substr(0, slash);
    }
    const auto* kind =
        std::find_if(std::begin(kKinds), std::end(kKinds), [&](const Kind& k) { return k.name == name; });
    if (kind == std::end(kKinds)) return std::nullopt;
    for (const int step : kind->steps) chord.tones.push_back(*root + step);
    return chord;
}

int Above(int low, int tone) {
    // The remainder can be negative in C++, hence the second round: from 60, tone 11 gives -49 %
    // 12 = -1, then 11, so 71.
    return low + ((tone - low) % kOctave + kOctave) % kOctave;
}

int Above(int low, const Chord& chord, int nth) {
    std::vector<int> pitches;
    for (const int tone : chord.tones) pitches.push_back(Above(low, tone));
    std::sort(pitches.begin(), pitches.end());
    const int count = static_cast<int>(pitches.size());
    // Past the last tone it starts over an octave higher. From 60, an F chord lies at 60, 65, 69,
    // so the fourth tone is 72. The count must be at least 1, and the chord must have tones.
    return pitches[(nth - 1) % count] + (nth - 1) / count * kOctave;
}

}  // namespace sounds
