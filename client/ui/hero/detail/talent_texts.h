#pragma once

#include <string>

#include "common/systems/hero/hero_system.h"

// The texts about a talent, on its page and where it is refined.

std::string GetTalentTypeName(int type);              // "Attack"; empty for none
std::string GetTalentBonusText(int type, int value);  // "Attack +12"
int GetTalentLevel(const CGameNpc& hero);             // 1 until the hero has the skill

void ShowTalentError(ETalentError error, const CGameNpc& hero);  // nothing for kTalentOk
