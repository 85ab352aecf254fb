#pragma once

#include <array>

#include "common/model/creature/bonuses.h"
#include "common/systems/mark/mark_record.h"

// The bonuses of a player's marks are under this name with every hero who carries them.
constexpr char kMarkBonusName[] = "mark";

// What the entries of both marks give to a hero. That is all that the copies which a server sends for a fight carry;
// the heroes of a roster get the steps of markAttr.csv too.
SBonus MarkEntryBonus(const std::array<MarkUserInfo, 2>& marks);
