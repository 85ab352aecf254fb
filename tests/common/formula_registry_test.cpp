#include <set>
#include <sstream>

#include "common/model/item/item.h"
#include "common/model/item/item_tables.h"
#include "common/systems/family/family.h"
#include "tests/common/formula_test.h"

namespace {

enum Need {
    kNothing = 0,
    kTarget = 1,
    kTargetNpc = kTarget | 2,
    kTargetUser = kTarget | 4,
    kSelf = 8,
    kSelfNpc = kSelf | 16,
    kSelfUser = kSelf | 32,
    kEffect = 64,
    kSkill = 128,
    kItem = 256,
};

// Every function with as few arguments as possible, grouped by what it needs in its context.
const struct {
    int needs;
    const char* calls;
} kFunctions[] = {
    {kNothing,
     "test GetMonth GetDay GetHour GetMinute Min(1,2) Max(1,2) Floor(1) Ceil(1) GetUntouchTime GetMarkPanelNum "
     "GetRolePanelNum HaveExploreNew HaveCanJoinFamily"},
    {kTarget,
     "AddHp(1) AddPhyImmuneRate(1) AddMagicImmuneRate(1) DamageToFury(1) SetFuryRate(1) SetHpKeep AddDmgPreReceive(1) "
     "Die Revive(1) AddFury(1) PlayPose(1,1) SetNpcShaderValue(1,1,1,1) GetStr GetDex GetWit GetLucky GetMaxHp GetPhyD "
     "GetMagicD GetPhyChit GetMagicChit GetChitRate GetMoveSpeed GetHp GetFury HeroLevel IsDead IsCreateNpc AddStr(1) "
     "AddLif(1) AddDex(1) AddWit(1) AddLucky(1) AddPhyA(1) AddMagicA(1) AddPhyD(1) AddMagicD(1) AddPhyChit(1) "
     "AddMagicChit(1) AddHit(1) AddDodge(1) AddMaxHp(1) AddMoveSpeed(1) AddSuckBloodRate(1) AddChitRate(1) "
     "AddHpRecovery(1) AddMpRecovery(1) AddTreatRate(1) AddIgnorePhy(1) AddIgnoreMagic(1) AddPhyRate(1) "
     "AddMagicRate(1)"},
    {kSelf,
     "GetSelfStr GetSelfDex GetSelfWit GetSelfLucky GetSelfMaxHp GetSelfHp GetPhyDmg GetMagicDmg GetStarLevel "
     "GetColorLevel Level ScriptFunc(1)"},
    {kTargetNpc,
     "RemoveEffect(1) RemoveSpecialEffects(1) AddEffectResist(1,1) IsHaveEffectId(1) IsHaveEffectSpecial(1) "
     "SetUnState(1) SetCharm Sex BaseSkillAddCdTime(1) SkillAddCdTime(1,1) SkillAddPreTime(1,1) "
     "SkillAddLoadingTime(1,1) SkillAddLoadingPeriod(1,1) SkillAddUseFury(1,1) SkillAddMaxCount(1,1) "
     "SkillAddMaxRange(1,1) SkillAddTargetRadius(1,1) SkillAddDamagePhy(1,1) SkillAddDamageMagic(1,1) "
     "SkillAddMissRate(1,1) SkillAddBreakMissRate(1,1)"},
    {kSelfNpc,
     "IsSelfHaveEffectId(1) EffTriggerParam GetSkillLevel(1) MoveToTargetPosition ChangeModelRate(1,1,1,1) "
     "ChangeMapBack(1,1,1)"},
    {kTargetNpc | kSelfNpc, "AddEffect(1) AddBattleNpc(900)"},
    {kTargetUser,
     "GetBattleStar InexistentTask(1) GetLimitTaskFC(1) IsFinishBattle(1) IsFinishTask(1) AddBP(1) AddDiamond(1) "
     "AddMoney(1) AddItem(1,1) AddHero(900)"},
    {kSelfUser,
     "GetUserCamp GetCampWarFightNum GetMarkLevel(1) GetAllSkillLevel IsHeroCanUpStar HaveCanFinishTask "
     "HaveHeroCanEnchant IsHeroEquipMax GetGroupUpLevel IsFuryMax CheckEquip IsFirstUser IsGuideFinish(1) GetBp "
     "GetPontClick JionWorldBossNum IsRecharge GetVipLevel GetYueKaType GetYueKaLastDay GetHeroNum(1) AddUserExp(1) "
     "AddFamilyExp(1) AddRewardVip(1)"},
    {kSelfUser | kTargetNpc, "CanAddHeroExp AddHeroExp(1)"},
    {kEffect, "EffParam1 EffParam2"},
    {kSkill, "SkillLevel"},
    {kItem, "ItemEnchantLevel"},
    {kItem | kSelf, "ItemBoxItem"},
};

template <class Visit>
void ForEachCall(Visit visit) {
    for (const auto& group : kFunctions) {
        std::istringstream calls(group.calls);
        for (std::string call; calls >> call;) visit(call, group.needs);
    }
}

class FormulaRegistryTest : public FormulaTest {
protected:
    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(FormulaTest::SetUp());
        RunScript("function ExprFunc() return '' end function GetItemBox_Item() return 1, 1 end");
        user = World()->CreateUser();
        user->OnEnterWorld();
        user->UpdateVipInfo();
        user->family.record = std::make_shared<FamilyInfo>();
        boxClass.type = CItemBaseClass::kTypeItemBox;
        box.itemClass = &boxClass;
    }

    SExprContent Offering(int needs) {
        const auto has = [needs](Need need) { return (needs & need) == need; };
        SExprContent offered;
        if (has(kTarget)) offered.target = has(kTargetUser) ? static_cast<CGameCreature*>(user) : target;
        if (has(kSelf)) offered.self = has(kSelfUser) ? static_cast<CGameCreature*>(user) : self;
        if (has(kEffect)) offered.effect = &effect;
        if (has(kSkill)) offered.skill = &skill;
        if (has(kItem)) offered.item = &box;
        return offered;
    }

    CGameUser* user = nullptr;
    CEffectInstance effect;
    CSkillInstance skill;
    CItemBaseClass boxClass;
    CItemInstance box;
};

TEST(FormulaRegistry, HoldsExactlyTheGamesFunctions) {
    std::multiset<std::string> expected, registered;
    ForEachCall([&](const std::string& call, int) { expected.insert(call.substr(0, call.find('('))); });
    for (const qo_lib::QoExprFunc* function : g_listStaticExprFunc()) registered.insert(function->GetName());
    EXPECT_EQ(registered, expected);
    EXPECT_EQ(registered.size(), 148u);
    EXPECT_EQ(g_listStaticExprFunc().front()->GetName(), "test");
    EXPECT_EQ(g_listStaticExprFunc().back()->GetName(), "GetUserCamp");
}

TEST_F(FormulaRegistryTest, EachRunsWithWhatItNeedsAndFailsWithOneArgumentLess) {
    ForEachCall([&](const std::string& call, int needs) {
        EXPECT_TRUE(Evaluate(call, Offering(needs))) << call;
        const size_t last = call.find_last_of("(,");
        if (last == std::string::npos) return;
        EXPECT_FALSE(Evaluate(call.substr(0, last) + (call[last] == ',' ? ")" : ""), Offering(needs))) << call;
    });
}

TEST_F(FormulaRegistryTest, EachFailsWithoutASlotOrWithTheWrongCreatureInIt) {
    ForEachCall([&](const std::string& call, int needs) {
        SCOPED_TRACE(call);
        for (const Need slot : {kTarget, kSelf, kEffect, kSkill, kItem}) {
            EXPECT_EQ(!Evaluate(call, Offering(needs & ~slot)), (needs & slot) != 0) << slot;
        }
        for (const auto& [npc, player] : {std::pair(kTargetNpc, kTargetUser), std::pair(kSelfNpc, kSelfUser)}) {
            const int kinds = npc ^ player;
            EXPECT_TRUE(!(needs & kinds) || !Evaluate(call, Offering(needs ^ kinds)));
        }
        const bool runsWithoutContext = GameExpr()->Execute(GameExpr()->Analyse(call.c_str()));
        EXPECT_EQ(runsWithoutContext, needs == kNothing);
    });
}

}  // namespace
