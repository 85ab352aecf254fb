/*
 * Registers the formula functions and carries each call from the expression engine to a plain C++
 * function. The constructor of a table entry counts the required arguments and inserts the entry
 * into a global list, sorted by its place in one string of names. CGameExpression::Init hands that
 * list to the engine, so entries must be constructed before the first GameExpr call. OnCall then
 * bundles the context and direction of the innermost evaluation with the arguments and the result.
 */
#include "common/expr/formula.h"

#include <algorithm>
#include <string>
#include <string_view>

#include "common/model/arithmetic.h"

namespace {

// The functions are registered in this order, whichever file the linker puts first. New ones follow at the end.
constexpr std::string_view kOrder =
    " test Level AddHero AddFury SetFuryRate AddHp Die Max Min Ceil Floor AddEffect EffParam1 EffParam2 "
    "EffTriggerParam AddEffectResist RemoveEffect RemoveSpecialEffects IsSelfHaveEffectId IsHaveEffectId "
    "IsHaveEffectSpecial AddStr GetStr GetSelfStr AddLif AddDex GetDex GetSelfDex AddWit GetWit GetSelfWit "
    "AddLucky GetLucky GetSelfLucky AddPhyA AddMagicA AddPhyD GetPhyD AddMagicD GetMagicD GetMoveSpeed AddMaxHp "
    "AddPhyChit GetPhyChit AddMagicChit GetMagicChit AddMoveSpeed AddDodge AddHit AddSuckBloodRate AddChitRate "
    "GetChitRate AddPhyRate AddMagicRate AddHpRecovery AddMpRecovery AddTreatRate AddIgnorePhy AddIgnoreMagic "
    "GetSkillLevel SkillLevel SetUnState AddItem SkillAddCdTime BaseSkillAddCdTime SkillAddPreTime "
    "SkillAddLoadingTime SkillAddLoadingPeriod SkillAddUseFury SkillAddMaxCount SkillAddMaxRange "
    "SkillAddTargetRadius SkillAddDamagePhy SkillAddDamageMagic SkillAddMissRate SkillAddBreakMissRate "
    "AddBattleNpc IsCreateNpc HeroLevel AddUserExp AddHeroExp Revive IsFinishTask IsFinishBattle IsDead AddMoney "
    "AddDiamond GetLimitTaskFC InexistentTask GetHeroNum GetPhyDmg GetMagicDmg GetHp GetSelfHp GetFury GetMaxHp "
    "GetSelfMaxHp SetCharm AddPhyImmuneRate AddMagicImmuneRate SetHpKeep DamageToFury CanAddHeroExp GetMonth "
    "GetDay GetHour GetMinute AddBP ItemEnchantLevel GetYueKaLastDay GetYueKaType GetVipLevel "
    "MoveToTargetPosition IsRecharge JionWorldBossNum GetPontClick ScriptFunc GetBp GetColorLevel GetStarLevel "
    "AddRewardVip AddDmgPreReceive SetNpcShaderValue Sex ChangeMapBack ChangeModelRate ItemBoxItem AddFamilyExp "
    "IsGuideFinish IsFirstUser CheckEquip IsFuryMax GetGroupUpLevel GetBattleStar GetUntouchTime IsHeroEquipMax "
    "HaveHeroCanEnchant HaveCanJoinFamily HaveExploreNew GetRolePanelNum HaveCanFinishTask IsHeroCanUpStar "
    "GetAllSkillLevel GetMarkPanelNum GetMarkLevel PlayPose GetCampWarFightNum GetUserCamp ";

// The blanks make only whole names match; without them SkillLevel would be found inside
// GetSkillLevel. A name that isn't listed gives npos, the largest position, and so sorts behind
// the listed ones.
bool ComesEarlier(const qo_lib::QoExprFunc* a, const qo_lib::QoExprFunc* b) {
    const auto placeOf = [](const qo_lib::QoExprFunc* function) {
        return kOrder.find(' ' + function->GetName() + ' ');
    };
    return placeOf(a) < placeOf(b);
}

// Counts the words before the "[", or in the whole text if there is none. A word starts at a
// letter after a blank, and the initial blank lets the first one count: "amount [mode]" gives 1
// and "" gives 0.
int CountRequired(std::string_view arguments) {
    int words = 0;
    char previous = ' ';
    for (const char letter : arguments.substr(0, arguments.find('['))) {
        if (previous == ' ' && letter != ' ') ++words;
        previous = letter;
    }
    return words;
}

}  // namespace

// With argument 5 the forward call adds 5 and the reverse call -5, so the two cancel out. A
// missing argument gives 0 in both directions.
int32_t CFormulaCall::Change(int index) const {
    return reverse ? WrapSub(0, Int(index)) : Int(index);
}

CFormula::CFormula(const char* name, const char* arguments, Function function)
    : QoExprFunc(name), m_leastArguments(CountRequired(arguments)), m_function(function) {
    std::vector<qo_lib::QoExprFunc*>& all = g_listStaticExprFunc();
    // The list is sorted after each insertion, as upper_bound requires, and equal places keep
    // their order of registration. The list holds this address, so an entry must not be moved or
    // copied.
    all.insert(std::upper_bound(all.begin(), all.end(), this, ComesEarlier), this);
}

bool CFormula::OnCall(const qo_lib::QoExpr&, int count, const qo_lib::ExprValue* arguments, qo_lib::ExprValue& result) {
    // Stands in when no evaluation is running, so that functions can read the slots without
    // checking for a context. OnTarget and OnSelf then fail on the null creature.
    static const SExprContent kNoContent;
    // Only too few arguments are refused here. A function that can't take extra ones has to check
    // the count itself.
    if (count < m_leastArguments) return false;
    const CGameExpression& evaluator = *GameExpr();
    const SExprContent* content = evaluator.GetContent();
    return m_function({content ? *content : kNoContent, evaluator.IsReverse(), count, arguments, result});
}
