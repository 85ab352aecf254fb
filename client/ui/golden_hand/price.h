#pragma once

#include <cstdint>
#include <optional>

class CGameUser;

std::optional<int64_t> PriceOfHand(const CGameUser& user);          // of the next use, in diamonds
std::optional<int64_t> PriceOfSeveralHands(const CGameUser& user);  // for as many as the player can buy at once
