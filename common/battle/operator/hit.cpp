/*
 * Turns the hit of a skill or an effect into damage, triggers and one broadcast. For a skill, a
 * Blow rolls for immunity, asks the script for the result and applies it to the target. The
 * records gather in the release's damage list, which AnnounceDamages sends and then empties, so
 * the next hit starts with none. An effect's hit computes no damage here: it labels and sends what
 * the list already holds.
 */
#include "common/battle/operator/hit.h"

#include <algorithm>

#include "common/battle/skill/effect.h"
#include "common/battle/skill/skill_container.h"
#include "common/model/creature/action.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/world/game_host.h"
#include "qo_lib/lua.h"

using qo_lib::qoLog;

namespace {

constexpr int kDefaultKnockBack = 100;
constexpr int kLifeStealDamping = 98;
constexpr double kLifeStealAmongMany = 0.3;

void Fire(CGameCreature& holder, ETrigger trigger, const CGameCreature& other, int32_t value = 0) {
    // Creatures that aren't a CGameNpc are passed over, so callers needn't check.
    if (const CGameNpc* npc = ObjectCast<CGameNpc>(&holder))
        npc->Effects().FireTrigger(trigger, other.GetObjId(), value);
}

void AnnounceDamages(CReleaseAction& release, CGameCreature& source) {
    DamageList& damages = release.Damages();
    // Listeners receive the address of the list itself, so it can be cleared only after the
    // broadcast.
    if (!damages.empty()) Broadcast(EVENT_RELEASE_DAMAGELIST, release.GetKind(), &source, &damages);
    damages.clear();
}

// One hit of a skill on a living creature.
class Blow {
public:
    // The release must have a skill and a CGameNpc as its caster, because both are dereferenced
    // without a check. ResolveEffectHit therefore makes no Blow.
    Blow(CReleaseAction& release, CGameCreature& target, float heavyRate)
        : m_release(release),
          m_caster(*ObjectCast<CGameNpc>(release.GetCaster())),
          m_skill(*release.GetSkill()),
          m_target(target),
          m_heavyRate(heavyRate) {}

    void Resolve();

private:
    void AskForDamage(EDamageType type);
    void Land();
    void StealLife(int32_t damage);
    void Shake(int32_t damage);
    float GetSlideEnd(int distance) const;

    CReleaseAction& m_release;
    CGameNpc& m_caster;
    CSkillInstance& m_skill;
    CGameCreature& m_target;
    const float m_heavyRate;
    SDamageData m_record;
};

void Blow::Resolve() {
    m_record.creatureId = m_target.GetObjId();
    m_record.SetReason(kDamageBySkill);
    m_record.SetActionId(m_caster.Action().GetCurActionId());

    const EDamageType type = RollDamageType(m_release.GetParam().damageType, m_target.traits);
    // An immune target ends the matter: the script isn't asked, and no triggers fire, not even
    // those for a miss.
    if (type == kDamageNone) {
        m_record.Set(SDamageData::kImmune);
    } else if (AskForDamage(type); m_record.Has(SDamageData::kHit)) {
        Land();
    } else {
        Fire(m_target, kTriggerMiss, m_caster);
        Fire(m_caster, kTriggerBeMiss, m_target);
    }
    // In this list a negative value means healing, so a blow below zero is kept out. Life that was
    // stolen has been added by now, so its record comes before the blow's.
    if (m_record.value >= 0) m_release.Damages().push_back(m_record);
}

void Blow::AskForDamage(EDamageType type) {
    const int32_t physical = m_caster.Skills().UseSkill_DamagePhy(&m_skill);
    const int32_t magic = m_caster.Skills().UseSkill_DamageMagic(&m_skill);
    const SCreData& from = m_caster.data;
    const SCreData& to = m_target.data;
    bool hit = false;
    bool critical = false;
    int damage = 0;
    // Twelve ints go in, and hit, critical and damage come out. The skill's own damage is added to
    // the caster's attack, and what the caster ignores is taken off the target's defence.
    const char* error = GameScript()->Call(
        "OnHit", "iiiiiiiiiiii:bbi", WrapAdd(from.Value(kAttrPhyA), physical),
        WrapSub(to.Value(kAttrPhyD), from.Value(kAttrIgnorePhy)), WrapAdd(from.Value(kAttrMagicA), magic),
        WrapSub(to.Value(kAttrMagicD), from.Value(kAttrIgnoreMagic)), from.Value(kAttrHit), to.Value(kAttrDodge),
        from.Value(kAttrPhyChit), from.Value(kAttrMagicChit), from.Value(kAttrChitRate), int{type},
        to.Value(kAttrPhyRate), to.Value(kAttrMagicRate), &hit, &critical, &damage);
    if (error) qoLog().Error("OnHit error: %s", error);
    // A script error counts as a miss without damage, so Resolve then fires the triggers for a
    // miss.
    m_record.Set(SDamageData::kHit, hit && !error);
    m_record.Set(SDamageData::kCritical, critical && !error);
    m_record.value = error ? 0 : damage;
}

void Blow::Land() {
    if (m_record.Has(SDamageData::kCritical)) {
        Fire(m_caster, kTriggerCritical, m_target);
        Fire(m_target, kTriggerBeCritical, m_caster);
    }
    int32_t damage = m_record.value;
    m_target.ReceiveDamage(damage, &m_caster, 0);
    // ReceiveDamage may lower the amount. If it turns 500 into 200, the record shows 200 and is
    // marked as muted, and life steal and knock-back use 200 too.
    if (damage < m_record.value) {
        m_record.value = damage;
        m_record.Set(SDamageData::kMuted);
    }
    if (damage > 0) {
        StealLife(damage);
        Shake(damage);
    }
    // These fire for every blow that lands, even when no damage was left.
    Fire(m_caster, kTriggerAttack, m_target);
    Fire(m_target, kTriggerBeAttack, m_caster, std::max(damage, 0));
}

// A missile may outlive its caster, and must not heal the caster's corpse.
void Blow::StealLife(int32_t damage) {
    const double rate = m_caster.data.Value(kAttrSuckBloodRate);
    if (rate <= 0 || m_caster.IsDead()) return;
    // A skill that can hit several targets steals at a reduced share for each, even if it strikes
    // just one.
    const double share = m_caster.Skills().UseSkill_MaxTargetCount(&m_skill) < 2 ? 1.0 : kLifeStealAmongMany;
    // The higher the target's level, the less is stolen. With 1000 damage, a rate of 50 and level
    // 52, the divisor is 50 + 98 + 52 = 200, which gives 250 for a single-target skill and 75 for
    // the others. The result is at least 1.
    const int32_t heal =
        std::max(1, Truncate(damage * rate * share / (rate + kLifeStealDamping + m_target.GetLevel())));
    m_caster.ReceiveHp(heal, &m_caster);

    SDamageData& record = m_release.Damages().emplace_back();
    record.creatureId = m_caster.GetObjId();
    record.SetReason(kDamageBySkill);
    record.SetActionId(m_record.GetActionId());
    record.value = -heal;
}

void Blow::Shake(int32_t damage) {
    const auto maxHp = static_cast<float>(m_target.data.Value(kAttrMaxHp));
    // The limit itself counts as heavy: with 2000 maximum health and a rate of 0.25, 500 damage is
    // enough. A blow that kills is never heavy.
    const bool heavy = !m_target.IsDead() && static_cast<float>(damage) >= maxHp * m_heavyRate;
    bool knocked = false;
    int distance = kDefaultKnockBack;
    if (const char* error =
            GameScript()->Call("OnBeatenDown", "iiiii:bi", int{m_caster.GetLevel()}, int{m_skill.level},
                               int{m_skill.id}, int{m_target.GetLevel()}, damage, &knocked, &distance)) {
        qoLog().Error("OnBeatenDown error: %s", error);
        return;
    }
    // Both reactions need a map to move on, and the target may have none by now.
    if (!m_target.GetMap()) return;

    // A knock that the target's action refuses isn't replaced by a flinch, because the branch
    // below requires that there was no knock.
    if (auto* slide = knocked ? m_target.Action().Set<CActionBeatenDown>() : nullptr) {
        slide->hitId = m_caster.GetObjId();
        slide->heavy = heavy;
        slide->slideToX = GetSlideEnd(distance);
    } else if (auto* flinch = heavy && !knocked ? m_target.Action().Set<CActionHitPos>() : nullptr) {
        flinch->hitId = m_caster.GetObjId();
    }
}

// A negative distance pulls the target to that distance from the caster, on the side where it stands.
float Blow::GetSlideEnd(int distance) const {
    const float away = m_target.position.x >= m_caster.position.x ? 1 : -1;
    const float move = away * static_cast<float>(distance);
    if (distance < 0) return m_caster.position.x - move;
    float x = m_target.position.x + move;
    // Only a push can lead off the map, so only its end is checked against the map's limits.
    if (m_target.GetMap()) m_target.GetMap()->CheckValidCoord(x);
    return x;
}

}  // namespace

// The type is a set of bits, and each kind of damage in it is rolled for separately. Rates are in
// ten-thousandths, so 2500 means a chance of a quarter. If physical damage is blocked out of both,
// magic remains; if both are blocked, the result is kDamageNone. A value outside the known range
// comes back unchanged.
EDamageType RollDamageType(EDamageType type, const SCombatTraits& target) {
    if (type < kDamageNone || type > kDamageBoth) return type;
    int passing = type;
    if ((type & kDamagePhysical) && qo_lib::GetProb(target.phyImmuneRate / 10000.0)) passing &= ~kDamagePhysical;
    if ((type & kDamageMagic) && qo_lib::GetProb(target.magicImmuneRate / 10000.0)) passing &= ~kDamageMagic;
    return static_cast<EDamageType>(passing);
}

void ResolveSkillHit(CReleaseAction& release, CGameCreature& target, float heavyRate, uint8_t flyId) {
    const SReleaseParam& param = release.GetParam();
    // Friendly and harmless skills, and hits on corpses, skip the blow but still announce what the
    // list already holds.
    if (param.benefit != kBenefitFriendly && !param.noDamage && !target.IsDead()) {
        Blow(release, target, heavyRate).Resolve();
    }
    // A flyId of 0 means that no missile was involved. Otherwise all records get the id, the one
    // for stolen life included.
    if (flyId) {
        for (SDamageData& record : release.Damages()) record.SetFlyId(flyId);
    }
    AnnounceDamages(release, *release.GetCaster());
}

void ResolveEffectHit(CReleaseAction& release, CGameCreature& target) {
    CGameCreature* holder = release.GetCaster();
    // The effect's caster may have left the map of the holder. The holder then stands in as the
    // source of the damage and the triggers.
    CGameCreature* caster = holder->GetMap() ? holder->GetMap()->FindCreById(release.GetEffect()->casterId) : nullptr;
    CGameCreature& source = caster ? *caster : *holder;
    if (release.GetParam().benefit != kBenefitFriendly) {
        Fire(source, kTriggerAttack, target);
        Fire(target, kTriggerBeAttack, source);
    }
    // The reason must be set before the announcement, since listeners treat damage by skills
    // differently.
    for (SDamageData& record : release.Damages()) record.SetReason(kDamageByEffect);
    AnnounceDamages(release, source);
}
