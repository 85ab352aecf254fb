/*
 * Draws one layer of a note into the buffer, on top of what is there, so notes may overlap.
 * PlayLayer goes in blocks of kStep samples: for each it asks Envelope for the loudness at the
 * block's end and PitchAt for the bend, retunes the source and takes its samples. The sound runs
 * past the note's length until the envelope has faded or kLongest is reached.
 */
#include "tools/make_sounds/voice.h"

#include <algorithm>
#include <cmath>

#include "tools/make_sounds/notes.h"
#include "tools/make_sounds/sound_source.h"

namespace sounds {
namespace {

constexpr double kSilence = 1e-3;
constexpr double kLongest = 12;  // seconds that a note may ring
constexpr double kVibratoHertz = 5.2;
constexpr double kVibratoStart = .25;  // a held note begins plain

// Rises, falls to the held level, and fades when the note has ended.
double Envelope(const Layer& layer, double time, double noteLength) {
    const auto fade = [](double passed, double untilTenth) {
        return std::pow(.1, passed / std::max(untilTenth, .001));
    };
    double level = 1;
    if (time < layer.attack) {
        level = time / layer.attack;
        // Rounds the straight rise so that it arrives at 1 without a corner: half way is .5 * 1.5
        // = .75.
        level *= 2 - level;
    } else {
        const double held = layer.kind == Layer::kString ? 1 : layer.sustain;  // a string decays by itself
        // Nears the held level, not silence: a sustain of .5 gives .5 + .5 * .1 = .55 after decay
        // seconds.
        level = held + (1 - held) * fade(time - layer.attack, layer.decay);
    }
    // The fade multiplies the running level, so a note that ends during its attack does not jump.
    return time < noteLength ? level : level * fade(time - noteLength, layer.release);
}

// A factor for the frequency, from semitones: a bend of -2 starts at 2^(-2/12), about .89, and
// glides to 1.
double PitchAt(const Layer& layer, double time) {
    const double bend = layer.bend * std::exp(-time / std::max(layer.glide, .001));
    const double sway = layer.vibrato * std::clamp((time - kVibratoStart) * 3, 0., 1.);
    return std::exp2((bend + sway * std::sin(2 * kPi * kVibratoHertz * time)) / 12);
}

}  // namespace

void PlayLayer(const Layer& layer, const Note& note, Buffer& buffer) {
    const double frequency = layer.at > 0 ? layer.at : Frequency(note.pitch) * layer.ratio;
    if (frequency < 15 || frequency > kRate * .42) return;
    const size_t begin = static_cast<size_t>((note.start + layer.delay) * kRate);
    // The same note has another grain each time.
    const std::unique_ptr<Source> source = MakeSource(layer, frequency, static_cast<uint32_t>(begin / 64));
    // The squares of both sides add up to the same at each pan, so the power stays: in the middle
    // each gets .707.
    const float toLeft = static_cast<float>(std::sqrt((1 - note.pan) / 2) * note.level * layer.level);
    const float toRight = static_cast<float>(std::sqrt((1 + note.pan) / 2) * note.level * layer.level);

    double level = 0;
    for (size_t at = 0; at < kLongest * kRate; at += kStep) {
        const double time = static_cast<double>(at) / kRate;
        // The rise starts from 0, so silence counts only after the attack.
        if (time > layer.attack && level < kSilence) break;
        const double next = Envelope(layer, time + static_cast<double>(kStep) / kRate, note.length);
        source->Tune(frequency * PitchAt(layer, time), level * std::min(note.level, 1.5));
        for (size_t i = 0; i < kStep; ++i) {
            // Slides between envelope values, since a jump at each block would be heard.
            const float value = source->Next() * static_cast<float>(level + (next - level) * i / kStep);
            buffer.Add(begin + at + i, value * toLeft, value * toRight);
        }
        level = next;
    }
}

}  // namespace sounds
