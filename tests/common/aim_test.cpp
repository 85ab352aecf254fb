/*
 * Checks whom or where a skill row aims. Aim makes a skill from a row given to Begin, asks
 * ReturnTarget on behalf of the caster and hands back the target. One test sets out living and
 * dead of both sides and compares the creature found for each row; the other covers random picks
 * and lists of positions.
 */
#include "common/battle/ai/aim.h"

#include <set>

#include "tests/common/fight_fixture.h"

namespace {

class AimTest : public FightTest {
protected:
    // Also checks that the result and the kind agree, so a caller may read an empty target as
    // nothing found.
    static SGameTarget Aim(CGameNpc& npc, uint32_t skillId) {
        const auto skill = SkillSystem_Shared()->CreateSkill(skillId);
        SGameTarget target;
        const bool found = ReturnTarget(&npc, skill.get(), target);
        EXPECT_EQ(found, target.kind != kTargetNone) << skillId;
        return target;
    }
};

TEST_F(AimTest, TheRowChoosesAmongTheLiving) {
    Begin({"ID=11 TargetType=2 TargetSubType=1", "ID=12 TargetType=2 TargetSubType=2",
           "ID=13 TargetType=2 TargetSubType=3", "ID=14 TargetType=2 TargetSubType=4",
           "ID=15 TargetType=2 TargetSubType=5", "ID=16 TargetType=2 TargetSubType=7 SubCon=5",
           "ID=17 TargetType=2 TargetSubType=8 SubCon=2", "ID=18 TargetType=2 TargetSubType=2 Benefit=1",
           "ID=19 TargetType=4", "ID=20 TargetType=5", "ID=21 TargetType=3 TargetSubType=4"});
    CGameNpc& caster = Fighter(0, 100);
    // The closest friend and, below, the closest foe are killed, so a row that fails to skip the
    // dead picks one of them.
    Damage(Fighter(0, 90), 100);
    CGameNpc& ally = Fighter(0, 80);
    Damage(ally, 5);
    Damage(Fighter(0, 70), 5);
    Damage(Fighter(1, 110), 100);
    CGameNpc& near = Fighter(1, 200);
    CGameNpc& weak = Fighter(1, 300);
    CGameNpc& healer = Place(901, 1, 400);
    CGameNpc& far = Fighter(1, 500);
    // The foes now have 90 and 50 hp left at 200 and 300, which keeps the nearest, the weakest and
    // the farthest apart.
    Damage(near, 10);
    Damage(weak, 50);
    caster.children = {ally.GetObjId()};

    const std::pair<uint32_t, const CGameNpc*> cases[] = {{11, &healer}, {12, &weak},   {13, &far},    {14, &near},
                                                          {15, nullptr}, {16, &healer}, {17, &healer}, {18, &ally},
                                                          {19, nullptr}, {20, &ally},   {21, nullptr}};
    for (const auto& [skillId, expected] : cases) EXPECT_EQ(Aim(caster, skillId).GetCreature(), expected) << skillId;
}

TEST_F(AimTest, LotsAndVolleysTakeFiveAtMost) {
    Begin({"ID=11 TargetType=2 TargetSubType=9", "ID=12 TargetType=1 TargetSubType=3",
           "ID=13 TargetType=1 TargetSubType=3 MaxRange=600 graph_MissileType=2 graph_MissileParam=500;8;stone"});
    CGameNpc& caster = Fighter(0, 0);
    for (int i = 1; i <= 7; ++i) Fighter(1, i * 100.0f + 0.5f);

    // Of seven foes the five nearest may be drawn; 200 draws make it practically certain that each
    // of them turns up.
    std::set<int> drawn;
    for (int i = 0; i < 200; ++i) drawn.insert(Aim(caster, 11).GetCreature()->GetPosX());
    EXPECT_EQ(drawn, (std::set<int>{100, 200, 300, 400, 500}));
    // A single position is the farthest foe, with zeros behind it. With a range of 600 the one at
    // 700 drops out, and the five farthest of the remaining six come in ascending order.
    EXPECT_EQ(Aim(caster, 12).positions, (std::array<int16_t, 5>{700}));
    EXPECT_EQ(Aim(caster, 13).positions, (std::array<int16_t, 5>{200, 300, 400, 500, 600}));
}

}  // namespace
