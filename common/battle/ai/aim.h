#pragma once

#include "common/battle/release/game_target.h"

class CGameNpc;
class CSkillInstance;

// Finds the target that a skill's row asks for, among the creatures on the npc's map. False when there is none. A skill
// that needs no target always gets its empty one. The range isn't checked.
bool ReturnTarget(CGameNpc* npc, CSkillInstance* skill, SGameTarget& target);

// What the AI and the fighters of a lane fight have in common.
float Distance(const CGameCreature& a, const CGameCreature& b);
float GetForwardPos(const CGameCreature& creature, float distance);  // the x at this distance in front of it
bool IsCasting(const CGameCreature& creature);                       // preparing or channelling a skill
void MoveTo(CGameCreature& creature, float x);
// if it is a position, and the creature isn't there yet
void FacePosition(CGameCreature& creature, const SGameTarget& target);
