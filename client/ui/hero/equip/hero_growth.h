#pragma once

#include <cstdint>
#include <functional>
#include <optional>

class CGameBaseLayer;

// The buttons that make one of the player's heroes stronger. Each explains its refusals, and asks before it spends
// anything that can't be returned. They store the hero's object id, because the hero may be gone when an answer
// arrives.

// "onAgreed" is called when the request has been sent. Both go with the window.
void AskToAdvance(CGameBaseLayer& window, uint32_t heroId, std::function<void()> onAgreed = {});
void AskToEquipAll(CGameBaseLayer& window, uint32_t heroId, std::function<void()> onAgreed);

void Evolve(CGameBaseLayer& window, uint32_t heroId);
std::optional<int64_t> EvolutionPrice(uint32_t heroId);  // in gold, for the button; nothing without another star
