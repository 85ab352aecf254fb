#pragma once

#include "common/battle/release/game_target.h"

class CGameNpc;
class CSkillInstance;

// The target that a skill's row asks for, among the creatures on the npc's map; false when there is none. A skill
// that is aimed at nothing always has its empty target. Whether the target is in range is not asked.
bool ReturnTarget(CGameNpc* npc, CSkillInstance* skill, SGameTarget& target);

// What the AI and the fighters of a lane fight both do.
float Distance(const CGameCreature& a, const CGameCreature& b);
float GetForwardPos(const CGameCreature& creature, float distance);  // the x so far ahead of it
bool IsCasting(const CGameCreature& creature);                       // winds up a skill, or channels one
void MoveTo(CGameCreature& creature, float x);
void FacePosition(CGameCreature& creature, const SGameTarget& target);  // if it is one, and not where it stands
