#pragma once

#include <vector>

#include "client/scene/battle/battle_mode.h"

// The heroes of a won fight, each over a bar of experience that fills level by level up to the cap.
engine::Ref<engine::Node> CreateResultHeroes(const std::vector<SBattleMode::SHeroGain>& gains, int levelCap);
