#pragma once

#include <cstdint>
#include <string>

class CFamilyMiningInfo;
class CGameBaseLayer;

// What the mining hall's Family button opens: the families' war for their mines.
void ShowFamilyMines(CGameBaseLayer& hall);

std::string FamilyMineProgress(const CFamilyMiningInfo& mine, uint64_t familyId);  // "40% beaten"
