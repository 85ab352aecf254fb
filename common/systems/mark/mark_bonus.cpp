/*
 * Turns a player's two marks into bonuses, skipping marks that aren't open: flat amounts from
 * their entries, then formulas from their levels.
 */
#include "common/systems/mark/mark_bonus.h"

#include "common/data/mark_table.h"
#include "common/model/arithmetic.h"

SBonus MarkEntryBonus(const std::array<MarkUserInfo, 2>& marks) {
    SBonus bonus;
    for (const MarkUserInfo& mark : marks) {
        if (!mark.IsOpen()) continue;
        for (const MarkUserInfo::Entry& entry : mark.entries) {
            bonus.amounts.push_back({entry.attributeCode, WrapAdd(entry.levelValue, entry.washedValue)});
        }
    }
    return bonus;
}

SBonus MarkBonus(const std::array<MarkUserInfo, 2>& marks) {
    SBonus bonus = MarkEntryBonus(marks);
    for (const MarkUserInfo& mark : marks) {
        const SMarkExtraInfo* row = mark.IsOpen() ? ResGetMarkExtra(mark.type) : nullptr;
        for (size_t step = 0; row && step < row->levels.size(); ++step) {
            // Steps add up: with levels 10, 20 and 30, a mark of level 20 gets the first two
            // attributes.
            if (mark.level >= row->levels[step]) bonus.formulas.push_back(row->attributes[step]);
        }
    }
    return bonus;
}
