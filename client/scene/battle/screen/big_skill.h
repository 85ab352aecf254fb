#pragma once

class CGameNpc;

// A fighter's ultimate, as the portrait on the screen offers it.

bool CanReachFoe(const CGameNpc& hero, int range);  // a living fighter with a figure
int GetBigSkillRange(const CGameNpc& npc);          // 0 without one
bool IsBigSkillReady(CGameNpc& npc);                // the fighter has enough fury, and there is a target within reach
// false when there is no ultimate, no target, or the fighter can't use it now
bool CastBigSkill(CGameNpc& npc);
