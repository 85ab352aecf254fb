#pragma once

#include <vector>

#include "common/expr/damage_data.h"
#include "common/world/events.h"

using DamageList = std::vector<SDamageData>;

// The first argument is always the skill's owner or the effect's holder, as a CGameCreature*. The comments name the
// arguments that follow.
extern qo_lib::QoEventDefine EVENT_SKILL_ADDED;           // skill id
extern qo_lib::QoEventDefine EVENT_SKILL_REMOVED;         // skill id
extern qo_lib::QoEventDefine EVENT_SKILL_UPDATE;          // CSkillInstance*
extern qo_lib::QoEventDefine EVENT_SKILL_ULTRA_UPDATE;    // skill id
extern qo_lib::QoEventDefine EVENT_ADD_SKILL_LEVEL;       // CSkillInstance*
extern qo_lib::QoEventDefine EVENT_ADD_SKILL_LEVELS;      // CSkillInstance*, int
extern qo_lib::QoEventDefine EVENT_SKILL_USE_BEGIN;       // skill id, const SGameTarget*
extern qo_lib::QoEventDefine EVENT_SKILL_USE_END;         // skill id, EReleaseResult, const SGameTarget*
extern qo_lib::QoEventDefine EVENT_USE_BIG_SKILL;         // CSkillInstance*, which the listener casts at the right time
extern qo_lib::QoEventDefine EVENT_SKILL_USE_REPORT;      // for the server: skill id, action id, const SGameTarget*
extern qo_lib::QoEventDefine EVENT_SKILL_EFFECT_ADDED;    // CEffectInstance*, EDamageReason, bool replaced itself
extern qo_lib::QoEventDefine EVENT_SKILL_EFFECT_REMOVED;  // effect id
extern qo_lib::QoEventDefine EVENT_FLY_ADDED;             // SFlyInstance*
extern qo_lib::QoEventDefine EVENT_FLY_END;               // SFlyInstance*
extern qo_lib::QoEventDefine EVENT_FLY_DEL;               // SFlyInstance*

extern qo_lib::QoEventDefine EVENT_FLY_HIT;  // SFlyInstance*, const SGameTarget*

// The arguments are the CReleaseAction*, its caster and the id of its skill or effect.
extern qo_lib::QoEventDefine EVENT_RELEASE_PREACT_BEGIN;
extern qo_lib::QoEventDefine EVENT_RELEASE_PREACT_END;
extern qo_lib::QoEventDefine EVENT_RELEASE_PREPLAYBACK;
extern qo_lib::QoEventDefine EVENT_RELEASE_LOADING_BEGIN;
extern qo_lib::QoEventDefine EVENT_RELEASE_LOADING_END;
extern qo_lib::QoEventDefine EVENT_RELEASE_LAUNCH_BEGIN;
extern qo_lib::QoEventDefine EVENT_RELEASE_LAUNCH_END;
extern qo_lib::QoEventDefine EVENT_RELEASE_FLY_EFFECT;
extern qo_lib::QoEventDefine EVENT_RELEASE_HIT;  // and the creature that is hit, bool it was the only target

extern qo_lib::QoEventDefine EVENT_RELEASE_DAMAGELIST;  // EReleaseType or 0, the source creature, const DamageList*
