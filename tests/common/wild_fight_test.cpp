// Whole fights, controlled by the AI or in rounds, with random skills and effects made from the game's formulas.

#include <optional>

#include "common/battle/ai/ai_manager.h"
#include "common/battle/headless/headless_fight.h"
#include "common/battle/round/round_fight_system.h"
#include "tests/common/dice.h"
#include "tests/common/skill_fixture.h"

namespace {

using std::string;

constexpr int kSkills = 10;
constexpr int kSummonsSkill = 3;  // it may summon in turn, but not by merely entering the map
constexpr int kEffects = 8;
constexpr int kFrames = 600;
constexpr size_t kCrowd = 40;

// The result lies between 0 and count - 1, so it can serve as an index.
int Draw(int count) {
    return qo_lib::qoRandom(count, 0);
}
// Both ends can be drawn: qoRandom excludes its first argument, hence the + 1.
string Number(int lowest, int highest) {
    return std::to_string(qo_lib::qoRandom(highest + 1, lowest));
}
string OneOf(const std::vector<string>& choices) {
    return choices[Draw(static_cast<int>(choices.size()))];
}

// What an effect's coming or going runs gives only later effects, or it might never end.
string Gift(int firstEffect) {
    // Effects pass their own id + 1. Effect 8 therefore draws from 9 to 13, for which no rows are
    // made, and so the chain of gifts ends there.
    return "AddEffect(" + Number(firstEffect, firstEffect + 4) + ",3)";
}

// One time in 60 it draws from the drastic actions, with Dismiss twice as likely as each other
// one; a third of the rest are gifts. All candidates of a list are built before one is picked, so
// adding a choice with a Number in it shifts every later draw of the same seed.
string Deed(int firstEffect) {
    if (Draw(60) == 0) return OneOf({"Dismiss", "Dismiss", "Erase", "Vanish", "Raze"});
    if (Draw(3) == 0) return Gift(firstEffect);
    return OneOf({"AddHp(-30,1)", "AddHp(-9,2)", "AddHp(-9,3)", "AddHp(25)", "AddFury(400)", "Revive(0.5)", "Revive(1)",
                  Draw(2) ? "Die" : "MoveToTargetPosition", "RemoveEffect(" + Number(1, kEffects) + ")",
                  "RemoveSpecialEffects(1)", "AddBattleNpc(902,1," + Number(0, 2) + ",30," + Number(0, 2) + ")"});
}

// For the lists that are taken back.
string Loan(int firstEffect) {
    // One in eight is a plain deed, so that these lists also run actions of the other sort.
    if (Draw(8) == 0) return Deed(firstEffect);
    return OneOf({"SetCharm", "SetUnState(" + Number(0, 7) + ")", "SetUnState(2)", "SetHpKeep", "AddPhyA(5,10)",
                  "AddMaxHp(40)", "AddMoveSpeed(-150)", "AddSuckBloodRate(50)", "AddDmgPreReceive(20)",
                  "AddPhyImmuneRate(5000)", "DamageToFury(90000)", "SetFuryRate(2)", "AddEffectResist(1,0.5)",
                  "SkillAddMaxCount(" + Number(1, kSkills) + ",1)", "BaseSkillAddCdTime(-99)", Gift(firstEffect)});
}

void AddCells(string& row, const std::vector<string>& columns, int lowest, int highest) {
    for (const string& column : columns) row += " " + column + "=" + Number(lowest, highest);
}

// Half of the columns stay out of the row. The others get one entry and, at even odds each time,
// one more after a semicolon, for example " LaunchSelf=Die;AddHp(25)". Passing Deed or Loan as
// draw decides which actions may appear.
void AddLists(string& row, const std::vector<string>& columns, string (*draw)(int), int firstEffect) {
    for (const string& column : columns) {
        if (Draw(2)) continue;
        row += " " + column + "=" + draw(firstEffect);
        while (Draw(2)) row += ";" + draw(firstEffect);
    }
}

// Builds the columns that skills and effects share. The value firstEffect is handed down to Gift
// and is the lowest effect id that the row's lists may give.
string ReleaseRow(int id, int firstEffect) {
    string row = "ID=" + std::to_string(id) + " MaxRange=400 TargetRadius=200 DamagePhy=9 PvPCDRate=1";
    row += " TargetType=" + OneOf({"0", "1", "2", "2", "2", "3", "4", "5"});
    row += " Benefit=" + OneOf({"0", "0", "1", "2"});
    row += " Special=" + OneOf({"0", "1", "99"});
    AddCells(row, {"TargetCount", "DamageType"}, 0, 3);
    AddCells(row, {"PreTime", "LoadingTime", "LoadingPeriod"}, 0, 500);
    AddLists(row, {"BeforeLoadingSelf", "LoadingSelf", "LoadingTarget"}, Deed, firstEffect);
    AddLists(row, {"BeforeLoadingTmpSelf", "LoadingTmpSelf", "LoadingTmpTarget"}, Loan, firstEffect);
    return row;
}

// A skill may give effects from number 1 on, as no effect's coming or going starts from a skill
// row.
string SkillRow(int id) {
    string row = ReleaseRow(id, 1) + " TargetSubType=" + OneOf({"1", "2", "3", "4", "9"});
    AddCells(row, {"ReleaseType"}, 1, 3);
    AddCells(row, {"BreakTypePre", "BreakTypeLoading"}, 1, 2);
    AddCells(row, {"CDTime", "PublicCDTime", "ForbiddenTime"}, 0, 900);
    AddLists(row, {"LaunchSelf", "LaunchTarget"}, Deed, 1);
    AddLists(row, {"LaunchTmpSelf", "LaunchTmpTarget"}, Loan, 1);
    // Npc 902, which Deed summons, has kSummonsSkill first in its npc.csv row, so the two must be
    // changed together.
    if (id != kSummonsSkill && Draw(6) == 0)
        row += " EnterBattleTmpAction=" + OneOf({"AddPhyA(3)", "AddMaxHp(9)", Gift(1)});
    if (Draw(4) == 0) row += " graph_MissileParam=900;2;a graph_MissileType=" + Number(1, 2);
    // This picks ids 2 and 7, which gives one big skill to each of the npcs 900 (skills 1 to 5)
    // and 901 (skills 6 to 10).
    return id % 5 == 2 ? row + " IsBig=1 UseFury=300" : row;
}

string EffectRow(int id) {
    string row = ReleaseRow(id, id + 1);
    AddCells(row, {"m_bOverlayOnSameLevel", "m_bDieDisappear", "m_bMoveDisappear", "m_bAttackDisappear"}, 0, 1);
    AddCells(row, {"m_Type", "m_Level", "m_Trigger_Total"}, 0, 2);
    AddLists(row,
             {"m_pEffectAddAction", "m_pEffectEndAction", "m_pTrigger_SelfDie", "m_pTrigger_TargetDie",
              "m_pTrigger_TargetAttack", "m_pTrigger_SelfBeAttack", "m_pTrigger_TargetBeAttack"},
             Deed, id + 1);
    return row;
}

// Looks for traces of the Loan actions once a fight is gone: attributes, traits, states, charm and
// resistance must be back at their neutral values, and no child, effect or running skill may
// remain.
void ExpectAsGoodAsNew(CGameNpc& hero) {
    for (const SAttrValue& value : hero.data.attrs) EXPECT_TRUE(value.additions == 0 && value.rate == 100);
    const SCombatTraits& traits = hero.traits;
    EXPECT_TRUE(!traits.keepAlive && !traits.phyImmuneRate && !traits.furyPerDamage && traits.furyRate == 1);
    EXPECT_EQ(traits.damageShield, 0);
    EXPECT_EQ(hero.State_ToShort(), 0xff);
    EXPECT_EQ(hero.charmCount, 0);
    EXPECT_TRUE(hero.children.empty());
    EXPECT_TRUE(hero.Effects().GetEffects().empty());
    EXPECT_EQ(hero.Effects().GetResistChance(1), 0);
    EXPECT_FALSE(hero.Skills().GetReleaseAction());
    // SkillAddMaxCount may have drawn any skill, so every id is checked.
    for (int id = 1; id <= kSkills; ++id) EXPECT_TRUE(hero.Skills().AddSkillUltra(id).IsEmpty());
}

// The parameter is the seed from which tables and fights are drawn, so a failing seed can be run
// again by itself.
class WildFightTest : public SkillTest, public testing::WithParamInterface<unsigned> {
protected:
    void SetUp() override {
        // Seeding comes before the first row is drawn; the rows then depend on the seed and on the
        // order of the draws, skills first.
        qo_lib::qoRandomSeed(GetParam());
        Rows skills;
        Rows effects;
        for (int id = 1; id <= kSkills; ++id) skills.push_back(SkillRow(id));
        for (int id = 1; id <= kEffects; ++id) effects.push_back(EffectRow(id));
        // Both hero kinds have this fixed row as their default attack, so they can strike whatever
        // the random skills turn out to be. Its 150 fury per launch leads to the 300 that a big
        // skill uses.
        skills.push_back(
            "ID=20 ReleaseType=2 PreTime=150 PublicCDTime=300 MaxRange=90 TargetCount=1 TargetRadius=120 "
            "DamageType=1 DamagePhy=7 LaunchSelf=AddFury(150)");
        WriteFile("npc.csv",
                  "ID,MovSpeed,DefaultColorLevel,DefaultAttackId,colorSkillId\n"
                  "900,300,12,20,1;2;3;4;5\n901,200,12,20,6;7;8;9;10\n902,300,1,20,3;4;6;8\n");
        ASSERT_NO_FATAL_FAILURE(Begin(skills, effects));
        // These replace the game's own formulas: the first result of OnHit is true 8 times in 9,
        // and its last is one to four times the attack.
        RunScript(
            "function OnHit(attack) return math.random(9) > 1, math.random(5) == 1, attack * math.random(4) end "
            "function OnBeatenDown() return math.random(9) == 1, math.random(-50, 50) end");
        // The kinds alternate, so Fight sets 900, 901, 900 against 901, 900, 901.
        for (int i = 0; i < 6; ++i) {
            auto* hero = ObjectCast<CGameNpc>(World()->CreateObject(CGameNpc::ClassRecord().id, 0, 900 + i % 2, 0));
            hero->heroMark = true;
            m_heroIds.push_back(hero->GetObjId());
        }
    }

    // Looks the heroes up afresh by id, because a fight may remove some from the world and a kept
    // pointer would dangle. A missing hero leaves a null in its place, which callers must expect.
    std::vector<CGameNpc*> Heroes() const {
        std::vector<CGameNpc*> heroes;
        for (const uint32_t id : m_heroIds) heroes.push_back(ObjectCast<CGameNpc>(World()->FindCreature(id)));
        return heroes;
    }

    // Leaves the fight standing, decided or not, and answers the damages.
    Numbers Fight(std::optional<CHeadlessFight>& fight, bool inRounds) {
        // Seeding again here lets a second call with the same heroes take the same course, on
        // which the comparison of damages rests.
        qo_lib::qoRandomSeed(GetParam());
        const SkillWitness witness;
        const std::vector<CGameNpc*> all = Heroes();
        fight.emplace(rules,
                      SFightSetup{{all.begin(), all.begin() + 3}, nullptr, {all.begin() + 3, all.end()}, inRounds});
        if (!inRounds && all[1]) all[1]->SetAI("npc");
        for (int frame = 0; frame < kFrames && fight->Step(); ++frame) {
            for (const CGameCreature* creature : fight->GetMap()->GetCreatures()) {
                EXPECT_EQ(creature->IsDead(), creature->data.hp <= 0) << "in frame " << frame;
            }
            // Summons may multiply, so a crowd of more than 40 ends the run early; so does a
            // failure, which would otherwise be reported again frame after frame.
            if (HasFailure() || fight->GetMap()->GetCreatures().size() > kCrowd) break;
        }
        return witness.Values();
    }

private:
    std::vector<uint32_t> m_heroIds;
};

// Fights once under the AI and once in rounds. After each, the world may hold only the surviving
// heroes, in their first condition, and no AI or fight room.
TEST_P(WildFightTest, LeavesNothingBehindAndRepeatsItself) {
    std::optional<CHeadlessFight> fight;
    for (const bool inRounds : {false, true}) {
        const std::vector<CGameNpc*> before = Heroes();
        const Numbers damages = Fight(fight, inRounds);
        fight.reset();

        size_t left = 0;
        for (CGameNpc* hero : Heroes()) {
            if (hero) ++left, ExpectAsGoodAsNew(*hero);
        }
        EXPECT_EQ(World()->GetObjectCount(), left);
        EXPECT_EQ(AIMgr()->GetAICount() + RoundFightSystem_Shared()->GetRoomCount(), 0u);
        // A repetition makes sense only with the same heroes as before; if one was lost, the sides
        // differ and the damages could too.
        if (Heroes() == before) {
            EXPECT_EQ(Fight(fight, inRounds), damages);
            fight.reset();
        }
    }
    // This fight is not reset, so the world is destroyed while it still stands, and the fight
    // object itself goes only when the test returns. Odd seeds do this in rounds, even ones with
    // the AI.
    Fight(fight, GetParam() % 2);
    DestroyWorld();
}

using SummonTest = SkillTest;

TEST_F(SummonTest, SummonsThatSummonLetTheRoundAndTheMapEnd) {
    // The skill summons npc 900 at launch and puts effect 1 on whoever enters with it; that effect
    // summons once more as it ends. Clearing a map ends effects, so a careless teardown would keep
    // filling the map it empties.
    Begin({"ID=9001 ReleaseType=1 MaxRange=999 LaunchSelf=AddBattleNpc(900) EnterBattleTmpAction=AddEffect(1)"},
          {"ID=1 m_pEffectEndAction=AddBattleNpc(900)"});
    RoundFightSystem_Shared()->GreateFightRoom({&Fighter(0, 100)}, {&Fighter(1, 200)});
    Pass(100);
    // Two more than the fighters that were put in.
    EXPECT_EQ(map->GetCreatures().size(), 4u);
    MapSystem_Shared()->DestroyMap(map);
    Pass(25);
    // Zero shows that the effects ended by DestroyMap left no new npc behind.
    EXPECT_EQ(World()->GetObjectCount(), 0u);
}

INSTANTIATE_TEST_SUITE_P(Seed, WildFightTest, testing::ValuesIn(Seeds(8)), testing::PrintToStringParamName());

}  // namespace
