#pragma once

#include <cstddef>
#include <vector>

namespace sounds {

constexpr int kRate = 44100;  // samples a second
constexpr double kPi = 3.14159265358979323846;

// Both sides of what is heard. In a loop, what rings beyond the end is heard at the beginning.
struct Buffer {
    Buffer(size_t size, bool isLoop) : left(size), right(size), loops(isLoop) {}

    size_t Size() const { return left.size(); }
    void Add(size_t at, float toLeft, float toRight) {
        if (at >= Size()) {
            if (!loops) return;
            at %= Size();
        }
        left[at] += toLeft;
        right[at] += toRight;
    }

    std::vector<float> left;
    std::vector<float> right;
    bool loops;
};

}  // namespace sounds
