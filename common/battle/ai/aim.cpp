/*
 * Turns the target rule in a skill's row into an actual target. ReturnTarget handles skills
 * without a target and those aimed at a relative itself; for the rest, Choose picks one creature
 * of the map, which then becomes the target, gives its position, or serves as the centre of a
 * volley. Candidates must be alive and pass the skill's benefit check. The helpers at the end
 * measure along x alone and are shared with the code that moves and turns creatures.
 */
#include "common/battle/ai/aim.h"

#include <cmath>

#include "common/battle/skill/skill_container.h"
#include "common/data/npc_table.h"
#include "common/model/creature/action.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "qo_lib/util.h"

namespace {

// These values follow those of ETargetOrder.
enum EChoice : uint8_t { kChooseByJob = 7, kChooseBySex = 8, kChooseByLot = 9 };

// The bounds are exclusive: a creature with a rate of 1000 or more is never chosen as the one with
// the least hit points.
constexpr float kHighestHpShare = 1000;
constexpr float kFarthest = 20000;
// Only the first five candidates in the map's order take part in the draw.
constexpr int kLots = 5;

// The dead count as friends, and nobody has fewer hit points. A healer would otherwise stay with a corpse forever.
bool IsCandidate(const CGameNpc& npc, const CGameCreature& other, const SReleaseParam& param) {
    return !other.IsDead() && CReleaseAction::CheckTargetCreBenefit(npc, other, param.benefit);
}

// The first of the creatures with the lowest rank below the bound.
template <class Rank>
CGameCreature* FindLowest(const CGameNpc& npc, const SReleaseParam& param, float bound, Rank getRank) {
    CGameCreature* chosen = nullptr;
    for (CGameCreature* other : npc.GetMap()->GetCreatures()) {
        const float rank = getRank(*other);
        // The bound sinks with each find, and an equal rank doesn't replace the earlier one. Rates
        // of 700, 400 and 400 give the first creature with 400.
        if (!(rank < bound) || !IsCandidate(npc, *other, param)) continue;
        chosen = other;
        bound = rank;
    }
    return chosen;
}

// Takes the first candidate in the map's order whose table row has the wanted value; creatures
// without a row are passed over. The error text is set before the search, whatever its outcome.
CGameCreature* FindByTrait(CGameNpc& npc, const SReleaseParam& param, uint8_t SNpc::*trait) {
    if (!param.targetConditionDescs.empty()) npc.Skills().errorText = param.targetConditionDescs.front();
    for (CGameCreature* other : npc.GetMap()->GetCreatures()) {
        const SNpc* row = other->GetNpcInfo();
        if (row && row->*trait == static_cast<uint8_t>(param.subCon) && IsCandidate(npc, *other, param)) return other;
    }
    return nullptr;
}

CGameCreature* DrawLots(const CGameNpc& npc, const SReleaseParam& param) {
    std::array<CGameCreature*, kLots> lots{};
    int count = 0;
    for (CGameCreature* other : npc.GetMap()->GetCreatures()) {
        if (count < kLots && IsCandidate(npc, *other, param)) lots[count++] = other;
    }
    // Without candidates nothing is drawn, as the index must lie below the count.
    return count ? lots[qo_lib::qoRandom(count, 0)] : nullptr;
}

CGameCreature* Choose(CGameNpc& npc, const SReleaseParam& param) {
    using Other = const CGameCreature&;
    switch (param.targetSubType) {
        case kOrderMostHp:
            // Negated, so that the highest rate has the lowest rank. The bound of 0 leaves out a
            // rate of 0.
            return FindLowest(npc, param, 0, [](Other other) { return -other.data.GetNowHpRate(); });
        case kOrderLeastHp:
            return FindLowest(npc, param, kHighestHpShare, [](Other other) { return other.data.GetNowHpRate(); });
        case kOrderFarthest:
            // The bound of 0 leaves out everyone at the npc's own x, the npc included.
            return FindLowest(npc, param, 0, [&npc](Other other) { return -Distance(npc, other); });
        case kOrderNearest:
            return FindLowest(npc, param, kFarthest, [&npc](Other other) { return Distance(npc, other); });
        case kChooseByJob:
            return FindByTrait(npc, param, &SNpc::job);
        case kChooseBySex:
            return FindByTrait(npc, param, &SNpc::sex);
        case kChooseByLot:
            return DrawLots(npc, param);
        default:
            return nullptr;
    }
}

// A place for each missile. The range is the one that the skill would have if the chosen creature used it.
SGameTarget AimVolley(CGameNpc& npc, CSkillInstance& skill, CGameCreature& chosen) {
    const SReleaseParam& param = skill.GetSkillClass()->param;
    const CGameNpc* judge = ObjectCast<CGameNpc>(&chosen);
    // If the chosen creature isn't an npc, the range is that of the one who uses the skill.
    const auto range = static_cast<float>((judge ? *judge : npc).Skills().UseSkill_MaxRange(&skill));
    SGameTarget target;
    target.kind = kTargetPosition;
    for (const CGameCreature* other : npc.GetMap()->GetCreatures()) {
        if (target.positionCount >= param.missile.count) break;
        // The distance counts from the chosen creature, not from the user. With a range of 100 and
        // the chosen one at 200, candidates at 150 and 200 get a missile and one at 320 doesn't.
        // The map's order decides who is served when there are too few missiles.
        if (Distance(chosen, *other) < range && IsCandidate(npc, *other, param)) target.AddPosition(other->position.x);
    }
    return target;
}

}  // namespace

bool ReturnTarget(CGameNpc* npc, CSkillInstance* skill, SGameTarget& target) {
    // Emptied first, so that a failure never leaves the caller with an earlier target.
    target = {};
    if (!npc || !npc->GetMap() || !skill || !skill->GetSkillClass()) return false;
    const SReleaseParam& param = skill->GetSkillClass()->param;
    // These succeed with the empty target. An order above the last known choice is treated like a
    // skill without a target.
    if (param.targetType == kTargetNone || param.targetSubType > kChooseByLot) return true;

    if (param.targetType == kTargetCreator || param.targetType == kTargetChild) {
        const SGameTarget relative = CReleaseAction::GetRelative(*npc, param.targetType);
        // The relative counts only while it is on the npc's map; otherwise the target stays empty
        // and the result is false.
        if (npc->GetMap()->FindCreById(relative.creatureId)) target = relative;
    } else if (CGameCreature* chosen = Choose(*npc, param); chosen && param.targetType == kTargetPosition) {
        const bool isVolley = param.missile.type == kMissileToPoint;
        target = isVolley ? AimVolley(*npc, *skill, *chosen) : SGameTarget::At(chosen->position.x);
    } else if (chosen && param.targetType == kTargetCreature) {
        target = SGameTarget::Of(chosen);
    }
    // Also false for a target type that none of the branches handles.
    return target.kind != kTargetNone;
}

float Distance(const CGameCreature& a, const CGameCreature& b) {
    return std::fabs(a.position.x - b.position.x);
}

float GetForwardPos(const CGameCreature& creature, float distance) {
    // From 100 with a distance of 15 this gives 115 when facing right, otherwise 85. A direction
    // of exactly 0 counts as left.
    return creature.position.x + (creature.direction.x > 0 ? distance : -distance);
}

bool IsCasting(const CGameCreature& creature) {
    const EAction action = creature.Action().GetCurActionType();
    return action == ACT_PrePose || action == ACT_Lead;
}

void MoveTo(CGameCreature& creature, float x) {
    if (creature.GetMap()) creature.Action().SetMoveTo(ToLanePosition(x));
}

void FacePosition(CGameCreature& creature, const SGameTarget& target) {
    const float x = target.positions[0];
    // Within 1 of the position the creature keeps its direction, so a tiny difference in x can't
    // flip it.
    if (target.kind == kTargetPosition && std::fabs(x - creature.position.x) > 1) creature.SetDirection(x);
}
