/*
 * Chooses what an npc does in its turn of a lane fight and keeps its cool-downs in rounds. Do_Ai
 * tries a requested big skill, a running cast, a walking order, an automatic big skill and then an
 * ordinary skill or a step towards the nearest opponent, and stops at the first that applies. The
 * constructor ties the npc to its fighter, and NpcLeave undoes this.
 */
#include "common/battle/round/round_fighter.h"

#include <algorithm>

#include "common/battle/ai/aim.h"
#include "common/battle/operator/skill_operator.h"
#include "common/battle/round/round_fight.h"
#include "common/battle/skill/skill_container.h"
#include "common/battle/skill/skill_system.h"
#include "common/expr/game_expression.h"
#include "common/model/creature/npc.h"
#include "qo_lib/packet.h"

namespace {

constexpr float kSight = 9999;

// Rounds down: 250 ms in round 10 end in round 12. Negative times become 0 before the division,
// which is unsigned and would make them huge.
uint32_t RoundAfter(const RoundFightInfo& room, int32_t milliseconds) {
    return room.GetRound() + std::max(milliseconds, 0) / RoundFightInfo::kRoundTime;
}

}  // namespace

RoundFightNpc::RoundFightNpc(RoundFightInfo& room, uint32_t id, CGameNpc& npc, uint8_t ownSide)
    : npcId(npc.GetNpcId()),
      objId(npc.GetObjId()),
      fightId(id),
      star(npc.data.starLevel),
      advance(npc.data.colorLevel),
      side(ownSide),
      m_room(room),
      m_npc(&npc) {
    // An earlier fighter of this npc has to let go first, before the pointer is replaced.
    npc.ClearRoundAI();
    npc.m_roundAI = this;
    npc.usesCooldown = false;
    npc.marks.mayUseBigSkill = true;
}

void RoundFightNpc::NpcLeave() {
    // May be called repeatedly: the destructor calls it again after the room has released its
    // npcs.
    if (!m_npc) return;
    m_npc->usesCooldown = true;
    m_npc->m_roundAI = nullptr;
    m_npc = nullptr;
}

void RoundFightNpc::Serialize(qo_lib::QoPacket& packet) {
    packet << npcId << objId << fightId << star << advance << side;
}

RoundFightNpc& RoundFightNpc::AddNpc(CGameNpc& summoned) {
    return m_room.AddNpc(summoned, side);
}

CGameNpc* RoundFightNpc::GetTarget() const {
    if (!m_npc) return nullptr;
    const bool charmed = m_npc->charmCount > 0;
    CGameNpc* nearest = nullptr;
    float shortest = kSight;
    for (const auto& other : m_room.GetFighters()) {
        CGameNpc* npc = other->m_npc;
        // A charmed npc looks for targets on its own side, and must then skip itself.
        if ((other->side == side) != charmed || !npc || npc == m_npc || npc->IsDead()) continue;
        const float distance = Distance(*m_npc, *npc);
        // At equal distance the fighter added later wins, because only a greater distance is
        // skipped.
        if (distance > shortest) continue;
        nearest = npc;
        shortest = distance;
    }
    return nearest;
}

bool RoundFightNpc::CanAct() const {
    return m_npc && !m_npc->IsDead() && !m_npc->IsDestroyed() && m_npc->HasState(kStateRelease);
}

void RoundFightNpc::Do_Ai() {
    // The order counts, since these calls also act. A requested skill comes before the casting
    // check, so it can be used during another cast, and a walking order keeps the npc from
    // attacking.
    if (!CanAct() || CastRequestedSkill() || IsCasting(*m_npc) || WalkAsOrdered()) return;

    SGameTarget target;
    if (CSkillInstance* big = autoBigSkill ? CheckBigSkill(target) : nullptr) return UseSkill(*big, target);
    const CGameNpc* opponent = GetTarget();
    if (!opponent) return;

    CSkillInstance* skill = CheckSkill(target);
    if (!skill) return Do_Move(*opponent);
    // A skill without a target says nothing about distance, so it is held back until the nearest
    // opponent is within its range.
    if (target.kind == kTargetNone &&
        static_cast<float>(m_npc->Skills().UseSkill_MaxRange(skill)) < Distance(*m_npc, *opponent)) {
        return Do_Move(*opponent);
    }
    m_npc->SetDirection(opponent->position.x);
    FacePosition(*m_npc, target);
    UseSkill(*skill, target);
}

// The request stays set until a use succeeds, so it is tried again in later turns. It bypasses
// CanUse and the cool-downs set by this class's UseSkill.
bool RoundFightNpc::CastRequestedSkill() {
    for (int color = 0; bigSkillRequested && color < kColorCount; ++color) {
        CSkillInstance* skill = m_npc->Skills().GetColorSkill(color);
        SGameTarget target;
        if (!skill || !skill->GetSkillClass()->isBig || !ReturnTarget(m_npc, skill, target)) continue;
        if (!SkillSystem_Shared()->GetOperator()->UseSkill(m_npc, skill, target, true)) continue;
        bigSkillRequested = false;
        return true;
    }
    return false;
}

bool RoundFightNpc::WalkAsOrdered() {
    // On arrival the order is cleared and the result is false, so the npc can fight in the same
    // turn.
    if (moveTargetX == m_npc->GetPosX()) moveTargetX = kNoMoveTarget;
    if (moveTargetX == kNoMoveTarget) return false;
    MoveTo(*m_npc, static_cast<float>(moveTargetX));
    return true;
}

CSkillInstance* RoundFightNpc::CheckSkill(SGameTarget& target) const {
    if (CSkillInstance* skill = FindColorSkill(target, false)) return skill;
    CSkillInstance* attack = m_npc->Skills().GetDefaultSkill();
    return CanUse(attack, target) ? attack : nullptr;
}

CSkillInstance* RoundFightNpc::FindColorSkill(SGameTarget& target, bool big) const {
    const CSkillContainer& skills = m_npc->Skills();
    for (int color = 0; color < kColorCount; ++color) {
        CSkillInstance* skill = skills.GetColorSkill(color);
        if (skill && skill->GetSkillClass()->isBig == big && CanUse(skill, target)) return skill;
    }
    return nullptr;
}

bool RoundFightNpc::CanUse(CSkillInstance* skill, SGameTarget& target) const {
    // ReturnTarget must run first, because it fills the target that the second check reads.
    return ReturnTarget(m_npc, skill, target) &&
           m_npc->Skills().CheckUseSkillRoundFight(skill, target, m_room.GetRound());
}

void RoundFightNpc::UseSkill(CSkillInstance& skill, const SGameTarget& target) {
    CSkillContainer& skills = m_npc->Skills();
    const SReleaseParam& param = skill.GetSkillClass()->param;
    skills.roundPublicCdEnd = RoundAfter(m_room, GameExpr()->GetExprInteger(param.publicCdTime, SExprContent(m_npc)));

    int32_t coolDown = skills.UseSkill_CDTime(&skill);
    if (m_room.usesPvpCdRate) coolDown = param.ScaleForPvp(coolDown);
    // With a cool-down of 1500 ms after scaling, a skill used in round 20 is ready in round 35.
    skill.coolDownEnd = RoundAfter(m_room, coolDown);
    SkillSystem_Shared()->GetOperator()->UseSkill(m_npc, &skill, target, false);
}

void RoundFightNpc::Do_Move(const CGameNpc& opponent) {
    const CSkillContainer& skills = m_npc->Skills();
    CSkillInstance* attack = skills.GetDefaultSkill();
    if (!attack || !m_npc->HasState(kStateMove)) return;

    const int32_t beyondRange = Truncate(Distance(*m_npc, opponent)) - skills.UseSkill_MaxRange(attack);
    if (beyondRange > 0) {
        m_npc->SetDirection(opponent.position.x);
        // The extra 1 makes up for the truncated distance: at 250.7 with a range of 200 the npc
        // walks 51 and ends 199.7 away, within range.
        MoveTo(*m_npc, GetForwardPos(*m_npc, static_cast<float>(beyondRange) + 1));
    } else if (std::max(attack->coolDownEnd, skills.roundPublicCdEnd) <= static_cast<uint32_t>(m_room.GetRound())) {
        // Within range the attack goes off without a target, once its own cool-down and the public
        // one have both ended.
        UseSkill(*attack, {});
    }
}
