#pragma once

class CGameNpc;

// A fighter's big skill, as his head on the screen offers it.

bool CanReachFoe(const CGameNpc& hero, int range);  // a living one of whom there is a figure
int GetBigSkillRange(const CGameNpc& npc);  // 0 without one
bool IsBigSkillReady(CGameNpc& npc);        // he is furious, and finds a target within reach
bool CastBigSkill(CGameNpc& npc);           // false when he has none, finds no target or may not do so now
