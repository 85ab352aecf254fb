// Which creatures a release may be aimed at, and which ones it strikes.

#include <algorithm>
#include <cmath>

#include "common/battle/release/release_action.h"
#include "common/data/language.h"
#include "common/expr/game_expression.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/world/world.h"

namespace {

// The reason for a refusal, as the key of a text. Null when there is none.
constexpr const char* kNoTarget = "MSG_USESKILL_NOT_TARGET";
constexpr const char* kDead = "MSG_USESKILL_IS_DEAD";
constexpr const char* kUnfit = "MSG_USESKILL_CAN_NOT_BEATTACK";
constexpr const char* kTooFar = "MSG_USESKILL_DIS";

const CGameNpc* AsNpc(const CGameCreature& creature) {
    return creature.IsKindOf(CGameNpc::ClassRecord()) ? static_cast<const CGameNpc*>(&creature) : nullptr;
}

// Only x counts in a lane, so a difference in height never puts a creature out of reach.
float Distance(const CGameCreature& creature, float x) {
    return std::fabs(creature.position.x - x);
}

// One position within reach is enough. With no positions at all the loop never runs and the answer
// is kTooFar.
const char* CheckPositions(const CGameCreature& caster, const SGameTarget& target, float reach) {
    if (target.kind != kTargetPosition) return kUnfit;
    for (int i = 0; i < target.GetPositionCount(); ++i) {
        if (Distance(caster, target.positions[i]) <= reach) return nullptr;
    }
    return kTooFar;
}

const char* CheckCreature(const CGameCreature& caster, const CGameCreature* creature, const SReleaseParam& param,
                          float reach) {
    const bool wantsCorpse = param.targetType == kTargetCorpse;
    if (!creature) return kNoTarget;
    // One comparison covers both mismatches: a dead creature where a living one is wanted gives
    // kDead, and a living one where a corpse is wanted gives kNoTarget.
    if (creature->IsDead() != wantsCorpse) return wantsCorpse ? kNoTarget : kDead;
    if (!CReleaseAction::CheckTargetCreBenefit(caster, *creature, param.benefit)) return kUnfit;
    return Distance(caster, creature->position.x) <= reach ? nullptr : kTooFar;
}

const char* FindRefusal(const CGameCreature& caster, const SGameTarget& target, const SReleaseParam& param,
                        float reach) {
    switch (param.targetType) {
        case kTargetPosition:
            return CheckPositions(caster, target, reach);
        case kTargetCreature:
        case kTargetCorpse:
            return CheckCreature(caster, target.GetCreature(), param, reach);
        case kTargetCreator:
        case kTargetChild:
            // The creature is looked up from the caster here. What the passed target holds plays
            // no part for these two types.
            return CheckCreature(caster, CReleaseAction::GetRelative(caster, param.targetType).GetCreature(), param,
                                 reach);
        default:
            return nullptr;
    }
}

// A creature at exactly the caster's x is not behind. A caster at 100 facing right has one at 90
// behind it (ahead is -10), and facing left one at 110. A direction of 0 counts as left.
bool IsBehind(const CGameCreature& caster, const CGameCreature& other) {
    const float ahead = other.position.x - caster.position.x;
    return caster.direction.x > 0 ? ahead < 0 : ahead > 0;
}

// Creatures with a lower rank are struck first.
float GetRank(const CGameCreature& caster, const CGameCreature& creature, uint8_t order) {
    switch (order) {
        case kOrderMostHp:
            // The sort is ascending, so the negation puts high values first: rates of 0.9 and 0.3
            // become -0.9 and -0.3, and 0.9 leads.
            return -creature.data.GetNowHpRate();
        case kOrderLeastHp:
            return creature.data.GetNowHpRate();
        case kOrderFarthest:
            return -Distance(caster, creature.position.x);
        case kOrderNearest:
            return Distance(caster, creature.position.x);
        default:
            return 0;
    }
}

// Not std::sort, and not a stable sort: the order among equals must be the same as on the server.
void SortTargetBySubType(STargetList& list, std::array<float, STargetList::kMax>& ranks) {
    for (int i = 0; i < list.count; ++i) {
        for (int j = i + 1; j < list.count; ++j) {
            // Equal ranks are not exchanged directly, but a later swap can still reorder them:
            // ranks 2a, 2b, 1 end as 1, 2b, 2a. Changing the loops or this comparison would change
            // which of several equal creatures is kept.
            if (!(ranks[j] < ranks[i])) continue;
            std::swap(ranks[i], ranks[j]);
            // The ids move together with their ranks, because both arrays are matched by index.
            std::swap(list.ids[i], list.ids[j]);
        }
    }
}

}  // namespace

STargetList STargetList::Around(const CGameCreature& viewer, float x, int radius, bool withViewer, int max) {
    STargetList list;
    if (!viewer.GetMap()) return list;
    // Shared by all calls, so it must be emptied before each search, and two threads must not
    // search at once.
    static std::vector<CGameCreature*> found;  // keeps its memory
    found.clear();
    viewer.GetMap()->GetAroundCre(x, found, max, 0, static_cast<float>(radius), withViewer ? nullptr : &viewer);
    for (const CGameCreature* creature : found) list.Add(*creature);
    return list;
}

// Once the list holds kMax creatures, further ones are dropped silently. It stores ids instead of
// pointers, so a creature that vanishes later is noticed when it is looked up again.
void STargetList::Add(const CGameCreature& creature) {
    if (count < kMax) ids[count++] = creature.GetObjId();
}

// A benefit that is neither hostile nor friendly accepts everybody, dead or alive. Creatures that
// aren't npcs count as side 0.
bool CReleaseAction::CheckTargetCreBenefit(const CGameCreature& caster, const CGameCreature& candidate,
                                           ETargetBenefit benefit) {
    if (benefit != kBenefitHostile && benefit != kBenefitFriendly) return true;
    const CGameNpc* self = AsNpc(caster);
    const CGameNpc* other = AsNpc(candidate);
    const bool sameSide = (self ? self->side : 0) == (other ? other->side : 0);
    // Charm swaps friend and foe for the caster: if it is charmed, sameSide true gives isFriend
    // false. Only the caster's charm matters, not the candidate's.
    const bool isFriend = sameSide != (self && self->charmCount > 0);
    if (benefit == kBenefitFriendly) return isFriend && candidate.HasState(kStateBeHelped);
    // A charmed caster is no friend of itself by the line above, so it has to be excluded
    // explicitly here.
    return !isFriend && &candidate != &caster && !candidate.IsDead() && candidate.HasState(kStateBeHit);
}

bool CReleaseAction::CheckTarget(CGameCreature& caster, const SGameTarget& target, const SReleaseParam& param,
                                 int range, std::string* message, int tolerance) {
    if (message) message->clear();
    // The sum is made in 64 bits, because a very large range plus the tolerance could overflow an
    // int.
    if (const char* refusal = FindRefusal(caster, target, param, static_cast<float>(int64_t{range} + tolerance))) {
        if (message) *message = LanStringFind(refusal);
        return false;
    }
    // This depends on the order of the enum: types up to kTargetPosition skip the target
    // conditions below.
    if (param.targetType <= kTargetPosition) return true;

    SExprContent content(&caster);
    content.target = target.GetCreature();
    int failed = 0;
    if (GameExpr()->GetExprListBool(param.targetConditions, content, &failed)) return true;
    // GetExprListBool reports through failed which condition to describe. The message was cleared
    // at the start, so it holds just this text.
    if (message) *message += param.GetTargetConditionDesc(failed);
    return false;
}

// Without an npc as caster, a creator or a child, the result names no creature. Of several
// children the first in the container's order is taken.
SGameTarget CReleaseAction::GetRelative(const CGameCreature& caster, ETargetType type) {
    SGameTarget target = SGameTarget::Of(nullptr, type);
    const CGameNpc* npc = AsNpc(caster);
    if (npc && type == kTargetCreator) target.creatureId = npc->creatorId;
    if (npc && type == kTargetChild && !npc->children.empty()) target.creatureId = *npc->children.begin();
    return target;
}

// Fills m_targets in one of three ways: missiles have their own search, a positive limit or a
// position target searches an area, and the rest strike just the aimed creature.
void CReleaseAction::SearchMultiTargets() {
    m_targets.count = 0;
    m_singleTarget = false;
    // FindTarget compares creatures with this map, so it must be set before any filtering.
    m_field = m_caster->GetMap();
    const SExprContent content = MakeContent(m_caster);
    const int limit = GetValue_MaxCount(*m_param, &m_bonus, content);
    if (m_kind == kReleaseMissile) return SearchForMissile(limit);

    const bool aimedSkill = m_kind == kReleaseSkill && m_target.IsCreature();
    if (limit > 0 || m_param->targetType == kTargetPosition) {
        // In a server war the aimed creature is checked again at launch, with some tolerance in
        // range. If it fails, the list stays empty and nobody is struck, not even others in the
        // area.
        if (aimedSkill && !m_phases.loading && m_caster->IsInServerWar()) {
            const int range = GetValue_MaxRange(*m_param, &m_bonus, content);
            if (!CheckTarget(*m_caster, m_target, *m_param, range, nullptr, kLaunchTolerance)) return;
        }
        SearchAround();
        return KeepFittingTargets(limit, m_param->onlyAhead);
    }

    m_singleTarget = true;
    CGameCreature* creature = m_target.GetCreature();
    // During a loading phase the creature may have died or changed, so it has to pass Accepts
    // again. Without that phase it is taken as it is.
    const bool mayHaveChanged = aimedSkill && m_phases.loading;
    if (creature && (!mayHaveChanged || Accepts(*creature))) m_targets.Add(*creature);
}

void CReleaseAction::SearchForMissile(int limit) {
    // For this type the row's missile count, plus the bonus, replaces the limit from the formula.
    if (m_param->missile.type == kMissileToPoint) limit = WrapAdd(m_param->missile.count, m_bonus.targetCount);
    if (limit > 1 || !m_target.IsCreature()) {
        SearchAround();
    } else if (const CGameCreature* creature = m_target.GetCreature()) {
        m_targets.Add(*creature);
    }
    // The single creature added above goes through the same filter as those found by a search, so
    // it can still be dropped.
    KeepFittingTargets(limit, false);
}

void CReleaseAction::SearchAround() {
    float centre = m_caster->position.x;
    if (m_target.kind == kTargetPosition) centre = m_target.positions[0];
    // A creature overrides the position, and the position overrides the caster's own place. Of
    // several positions only the first is the centre.
    if (const CGameCreature* creature = m_target.GetCreature()) centre = creature->position.x;
    const int radius = GetValue_TargetRadius(*m_param, &m_bonus, MakeContent(m_caster));
    // The caster is left out of a hostile search but may be found by any other.
    m_targets = STargetList::Around(*m_caster, centre, radius, m_param->benefit != kBenefitHostile);
}

bool CReleaseAction::Accepts(CGameCreature& candidate) {
    // The conditions are evaluated with the candidate as the subject, not the caster.
    return CheckTargetCreBenefit(*m_caster, candidate, m_param->benefit) &&
           GameExpr()->GetExprListBool(m_param->targetConditions, MakeContent(&candidate));
}

void CReleaseAction::KeepFittingTargets(int limit, bool onlyAhead) {
    STargetList kept;
    std::array<float, STargetList::kMax> ranks{};
    for (const uint32_t id : m_targets) {
        CGameCreature* candidate = FindTarget(id);
        if (!candidate || (onlyAhead && IsBehind(*m_caster, *candidate)) || !Accepts(*candidate)) continue;
        // The rank goes in before Add raises the count, so both land at the same index.
        ranks[kept.count] = GetRank(*m_caster, *candidate, m_param->targetSubType);
        kept.Add(*candidate);
    }
    SortTargetBySubType(kept, ranks);
    // Trimming comes after sorting, so the lowest ranks survive. A limit of 0 still keeps one
    // creature; a limit of 3 with two fitting keeps two.
    kept.count = std::min(kept.count, std::max(limit, 1));
    m_targets = kept;
}

// Creatures that have left the map since the search are out of reach. They must not take anything from this fight into
// the next one.
CGameCreature* CReleaseAction::FindTarget(uint32_t id) const {
    CGameCreature* creature = World()->FindCreature(id);
    return creature && creature->GetMap() == m_field ? creature : nullptr;
}
