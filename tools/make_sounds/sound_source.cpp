/*
 * Makes the bare sound of a layer, one sample at a time, in one of three ways: detuned copies of a
 * stored wave, noise through a filter, or a burst of noise circling in a loop. MakeSource chooses
 * by the layer's kind. Tune must come before the first Next, since a Tone stands still and a
 * Filter lets nothing through until it is set; PluckedString alone has its pitch fixed when built.
 * The random parts come from Noise, so the same layer, frequency and seed give the same sound.
 */
#include "tools/make_sounds/sound_source.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace sounds {
namespace {

class Noise {
public:
    explicit Noise(uint32_t seed) : m_state(seed * 2654435761u + 1) {}
    float Next() {
        m_state = m_state * 1664525u + 1013904223u;
        // Read as a signed number, the state covers both halves of the range, which gives -1 to 1.
        return static_cast<int32_t>(m_state) / 2147483648.f;
    }

private:
    uint32_t m_state;
};

// One turn of a tone, without the harmonics that its pitch lifts out of hearing.
class Wave {
public:
    Wave(const std::vector<float>& harmonics, double frequency) {
        double sum = 0;
        // harmonics[i] is the strength of harmonic i + 1. Those above half the rate would fold
        // back as wrong tones; stopping at .42 leaves about three semitones (.5 / .42 = 1.19) for
        // detuning and bends.
        for (size_t i = 0; i < harmonics.size() && frequency * (i + 1) < kRate * .42; ++i) {
            sum += harmonics[i] * harmonics[i];
            // Turns the pointer step by step, which is much quicker than a sine each.
            const double angle = 2 * kPi * (i + 1) / kSize;
            const double stepCos = std::cos(angle), stepSin = std::sin(angle);
            double x = std::cos(1.7 * i * i), y = std::sin(1.7 * i * i);  // spread phases keep the peak low
            for (size_t at = 0; at < kSize; ++at) {
                m_values[at] += static_cast<float>(harmonics[i] * y);
                // Both new values need the old x, so it is kept until y is done.
                const double turned = x * stepCos - y * stepSin;
                y = x * stepSin + y * stepCos;
                x = turned;
            }
        }
        // Dividing by the root of the summed squares makes many harmonics no louder than one. The
        // floor avoids a division by zero when there are none.
        for (float& value : m_values) value /= static_cast<float>(std::sqrt(std::max(sum, 1e-9)));
        // Lets At read index + 1 at the end: phase .9995 is place 1023.49, between values 1023 and
        // 1024. The phase itself must stay below 1.
        m_values[kSize] = m_values[0];
    }
    float At(double phase) const {  // from 0 to 1
        const double place = phase * kSize;
        const size_t index = static_cast<size_t>(place);
        return m_values[index] + static_cast<float>(place - index) * (m_values[index + 1] - m_values[index]);
    }

private:
    static constexpr size_t kSize = 1024;
    std::array<float, kSize + 1> m_values{};
};

// Lets through what lies below a frequency, or around it.
class Filter {
public:
    // Changes the factors but not the state, so it can be called while sound runs through. A
    // smaller width gives a sharper peak.
    void Set(double frequency, double width) {
        // The tangent grows without bound towards half the rate, hence the limit.
        const double g = std::tan(kPi * std::min(frequency, kRate * .45) / kRate);
        m_damp = static_cast<float>(width);
        m_a1 = static_cast<float>(1 / (1 + g * (g + width)));
        m_a2 = static_cast<float>(g * m_a1);
        m_a3 = static_cast<float>(g * m_a2);
    }
    // A state-variable filter: m_band and m_low carry over from sample to sample, and one step
    // yields both outputs, so it is called once a sample, before Below or Around.
    void Take(float in) {
        const float v3 = in - m_low;
        m_bandOut = m_a1 * m_band + m_a2 * v3;
        m_lowOut = m_low + m_a2 * m_band + m_a3 * v3;
        m_band = 2 * m_bandOut - m_band;
        m_low = 2 * m_lowOut - m_low;
    }
    float Below() const { return m_lowOut; }
    // The factor brings the peak to 1 whatever the width.
    float Around() const { return m_damp * m_bandOut; }

private:
    float m_a1 = 0, m_a2 = 0, m_a3 = 0, m_damp = 1;
    float m_band = 0, m_low = 0, m_bandOut = 0, m_lowOut = 0;
};

class Tone : public Source {
public:
    Tone(const Layer& layer, double frequency, uint32_t seed)
        : m_layer(layer), m_wave(layer.harmonics, frequency), m_voices(std::clamp<size_t>(layer.voices, 1, 16)) {
        Noise noise(seed);
        for (size_t i = 0; i < m_voices.size(); ++i) {
            // Spaces the voices evenly: three get -.5, 0 and .5, which with a spread of .2 is -.1,
            // 0 and .1 semitones.
            const double place = m_voices.size() > 1 ? i / (m_voices.size() - 1.) - .5 : 0;
            m_voices[i].detune = std::exp2(place * layer.spread / 12);
            // Random starts keep several voices from beginning in step, as one loud peak.
            if (m_voices.size() > 1) m_voices[i].phase = noise.Next() * .5 + .5;
        }
        // Voices out of step add up in power, so four are twice as strong as one and are halved.
        m_scale = static_cast<float>(1 / std::sqrt(m_voices.size()));
    }
    void Tune(double frequency, double brightness) override {
        for (Voice& voice : m_voices) voice.turn = frequency * voice.detune / kRate;
        // The cut is a multiple of the pitch and closes as brightness falls: at 200 Hz with a cut
        // of 5, brightness 1 gives 1000 Hz, .5 gives 600 and 0 gives 200.
        if (m_layer.cut > 0) m_filter.Set(frequency * (1 + (m_layer.cut - 1) * brightness), 1.2);
    }
    float Next() override {
        float sum = 0;
        for (Voice& voice : m_voices) {
            voice.phase += voice.turn;
            // One subtraction is enough while turn is below 1.
            if (voice.phase >= 1) voice.phase -= 1;
            sum += m_wave.At(voice.phase);
        }
        sum *= m_scale;
        if (m_layer.cut <= 0) return sum;
        m_filter.Take(sum);
        return m_filter.Below();
    }

private:
    struct Voice {
        double phase = 0, turn = 0, detune = 1;
    };
    const Layer& m_layer;
    const Wave m_wave;
    std::vector<Voice> m_voices;
    Filter m_filter;
    float m_scale = 1;
};

class Rush : public Source {
public:
    Rush(const Layer& layer, uint32_t seed) : m_layer(layer), m_noise(seed) {}
    void Tune(double frequency, double /*brightness*/) override { m_filter.Set(frequency, m_layer.width); }
    float Next() override {
        m_filter.Take(m_noise.Next());
        return m_filter.Around() * 2;
    }

private:
    const Layer& m_layer;
    Noise m_noise;
    Filter m_filter;
};

// A plucked string: a short noise runs round a loop as long as a turn, and loses its brightness on the way.
class PluckedString : public Source {
public:
    PluckedString(const Layer& layer, double frequency, uint32_t seed) {
        // The dulling delays by kDull samples and the all-pass by rest, so with the loop they make
        // one turn: a length of 100.2 gives whole 99 and rest .85. The extra .1 holds rest at .1
        // or more, unless the loop has its least size of 2.
        const double length = kRate / frequency;
        const size_t whole = std::max<size_t>(static_cast<size_t>(length - kDull - .1), 2);
        const double rest = length - kDull - whole;
        m_allPass = static_cast<float>((1 - rest) / (1 + rest));
        // Applied once a turn, it brings the low tones to a tenth after decay seconds: 100 Hz and
        // 2 seconds make 200 turns, each at .1^(1/200), about .989.
        m_loss = static_cast<float>(std::pow(.1, 1 / (frequency * std::max(layer.decay, .01))));

        Noise noise(seed);
        m_loop.resize(whole);
        Filter finger;
        finger.Set(frequency * std::max(layer.cut, 1.), 1.4);
        // Twice round, so that the filter has no jump where the loop closes.
        std::vector<float> pluck(whole);
        for (float& value : pluck) value = noise.Next();
        for (size_t i = 0; i < whole * 2; ++i) {
            finger.Take(pluck[i % whole]);
            m_loop[i % whole] = finger.Below();
        }
        // Plucked at a fifth of its length, it lacks each fifth harmonic.
        pluck = m_loop;
        // Reads from the copy, since m_loop changes on the way.
        for (size_t i = 0; i < whole; ++i) m_loop[i] -= pluck[(i + whole / 5) % whole];
        // A constant offset is no tone but would circle in the loop, so it is taken off before the
        // power is measured and brought to 1.
        double mean = 0, power = 0;
        for (const float value : m_loop) mean += value / whole;
        for (float& value : m_loop) {
            value -= static_cast<float>(mean);
            power += value * value / whole;
        }
        for (float& value : m_loop) value /= static_cast<float>(std::sqrt(std::max(power, 1e-9)));
    }
    // Bends and vibrato, which arrive through the frequency, therefore do not reach a string.
    void Tune(double /*frequency*/, double /*brightness*/) override {}
    float Next() override {
        const float out = m_loop[m_at];
        const float dulled = m_loss * ((1 - kDull) * out + kDull * m_last);
        m_last = out;
        // The all-pass leaves strengths alone and adds a delay of part of a sample. Without it,
        // pitches would move in whole samples: 99 against 100 is about 17 cents.
        const float passed = m_allPass * (dulled - m_passedOut) + m_passedIn;
        m_passedIn = dulled;
        m_passedOut = passed;
        // Written where out was read, so it returns after one round of the loop.
        m_loop[m_at] = passed;
        m_at = m_at + 1 == m_loop.size() ? 0 : m_at + 1;
        return out;
    }

private:
    // The share of the last sample in the average and, for low tones, also its delay in samples,
    // which the constructor counts in.
    static constexpr float kDull = .35f;

    std::vector<float> m_loop;
    size_t m_at = 0;
    float m_loss = 1, m_allPass = 0;
    float m_last = 0, m_passedIn = 0, m_passedOut = 0;
};

}  // namespace

std::unique_ptr<Source> MakeSource(const Layer& layer, double frequency, uint32_t seed) {
    switch (layer.kind) {
        case Layer::kString:
            return std::make_unique<PluckedString>(layer, frequency, seed);
        case Layer::kNoise:
            return std::make_unique<Rush>(layer, seed);
        default:
            return std::make_unique<Tone>(layer, frequency, seed);
    }
}

}  // namespace sounds
