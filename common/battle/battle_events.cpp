/*
 * Defines the events through which battle code tells its listeners what happens. Each has a name
 * and one letter per argument, in order: p for a pointer, d for an id, i for an int or enum and b
 * for a bool. A change to an event's arguments must be made in its letters, its broadcasts and its
 * listeners together.
 */
#include "common/battle/battle_events.h"

using qo_lib::QoEventDefine;

QoEventDefine EVENT_SKILL_ADDED("skill_added", "pd");
QoEventDefine EVENT_SKILL_REMOVED("skill_removed", "pd");
QoEventDefine EVENT_SKILL_UPDATE("skill_update", "pp");
QoEventDefine EVENT_SKILL_ULTRA_UPDATE("skill_ultra_update", "pd");
QoEventDefine EVENT_ADD_SKILL_LEVEL("event_add_skill_level", "pp");
QoEventDefine EVENT_ADD_SKILL_LEVELS("event_add_skill_levels", "ppi");
QoEventDefine EVENT_SKILL_USE_BEGIN("skill_use_begin", "pdp");
QoEventDefine EVENT_SKILL_USE_END("skill_use_end", "pdip");
QoEventDefine EVENT_USE_BIG_SKILL("EVENT_USE_BIG_SKILL", "pp");
QoEventDefine EVENT_SKILL_USE_REPORT("skill_use_report", "pdcp");
// As an example, "ppib" reads as the holder, the effect instance, the reason and whether the
// effect replaced itself.
QoEventDefine EVENT_SKILL_EFFECT_ADDED("skill_effect_added", "ppib");
QoEventDefine EVENT_SKILL_EFFECT_REMOVED("skill_effect_removed", "pd");

QoEventDefine EVENT_FLY_ADDED("event_fly_added", "pp");
QoEventDefine EVENT_FLY_END("event_fly_end", "pp");
QoEventDefine EVENT_FLY_DEL("event_fly_del", "pp");
QoEventDefine EVENT_FLY_HIT("event_fly_hit", "pp");

QoEventDefine EVENT_RELEASE_PREACT_BEGIN("release_preact_begin", "ppd");
QoEventDefine EVENT_RELEASE_PREACT_END("release_preact_end", "ppd");
QoEventDefine EVENT_RELEASE_PREPLAYBACK("release_pre_playback", "ppd");
QoEventDefine EVENT_RELEASE_LOADING_BEGIN("release_loading_begin", "ppd");
QoEventDefine EVENT_RELEASE_LOADING_END("release_loading_end", "ppd");
QoEventDefine EVENT_RELEASE_LAUNCH_BEGIN("release_launch_begin", "ppd");
QoEventDefine EVENT_RELEASE_LAUNCH_END("release_launch_end", "ppd");
QoEventDefine EVENT_RELEASE_FLY_EFFECT("release_fly_effect", "ppd");
QoEventDefine EVENT_RELEASE_HIT("release_hit", "ppdpb");
// The release kind comes first, so the source is the second argument. The list is emptied after
// the broadcast, so a listener must copy what it wants to keep.
QoEventDefine EVENT_RELEASE_DAMAGELIST("release_damage_list", "ipp");
