// The values of a row of release parameters: its formulas for one caster, including the caster's bonuses.

#include <algorithm>

#include "common/battle/release/release_action.h"
#include "common/battle/skill/skill.h"
#include "common/expr/game_expression.h"
#include "common/model/creature/creature.h"

namespace {

using Param = SReleaseParam;
using Ultra = SReleaseUltra;

// The member pointer picks the bonus that belongs to the formula, and the template lets fields of
// different number types share this code. Without a bonus 0 is added. The result may be negative.
template <class Number>
int32_t Sum(qo_lib::QoExpr* formula, const Ultra* bonus, Number Ultra::*field, const SExprContent& content) {
    return WrapAdd(GameExpr()->GetExprInteger(formula, content), bonus ? bonus->*field : 0);
}

// Like Sum, but never below 0: a formula of 3 with a bonus of -5 gives 0.
template <class Number>
int32_t Amount(qo_lib::QoExpr* formula, const Ultra* bonus, Number Ultra::*field, const SExprContent& content) {
    return std::max(0, Sum(formula, bonus, field, content));
}

float Chance(qo_lib::QoExpr* formula, const Ultra* bonus, float Ultra::*field, const SExprContent& content) {
    const float sum = GameExpr()->GetExprFloat(formula, content) + (bonus ? bonus->*field : 0);
    // Keeps the chance between 0 and 1, so 0.8 with a bonus of 0.5 gives 1. Testing for more than
    // 0 also turns a NaN into 0.
    return sum > 0 ? std::min(sum, 1.0f) : 0;
}

// Content without a self counts as being outside a server war.
bool IsInServerWar(const SExprContent& content) {
    return content.self && content.self->IsInServerWar();
}

}  // namespace

int32_t CReleaseAction::GetValue_UseFury(const Param& param, const Ultra* bonus, const SExprContent& content) {
    return Amount(param.useFury, bonus, &Ultra::useFury, content);
}

// A result of 0 has a meaning of its own: SearchMultiTargets then strikes only the aimed creature,
// unless the row targets a position or the release is a missile.
int32_t CReleaseAction::GetValue_MaxCount(const Param& param, const Ultra* bonus, const SExprContent& content) {
    return Amount(param.targetCount, bonus, &Ultra::targetCount, content);
}

int32_t CReleaseAction::GetValue_PreTime(const Param& param, const Ultra* bonus, const SExprContent& content) {
    return Amount(param.preTime, bonus, &Ultra::preTime, content);
}

int32_t CReleaseAction::GetValue_LoadingTime(const Param& param, const Ultra* bonus, const SExprContent& content) {
    return Amount(param.loadingTime, bonus, &Ultra::loadingTime, content);
}

int32_t CReleaseAction::GetValue_LoadingPeriod(const Param& param, const Ultra* bonus, const SExprContent& content) {
    return Amount(param.loadingPeriod, bonus, &Ultra::loadingPeriod, content);
}

int32_t CReleaseAction::GetValue_MinRange(const Param& param, const Ultra* bonus, const SExprContent& content) {
    return Amount(param.minRange, bonus, &Ultra::minRange, content);
}

int32_t CReleaseAction::GetValue_MaxRange(const Param& param, const Ultra* bonus, const SExprContent& content) {
    return Amount(param.maxRange, bonus, &Ultra::maxRange, content);
}

int32_t CReleaseAction::GetValue_TargetRadius(const Param& param, const Ultra* bonus, const SExprContent& content) {
    return Amount(param.targetRadius, bonus, &Ultra::targetRadius, content);
}

// Uses Sum, not Amount, so a negative result reaches the caller. The same goes for the magic
// damage.
int32_t CReleaseAction::GetValue_DamagePhy(const Param& param, const Ultra* bonus, const SExprContent& content) {
    return Sum(param.damagePhy, bonus, &Ultra::damagePhy, content);
}

int32_t CReleaseAction::GetValue_DamageMagic(const Param& param, const Ultra* bonus, const SExprContent& content) {
    return Sum(param.damageMagic, bonus, &Ultra::damageMagic, content);
}

float CReleaseAction::GetValue_MissRate(const Param& param, const Ultra* bonus, const SExprContent& content) {
    return Chance(param.missRate, bonus, &Ultra::missRate, content);
}

float CReleaseAction::GetValue_BreakMissRate(const Param& param, const Ultra* bonus, const SExprContent& content) {
    return Chance(param.breakMissRate, bonus, &Ultra::breakMissRate, content);
}

int32_t CReleaseAction::GetValue_CDTime(const Param& param, const Ultra* bonus, const SExprContent& content) {
    int32_t time = GameExpr()->GetExprInteger(param.cdTime, content);
    // Only the formula's time is scaled; the bonus is added afterwards in full. If scaling halved
    // 1000 and the bonus were -200, the result would be 300, not 400.
    if (IsInServerWar(content)) time = param.ScaleForPvp(time);
    return std::max(0, WrapAdd(time, bonus ? bonus->cdTime : 0));
}

// Later rules override earlier ones: the row's mode, then a non-zero mode of the bonus, then
// launch for missiles, or for skills in a server war the row's own PvP mode if it has one.
SReleasePhases CReleaseAction::GetValue_ReleaseMode(const Param& param, const Ultra* bonus,
                                                    const SExprContent& content) {
    int mode = bonus && bonus->releaseMode ? bonus->releaseMode : param.releaseType;
    const EReleaseType kind = content.release ? content.release->GetKind() : kReleaseNone;
    if (kind == kReleaseMissile) mode = kModeLaunch;
    if (kind == kReleaseSkill && IsInServerWar(content) && param.releaseTypePvP) mode = param.releaseTypePvP;

    // The display has shown the preparation of an ultimate while the fight stood still.
    const CSkillClass* skill = content.skill ? content.skill->GetSkillClass() : nullptr;
    // Tested after the overrides, so it also applies to a mode that came from the bonus. In a
    // server war the preparation phase stays.
    if (mode == kModePreActLaunch && skill && skill->isBig && !IsInServerWar(content)) mode = kModeLaunch;
    return ReleaseModeToPreLoadingLaunch(mode);
}

// The flags stand for preparation, loading and launch, in that order. kModePreActLaunch sets the
// first and the last, kModeLoading only the middle one, and an unknown mode none.
SReleasePhases CReleaseAction::ReleaseModeToPreLoadingLaunch(int mode) {
    return {mode == kModePreActLaunch, mode == kModeLoading, mode == kModeLaunch || mode == kModePreActLaunch};
}
