/*
 * Checks how skills are read from their tables, held and levelled by a creature, refused or
 * allowed, and carried in packets. Most tests write a few rows with Begin, place creatures with
 * Fighter and then look at the attack value or the notes, which the rows' own formulas change. The
 * last test runs on the sample tables instead and lets creatures strike a real foe. Begin has to
 * come first in a test that uses Fighter, since it sets up the battlefield.
 */
#include "common/data/language.h"
#include "common/data/npc_table.h"
#include "tests/common/skill_fixture.h"

using qo_lib::QoPacket;

namespace {

using SkillTableTest = SkillTest;
using SkillContainerTest = SkillTest;
using SampleSkillsTest = RulesTest;

// The bytes become ints so that a packet can be compared with a list of numbers.
std::vector<int> Bytes(const QoPacket& packet) {
    return {packet.GetData(), packet.GetData() + packet.GetDataSize()};
}

// It replaces the content and goes back to the start for reading, so one packet can serve for
// several inputs. The returned reference lets it stand inside the call that reads it.
QoPacket& Fill(QoPacket& packet, const std::string& bytes) {
    packet.CopyData(bytes.data(), static_cast<int>(bytes.size()));
    packet.BeginRead();
    return packet;
}

TEST_F(SkillTableTest, ReadsRowsWithTheirDefaultsAndTheSecondOfTwo) {
    // The name must have no blanks, because the fixture splits a row into cells at them.
    const std::string longName(900, 'a');
    Begin({"ID=1 BreakTypePre=3 BreakTypeLoading=1 graph_MissileType=1 graph_MissileParam=12.5;3;" + longName,
           "ID=2 graph_MissileParam=1;2;arrow LaunchSelf=Note(1)", "ID=2 LaunchSelf=Note(2) IsBig=1",
           "ID=65534 graph_MissileType=2 graph_MissileParam=7;x"},
          {"ID=1 ReleaseType=1 m_pTrigger_SelfDie=Note(1)"});
    // The missile's parameter is speed, count and name, parted by semicolons. Of the two rows with
    // ID 2 the later one counts: it has IsBig, and its single LaunchSelf statement is not added to
    // the first row's.
    const CGsSkill& system = *SkillSystem_Shared();
    const SReleaseParam& first = system.GetSkillClass(1)->param;
    EXPECT_EQ(first.breakTypePre, kBreakPushBack);
    EXPECT_EQ(first.breakTypeLoading, kBreakPushBack);
    EXPECT_EQ(first.missile.speed, 12.5f);
    EXPECT_EQ(first.missile.count, 3);
    EXPECT_EQ(first.missile.name, longName);
    EXPECT_FALSE(system.GetSkillClass(1)->isPassive);
    EXPECT_TRUE(system.GetSkillClass(2)->isBig);
    EXPECT_EQ(system.GetSkillClass(2)->param.statements[kLaunchSelf].size(), 1u);
    EXPECT_EQ(system.GetSkillClass(65534)->param.missile.speed, 7);
    EXPECT_EQ(system.GetEffectClass(1)->param.releaseType, kModeLoading);
    EXPECT_TRUE(system.GetEffectClass(1)->selfTriggers[kTriggerDie].empty());
    EXPECT_FALSE(system.CreateSkill(3));
}

TEST_F(SkillTableTest, AnIdBeyondTheWireFailsTheStart) {
    // The highest ID that a table may use is 65534, which the test above reads. WriteTables leaves
    // the start to the test, so that its failure can be seen.
    WriteTables({"ID=65535"});
    EXPECT_FALSE(rules.Start());
}

TEST_F(SkillTableTest, CreaturesMayOutliveTheSystem) {
    Begin({"ID=1 AddTmpAction=Note(1)"}, {"ID=1 m_pEffectEndAction=Note(2)"});
    CGameNpc& npc = Fighter(0, 0);
    Give(npc, 1);
    SkillSystem_Shared()->Exit();
    // Skill 1 noted 1 when it was given. Its bonus is undone as -1 before the effect's end action
    // notes 2, and both still work after Exit.
    World()->DestroyObject(&npc, true);
    EXPECT_EQ(notes, (Numbers{1, -1, 2}));
}

TEST_F(SkillContainerTest, ALevelChangeSwapsTheSkillsBonus) {
    Begin({"ID=1 AddTmpAction=Empower(Rank*10) EnterBattleTmpAction=Empower(1) MaxLevel=300"});
    CGameNpc& npc = Fighter(0, 0);
    npc.Skills().addSkillLevel(npc.Skills().FindSkill(1), true);
    // At level 2 the skill gives 20, in place of the 10 of level 1, and the battle adds 1. Off the
    // map the battle's 1 is gone, and the level stops at 255 although MaxLevel is 300, hence 2550.
    EXPECT_EQ(Attack(npc), 21);
    npc.LeaveMap();
    npc.Skills().addAllSkillMaxLevel();
    EXPECT_EQ(Attack(npc), 2550);
    npc.Skills().ClearSkill();
    EXPECT_EQ(Attack(npc), 0);
}

TEST_F(SkillContainerTest, BonusesAddToTheValuesWithinTheirBounds) {
    Begin({"ID=1 CDTime=1001 PvPCDRate=0.5 MaxRange=100 ExecuteMissRate=0.75 DamagePhy=5 ReleaseType=1"});
    CSkillContainer& skills = Fighter(0, 0).Skills();
    SReleaseUltra bonus;
    EXPECT_TRUE(bonus.IsEmpty());
    bonus.cdTime = -100;
    bonus.maxRange = -150;
    bonus.missRate = 0.5f;
    bonus.damagePhy = -8;
    bonus.releaseMode = kModeLoading;
    QoPacket packet(64);
    packet.BeginWrite();
    (bonus + SReleaseUltra()).Serialize(packet);
    // Serialize writes or reads according to the packet's mode. The bonus goes out through one
    // call and comes back into the container's own bonus for skill 1 through the other.
    EXPECT_EQ(packet.GetDataSize(), 43);
    packet.BeginRead();
    skills.AddSkillUltra(1).Serialize(packet);

    CSkillInstance* skill = skills.FindSkill(1);
    // The cooldown is 1001 - 100. The range would be -50 and stops at 0, the miss rate would be
    // 1.25 and stops at 1, but the damage may fall below zero.
    EXPECT_EQ(skills.UseSkill_CDTime(skill), 901);
    EXPECT_EQ(skills.UseSkill_MaxRange(skill), 0);
    EXPECT_EQ(skills.UseSkill_MissRate(skill), 1);
    EXPECT_EQ(skills.UseSkill_DamagePhy(skill), -3);
    EXPECT_TRUE(skills.UseSkill_ReleaseMode(skill).loading);
    map->type = kMapDuel;
    // The duel's rate applies before the bonus: half of 1001 is 500, and 500 - 100 makes 400. The
    // other order would give 450.
    EXPECT_EQ(skills.UseSkill_CDTime(skill), 400);
}

TEST_F(SkillContainerTest, TellsWhyASkillCannotBeUsed) {
    Begin(
        {"ID=1 TargetType=2 MaxRange=100 UseFury=10 ReleaseCondition=1;Health>50 ReleaseConditionDesc=a;weak "
         "TargetCondition=Health<100 TargetConditionDesc=fresh",
         "ID=2 IsBig=1", "ID=3 ReleaseType=3", "ID=9"});
    CGameNpc& npc = Fighter(0, 0);
    CGameNpc& foe = Fighter(1, 130);
    CSkillContainer& skills = npc.Skills();
    // An empty answer is a refusal without a text, as the checks of states below expect.
    const auto why = [&](uint32_t id, int tolerance = 30, int slack = 0) {
        return skills.CheckUseSkill(id, SGameTarget::Of(&foe), tolerance, slack) ? "yes" : skills.errorText;
    };
    EXPECT_EQ(why(7), LanStringFind("MSG_USESKILL_ERROR_NOT_HAVE"));
    EXPECT_EQ(why(1), LanStringFind("MSG_USESKILL_NOT_FURY"));
    EXPECT_FALSE(Operator().UseSkill(&npc, skills.FindSkill(1), SGameTarget::Of(&foe), true));
    npc.data.fury = 10;
    // The foe's health decides both conditions: 100 is not below 100, and 50 is not above 50. The
    // text comes from the same place in the list of descriptions, so the second condition,
    // Health>50, tells "weak".
    EXPECT_EQ(why(1), "fresh");
    foe.data.hp = 50;
    EXPECT_EQ(why(1), "weak");
    foe.data.hp = 60;
    // The foe stands 130 away and the range is 100, so a tolerance of 30 just reaches it and 29
    // does not.
    EXPECT_EQ(why(1, 29), LanStringFind("MSG_USESKILL_DIS"));
    skills.FindSkill(1)->coolDownEnd = GetLocalMSecond() + 600;
    EXPECT_EQ(why(1, 30, 599), LanStringFind("MSG_USESKILL_ERROR_NOT_CD"));
    EXPECT_EQ(why(1, 30, 600), "yes");

    // Here the last argument, and not the clock, is held against coolDownEnd. The foe also moves
    // to the edge of the range before the call that succeeds.
    skills.FindSkill(1)->coolDownEnd = 20;
    EXPECT_FALSE(skills.CheckUseSkillRoundFight(skills.FindSkill(1), SGameTarget::Of(&foe), 19));
    foe.position.x = 100;
    EXPECT_TRUE(skills.CheckUseSkillRoundFight(skills.FindSkill(1), SGameTarget::Of(&foe), 20));

    // The default skill is exempt from a missing kStateSkill. A missing kStateBigSkill stops skill
    // 2, which is big, but not skill 3.
    skills.SetDefaultSkill(9);
    npc.State_Set(kStateSkill, false, false);
    EXPECT_EQ(why(2), "");
    EXPECT_EQ(why(9), "yes");
    npc.State_Set(kStateSkill, true, false);
    npc.State_Set(kStateBigSkill, false, false);
    EXPECT_EQ(why(2), "");
    EXPECT_EQ(why(3), "yes");
    npc.State_Set(kStateBigSkill, true, false);

    // After this cast the default skill has to wait, while the big skill may still cut in, except
    // on a duel map.
    Cast(npc, 3);
    EXPECT_EQ(why(9), "");
    EXPECT_EQ(why(2), "yes");
    map->type = kMapDuel;
    EXPECT_EQ(why(2), "");
}

TEST_F(SkillContainerTest, BeingForbiddenTwiceEndsOnce) {
    Begin({});
    CGameNpc& npc = Fighter(0, 0);
    // A ban that ends at this moment takes no state away. Of the two that follow, the later end
    // counts: at 75 the first would be over, yet both states are still missing.
    npc.Skills().AddCreatureForbidden(GetLocalMSecond());
    EXPECT_TRUE(npc.HasState(kStateMove));
    npc.Skills().AddCreatureForbidden(GetLocalMSecond() + 50);
    npc.Skills().AddCreatureForbidden(GetLocalMSecond() + 100);
    Pass(75);
    EXPECT_FALSE(npc.HasState(kStateMove) || npc.HasState(kStateRelease));
    Pass(25);
    EXPECT_TRUE(npc.HasState(kStateMove) && npc.HasState(kStateRelease));
}

TEST_F(SkillContainerTest, SerialFormsCarryLevelsAndSkipWhatHasNoSlot) {
    Begin({"ID=1 AddTmpAction=Empower(Rank)", "ID=3", "ID=9"});
    RunScript("function GetNpcColor() return 2, 0 end");
    CGameNpc& npc = Fighter(0, 0);
    CSkillContainer& skills = npc.Skills();

    QoPacket in(32);
    // The escapes are octal, so "\11" is 9, the level that skill 1 gets. Levels for slots without
    // a skill are read and dropped, which leaves nothing unread.
    EXPECT_TRUE(skills.SkillSerializeDatabase(Fill(in, "\2\6\11\12\13\14\15\16\17\5")));
    EXPECT_EQ(in.GetUnreadSize(), 0);
    EXPECT_EQ(Attack(npc), 9);
    QoPacket out(32);
    out.BeginWrite();
    skills.SkillSerializeDatabase(out);
    skills.Serialize(out);
    EXPECT_EQ(Bytes(out), (Numbers{2, 2, 9, 1, 11, 5, /* network: */ 9, 0, 5}));

    // A packet that ends too early changes no level, so the attack stays 9. With the missing byte
    // it is accepted, and that byte, 6, becomes the level of the talent set afterwards.
    EXPECT_FALSE(skills.Serialize(Fill(in, "\4\1\7")));
    EXPECT_EQ(Attack(npc), 9);
    EXPECT_TRUE(skills.Serialize(Fill(in, "\4\1\7\6")));
    EXPECT_EQ(Attack(npc), 4);
    skills.SetTalentSkill(9);
    EXPECT_EQ(skills.GetTalentSkill()->level, 6);
}

TEST_F(SkillContainerTest, TalentsComeFromTheScriptAndSurviveItsErrors) {
    Begin({"ID=9"});
    RunScript(
        "function GetTalent(id) return id - 891 end function GetLvTalentNeedItem() return 7, 0 end IsTalentLv = nil");
    CGameNpc& npc = Fighter(0, 0);
    // The script turns talent 900 into skill 9, which the table has. IsTalentLv is nil, so asking
    // it answers false, and an item with a count of 0 leaves the caller's item as it was.
    EXPECT_TRUE(npc.Skills().AddTalentSkill(900));
    EXPECT_FALSE(CSkillContainer::CheckTalentLv(80, 1));
    uint32_t item = 1;
    int count = 1;
    CSkillContainer::GetTalentItem(900, 1, item, count);
    EXPECT_EQ(item, 1u);
    npc.Skills().TalentData(5, 30, false);
    npc.Skills().TalentData(8, 30, false);
    npc.Skills().TalentData(5, 10, true);
    EXPECT_EQ(npc.data.Value(kAttrMaxHp), 120);
}

TEST_F(SkillContainerTest, ABattleBonusComesOnceAndNobodyCastsOffTheMap) {
    Begin({"ID=1 ReleaseType=2 PreTime=100 EnterBattleTmpAction=Empower(5)"});
    CGameNpc& hero = Fighter(0, 100);
    // The hero is on the map already. Entering again must not add the 5 a second time.
    hero.EnterMap(map, 200);
    EXPECT_EQ(Attack(hero), 5);
    hero.LeaveMap();
    EXPECT_EQ(Attack(hero), 0);
    EXPECT_FALSE(Cast(hero, 1));
    // A refused cast must not leave the creature barred from releasing.
    EXPECT_TRUE(hero.HasState(kStateRelease));
}

TEST_F(SampleSkillsTest, EveryCreaturesAttackHurts) {
    // The two stand at 100 and 180, and the attacker at 100 faces its foe. Without dodge, the foe
    // cannot escape the hit by luck.
    const auto spawn = [](uint32_t npcId, CMap* map, int8_t side) {
        auto* npc = ObjectCast<CGameNpc>(World()->CreateObject(CGameNpc::ClassRecord().id, 0, npcId, 0));
        npc->ResumeInitState(true);
        npc->data[kAttrDodge].SetBase(0);
        npc->side = side;
        npc->direction.x = 1;
        npc->EnterMap(map, 100.0f + 80 * side);
        return npc;
    };
    for (uint32_t id = 1; id < 400; ++id) {
        if (!ResFindNpc(id)) continue;
        // A map of its own keeps the creatures of one ID out of the next one's fight.
        CMap* map = MapSystem_Shared()->CreateDefaultMap();
        CGameNpc* npc = spawn(id, map, 0);
        const CGameNpc* foe = spawn(201, map, 1);
        // No target is given, so the default skill has to find the foe by itself.
        EXPECT_TRUE(SkillSystem_Shared()->GetOperator()->UseSkill(npc, npc->Skills().GetDefaultSkill(), {}, true))
            << id;
        Pass(1000);
        EXPECT_LT(foe->GetHpPercent(), 100) << id;
        MapSystem_Shared()->DestroyMap(map);
    }
}

}  // namespace
