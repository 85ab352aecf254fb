/*
 * Plays whole fights without a client and checks their results, their repeatability and what they
 * leave behind. Begin loads skills and the script formulas, Hero and Monsters build the two sides,
 * and Against joins them into a setup that a CHeadlessFight plays, either to the end with Play or
 * frame by frame with Step. The setup holds pointers to heroes and encounter, so both must outlive
 * the fight, and heroes come back restored, ready for the next one. Every test runs twice, once
 * for each value of the parameter.
 */
#include "common/battle/headless/headless_fight.h"

#include "common/battle/round/round_fight_system.h"
#include "common/data/script_config.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "tests/common/fight_fixture.h"
#include "tests/qo_lib/log_capture.h"

namespace {

using Wave = SMeetEnemy::SWave;

// A monster of level n has 20 n hit points, and so has a hero. The parameter makes the fight a lane fight.
class HeadlessFightTest : public FightTest, public testing::WithParamInterface<bool> {
protected:
    void Begin(const Rows& skills, const Rows& effects = {}) {
        FightTest::Begin(skills, effects);
        // Hit points are worked out from level and factor alone, so a monster of level 2 with
        // factor 1.5 has 20 * 2 * 1.5 = 60. HpRecovery is what a hero gains between two waves.
        RunScript(
            "function GetProValue(id, level, star, color, job, factor) "
            "return { MaxHp = 20 * level * factor, HpRecovery = 5 } end "
            "function GetNpcColor() return 3, 0 end");
        user = World()->CreateUser();
    }

    // Missiles, stuns, poison, buffs, summons, knock-backs and a big skill, all at the mercy of the dice.
    void BeginBrawl() {
        // Skill 1 needs 300 fury and stuns through effect 1, skill 2 throws a dart that poisons
        // through effect 2, skill 3 raises attack through effect 3, and skill 4 does no damage but
        // summons creature 903.
        Begin({kAttack,
               "ID=1 IsBig=1 ReleaseType=2 PreTime=500 TargetType=2 TargetSubType=9 MaxRange=900 UseFury=300 "
               "DamageType=1 DamagePhy=30 LaunchTarget=AddEffect(1)",
               "ID=2 ReleaseType=1 TargetType=2 TargetSubType=4 MaxRange=900 CDTime=3000 PvPCDRate=1 DamageType=1 "
               "DamagePhy=5 graph_MissileType=1 graph_MissileParam=200;1;dart LaunchTarget=AddEffect(2) MissRate=0.3",
               "ID=3 ReleaseType=2 PreTime=300 TargetType=2 TargetSubType=2 Benefit=1 MaxRange=900 CDTime=7000 "
               "PvPCDRate=1 LaunchTarget=AddEffect(3)",
               "ID=4 ReleaseType=1 MaxRange=900 NoDamage=1 CDTime=60000 PvPCDRate=1 LaunchSelf=AddBattleNpc(903)"},
              {"ID=1 LoadingTime=1500 BeforeLoadingTmpSelf=SetUnState(0);SetUnState(2)",
               "ID=2 LoadingTime=4000 LoadingPeriod=500 LoadingTarget=Hurt(1)",
               "ID=3 Benefit=1 BeforeLoadingTmpSelf=AddPhyA(3)"});
        // Nine hits in ten land, with 1 to 5 added to the attack, and one in ten knocks back by
        // 60. The same seed gives the same fight only if math.random follows qoRandomSeed as well.
        RunScript(
            "function OnHit(attack) return math.random() < 0.9, false, attack + math.random(5) end "
            "function OnBeatenDown() return math.random() < 0.1, 60 end");
    }

    // A roster takes one hero of a kind, so a second hero in the same test needs another npcId.
    // The level is set after creation, and the fight must take the hit points from that level.
    CGameNpc* Hero(uint16_t level, uint32_t npcId = 900) {
        CGameNpc* hero = HeroSystem_Shared()->CreateNpc(npcId);
        hero->data.level = level;
        EXPECT_TRUE(user->GetHeroes().AddHero(hero));
        return hero;
    }
    static Wave Monsters(size_t count, uint8_t level, float factor = 1) {
        return {std::vector<SMeetEnemy::SEnemyInfo>(count, {900, level, 1, 1, 0, factor})};
    }
    // Keeps the address of the encounter, so pass a variable and never a temporary.
    SFightSetup Against(const SMeetEnemy& encounter, const std::vector<CGameNpc*>& heroes) {
        return {heroes, &encounter, {}, GetParam()};
    }

    // Everybody's hit points and position, frame by frame.
    Numbers Watch(const SFightSetup& setup, int seed) {
        // The seed comes before the constructor, so that dice thrown while the fight is set up
        // repeat as well.
        qo_lib::qoRandomSeed(seed);
        CHeadlessFight fight(rules, setup);
        Numbers seen;
        while (fight.Step()) {
            for (const CGameCreature* creature : fight.GetMap()->GetCreatures()) {
                seen.insert(seen.end(), {creature->data.hp, creature->data.fury, creature->GetPosX()});
            }
        }
        return seen;
    }

    CGameUser* user = nullptr;
};

INSTANTIATE_TEST_SUITE_P(FreeAndInRounds, HeadlessFightTest, testing::Bool());

// The hero attacks first. Monsters with 20, 40 and 60 hit points strike back 1, 3 and 5 times, and the hero rests
// twice.
TEST_P(HeadlessFightTest, ThreeWavesAreFoughtToTheEnd) {
    Begin({kAttack});
    const SMeetEnemy encounter{1, {Monsters(1, 1), Monsters(1, 2), Monsters(1, 2, 1.5)}};
    CGameNpc* hero = Hero(10);
    CHeadlessFight fight(rules, Against(encounter, {hero}));
    // A room exists just when the parameter is true, which proves that the setup reached the
    // fight.
    EXPECT_EQ(fight.GetRoom() != nullptr, GetParam());
    const SFightResult result = fight.Play();
    EXPECT_EQ(result.outcome, SFightResult::kWon);
    EXPECT_EQ(result.wavesCleared, 3);
    EXPECT_EQ(result.stars, 3);
    // A blow costs 10, so the 1 + 3 + 5 strikes of the monsters take 90 of the hero's 200, and two
    // rests give back 5 each.
    EXPECT_EQ(hero->data.hp, 200 - 90 + 10);
}

TEST_P(HeadlessFightTest, AFallenHeroCostsAStarAndTheLastOneTheFight) {
    Begin({kAttack});
    CGameNpc *weak = Hero(1), *strong = Hero(10, 901);
    // The empty wave is passed over and not counted, which leaves 2 cleared. The null between the
    // heroes is passed over too.
    const SMeetEnemy easy{1, {Monsters(1, 5), {}, Monsters(1, 1)}};
    SFightResult result = CHeadlessFight(rules, Against(easy, {weak, nullptr, strong})).Play();
    EXPECT_EQ(std::tuple(result.outcome, result.wavesCleared, result.stars), std::tuple(SFightResult::kWon, 2, 2));

    const SMeetEnemy hard{1, {Monsters(1, 1), Monsters(5, 10), Monsters(1, 1)}};
    // Both heroes fight again although the weak one fell before. Five monsters with 200 hit points
    // each are too much for them, so one wave is cleared and a lost fight earns no star.
    result = CHeadlessFight(rules, Against(hard, {weak, strong})).Play();
    EXPECT_EQ(std::tuple(result.outcome, result.wavesCleared, result.stars), std::tuple(SFightResult::kLost, 1, 0));
}

TEST_P(HeadlessFightTest, TheTimeRunsOutOnRivalsWhoCannotHurtEachOther) {
    Begin({});
    CGsCfg::PVE_Time = 90000;
    // Without an encounter the rivals come from the third field. Nobody has a skill, so the fight
    // can end only when PVE_Time is up.
    const SFightResult result = CHeadlessFight(rules, {{Hero(1)}, nullptr, {Hero(1, 901)}, GetParam()}).Play();
    EXPECT_EQ(result.outcome, SFightResult::kTimeIsUp);
    EXPECT_EQ(result.duration, 90000u);
}

TEST_P(HeadlessFightTest, AHeavyHitMakesItsVictimFlinchAtOnce) {
    Begin({kAttack});
    const SMeetEnemy encounter{1, {Monsters(1, 1)}};
    CHeadlessFight fight(rules, Against(encounter, {Hero(10)}));
    // Monsters are placed after the heroes, so the last creature is the monster. The reference
    // stays valid while the fight lives.
    const CGameCreature& monster = *fight.GetMap()->GetCreatures().back();
    while (monster.data.hp == 20) ASSERT_TRUE(fight.Step());
    // The blow took 10 of 20 hit points. The flinch must be there in the very frame in which they
    // drop, as no further step is made.
    EXPECT_EQ(monster.Action().GetCurActionType(), ACT_HitPos);
}

TEST_P(HeadlessFightTest, TheSameSeedGivesTheSameFight) {
    BeginBrawl();
    const SMeetEnemy encounter{1, {Monsters(2, 4), Monsters(3, 4), Monsters(4, 5)}};
    const SFightSetup setup = Against(encounter, {Hero(20), Hero(15, 901), Hero(15, 902)});
    const Numbers first = Watch(setup, 5);
    EXPECT_TRUE(Watch(setup, 6) != first);
    // Moving the clock between the runs shows that a fight does not depend on the time at which it
    // starts.
    Pass(1234);
    EXPECT_TRUE(Watch(setup, 5) == first);
}

TEST_P(HeadlessFightTest, NothingOfAFightIsLeftWheneverItEnds) {
    BeginBrawl();
    const SMeetEnemy encounter{1, {Monsters(3, 4), Monsters(4, 9)}};
    const SFightSetup setup = Against(encounter, {Hero(8), Hero(15, 901)});
    // Counted after the heroes are made and before any fight, so that a missile, monster or
    // summoned creature left over would raise it.
    const size_t objects = World()->GetObjectCount();
    LogCapture log;
    // 41 fights are broken off after 0, 37, 74 and so on up to 1480 frames, to catch different
    // things in mid-air. The scope below destroys the fight before the counts are taken.
    for (int frames = 0; frames < 1500; frames += 37) {
        {
            CHeadlessFight fight(rules, setup);
            // The answer of Step is ignored, so it must bear being called after the fight has
            // ended.
            for (int i = 0; i < frames; ++i) fight.Step();
        }
        ASSERT_EQ(World()->GetObjectCount(), objects) << frames;
        ASSERT_EQ(AIMgr()->GetAICount() + RoundFightSystem_Shared()->GetRoomCount(), 0u) << frames;
        for (const CGameNpc* hero : setup.heroes) {
            const CSkillContainer& skills = hero->Skills();
            EXPECT_FALSE(hero->GetMap() || hero->GetAI() || hero->GetRoundAI() || hero->IsDead()) << frames;
            EXPECT_FALSE(hero->pendingSkillId || skills.GetUsingSkillId() || skills.GetPublicCDEnd()) << frames;
            EXPECT_TRUE(hero->usesCooldown && hero->children.empty() && hero->GetHateList().empty()) << frames;
            // Full hit points for the level, no fury, no attack left from the buff of effect 3,
            // and the low eight state flags on again after stuns.
            EXPECT_EQ(std::tuple(hero->data.hp, hero->data.fury, Attack(*hero), hero->State_ToShort()),
                      std::tuple(20 * hero->GetLevel(), 0, 0, 0xff));
            EXPECT_EQ(EffectIds(*hero), Numbers{});
            for (int id = 1; id < 255; ++id) EXPECT_FALSE(skills.FindFly(id)) << frames;
        }
    }
    EXPECT_EQ(log.Text().find("Error"), std::string::npos);
}

}  // namespace
