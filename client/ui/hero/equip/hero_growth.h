#pragma once

#include <cstdint>
#include <functional>
#include <optional>

class CGameBaseLayer;

// The buttons that make one of the player's heroes better. Each explains what it refuses, and asks before it spends
// what cannot be got back. They know him by his object id, so he may be gone by the time of an answer.

// "onAgreed" is called when the request has been sent. Both go with the window.
void AskToAdvance(CGameBaseLayer& window, uint32_t heroId, std::function<void()> onAgreed = {});
void AskToEquipAll(CGameBaseLayer& window, uint32_t heroId, std::function<void()> onAgreed);

void Evolve(CGameBaseLayer& window, uint32_t heroId);
std::optional<int64_t> EvolutionPrice(uint32_t heroId);  // in gold, for the button; nothing without another star
