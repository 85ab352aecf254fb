#pragma once

#include <array>

#include "common/model/creature/bonuses.h"
#include "common/systems/mark/mark_record.h"

// The name of the bonus that every hero has from the player's marks.
constexpr char kMarkBonusName[] = "mark";

// What both marks give to a hero of the roster: their entries, and the steps of markAttr.csv.
SBonus MarkBonus(const std::array<MarkUserInfo, 2>& marks);
// The entries alone, which is all that the copies carry that a server sends for a fight.
SBonus MarkEntryBonus(const std::array<MarkUserInfo, 2>& marks);
