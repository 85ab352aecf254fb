/*
 * Handles a creature's life cycle, its place on a map, its network forms and its money, diamonds
 * and fury. EnterMap and LeaveMap keep m_map in step with the map and call handlers on the way. A
 * handler may move the creature again, so both look at m_map once more before they finish. Leaving
 * also ends the fight's bonuses and the lane AI. Gains are capped before they are stored, and
 * changes are announced through the On methods.
 */
#include "common/model/creature/creature.h"

#include <algorithm>
#include <utility>

#include "common/model/creature/action.h"
#include "common/model/creature/creature_events.h"
#include "common/model/map/map.h"
#include "common/world/game_host.h"
#include "qo_lib/lua_binder.h"
#include "qo_lib/packet.h"

using qo_lib::QoPacket;

QO_DEFINE_CLASS(CGameCreature, CGameObject, 1003)

namespace {

const qo_lib::QoLuaMethod<CGameCreature> kMethods[] = {
    {"GetObjId", &CGameCreature::GetObjId},
    {"IsDead", &CGameCreature::IsDead},
    {"GetPosX", &CGameCreature::GetPosX},
    {"GetHpPercent", &CGameCreature::GetHpPercent},
};

// Counts from 1 to highest and starts again at 1, so 0 is never given out: with highest 126, 125
// is followed by 126 and then 1.
uint8_t NextId(uint8_t& last, uint8_t highest) {
    return last = last < highest ? last + 1 : 1;
}

void SerializeLevel(QoPacket& packet, SCreData& data) {
    packet << data.level << data.exp << data.starLevel << data.colorLevel;
}

}  // namespace

void CGameCreature::StaticInitScript(qo_lib::QoLuaScript& script) {
    qo_lib::QoLuaClassBinder<CGameCreature>::Init(script, kMethods);
}

CGameCreature::CGameCreature() : m_action(std::make_unique<CObjectAction>(*this)), m_deathTime(GetLocalMSecond()) {
    data.owner = this;
    // Abilities are counters that are on above zero, so a new creature can do everything.
    m_states.fill(1);
}

CGameCreature::~CGameCreature() {
    // The map may still know the creature here, and would be left with a pointer to freed memory.
    if (m_map) m_map->Forget(*this);
}

void CGameCreature::OnDestroy() {
    // The action is ended first, but its object must stay, because LeaveMap still calls it.
    m_action->Destroy();
    LeaveMap();
    ClearAI();
    // LeaveMap does this too, but it returns early for a creature that is on no map.
    ClearRoundAI();
    OnLeaveWorld(leaveWorldCode);
    CGameObject::OnDestroy();
}

void CGameCreature::Tick(uint32_t elapsedMs) {
    m_action->Tick(elapsedMs);
}

void CGameCreature::Serialize(QoPacket& packet, int32_t flags) {
    if (flags & kSerializePlace) packet << position.x << direction.y;  // y, because the servers expect it like that
    if (flags & kSerializeLevel) SerializeLevel(packet, data);
    if (flags & kSerializeWealth) packet << data.diamonds << data.money;
    if (flags & kSerializeFury) packet << data.fury;
    // Compares the whole mask, not a bit: 0x0f writes all the parts above but no name.
    if (flags == kSerializeAll) packet << name;
}

// The wealth and fury bits have no effect here. Hit points and fury travel with the place.
void CGameCreature::SerializeAppearance(QoPacket& packet, int32_t flags) {
    if (flags & kSerializePlace) {
        SAttrValue& maxHp = data[kAttrMaxHp];
        packet << position.x << direction.x << data.hp << data.fury;
        packet << maxHp.base << maxHp.base << maxHp.additions << maxHp.rate << maxHp.computed;  // the base twice
    }
    if (flags & kSerializeLevel) SerializeLevel(packet, data);
}

void CGameCreature::EnterMap(CMap* map, float x, float y, float z, bool boss) {
    if (!map) return;
    // Entering the same map again only moves the creature, so the fight's bonuses stay.
    if (map != m_map) LeaveMap();
    m_action->Set(ACT_Clear);
    position = {x, y, z};
    m_map = map;
    OnEnterMap(map, boss);
    // A handler of OnEnterMap may have taken the creature elsewhere. This map must not be told of
    // its arrival then.
    if (m_map == map) map->OnCreatureEnter(this);
}

void CGameCreature::EnterMap(CMap* map, const qo_lib::QoVertex3& place) {
    EnterMap(map, place.x, place.y, place.z);
}

void CGameCreature::LeaveMap() {
    CMap* const map = m_map;
    // The flag stops a handler that calls LeaveMap, directly or through EnterMap, from starting a
    // second departure inside this one. m_map stays set meanwhile, so handlers can still ask for
    // the map.
    if (!map || std::exchange(m_leavingMap, true)) return;

    OnBeforeLeaveMap();
    m_action->Interrupt();  // otherwise it would continue in the next fight
    m_action->Set(ACT_Clear);
    map->OnCreatureLeave(this);
    DelFightTemp();
    OnLeaveMap(map);
    ClearRoundAI();
    traits.furyRemainder = 0;

    m_leavingMap = false;
    if (m_map->FindCreById(GetObjId()) != this) m_map = nullptr;  // unless a handler has put it on a map again
}

uint32_t CGameCreature::GetMapId() const {
    return m_map ? m_map->GetMapId() : 0;
}

bool CGameCreature::IsInServerWar() const {
    return m_map && m_map->IsServerWar();
}

bool CGameCreature::FollowsServer() const {
    return IsInServerWar() && !(GameHost() && GameHost()->DecidesServerFights());
}

bool CGameCreature::IsInLBSWar() const {
    return m_map && m_map->IsLBSWar();
}

bool CGameCreature::SetPosition(float x) {
    if (!m_map) return false;
    // The check comes before the assignment because it may correct x to keep the creature on the
    // map.
    m_map->CheckValidCoord(x, this);
    position.x = x;
    OnMove();
    return true;
}

void CGameCreature::SetDirection(float targetX) {
    const float ahead = targetX - position.x;
    // A target at the same x leaves the creature facing as before, so direction.x doesn't become
    // 0.
    if (!qo_lib::IsZero(ahead)) direction.x = ahead > 0 ? 1 : -1;
}

float CGameCreature::GetMoveSpeed() const {
    // A negative speed counts as 0. A value of 300 on a map with rate 1 gives 0.3 units a
    // millisecond.
    const auto speed = static_cast<float>(std::max(data.Value(kAttrMoveSpeed), 0));
    return speed * (m_map ? m_map->GetMoveSpeedRate() : 1) / 1000.0f;
}

uint8_t CGameCreature::GenerateActionId() {
    const uint8_t id = NextId(m_lastActionId, 126);
    // In a fight between players, the end that decides shifts its ids by kFirstServerId, which
    // sets them apart from those of an end that follows.
    return IsInServerWar() && !FollowsServer() ? CAction::kFirstServerId + id : id;
}

uint8_t CGameCreature::GenerateFlyId() {
    return NextId(m_lastFlyId, 254);
}

bool CGameCreature::AddWealth(int32_t& held, int32_t amount) {
    if (amount <= 0 || held < 0 || held >= kMaxWealth) return false;
    // Adding only the room that is left can't overflow: 1,999,999,990 held and 50 offered stores
    // 10 more.
    held += std::min(amount, kMaxWealth - held);
    return true;
}

void CGameCreature::AddMoney(int32_t amount) {
    if (AddWealth(data.money, amount)) OnMoneyUpdate(amount);
}

int32_t CGameCreature::RemoveMoney(int32_t amount) {
    const int32_t taken = TakeUpTo(data.money, amount);
    if (amount > 0) OnMoneyUpdate(-taken);
    return taken;
}

void CGameCreature::AddDiamond(int32_t amount) {
    if (AddWealth(data.diamonds, amount)) OnDiamondUpdate(amount);
}

int32_t CGameCreature::RemoveDiamond(int32_t amount) {
    if (amount <= 0) return 0;
    const int32_t taken = TakeUpTo(data.diamonds, amount);
    OnDiamondUpdate(-taken);
    Broadcast(EV_CreUseDiamond, this, taken);
    return taken;
}

void CGameCreature::AddFury(int32_t value) {
    // The rate applies before the limit: 40 at a rate of 0.5 is 20, which takes 990 fury to 1000.
    // Less than one whole point is dropped.
    const int32_t amount = Truncate(static_cast<float>(value) * traits.furyRate);
    if (amount < 1 || data.fury >= kMaxFury) return;
    data.fury = std::min(Saturate(int64_t{data.fury} + amount), kMaxFury);
    OnFuryUpdate(amount);
}

int32_t CGameCreature::RemoveFury(int32_t value) {
    const int32_t taken = TakeUpTo(data.fury, value);
    if (value > 0) OnFuryUpdate(-taken);
    return taken;
}
