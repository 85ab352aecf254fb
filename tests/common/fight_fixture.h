#pragma once

#include <fstream>

#include "common/battle/ai/ai_manager.h"
#include "common/battle/ai/ai_object.h"
#include "common/systems/hero/hero_system.h"
#include "tests/common/skill_fixture.h"

// A battlefield of SkillTest on which an AI thinks every 100 ms, and npc 900 has the default attack 10.
//
// Npc 901 has job 5 and sex 2, 902 has all the monsters' events, and 903 has no AI.
class FightTest : public SkillTest {
protected:
    // For 10 points at the nearest foe within 100, once a second.
    static constexpr const char* kAttack =
        "ID=10 ReleaseType=1 TargetSubType=4 TargetCount=1 MaxRange=100 TargetRadius=110 DamageType=1 DamagePhy=10 "
        "PublicCDTime=1000";

    FightTest() {
        WriteFile("npc.csv",
                  "ID,Type,Job,Sex,MovSpeed,DefaultAttackId,colorSkillId,OnEvent\n"
                  "900,0,3,1,200,10,1;2;3;4,\n"
                  "901,0,5,2,200,10,1;2;3;4,\n"
                  "902,0,3,1,200,10,1;2;3;4,OnCreate;OnDead;OnFirstBeAttacked;OnHpLower:50|20\n"
                  "903,99,3,1,200,10,1;2;3;4,\n");
        Configure("tickinterval = 100\nfreezetime = 0\n");
    }

    void Configure(const std::string& aiSettings) {
        std::ifstream rulesIni(std::string(TOLVARNE_ASSETS) + "/rules.ini");
        WriteFile("rules.ini", std::string(std::istreambuf_iterator<char>(rulesIni), {}) + "\n[ai]\n" + aiSettings);
    }

    CGameNpc& Place(uint32_t npcId, int side, float x) {
        CGameNpc& npc = *HeroSystem_Shared()->CreateNpc(npcId);
        npc.ResumeInitState(true);
        npc.side = static_cast<int8_t>(side);
        npc.EnterMap(map, x);
        return npc;
    }

    static void Damage(CGameNpc& victim, int32_t damage, CGameNpc* attacker = nullptr) {
        victim.ReceiveDamage(damage, attacker, 0);
    }
};
