/*
 * Keeps a creature's hate list up to date from battle messages and finds its nearest foe.
 * OnMessage lets the base class check a message first, then passes it to the handler for its id,
 * which reads the arguments by position. ScanTar works apart from the hate list: it goes by
 * distance alone and stores its choice as the current target.
 */
#include "common/battle/ai/common_npc.h"

#include "common/battle/ai/aim.h"
#include "common/battle/release/release_action.h"
#include "common/data/npc_table.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "qo_lib/log.h"

namespace {

enum EHateKind { kHateForDamage = 0, kHateForHealing = 1, kHateForAttack = 2 };

constexpr int kMostSeen = 20;
constexpr float kSight = 9999;

}  // namespace

bool CAICommonNpc::OnCreate() {
    return CAIObject::OnCreate() && ResFindNpc(static_cast<int>(m_npc.GetNpcId()));
}

bool CAICommonNpc::OnMessage(const SMsg& message) {
    // The argument count guards the handlers, which read fixed positions: a kBeDamaged with two
    // arguments is logged and refused. An id that isn't in the table passes with true and has no
    // effect here.
    static constexpr struct {
        int id;
        int argumentCount;
        const char* name;
        void (CAICommonNpc::*handle)(const SMsg&);
    } kMessages[] = {
        {SMsg::kKill, 2, "msg_kill", &CAICommonNpc::OnKill},
        {SMsg::kBeAttacked, 2, "msg_beattacked", &CAICommonNpc::OnBeAttacked},
        {SMsg::kBeDamaged, 3, "msg_bedamaged", &CAICommonNpc::OnBeDamaged},
        {SMsg::kBeHealed, 3, "msg_cre_behealed", &CAICommonNpc::OnBeHealed},
    };

    if (!CAIObject::OnMessage(message)) return false;
    for (const auto& known : kMessages) {
        if (known.id != message.id) continue;
        if (known.argumentCount != message.argumentCount) {
            qo_lib::qoLog().Error("[AI Error]Msg %s Format Error", known.name);
            return false;
        }
        (this->*known.handle)(message);
    }
    return true;
}

void CAICommonNpc::OnKill(const SMsg& message) {
    if (message.GetCreature(1) == &m_npc) m_npc.RemoveFromHateList(message.GetCreature(0));
}

void CAICommonNpc::OnBeAttacked(const SMsg& message) {
    // The amount is 0: being attacked puts the other creature on the list without adding hate for
    // damage.
    if (IsAtEase()) m_npc.AddToHateList(message.GetCreature(0), 0, kHateForAttack);
}

void CAICommonNpc::OnBeDamaged(const SMsg& message) {
    m_npc.AddToHateList(message.GetCreature(0), message.GetAmount(), kHateForDamage);
    if (message.GetAmount() != 0) m_npc.OnMessage("OnHpLower");
}

void CAICommonNpc::OnBeHealed(const SMsg& message) {
    const CGameCreature* healed = message.GetCreature(1);
    // The null check matters: without it, a missing creature would equal a missing current target.
    if (!healed || healed != m_npc.GetCurrTar()) return;
    m_npc.AddToHateList(message.GetCreature(0), message.GetAmount(), kHateForHealing);
}

CGameCreature* CAICommonNpc::ScanTar() {
    if (!m_npc.GetMap()) return nullptr;
    // All creatures share this list, so it must be cleared before each scan and can't be used by
    // two scans at once.
    static std::vector<CGameCreature*> seen;  // keeps its memory
    seen.clear();
    m_npc.GetMap()->GetAroundCre(m_npc.position.x, seen, kMostSeen, 0, kSight, &m_npc);

    CGameCreature* nearest = nullptr;
    float shortest = kSight;
    for (CGameCreature* other : seen) {
        const float distance = Distance(m_npc, *other);
        // The cheap distance test comes first. Equal distances pass it, so with foes at 300, 120
        // and 120 the last one wins.
        if (distance > shortest || !CReleaseAction::CheckTargetCreBenefit(m_npc, *other, kBenefitHostile)) continue;
        nearest = other;
        shortest = distance;
    }
    // With no foe in sight this stores null, which also drops the former target.
    m_npc.SetCurrTar(nearest);
    return nearest;
}
