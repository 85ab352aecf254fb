#pragma once

#include <array>
#include <cstdint>

#include "common/model/arithmetic.h"
#include "common/model/user/line_up.h"

namespace qo_lib {
class QoPacket;
}

class CGameNpc;

// What a fighter carries from one fight into the next, in the tower and in a plunder.
struct SBabelHeroState {
    static SBabelHeroState Of(const CGameNpc& fighter);
    void ApplyTo(CGameNpc& fighter) const;  // a living one has at least one hit point
    bool IsTouched() const { return dead || fury > 0 || hpRate < 1; }
    bool IsPossible() const;  // values from the other end may be anything
    int32_t GetHp(int32_t maxHp) const { return Truncate(static_cast<float>(maxHp) * hpRate); }

    bool Serialize(qo_lib::QoPacket& packet);
    bool SerializeShort(qo_lib::QoPacket& packet);  // without the numbers when the hero is dead

    float hpRate = 1;
    int32_t fury = 0;
    bool dead = false;
};

qo_lib::QoPacket& operator<<(qo_lib::QoPacket& packet, SBabelHeroState& state);

using EnemyStates = std::array<SBabelHeroState, kLineUpSize>;

bool AreAllDead(const EnemyStates& states);

// The states of a player's heroes, by roster slot.
struct SRosterStates {
    static constexpr int kSlots = 128;

    SBabelHeroState* Find(int32_t slot) { return slot >= 0 && slot < kSlots ? &states[slot] : nullptr; }

    void TakeFrom(const CGameUser& user, const LineUp& lineUp);
    void ApplyTo(const CGameUser& user) const;  // to every hero, and updates its attributes
    // Empties the positions of the dead, and answers how many of them stood before the given one.
    int RemoveDead(LineUp& lineUp, int position = 0);

    bool Serialize(qo_lib::QoPacket& packet);

    std::array<SBabelHeroState, kSlots> states;
};

// Five roster slots. One that the roster cannot have is read as empty.
bool SerializeRosterSlots(qo_lib::QoPacket& packet, LineUp& lineUp);
