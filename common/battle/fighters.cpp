/*
 * Creates an encounter's monsters at their levels, and resets a fighter of either side before it
 * enters a map.
 */
#include "common/battle/fighters.h"

#include "common/battle/skill/skill_container.h"
#include "common/model/creature/npc.h"
#include "common/systems/hero/hero_system.h"

CGameNpc* CreateEnemy(const SMeetEnemy::SEnemyInfo& entry) {
    CGameNpc* npc = HeroSystem_Shared()->CreateNpc(entry.npcId);
    if (!npc) return nullptr;
    npc->data.level = entry.level;
    npc->data.starLevel = entry.starLevel;
    npc->data.colorLevel = entry.colorLevel;
    // This runs once the levels are set, and before the loop below looks up the skills by color.
    npc->CheckSkills();
    CSkillContainer& skills = npc->Skills();
    for (int color = 0; color < kColorCount; ++color) skills.SetSkillLevel(skills.GetColorSkill(color), entry.level);
    return npc;
}

void PrepareFighter(CGameNpc& npc, ESide side, double factor) {
    npc.side = side;
    npc.direction.x = side == kOwnSide ? 1 : -1;
    // Clears deathCounted among others, so a hero who fell in an earlier fight can cost a star
    // again.
    npc.marks = {};
    npc.ResumeInitState(true, factor);
}
