/*
 * Carries the condition of heroes, meaning hit points as a share of the maximum, fury and death,
 * from one fight to the next. TakeFrom records the heroes of a line-up by roster slot, ApplyTo
 * puts the states back on the roster, and RemoveDead takes the fallen out of a line-up. The rest
 * moves the states and line-ups through packets and checks their ranges.
 */
#include "common/systems/tower/hero_state.h"

#include <algorithm>

#include "common/model/creature/npc.h"
#include "common/model/record/record_io.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"

using qo_lib::QoPacket;

// A hero's slot in the container is also the index of its state, so both sizes must agree.
static_assert(SRosterStates::kSlots == CHeroContainer::kMaxHeroes);

// An effect that has ended may leave the hero more hit points than the current maximum.
SBabelHeroState SBabelHeroState::Of(const CGameNpc& fighter) {
    return {std::clamp(fighter.data.GetNowHpRate(), 0.f, 1.f), fighter.data.fury, fighter.IsDead()};
}

void SBabelHeroState::ApplyTo(CGameNpc& fighter) const {
    fighter.SetDead(dead);
    fighter.data.SetNowHpRate(hpRate);
    // A living hero keeps at least 1 hit point, even when the stored rate is 0.
    if (!dead) fighter.data.hp = std::max(fighter.data.hp, 1);
    fighter.data.fury = fury;
}

// A rate that isn't a number fails too, since its comparisons are false.
bool SBabelHeroState::IsPossible() const {
    return hpRate >= 0 && hpRate <= 1 && fury >= 0 && fury <= CGameCreature::kMaxFury;
}

bool SBabelHeroState::Serialize(QoPacket& packet) {
    return !(packet << hpRate << fury << dead).IsError();
}

bool SBabelHeroState::SerializeShort(QoPacket& packet) {
    // Goes first because it decides whether the other two fields follow. For a dead hero the
    // reader sets them to 0 instead.
    packet << dead;
    if (!dead) {
        packet << hpRate << fury;
    } else if (packet.IsReading()) {
        *this = {0, 0, true};
    }
    return !packet.IsError();
}

QoPacket& operator<<(QoPacket& packet, SBabelHeroState& state) {
    state.Serialize(packet);
    return packet;
}

bool AreAllDead(const EnemyStates& states) {
    return std::all_of(states.begin(), states.end(), [](const SBabelHeroState& state) { return state.dead; });
}

// Heroes outside the line-up keep the state recorded earlier.
void SRosterStates::TakeFrom(const CGameUser& user, const LineUp& lineUp) {
    for (const int32_t slot : lineUp) {
        const CGameNpc* hero = user.GetHeroes().GetHero(slot);
        if (hero && Find(slot)) states[slot] = SBabelHeroState::Of(*hero);
    }
}

void SRosterStates::ApplyTo(const CGameUser& user) const {
    for (int slot = 0; slot < kSlots; ++slot) {
        CGameNpc* hero = user.GetHeroes().GetHero(slot);
        if (!hero) continue;
        // The rate is a share of the maximum, so the hero's figures must be up to date before it
        // is applied.
        hero->data.Recompute();
        states[slot].ApplyTo(*hero);
    }
}

// Empties the places of the dead without closing the gaps. The result counts those before
// "position": with position 2 and the dead at 0 and 2, both places are emptied and it returns 1.
int SRosterStates::RemoveDead(LineUp& lineUp, int position) {
    int deadBefore = 0;
    for (int i = 0; i < kLineUpSize; ++i) {
        const SBabelHeroState* state = Find(lineUp[i]);
        if (!state || !state->dead) continue;
        lineUp[i] = kNoHero;
        if (i < position) ++deadBefore;
    }
    return deadBefore;
}

bool SRosterStates::Serialize(QoPacket& packet) {
    return !(packet << states).IsError();
}

bool SerializeRosterSlots(QoPacket& packet, LineUp& lineUp) {
    for (int32_t& slot : lineUp) {
        packet << slot;
        // Slots serve as indices into the states, so one that is out of range becomes an empty
        // place, while the rest of the line-up is kept.
        if (packet.IsReading() && (slot < 0 || slot >= SRosterStates::kSlots)) slot = kNoHero;
    }
    return !packet.IsError();
}
