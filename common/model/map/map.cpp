/*
 * Keeps the creatures of one battlefield in two parallel arrays sorted by object id, so that
 * lookups are binary searches and loops run in id order. Arrivals and departures change the arrays
 * first and are broadcast afterwards, so handlers see the new state. Ticking, emptying and removal
 * visit creatures through ForEachCreature, which finds its place again by id after each visit,
 * because a visit may itself add or remove creatures.
 */
#include "common/model/map/map.h"

#include <algorithm>
#include <cmath>

#include "common/data/map_table.h"
#include "common/data/resources.h"
#include "common/model/creature/creature_events.h"
#include "common/model/creature/npc.h"
#include "common/systems/hero/hero_system.h"
#include "qo_lib/ini.h"
#include "qo_lib/packet.h"

namespace {

constexpr int kMostRemovedAtOnce = 20;

}  // namespace

CMap::CMap(const SMapInfo& info, uint32_t instanceId) : m_info(info), m_instanceId(instanceId) {
    if (const qo_lib::QoIni* special = GetGameSpecialIni()) {
        special->GetEntry("pvp", "movespeedrate", &m_arenaSpeedRate);
    }
}

CMap::~CMap() {
    // Runs while the arrays still exist, because creatures report back to this map when they leave
    // it.
    DismissAll();
}

uint32_t CMap::GetMapId() const {
    return m_info.id;
}

int CMap::GetWidth() const {
    return m_info.width;
}

void CMap::Tick(uint32_t elapsedMs) {
    ForEachCreature([elapsedMs](CGameCreature& creature) { creature.Tick(elapsedMs); });
}

bool CMap::Serialize(qo_lib::QoPacket& packet) {
    packet << serverValues.first << serverValues.second << type << clockMs;
    return !packet.IsError();
}

// The position of the id, or where it would be inserted.
size_t CMap::FindPlace(uint32_t id) const {
    return std::lower_bound(m_ids.begin(), m_ids.end(), id) - m_ids.begin();
}

// The first line is the quick path for a visit that moved nothing. Otherwise the id decides: if 5
// leaves {3, 5, 9} during its own visit at place 1, the search in {3, 9} returns 1 again, so 9 is
// neither skipped nor visited twice.
size_t CMap::FindNext(uint32_t id, size_t oldPlace) const {
    if (oldPlace < m_ids.size() && m_ids[oldPlace] == id) return oldPlace + 1;
    return std::upper_bound(m_ids.begin(), m_ids.end(), id) - m_ids.begin();
}

CGameCreature* CMap::FindCreById(uint32_t id) const {
    const size_t place = FindPlace(id);
    return place < m_ids.size() && m_ids[place] == id ? m_creatures[place] : nullptr;
}

void CMap::OnCreatureEnter(CGameCreature* creature) {
    const uint32_t id = creature->GetObjId();
    const size_t place = FindPlace(id);
    if (FindCreById(id)) {
        // An id occurs only once in m_ids, so a newcomer with a known id takes over the entry of
        // the earlier creature.
        m_creatures[place] = creature;
    } else {
        m_ids.insert(m_ids.begin() + place, id);
        m_creatures.insert(m_creatures.begin() + place, creature);
    }
    Broadcast(EVENT_CRE_MAP_CHANGED, creature, kMapEntered);
}

void CMap::OnCreatureLeave(CGameCreature* creature) {
    Forget(*creature);
    Broadcast(EVENT_CRE_MAP_CHANGED, creature, kMapLeft);
}

// By address, because the world may have given it another id in the meantime.
void CMap::Forget(const CGameCreature& creature) {
    const auto found = std::find(m_creatures.begin(), m_creatures.end(), &creature);
    if (found == m_creatures.end()) return;
    // Both arrays must lose the same index. The id goes first, since erasing from m_creatures
    // invalidates the iterator that the index is computed from.
    m_ids.erase(m_ids.begin() + (found - m_creatures.begin()));
    m_creatures.erase(found);
}

int CMap::GetAroundCre(float x, std::vector<CGameCreature*>& out, int max, float minDistance, float maxDistance,
                       const CGameCreature* excluded) const {
    int count = 0;
    for (CGameCreature* creature : m_creatures) {
        if (count >= max) break;
        const float distance = std::fabs(creature->position.x - x);
        // With a minDistance of 0, a creature standing exactly at x still counts, as 0 > -1. The
        // negated form also rejects a distance that is NaN.
        if (creature == excluded || !(distance > minDistance - 1 && distance <= maxDistance)) continue;
        out.push_back(creature);
        ++count;
    }
    return count;
}

void CMap::Dismiss(CGameCreature& creature) {
    creature.LeaveMap();
    CGameNpc* npc = ObjectCast<CGameNpc>(&creature);
    // Asked only after LeaveMap, so an npc that is already destroyed by then isn't destroyed a
    // second time.
    if (npc && !npc->IsHero() && !npc->IsDestroyed()) CGameSystemHero::DestroyNpc(npc);
}

void CMap::DismissAll() {
    ForEachCreature(Dismiss);
}

void CMap::RemoveAllCre() {
    int removed = 0;
    ForEachCreature([&removed](CGameCreature& creature) {
        // The return ends only this visit, and the loop runs on without effect. Of 25 creatures,
        // the 20 with the lowest ids go and 5 stay for another call.
        if (++removed > kMostRemovedAtOnce) return;
        CGameNpc* npc = ObjectCast<CGameNpc>(&creature);
        if (npc && npc->side == 0) npc->marks = {};
        Dismiss(creature);
    });
}

void CMap::CheckValidCoord(float& x, const CGameCreature* creature) const {
    // Without a creature, x is always limited: at a width of 1000, -30 becomes 0 and 1200 becomes
    // 1000.
    if (creature && (!creature->IsInServerWar() || creature->IsInLBSWar())) return;
    x = std::min(std::max(x, 0.0f), static_cast<float>(m_info.width));
}
