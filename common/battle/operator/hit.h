#pragma once

#include "common/battle/release/release_param.h"

class CReleaseAction;
struct SCombatTraits;

EDamageType RollDamageType(EDamageType type, const SCombatTraits& target);  // what the target isn't immune to

// The consequences when a release reaches one creature in a local fight. Both functions announce the records that the
// release has collected, together with their own, and clear them.

// Checks immunities, asks the script for damage and knock-back, steals life and runs the effects' triggers. The target
// flinches when it loses more than the share "heavyRate" of its hit points. "flyId" is the missile's id, or 0.
void ResolveSkillHit(CReleaseAction& release, CGameCreature& target, float heavyRate, uint8_t flyId);

// An effect only does damage through its statements.
void ResolveEffectHit(CReleaseAction& release, CGameCreature& target);
