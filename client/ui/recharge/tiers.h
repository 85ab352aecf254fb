#pragma once

#include <vector>

#include "client/ui/framework/widgets.h"

class CGameUser;
struct SRecharge;

// The offers that the player sees, in their order: those that end soon come first, and the ones that can only be bought
// once stand between the others.
std::vector<const SRecharge*> ListTiers(const CGameUser& user);

void FillTier(CWidgets& cell, const SRecharge& tier);
