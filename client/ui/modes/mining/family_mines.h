#pragma once

#include <cstdint>
#include <string>

class CFamilyMiningInfo;
class CGameBaseLayer;

namespace engine {
class Text;
}

// What the mining hall's Family button opens: the families' war for their mines.
void ShowFamilyMines(CGameBaseLayer& hall);

// Counts down to the next phase of the war, and then to the one after it.
void CountToNextStep(engine::Text& text, const std::string& format);

std::string FamilyMineProgress(const CFamilyMiningInfo& mine, uint64_t familyId);  // "40% beaten"
