#pragma once

#include <array>
#include <cstdint>

class CGameUser;

constexpr int kLineUpSize = 5;
constexpr int32_t kNoHero = -1;

// The roster slots of the heroes that go into a fight, by position.
using LineUp = std::array<int32_t, kLineUpSize>;

constexpr LineUp kEmptyLineUp = {kNoHero, kNoHero, kNoHero, kNoHero, kNoHero};

int GetLineUpCombat(const CGameUser& user, const LineUp& lineUp);  // recomputes the heroes' attributes first

// Each empty position takes the next later hero, except the one that is kept free.
void CloseGaps(LineUp& lineUp, int keptFree = -1);
