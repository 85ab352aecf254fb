#include "common/systems/mark/mark_bonus.h"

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
