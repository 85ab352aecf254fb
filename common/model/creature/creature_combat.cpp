// A creature in a fight: its abilities, its foes, its hit points and its bonuses.

#include <algorithm>
#include <cmath>
#include <utility>

#include "common/battle/ai/ai_manager.h"
#include "common/battle/round/round_fight.h"
#include "common/battle/round/round_fighter.h"
#include "common/model/creature/action.h"
#include "common/model/creature/creature.h"
#include "common/model/creature/creature_events.h"
#include "common/model/map/map.h"
#include "common/script/call_script.h"
#include "common/world/game_host.h"

namespace {

// Kinds from 0 to this one add hate. Others can still put a foe on the list, with no hate.
constexpr int kLastHatefulKind = 2;

// One row links a code to one attribute. A code with two rows changes both: 16 with a value of 30
// adds 30 to the physical and to the magic attack.
struct AttrChange {
    uint8_t code;
    EAttr attr;
    void (SAttrValue::*add)(int32_t);
};

// Flat changes go to the additions, percent changes to the rate: with a base of 200, 10 percent
// moves the rate from 100 to 110 and adds 20.
constexpr auto kFlat = &SAttrValue::AddATemp;
constexpr auto kPercent = &SAttrValue::AddRate;

// clang-format off
constexpr AttrChange kAttrChanges[] = {
    {1, kAttrMaxHp, kFlat},
    {2, kAttrPhyA, kFlat},
    {3, kAttrPhyD, kFlat},
    {4, kAttrMagicA, kFlat},
    {5, kAttrMagicD, kFlat},
    {6, kAttrDodge, kFlat},
    {7, kAttrHit, kFlat},
    {8, kAttrPhyChit, kFlat},
    {9, kAttrMagicChit, kFlat},
    {10, kAttrChitRate, kFlat},
    {11, kAttrMaxHp, kPercent},
    {12, kAttrPhyA, kPercent},
    {13, kAttrPhyD, kPercent},
    {14, kAttrMagicA, kPercent},
    {15, kAttrMagicD, kPercent},
    {16, kAttrPhyA, kFlat},    {16, kAttrMagicA, kFlat},
    {17, kAttrPhyD, kFlat},    {17, kAttrMagicD, kFlat},
    {18, kAttrPhyA, kPercent}, {18, kAttrMagicA, kPercent},
    {19, kAttrPhyD, kPercent}, {19, kAttrMagicD, kPercent},
    {20, kAttrPhyChit, kFlat}, {20, kAttrMagicChit, kFlat},
};
// clang-format on

template <class Hates>
auto FindHate(Hates& hates, uint32_t id) {
    return std::find_if(hates.begin(), hates.end(), [id](const SHate& entry) { return entry.id == id; });
}

// Keeps the order of foes that are hated equally. std::stable_sort would allocate.
void SortHates(std::vector<SHate>& hates) {
    const auto decline_sort = [](const SHate& a, const SHate& b) { return a.hate > b.hate; };
    for (auto entry = hates.begin(); entry != hates.end(); ++entry) {
        // Moves the entry behind the last one that is hated at least as much: 5, 3, 5 becomes 5,
        // 5, 3, with the later 5 second.
        std::rotate(std::upper_bound(hates.begin(), entry, *entry, decline_sort), entry, entry + 1);
    }
}

}  // namespace

// The counter doesn't rise above 1 but may fall below 0. Two removals take it from 1 to -1, the
// first addition brings it to 0 and the second back to 1. Only the steps that really switch the
// ability reach OnStateChanged.
void CGameCreature::State_Set(ECreState state, bool add, bool notify) {
    if (!IsState(state)) return;
    int32_t& counter = m_states[state];
    if (add && counter > 0) return;
    counter += add ? 1 : -1;
    if (counter == (add ? 1 : 0)) OnStateChanged(state, add, notify);
}

// Forgets all open removals without an event. Additions that arrive for them later find the
// counter at 1 and change nothing.
void CGameCreature::State_Clear(ECreState state) {
    if (IsState(state)) m_states[state] = 1;
}

void CGameCreature::State_UnlockEvent() {
    m_stateEventsLocked = false;
    // However many changes came during the lock, one event goes out. The flag is reset before it,
    // so that a handler can lock and collect changes again.
    if (std::exchange(m_stateEventPending, false)) Broadcast(EV_CreSpecialStateChanged, this);
}

// Bit n stands for ability n, so losing only kStateMove gives 254. The depth of the removals is
// lost.
int16_t CGameCreature::State_ToShort() const {
    int16_t mask = 0;
    for (int state = 0; state < kStateCount; ++state) mask |= (m_states[state] > 0) << state;
    return mask;
}

void CGameCreature::State_FromShort(int16_t mask) {
    // The cast keeps the sign bit from spreading in the shift. Counters restart at 0 or 1, so a
    // single addition then restores an ability.
    for (int state = 0; state < kStateCount; ++state) m_states[state] = static_cast<uint16_t>(mask) >> state & 1;
    if (!HasState(kStateMove)) StopWalking();
}

void CGameCreature::OnStateChanged(ECreState state, bool on, bool notify) {
    if (notify && m_stateEventsLocked) {
        m_stateEventPending = true;
    } else if (notify) {
        Broadcast(EV_CreSpecialStateChanged, this);
    }
    // Happens with or without notify, because a creature that can't move must not finish its walk.
    if (state == kStateMove && !on) StopWalking();
}

void CGameCreature::StopWalking() {
    if (m_action->GetCurActionType() == ACT_MoveTo) m_action->Set(ACT_Clear);
}

void CGameCreature::ClearAI() {
    if (m_ai) AIMgr()->DeleteAI(m_ai);
    // The foes and the target go even when there was no AI.
    ClearHateList();
}

void CGameCreature::ClearRoundAI() {
    if (m_roundAI) m_roundAI->NpcLeave();
}

// A new foe is listed even with no hate, while a known one needs a hate other than 0 to get any
// further. Each accepted call chooses the target anew and so replaces one from SetCurrTar.
void CGameCreature::AddToHateList(CGameCreature* creature, int32_t hate, int kind) {
    if (!creature) return;
    const int32_t amount = kind >= 0 && kind <= kLastHatefulKind ? hate : 0;
    const auto entry = FindHate(m_hates, creature->GetObjId());
    if (entry == m_hates.end()) {
        m_hates.push_back({creature->GetObjId(), amount});
    } else if (hate != 0) {
        entry->hate = WrapAdd(entry->hate, amount);
    } else {
        return;
    }
    SortHates(m_hates);
    ChooseTarget();
}

void CGameCreature::RemoveFromHateList(CGameCreature* creature) {
    if (!creature) return;
    const auto entry = FindHate(m_hates, creature->GetObjId());
    if (entry != m_hates.end()) m_hates.erase(entry);
    if (m_targetId == creature->GetObjId()) ChooseTarget();
}

// The result points into the list and is valid only until the list changes.
const SHate* CGameCreature::FindInHateList(const CGameCreature* creature) const {
    const auto entry = creature ? FindHate(m_hates, creature->GetObjId()) : m_hates.end();
    return entry == m_hates.end() ? nullptr : &*entry;
}

void CGameCreature::ClearHateList() {
    m_hates.clear();
    m_targetId = 0;
}

// Not a plain getter: it drops dead or vanished foes from the front until it finds a living one.
// Those further back stay for now. Outside a map it drops nothing.
CGameCreature* CGameCreature::GetMaxHateTar() {
    while (m_map && !m_hates.empty()) {
        CGameCreature* foe = m_map->FindCreById(m_hates.front().id);
        if (foe && !foe->IsDead()) return foe;
        m_hates.erase(m_hates.begin());
    }
    return nullptr;
}

void CGameCreature::ChooseTarget() {
    const CGameCreature* foe = GetMaxHateTar();
    m_targetId = foe ? foe->GetObjId() : 0;
}

// The target needn't be a listed foe. Null is ignored and doesn't clear the target.
void CGameCreature::SetCurrTar(CGameCreature* creature) {
    if (m_map && creature) m_targetId = creature->GetObjId();
}

// The target is kept as an id and looked up each time, so no pointer can outlive the creature. A
// dead target is forgotten, but no other is chosen here.
CGameCreature* CGameCreature::GetCurrTar() {
    CGameCreature* target = m_map && m_targetId ? m_map->FindCreById(m_targetId) : nullptr;
    if (!target || !target->IsDead()) return target;
    m_targetId = 0;
    return nullptr;
}

void CGameCreature::ReceiveDamage(int32_t& damage, CGameCreature* attacker, uint8_t reason) {
    // Returns before the damage is touched, so in a replay the caller gets its own number back.
    if (m_roundAI && m_roundAI->GetRoom().GetMode() == RoundFightInfo::kReplay) return;
    if (!HasState(kStateTakeDamage)) damage = -1;
    if (damage <= 0) return;

    if (traits.damageShield > 0) {
        // With a shield of 30, 100 damage empties it and 70 goes on to the hit points. A hit that
        // is fully absorbed continues with 0 and still reaches OnRecvDamage.
        const int32_t absorbed = std::min(damage, traits.damageShield);
        traits.damageShield -= absorbed;
        damage -= absorbed;
        if (damage > 0) OnShieldBroken();
    }
    data.hp = WrapSub(data.hp, damage);
    GainFuryFromDamage(damage);

    // Must come before the test for death, which it prevents by leaving one hit point.
    if (traits.keepAlive) data.hp = std::max(data.hp, 1);
    if (data.hp <= 0) {
        data.hp = 0;
        Die(attacker, reason);
    }
    // Comes after Die, so handlers already see a creature killed by this hit as dead.
    OnRecvDamage(attacker, damage);
}

void CGameCreature::GainFuryFromDamage(int32_t damage) {
    if (traits.furyPerDamage == 0) return;
    // 250 damage at 150 ten-thousandths is 3.75: 3 go to AddFury and 0.75 waits for the next hit.
    // The product is taken in 64 bits because it can exceed 32.
    traits.furyRemainder += static_cast<float>(int64_t{damage} * traits.furyPerDamage) / 10000.0f;
    if (traits.furyRemainder <= 1) return;
    float whole = 0;
    traits.furyRemainder = std::modf(traits.furyRemainder, &whole);
    AddFury(Truncate(whole));
}

void CGameCreature::AddDmgPreReceive(int32_t amount) {
    // A negative amount takes shield away, but not below 0: 50 and -80 leave 0.
    traits.damageShield = std::max(Saturate(int64_t{traits.damageShield} + amount), 0);
}

void CGameCreature::ReceiveHp(int32_t amount, CGameCreature* healer) {
    if (amount < 1) return;
    data.hp = std::min(Saturate(int64_t{data.hp} + amount), data.Value(kAttrMaxHp));
    OnRecvHp(healer, amount);
}

void CGameCreature::Die(CGameCreature* killer, uint8_t reason) {
    if (m_dead) return;
    // Ending the action can run handlers that kill the creature, so m_dead is tested again
    // afterwards. Otherwise the death would be announced twice.
    m_action->Set(ACT_Clear);
    if (std::exchange(m_dead, true)) return;  // a handler of the action's end was faster
    m_deathTime = GetLocalMSecond();
    if (killer) killer->OnKill(this);
    OnDead(killer, reason);
}

void CGameCreature::Revive(CGameCreature* reviver, float rate) {
    if (!std::exchange(m_dead, false)) return;
    m_deathTime = 0;
    // Handlers of this event run before the hit points are restored, the script's OnRevive after.
    OnRevive(reviver, rate);
    data.SetNowHpRate(rate);
    data.hp = std::min(data.hp, data.Value(kAttrMaxHp));
    CallScript("OnRevive Error: %s", "OnRevive", "i", GetObjId());
}

int CGameCreature::GetHpPercent() const {
    const int32_t maxHp = data.Value(kAttrMaxHp);
    // The test avoids a division by zero. 50 of 200 hit points give 25.
    return maxHp == 0 ? 0 : Truncate(static_cast<double>(data.hp) / maxHp * 100);
}

// Only notes the value. Values for the same code add up, and the attributes stay as they are until
// the overload without parameters runs.
void CGameCreature::AddFightTemp(uint8_t code, int32_t value) {
    SFightBonus& bonus = m_fightBonuses[code];
    bonus.noted = WrapAdd(bonus.noted, value);
}

void CGameCreature::AddFightTemp() {
    for (auto& [code, bonus] : m_fightBonuses) {
        DealNpcAttrChange(code, bonus.noted);
        // Another call would give the noted sums again, so applied keeps the total: 10 given twice
        // is 20, and DelFightTemp takes back 20.
        bonus.applied = WrapAdd(bonus.applied, bonus.noted);
    }
    // Comes last so that the hit points fill up to the raised maximum.
    data.Recover();
}

void CGameCreature::DelFightTemp() {
    for (const auto& [code, bonus] : m_fightBonuses) DealNpcAttrChange(code, WrapSub(0, bonus.applied));
    m_fightBonuses.clear();
}

void CGameCreature::DealNpcAttrChange(uint8_t code, int32_t value) {
    // The loop doesn't stop at a match, because a code may have two rows. An unknown code changes
    // nothing.
    for (const AttrChange& change : kAttrChanges) {
        if (change.code == code) (data[change.attr].*change.add)(value);
    }
}
