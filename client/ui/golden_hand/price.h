#pragma once

#include <cstdint>
#include <optional>

class CGameUser;

std::optional<int64_t> PriceOfHand(const CGameUser& user);          // of the next use, in diamonds
std::optional<int64_t> PriceOfSeveralHands(const CGameUser& user);  // of as many as he may have at once
