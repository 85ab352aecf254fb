#pragma once

#include <string>
#include <vector>

#include "common/battle/operator/skill_operator.h"
#include "common/battle/skill/effect.h"
#include "common/battle/skill/skill_container.h"
#include "common/battle/skill/skill_system.h"
#include "tests/common/creature_test.h"

// A battlefield on which a test defines its own skills and effects, each row as "ID=1 Column=value ...".
//
// Every hit does the caster's physical attack as damage, and nobody flinches below 30 points. The rows' formulas may
// call the probes that skill_fixture.cpp lists; Note(n) writes n into "notes", or -n when it is undone.
class SkillTest : public BattlefieldTest {
protected:
    using Rows = std::vector<std::string>;
    using Numbers = std::vector<int>;

    void SetUp() override {}
    void WriteTables(const Rows& skills, const Rows& effects = {});
    void Begin(const Rows& skills, const Rows& effects = {});

    // It faces the other side, and holds the skills 1 to 5 as far as there are any.
    CGameNpc& Fighter(int side, float x);
    static CSkillOperator_Clt& Operator() { return *SkillSystem_Shared()->GetOperator(); }
    static bool Cast(CGameNpc& caster, uint32_t id, const CGameCreature* target = nullptr);
    static bool Give(CGameNpc& holder, uint32_t effectId, CGameCreature* caster = nullptr);
    static int Attack(const CGameNpc& npc) { return npc.data.Value(kAttrPhyA); }
    static Numbers EffectIds(const CGameNpc& npc);

public:
    static inline Numbers notes;
};

// Records the damage lists and the ends of skill uses.
class SkillWitness : public qo_lib::QoObject {
public:
    SkillWitness() {
        Listen(EVENT_RELEASE_DAMAGELIST, this, &SkillWitness::OnDamages);
        Listen(EVENT_SKILL_USE_END, this, &SkillWitness::OnEnd);
    }

    std::vector<int> Values() const {
        std::vector<int> values;
        for (const SDamageData& damage : damages) values.push_back(damage.value);
        return values;
    }

    DamageList damages;
    const CGameCreature* lastSource = nullptr;
    std::vector<int> results;

private:
    void OnDamages(int /*kind*/, CGameCreature* source, const DamageList* list) {
        lastSource = source;
        damages.insert(damages.end(), list->begin(), list->end());
    }
    void OnEnd(CGameCreature* /*owner*/, uint32_t /*id*/, int result) { results.push_back(result); }
};
