#pragma once

#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <iterator>
#include <numeric>
#include <random>
#include <string>
#include <vector>

// The seeds of a test with random numbers: the first few, or those of TOLVARNE_SEEDS=100-199 for a longer hunt.
inline std::vector<unsigned> Seeds(unsigned usualCount) {
    unsigned first = 1;
    unsigned last = usualCount;
    if (const char* wanted = std::getenv("TOLVARNE_SEEDS")) std::sscanf(wanted, "%u-%u", &first, &last);
    std::vector<unsigned> seeds(last < first ? 0 : last - first + 1);
    std::iota(seeds.begin(), seeds.end(), first);
    return seeds;
}

// Chance that is the same on every machine, and the damage that it does to bytes.
class Dice {
public:
    explicit Dice(unsigned seed) : m_random(seed) {}

    int Below(size_t bound) { return static_cast<int>(m_random() % bound); }
    bool OneIn(size_t count) { return Below(count) == 0; }
    template <class List>
    const auto& Among(const List& list) {
        return *std::next(std::begin(list), Below(std::size(list)));
    }

    // Many of them are the small numbers and the limits that counts, lengths and ids are made of.
    std::string Noise(size_t length) {
        static constexpr uint8_t kTelling[] = {0, 0, 0, 1, 2, 0x7f, 0x80, 0xff};
        std::string bytes(length, 0);
        for (char& byte : bytes) byte = static_cast<char>(OneIn(3) ? Below(256) : Among(kTelling));
        return bytes;
    }

    std::string Cut(const std::string& bytes) { return bytes.substr(0, Below(bytes.size() + 1)); }

    std::string Damage(std::string bytes) {
        do {
            const size_t at = Below(bytes.size() + 1);
            const size_t length = 1 + Below(4);
            switch (Below(8)) {
                case 0:
                    bytes.resize(at);
                    break;
                case 1:
                    bytes.erase(at, length);
                    break;
                case 2:
                    bytes.insert(at, Noise(length));
                    break;
                case 3:
                    bytes.insert(at, bytes.substr(Below(bytes.size() + 1), length * 10));
                    break;
                default:
                    bytes.replace(at, length, Noise(length));
            }
        } while (OneIn(2));
        return bytes;
    }

private:
    std::mt19937 m_random;
};
