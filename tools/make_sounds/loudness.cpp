/*
 * Measures how loud a buffer is heard and brings it to a wanted loudness. Loudness filters both
 * sides, gathers their power in blocks of a tenth of a second and averages those that are not too
 * quiet. SetLoudness removes rumble first, so that the measured sound is the one it then scales
 * and rounds off.
 */
#include "tools/make_sounds/loudness.h"

#include <algorithm>
#include <cmath>

namespace sounds {
namespace {

constexpr size_t kBlock = kRate / 10;

// A second-order filter whose z1 and z2 remember earlier samples. Each side therefore needs its
// own, fed in order.
struct Filter {
    double b0, b1, b2, a1, a2;
    double z1 = 0, z2 = 0;

    double Pass(double in) {
        const double out = b0 * in + z1;
        z1 = b1 * in - a1 * out + z2;
        z2 = b2 * in - a2 * out;
        return out;
    }
};

// Lets pass what is above the frequency. The three b factors add up to 0, so a constant offset
// dies away.
Filter Above(double frequency, double width) {
    const double k = std::tan(kPi * frequency / kRate);
    const double a0 = 1 + k / width + k * k;
    return {1 / a0, -2 / a0, 1 / a0, 2 * (k * k - 1) / a0, (1 - k / width + k * k) / a0};
}

// As ITU-R BS.1770 says: a head makes what is high louder.
Filter Head() {
    const double k = std::tan(kPi * 1681.974450955533 / kRate);
    const double width = .7071752369554196;
    const double high = std::pow(10, 3.999843853973347 / 20);
    const double band = std::pow(high, .4996667741545416);
    const double a0 = 1 + k / width + k * k;
    return {(high + band * k / width + k * k) / a0, 2 * (k * k - high) / a0, (high - band * k / width + k * k) / a0,
            2 * (k * k - 1) / a0, (1 - k / width + k * k) / a0};
}

double ToLufs(double power) {
    // The floor keeps silence finite, at about -120.7, where the logarithm of 0 would not be.
    return -.691 + 10 * std::log10(std::max(power, 1e-12));
}

double MeanAbove(const std::vector<double>& blocks, double lufs) {
    double sum = 0;
    size_t count = 0;
    for (const double power : blocks) {
        if (ToLufs(power) < lufs) continue;
        sum += power;
        ++count;
    }
    return count == 0 ? 0 : sum / count;
}

void RemoveRumble(std::vector<float>& samples, bool loops) {
    Filter filter = Above(35, .707);
    const size_t size = samples.size();
    // In a loop, the last second runs through first and its output is dropped. The filter then
    // starts in the state it has at the end, which avoids a click at the seam.
    for (size_t i = loops ? size - std::min<size_t>(size, kRate) : size; i < size; ++i) filter.Pass(samples[i]);
    for (float& sample : samples) sample = static_cast<float>(filter.Pass(sample));
}

float RoundOff(float value) {
    constexpr float kStraight = .6f, kPeak = .88f;
    const float size = std::abs(value);
    if (size <= kStraight) return value;
    const float room = kPeak - kStraight;
    // The curve leaves .6 without a kink and approaches .88: a sample of 1 becomes about .85.
    return std::copysign(kStraight + room * std::tanh((size - kStraight) / room), value);
}

}  // namespace

double Loudness(const Buffer& buffer) {
    std::vector<double> blocks((buffer.Size() + kBlock - 1) / kBlock);
    for (const std::vector<float>* side : {&buffer.left, &buffer.right}) {
        Filter head = Head(), above = Above(38.13547087602444, .5003270373238773);
        for (size_t i = 0; i < side->size(); ++i) {
            const double heard = above.Pass(head.Pass((*side)[i]));
            blocks[i / kBlock] += heard * heard / kBlock;
        }
    }
    // Blocks below -70 are ignored first; then those more than 10 below the mean of the rest. If
    // no block is left, the power is 0 and the floor of ToLufs answers.
    return ToLufs(MeanAbove(blocks, ToLufs(MeanAbove(blocks, -70)) - 10));
}

void SetLoudness(Buffer& buffer, double loudness) {
    for (std::vector<float>* side : {&buffer.left, &buffer.right}) RemoveRumble(*side, buffer.loops);
    // Decibels become a factor: from -22 to -16 it is 10^(6/20), about 2.
    const float factor = static_cast<float>(std::pow(10, (loudness - Loudness(buffer)) / 20));
    for (std::vector<float>* side : {&buffer.left, &buffer.right}) {
        for (float& sample : *side) sample = RoundOff(sample * factor);
    }
}

}  // namespace sounds
