// Formulas that hurt, heal and handle effects. Each hit, heal and resisted effect leaves a damage record.

#include "common/battle/operator/hit.h"
#include "common/battle/skill/effect.h"
#include "common/battle/skill/skill_system.h"
#include "common/expr/formula.h"
#include "common/model/creature/action.h"
#include "common/model/creature/npc.h"
#include "common/world/world.h"
#include "qo_lib/util.h"

using qo_lib::GetProb;
using qo_lib::qoLog;

namespace {

// A missile counts as a skill. Without a release, or with one of another kind, the reason is
// kDamageByNothing.
EDamageReason GetReason(const SExprContent& content) {
    const EReleaseType kind = content.release ? content.release->GetKind() : kReleaseNone;
    if (kind == kReleaseSkill || kind == kReleaseMissile) return kDamageBySkill;
    return kind == kReleaseEffect ? kDamageByEffect : kDamageByNothing;
}

// Effects name their caster by id, so it is looked up anew each time. Callers must accept null,
// which also stands for a missing effect or world.
CGameCreature* FindCaster(const CEffectInstance* effect) {
    return effect && World() ? World()->FindCreature(effect->casterId) : nullptr;
}

// The release needs no null check here, because GetReason returns kDamageByEffect only when there
// is one.
CGameCreature* FindHitSource(const SExprContent& content, EDamageReason reason) {
    if (reason == kDamageByEffect) return FindCaster(content.release->GetEffect());
    return reason == kDamageBySkill ? content.self : nullptr;
}

// Unlike a hit, an added effect nearly always gets a source: the caster of the running effect,
// else the caster of the release, and self only when there is no release.
CGameCreature* FindEffectSource(const SExprContent& content, EDamageReason reason) {
    if (reason == kDamageByEffect && content.effect) return FindCaster(content.effect);
    return content.release ? content.release->GetCaster() : content.self;
}

// Call it after the change itself, whose events may run statements that collect and clear the list.
void Record(SDamageData record, const CGameCreature& target, EDamageReason reason, const CGameCreature* actor) {
    record.creatureId = target.GetObjId();
    record.SetReason(reason);
    // Without an actor the action id stays 0. SetActionId replaces only its own eight bits, so the
    // flags and the reason set before it survive.
    if (actor) record.SetActionId(actor->Action().GetCurActionId());
    // When the list is full the record is dropped, but the change to the creature stands.
    if (SDamageData* place = GameExpr()->AddDamage()) *place = record;
}

// Immunities don't apply to damage of both kinds at once.
bool RollImmunity(const CGameCreature& target, int32_t type) {
    // A roll that ends in kDamageNone is what counts as immune.
    return type != kDamageBoth && RollDamageType(static_cast<EDamageType>(type), target.traits) == kDamageNone;
}

// The mode of a hit is its EDamageType; that of a heal is 1 to show no number.
bool AddHp(CGameCreature& target, const CFormulaCall& call) {
    // A dead target is left alone without a record, and the call still succeeds, so a list of
    // statements logs no error for it.
    if (target.IsDead()) return true;
    const int32_t amount = call.Int(0);
    const int32_t mode = call.Int(1);
    // Only a heal may omit the mode: AddHp(50) works, but AddHp(-50) fails because the immunity
    // roll needs a damage type. An amount of 0 is handled as damage.
    if (amount <= 0 && call.count < 2) return false;

    const EDamageReason reason = GetReason(call.content);
    CGameCreature* source = FindHitSource(call.content, reason);
    SDamageData record;
    if (amount > 0) {
        target.ReceiveHp(amount, source);
        // Records count lost hit points, so a heal of 50 is stored as -50.
        record.value = -amount;
        record.Set(SDamageData::kMuted, mode & 1);
    } else if (RollImmunity(target, mode)) {
        // The value stays 0 and ReceiveDamage isn't called, so an immune target loses nothing. The
        // default kHit flag stays set beside kImmune.
        record.Set(SDamageData::kImmune);
    } else {
        const int32_t damage = Negate(amount);
        record.value = damage;
        target.ReceiveDamage(record.value, source, reason == kDamageByEffect);
        // The variable damage keeps the full amount for this comparison. If ReceiveDamage lowers
        // record.value from 100 to 70, kMuted is set; if it stays at 100, it isn't.
        record.Set(SDamageData::kMuted, record.value < damage);
    }
    Record(record, target, reason, source);
    return true;
}

// Effects that a creature casts on itself, or that come without a release, are never resisted. An
// unknown effect or one with resist kind 0 isn't either, and no chance is rolled for it.
bool RollResistance(const CGameNpc& target, uint32_t effectId, const CReleaseAction* release) {
    if (!release || release->GetCaster() == &target) return false;
    const CGsSkill* system = SkillSystem_Shared();
    const CEffectClass* row = system ? system->GetEffectClass(effectId) : nullptr;
    return row && row->GetResistKind() != 0 && GetProb(target.Effects().GetResistChance(row->GetResistKind()));
}

bool AddEffect(CGameNpc& target, const CFormulaCall& call) {
    const SExprContent& content = call.content;
    // Self must be a hero or monster in both directions, even where the source is found in another
    // way.
    if (!ObjectCast<CGameNpc>(content.self)) return false;
    const uint32_t id = call.Int(0);
    const EDamageReason reason = GetReason(content);
    // The release of an effect can't add the effect with its own id, which keeps an effect's
    // formula from starting itself again.
    if (reason == kDamageByEffect && content.release->GetId() == id) {
        qoLog().Error("[CExpr_AddEffect::OnCall] Effect Add Error!(effect = %d)", call.Int(0));
        return false;
    }

    // Undoing comes before the chance and resistance rolls, so neither of them can keep the effect
    // in place.
    if (call.reverse) {
        target.Effects().RemoveEffect(id, kResultCompleted, true);
        return true;
    }
    // The chance is the fourth argument and counts as 1 when absent. Losing this roll is a normal
    // outcome, so the call still succeeds and leaves no record.
    if (!GetProb(call.Float(3, 1))) return true;
    if (RollResistance(target, id, content.release)) {
        SDamageData record;
        record.Set(SDamageData::kResisted);
        Record(record, target, reason, reason == kDamageByEffect ? nullptr : content.self);
        return true;
    }
    // The third argument tells how many parameters the formula has given, at most two:
    // AddEffect(7) passes 0, AddEffect(7, 10) passes 1, and a call with all four arguments passes
    // min(3, 2) = 2.
    target.Effects().AddEffect(id, FindEffectSource(content, reason), std::min(call.count - 1, 2), call.Int(1),
                               call.Int(2), reason, true);
    return true;
}

bool RemoveEffect(CGameNpc& target, const CFormulaCall& call) {
    // Ends the effect as cancelled, whereas the reverse of AddEffect ends it as completed. The
    // direction isn't looked at, so this also removes in reverse.
    target.Effects().RemoveEffect(call.Int(0), kResultCancelled, true);
    return true;
}

bool RemoveSpecialEffects(CGameNpc& target, const CFormulaCall& call) {
    target.Effects().RemoveSpecialEffects(call.Int(0));
    return true;
}

bool SetResistance(CGameNpc& target, const CFormulaCall& call) {
    // In reverse the second argument is ignored and 0 is passed. A refused value fails the call.
    if (target.Effects().SetResist(call.Int(0), call.reverse ? 0 : call.Float(1))) return true;
    qoLog().Error("param can not > 100 or < 0");
    return false;
}

bool HasEffect(const CGameNpc& npc, const CFormulaCall& call) {
    // The answer goes into the result, so a missing effect is a successful call that yields false.
    return call.Answer(npc.Effects().FindEffect(call.Int(0)) != nullptr);
}

bool HasSpecialEffect(const CGameNpc& npc, const CFormulaCall& call) {
    return call.Answer(npc.Effects().FindEffectBySpecial(call.Int(0)) != nullptr);
}

// The index counts from 0, so EffParam1 reads parameter 0. The call fails without an effect; for a
// formula run by an effect's release, the evaluation has filled that slot.
template <int kIndex>
bool GetEffectParam(const CFormulaCall& call) {
    return call.content.effect && call.Answer(call.content.effect->GetParam(kIndex));
}

bool GetTriggerValue(const CGameNpc& npc, const CFormulaCall& call) {
    return call.Answer(npc.Effects().GetTriggerValue());
}

// OnTarget and OnSelf let one function serve two names: IsHaveEffectId asks the target and
// IsSelfHaveEffectId asks self.
CFormula g_formulas[] = {
    {"AddHp", "amount [mode]", OnTarget<AddHp>},
    {"AddEffect", "effect [param1 param2 chance]", OnTarget<AddEffect>},
    {"RemoveEffect", "effect", OnTarget<RemoveEffect>},
    {"RemoveSpecialEffects", "special", OnTarget<RemoveSpecialEffects>},
    {"AddEffectResist", "special chance", OnTarget<SetResistance>},
    {"IsHaveEffectId", "effect", OnTarget<HasEffect>},
    {"IsSelfHaveEffectId", "effect", OnSelf<HasEffect>},
    {"IsHaveEffectSpecial", "special", OnTarget<HasSpecialEffect>},
    {"EffParam1", "", GetEffectParam<0>},
    {"EffParam2", "", GetEffectParam<1>},
    {"EffTriggerParam", "", OnSelf<GetTriggerValue>},
};

}  // namespace
