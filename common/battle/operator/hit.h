#pragma once

#include "common/battle/release/release_param.h"

class CReleaseAction;
struct SCombatTraits;

EDamageType RollDamageType(EDamageType type, const SCombatTraits& target);  // what gets past the target's immunities

// What it means that a release reaches one creature in a local fight. Both announce the records that the release has
// collected, with their own, and leave it none.

// Rolls immunity, asks the script for the damage and for a knock-back, steals life and fires the effects' triggers.
// A hit that takes "heavyRate" of the target's hit points makes it flinch. "flyId" is the missile's id, or 0.
void ResolveSkillHit(CReleaseAction& release, CGameCreature& target, float heavyRate, uint8_t flyId);

// An effect does damage by its statements only.
void ResolveEffectHit(CReleaseAction& release, CGameCreature& target);
