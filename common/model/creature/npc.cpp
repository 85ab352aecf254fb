/*
 * Runs the life of a hero or monster: Init binds it to its table row and gives it its first
 * attributes and skills, Tick lets it age and removes it, and OnDestroy takes it apart. Creator
 * and children know each other only by object id and are looked up with FindNpc at each use,
 * because any handler may have destroyed one of them. Both full reading paths keep one order: take
 * back the old talent, read the new one, check the skills, read the skills, then add the talent
 * again.
 */
#include "common/model/creature/npc.h"

#include <algorithm>
#include <utility>

#include "common/battle/battle_events.h"
#include "common/battle/skill/effect.h"
#include "common/battle/skill/skill_container.h"
#include "common/data/npc_table.h"
#include "common/model/creature/bonuses.h"
#include "common/model/creature/creature_events.h"
#include "common/model/item/equipment.h"
#include "common/world/game_host.h"
#include "common/world/world.h"
#include "qo_lib/packet.h"
#include "qo_lib/time.h"

using qo_lib::QoPacket;
using qo_lib::QoTime;

QO_DEFINE_CLASS(CGameNpc, CGameCreature, 1005)

namespace {

// Both times are milliseconds since death and must be exceeded: children die from 1001 on, the
// corpse goes from 3001 on.
constexpr uint32_t kChildrenOutlive = 1000;
constexpr uint32_t kCorpseTime = 3000;
constexpr uint8_t kDiedWithCreator = 2;
constexpr int kShieldSpecial = 99;

// The values are stored in saved records, so a new version goes at the end and existing ones keep
// their numbers.
enum EStorageVersion : uint8_t { kFirstVersion = 1, kWithStayState, kWithTalent };

// A flag outside 0 to 31 gives no bit: asking for it answers false and setting it changes nothing.
// Flag 5 gives 32.
uint32_t FlagBit(ENpcFlag flag) {
    return flag >= 0 && flag < 32 ? 1u << flag : 0;
}

}  // namespace

CGameNpc* FindNpc(uint32_t objId) {
    return World() ? ObjectCast<CGameNpc>(World()->FindCreature(objId)) : nullptr;
}

// The containers get a pointer to a creature that is still being built and has no table row until
// Init. Constructor and destructor are defined here because the header only declares the owned
// classes, and unique_ptr needs them complete.
CGameNpc::CGameNpc()
    : m_skills(std::make_unique<CSkillContainer>(this)),
      m_effects(std::make_unique<CEffectContainer>(this)),
      m_equipment(std::make_unique<CEquipContainer>(this)),
      m_bonuses(std::make_unique<CBonuses>(*this)) {
}

// Code that continued after a handler had destroyed it may have given it a new AI.
CGameNpc::~CGameNpc() {
    ClearAI();
    ClearRoundAI();
}

bool CGameNpc::OnCreate(uint32_t npcId, uint32_t param2) {
    return CGameCreature::OnCreate(npcId, param2) && Init(npcId, param2);
}

bool CGameNpc::Init(uint32_t npcId, uint32_t /*unused*/) {
    if (npcId == 0) return false;
    m_info = ResFindNpc(static_cast<int>(npcId));
    if (!m_info) {
        qo_lib::qoLog().Error("Cannot Find Npc %d, m_pNpc=NULL", static_cast<int>(npcId));
        return false;
    }
    // From here on the order matters: CheckSkills needs the row and derives the colour from
    // colorLevel.
    m_skills->SetDefaultSkill(m_info->defaultAttackId);
    data.colorLevel = static_cast<uint8_t>(std::max(m_info->defaultColorLevel, 1));
    data.starLevel = std::max<uint8_t>(m_info->defaultStartLevel, 1);
    data[kAttrMoveSpeed].SetBase(m_info->moveSpeed);
    CheckSkills();
    obtainedTime = QoTime::Second();
    createdAt = GetLocalMSecond();
    return true;
}

void CGameNpc::OnDestroy() {
    m_skills->Destroy();
    m_effects->Destroy();
    m_equipment->Destroy();
    CGameCreature::OnDestroy();
    ChildrenDie();
    RemoveFromCreator();
}

void CGameNpc::Tick(uint32_t elapsedMs) {
    CGameCreature::Tick(elapsedMs);
    m_skills->Tick(elapsedMs);
    m_effects->Tick(elapsedMs);

    const uint32_t now = GetLocalMSecond();
    // A lifetime of 5000 ends at 5001 elapsed milliseconds; 0 never ends.
    bool isOver = lifetime != 0 && QoTime::Elapsed(createdAt, now) > lifetime;
    if (IsDead()) {
        const uint32_t deadFor = QoTime::Elapsed(GetDeathTime(), now);
        if (deadFor > kChildrenOutlive && !(keepCorpse && IsInServerWar())) ChildrenDie();
        // Replaces the lifetime's answer: once dead, a hero or a kept corpse isn't removed here,
        // however old it is.
        isOver = !keepCorpse && !IsHero() && deadFor > kCorpseTime;
    }
    // Stays last, since the ticks above may already have destroyed the creature.
    if (isOver && !IsDestroyed()) World()->DestroyObject(this);
}

void CGameNpc::Serialize(QoPacket& packet, int32_t flags) {
    CGameCreature::Serialize(packet, flags);
    if (flags != kSerializeAll) return;

    const bool reading = packet.IsReading();
    if (reading) TakeBackTalent();
    packet << obtainedTime << dbId << side << charmCount << talent.type << talent.value;
    // After the talent was read, because CheckSkills chooses a talent type itself when it finds 0.
    if (reading) CheckSkills();
    m_skills->Serialize(packet);
    // After the skills were read, because a missing talent value is drawn from the level of the
    // talent skill.
    if (reading) RefAddTalentValue(false);
    if (!m_equipment->Serialize(packet)) packet.SetError();
}

void CGameNpc::SerializeAppearance(QoPacket& packet, int32_t flags) {
    CGameCreature::SerializeAppearance(packet, flags);
    // The name is present only with this flag, so reader and writer must pass the same flags.
    if (flags == kSerializeAll) packet << name;
    packet << side << charmCount << talent.type << talent.value;
}

bool CGameNpc::SerializeDatabase(QoPacket& packet) {
    uint8_t version = kWithTalent;
    // Writing stores the newest version; reading replaces it with the record's own, which decides
    // about the optional fields. Version 1 has neither stay state nor talent, version 2 has only
    // the stay state.
    packet << version;
    if (version < kFirstVersion || version > kWithTalent) return true;

    const bool reading = packet.IsReading();
    packet << data.level << data.exp << data.starLevel << data.colorLevel << obtainedTime << dbId;
    uint8_t stay = stayState;
    if (version >= kWithStayState) packet << stay;
    if (version >= kWithTalent) {
        if (reading) TakeBackTalent();
        packet << talent.type << talent.value;
    }
    if (reading) {
        stayState = kStayFree;  // the garrison and the mines mark their heroes again
        CheckSkills();
    }
    if (!m_equipment->SerializeDatabase(packet) || !m_skills->SkillSerializeDatabase(packet)) return false;
    if (reading && version >= kWithTalent) RefAddTalentValue(false);
    return !packet.IsError();
}

uint32_t CGameNpc::GetNpcId() const {
    return m_info ? m_info->id : 0;
}

uint32_t CGameNpc::GetDefaultAttackSkill() const {
    return m_info ? m_info->defaultAttackId : 0;
}

uint8_t CGameNpc::GetNpcJob() const {
    return m_info ? m_info->job : 0;
}

const SNpcEvent* CGameNpc::FindEventFunc(const char* eventName) const {
    if (!m_info || !eventName) return nullptr;
    const auto found = m_info->events.find(eventName);
    return found == m_info->events.end() ? nullptr : &found->second;
}

bool CGameNpc::GetNpcFlag(ENpcFlag flag) const {
    return m_flags & FlagBit(flag);
}

void CGameNpc::SetNpcFlag(ENpcFlag flag) {
    m_flags |= FlagBit(flag);
}

void CGameNpc::ResumeInitState(bool refill, double factor) {
    Revive(this, 1);
    ClearHateList();
    m_hpLowerMarks = {};
    m_firstAttacked = false;
    // The marks cleared above let the script hear again of hit point levels that were already
    // reported.
    m_effects->EndAllEffects();  // first, otherwise hit points from a buff would be filled and stay
    data.Recompute(factor);
    if (refill) data.Recover();
}

void CGameNpc::OnCharmChanged() {
    Broadcast(EVENT_NPC_CHARM_CHANGED, this);
}

void CGameNpc::OnBeforeLeaveMap() {
    m_effects->EndAllEffects();
}

void CGameNpc::OnShieldBroken() {
    m_effects->RemoveSpecialEffects(kShieldSpecial);
}

void CGameNpc::ChildrenDie() {
    if (children.empty()) return;
    // The set is moved out first, because a dying child may be destroyed and then erases itself
    // from its creator's set, which would break this loop. It also makes a repeated call from Tick
    // or OnDestroy do nothing.
    for (const uint32_t id : std::exchange(children, {})) {
        if (!FindNpc(id)) continue;
        DamageList damages(1);
        damages[0].creatureId = GetObjId();
        // The list lives only for this pass of the loop, so handlers must not keep its address.
        Broadcast(EVENT_RELEASE_DAMAGELIST, kReleaseNone, this, &damages);

        // Looked up again, as a handler of the broadcast may have destroyed the child; the same
        // holds after Die.
        CGameNpc* child = FindNpc(id);
        if (!child) continue;
        child->data.hp = 0;
        child->Die(nullptr, kDiedWithCreator);
        if ((child = FindNpc(id))) child->creatorId = 0;
    }
}

// Clears the link before using it, so a second call doesn't reach the creator again.
void CGameNpc::RemoveFromCreator() {
    if (CGameNpc* creator = FindNpc(std::exchange(creatorId, 0))) creator->children.erase(GetObjId());
}
