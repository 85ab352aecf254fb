#pragma once

#include "tools/make_sounds/buffer.h"
#include "tools/make_sounds/score.h"

namespace sounds {

// One of the sources that sound together in an instrument. Times are in seconds.
struct Layer {
    enum Kind { kTone, kString, kNoise } kind = kTone;
    std::vector<float> harmonics = {1};  // of a tone: how loud each multiple of its pitch is

    double level = 1;
    double ratio = 1;  // to the note's frequency
    double at = 0;     // a frequency of its own, whatever the note
    double attack = .005;
    double decay = 1;  // until a tenth is left of what is above "sustain"
    double sustain = 0;
    double release = .2;  // the same after the note's end
    double bend = 0;      // semitones off the pitch at first, and
    double glide = .05;   // how soon it comes home
    double vibrato = 0;   // in semitones
    double voices = 1;    // players, who are
    double spread = .1;   // this many semitones apart
    double cut = 0;       // above this multiple of the frequency a tone is dull; the softer, the duller
    double width = .5;    // of a noise: from a whistle, 0.05, to a rush, 2
    double delay = 0;
};

class Instruments {
public:
    explicit Instruments(const art::fs::path& path);

    void Play(const Note& note, Buffer& buffer) const;

private:
    std::map<std::string, std::vector<Layer>, std::less<>> m_layers;
};

}  // namespace sounds
