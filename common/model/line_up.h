#pragma once

#include <array>
#include <cstdint>

constexpr int kLineUpSize = 5;
constexpr int32_t kNoHero = -1;

// The roster slots of the heroes that go into a fight, by position.
using LineUp = std::array<int32_t, kLineUpSize>;

constexpr LineUp kEmptyLineUp = {kNoHero, kNoHero, kNoHero, kNoHero, kNoHero};
