#pragma once

#include <vector>

#include "client/ui/framework/widgets.h"

class CGameUser;
struct SRecharge;

// The offers that the player sees, in their order: what runs out soon comes first, and between the others stand those
// that he can buy only once.
std::vector<const SRecharge*> ListTiers(const CGameUser& user);

void FillTier(CWidgets& cell, const SRecharge& tier);
