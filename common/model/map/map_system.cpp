/*
 * Owns the running maps by instance id and takes them from creation to destruction, announcing
 * both by events. A destroyed map leaves the index at once, but is parked in m_destroyed until the
 * tick ends. So a map that is destroyed from within its own tick is still in memory when control
 * returns to it.
 */
#include "common/data/map_table.h"
#include "common/model/map/map.h"
#include "common/world/events.h"
#include "common/world/world.h"

QO_DEFINE_CLASS(CGsMapMgr, CGameSystemImp, 0)

qo_lib::QoEventDefine EVENT_MAP_CREATEED("map_created", "p");
qo_lib::QoEventDefine EVENT_MAP_BEFORE_DESTROY("map_before_destroy", "p");

namespace {

constexpr uint32_t kDefaultMapId = 1;

}  // namespace

CGsMapMgr* MapSystem_Shared() {
    return FindSystem<CGsMapMgr>("map");
}

void CGsMapMgr::Tick(uint32_t elapsedMs) {
    for (auto entry = m_maps.begin(); entry != m_maps.end();) {
        // Copied, because the entry may be gone after the map's Tick.
        const uint32_t id = entry->first;
        entry->second->Tick(elapsedMs);
        entry = m_maps.upper_bound(id);  // a handler may have created or destroyed any map
    }
    m_destroyed.clear();
}

// Not done in the destructor, because the world must still destroy the monsters on the maps.
void CGsMapMgr::Exit() {
    while (!m_maps.empty()) DestroyMap(m_maps.begin()->first);
    m_destroyed.clear();
}

CMap* CGsMapMgr::CreateMap(const SMapInfo* info, uint32_t instanceId) {
    if (!info) return nullptr;
    // As 0 means "choose one", the counter skips it after wrapping around. It also skips ids that
    // were taken explicitly: with 1 and 2 in use, the next is 3.
    if (instanceId == 0) {
        while (m_nextInstanceId == 0 || FindMap(m_nextInstanceId)) ++m_nextInstanceId;
        instanceId = m_nextInstanceId++;
    }
    while (FindMap(instanceId)) DestroyMap(instanceId);

    // The loop above repeats until the id is free, since a handler of the destruction may create a
    // map with it again. The new map is indexed before the event, so handlers can find it.
    CMap* map = m_maps.emplace(instanceId, std::make_unique<CMap>(*info, instanceId)).first->second.get();
    Broadcast(EVENT_MAP_CREATEED, map);
    return map;
}

CMap* CGsMapMgr::CreateMap(uint32_t mapId, uint32_t instanceId) {
    return mapId == 0 ? nullptr : CreateMap(ResFindMapInfo(mapId), instanceId);
}

CMap* CGsMapMgr::CreateDefaultMap() {
    return CreateMap(kDefaultMapId);
}

CMap* CGsMapMgr::FindMap(uint32_t instanceId) const {
    const auto found = m_maps.find(instanceId);
    return found == m_maps.end() ? nullptr : found->second.get();
}

void CGsMapMgr::DestroyMap(CMap* map) {
    // By address, because the caller's map may be long gone.
    for (auto& [id, own] : m_maps) {
        // Must return at once, because removing the entry invalidates the loop's iterator.
        if (own.get() == map) return DestroyMap(id);
    }
}

void CGsMapMgr::DestroyMap(uint32_t instanceId) {
    // Taken out before the event, so a handler that destroys the same id again finds nothing and
    // the map isn't emptied twice.
    auto entry = m_maps.extract(instanceId);
    if (!entry) return;
    Broadcast(EVENT_MAP_BEFORE_DESTROY, entry.mapped().get());
    entry.mapped()->DismissAll();
    m_destroyed.push_back(std::move(entry.mapped()));
}
