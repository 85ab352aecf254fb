/*
 * Collects the battle modes as their registering objects are constructed, and finds the rules for
 * a map type. The newest registration stands in front and hides older ones of its type until it is
 * destroyed.
 */
#include "client/scene/battle/battle_mode.h"

#include <algorithm>

#include "common/model/map/map.h"

namespace {

// The youngest first. Made on first use, since modes register while the program is loaded.
std::vector<const RegisterBattleMode*>& Modes() {
    // Complete before the first registering constructor ends, so at exit it outlives the static
    // registrations whose destructors still use it.
    static std::vector<const RegisterBattleMode*> modes;
    return modes;
}

}  // namespace

RegisterBattleMode::RegisterBattleMode(uint8_t mapType, const std::function<void(SBattleMode&)>& describe)
    : m_mapType(mapType) {
    describe(m_mode);
    Modes().insert(Modes().begin(), this);
}

RegisterBattleMode::~RegisterBattleMode() {
    Modes().erase(std::find(Modes().begin(), Modes().end(), this));
}

const SBattleMode& BattleModeOf(uint8_t mapType) {
    static const SBattleMode kPlain;
    for (const RegisterBattleMode* registered : Modes()) {
        if (registered->m_mapType == mapType) return registered->m_mode;
    }
    return kPlain;
}

bool IsFightWon(const CMap& map) {
    const SBattleMode& mode = BattleModeOf(map.type);
    // A mode's own rule overrides the stars; without one, a single star is a win.
    return mode.isWon ? mode.isWon(map) : map.stars > 0;
}
