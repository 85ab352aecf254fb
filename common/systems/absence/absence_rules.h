#pragma once

#include <cstdint>
#include <optional>

class CGameUser;

// The experience for an absence, and its second purchase, as client and server both calculate them.

int AbsenceExp(int level, uint32_t seconds);
int AbsenceVipNeeded();                                      // to buy it again; as the level is stored
bool IsAbsenceOnOffer(const CGameUser& user);                // at the highest level nobody can use experience
std::optional<int64_t> AbsencePrice(const CGameUser& user);  // in diamonds; nothing when there is nothing to buy
