/*
 * Adds the echo of a hall to a buffer. AddRoom sends the mean of both sides through two halls of
 * slightly different size, so even a sound from the middle spreads out. Each Hall sums parallel
 * echoes from its walls and passes them through its blurs in turn.
 */
#include "tools/make_sounds/room.h"

#include <algorithm>
#include <cmath>

namespace sounds {
namespace {

constexpr size_t kRings = 5 * kRate;  // how long the hall rings at most

// A ring of samples: Out gives the one stored a full length ago and In overwrites it. So Out must
// be read before In, and In called once per sample.
class Delay {
public:
    explicit Delay(size_t length) : m_values(length) {}
    float Out() const { return m_values[m_at]; }
    void In(float value) {
        m_values[m_at] = value;
        m_at = m_at + 1 == m_values.size() ? 0 : m_at + 1;
    }

private:
    std::vector<float> m_values;
    size_t m_at = 0;
};

// Echoes that run back and forth between walls of different distance, and are then blurred.
class Hall {
public:
    explicit Hall(size_t wider) {
        for (const size_t length : {1116, 1188, 1277, 1356, 1422, 1491, 1557, 1617})
            m_walls.push_back({Delay(length + wider), 0});
        // The lengths are in samples; the longest wall, 1617, takes about 37 milliseconds.
        for (const size_t length : {556, 441, 341, 225}) m_blurs.emplace_back(length + wider);
    }
    float Hear(float in) {
        constexpr float kEcho = .84f;
        constexpr float kSoft = .35f;  // walls swallow what is high
        float sum = 0;
        for (Wall& wall : m_walls) {
            const float out = wall.path.Out();
            // Blends in the previous value, which dulls each round trip a bit more. With the
            // factor .84 below 1, the echoes die away.
            wall.soft = out + kSoft * (wall.soft - out);
            wall.path.In(in + kEcho * wall.soft);
            sum += out;
        }
        for (Delay& blur : m_blurs) {
            const float out = blur.Out();
            // Half of what comes out goes in again, so each echo becomes a fading series.
            blur.In(sum + .5f * out);
            sum = out - .5f * sum;
        }
        return sum;
    }

private:
    struct Wall {
        Delay path;
        float soft;
    };
    std::vector<Wall> m_walls;
    std::vector<Delay> m_blurs;
};

}  // namespace

void AddRoom(Buffer& buffer, double amount) {
    if (amount <= 0) return;
    const float loudness = static_cast<float>(amount * .12);
    Hall leftHall(0), rightHall(23);
    // A loop begins with the echo of its end.
    const size_t size = buffer.Size();
    // This pass drops its output and only fills the delays. The buffer must still be dry here, or
    // the echo would be echoed again.
    for (size_t i = buffer.loops ? size - std::min(size, kRings) : size; i < size; ++i) {
        const float in = (buffer.left[i] + buffer.right[i]) / 2;
        leftHall.Hear(in);
        rightHall.Hear(in);
    }
    for (size_t i = 0; i < size; ++i) {
        // The input is taken before either side changes, so both halls hear the same dry sound.
        const float in = (buffer.left[i] + buffer.right[i]) / 2;
        buffer.left[i] += loudness * leftHall.Hear(in);
        buffer.right[i] += loudness * rightHall.Hear(in);
    }
}

}  // namespace sounds
