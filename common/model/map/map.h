#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <vector>

#include "common/world/game_system.h"
#include "qo_lib/event.h"

class CGameCreature;
class CGameUser;
struct SDropInfo;
struct SMapInfo;
struct SMeetEnemy;
struct SNodeInfo;

extern qo_lib::QoEventDefine EVENT_MAP_CREATEED;        // CMap*
extern qo_lib::QoEventDefine EVENT_MAP_BEFORE_DESTROY;  // CMap*

// The kinds of fight. The server runs the fights of the last three kinds.
enum EMapType : uint8_t {
    kMapGeneral = 0,  // the campaign's two difficulties
    kMapElite = 1,
    kMapTower = 3,
    kMapExplore = 4,
    kMapWorldBoss = 5,
    kMapStageLike = 16,  // with the general line-up and a report, but outside the campaign
    kMapFirstFight = 6,  // the first fight of a new player
    kMapPlunder = 10,
    kMapFamilyMine = 12,
    kMapOrvikArena = 2,
    kMapDuel = 7,
    kMapPveOrvik = 14,
};

// How many milliseconds the clock of a fight that the server runs has beyond the time that players see.
constexpr int32_t ClockLead(uint8_t mapType) {
    return mapType == kMapOrvikArena ? 5000 : 500;
}

enum EMapChange { kMapEntered = 1, kMapLeft = 2 };

// The loot of one enemy in the wave.
struct SDropSlot {
    int32_t enemyId = -1;
    int32_t gold = 0;
    std::vector<int> items;
};

// A battlefield with the creatures on it.
//
// It doesn't own them, but when it is emptied it destroys all creatures that aren't heroes.
class CMap {
public:
    static constexpr int kDropSlots = 5;

    CMap(const SMapInfo& info, uint32_t instanceId);
    CMap(const CMap&) = delete;
    CMap& operator=(const CMap&) = delete;
    ~CMap();

    uint32_t GetMapId() const;
    uint32_t GetInstanceId() const { return m_instanceId; }
    const SMapInfo& GetInfo() const { return m_info; }
    int GetWidth() const;
    float GetMoveSpeedRate() const { return type == kMapOrvikArena ? m_arenaSpeedRate : 1; }
    bool IsServerWar() const { return type == kMapOrvikArena || IsLBSWar(); }
    bool IsLBSWar() const { return type == kMapDuel || type == kMapPveOrvik; }

    void Tick(uint32_t elapsedMs);
    bool Serialize(qo_lib::QoPacket& packet);

    // For the creature's EnterMap and LeaveMap.
    void OnCreatureEnter(CGameCreature* creature);
    void OnCreatureLeave(CGameCreature* creature);

    CGameCreature* FindCreById(uint32_t id) const;
    // In the order of their ids. For a loop that can cause events use ForEachCreature instead.
    const std::vector<CGameCreature*>& GetCreatures() const { return m_creatures; }
    template <class Visit>
    void ForEachCreature(Visit visit) const {
        for (size_t i = 0; i < m_ids.size();) {
            const uint32_t id = m_ids[i];
            visit(*m_creatures[i]);
            i = FindNext(id, i);
        }
    }
    // Appends the creatures whose distance from x is above minDistance - 1 and at most maxDistance, and returns how
    // many there are.
    int GetAroundCre(float x, std::vector<CGameCreature*>& out, int max, float minDistance, float maxDistance,
                     const CGameCreature* excluded = nullptr) const;
    void RemoveAllCre();
    static void Dismiss(CGameCreature& creature);  // it leaves its map, and is destroyed unless it is a hero

    // Keeps x on the map. Creatures are only kept inside in the arena: elsewhere fighters walk in from outside.
    void CheckValidCoord(float& x, const CGameCreature* creature = nullptr) const;

    // A wave begins with AllotItem, which empties the slots. Then its enemies are recorded.
    void AllotItem(int wave);
    void AddEnemyObjId(int slot, int32_t id, int32_t gold);
    void AddBossItem();  // puts the fixed drops into the slot that the stage's row names
    const std::array<SDropSlot, kDropSlots>& GetDropSlots() const { return m_drops; }

    uint8_t type = 0;
    uint8_t stars = 3;
    uint32_t endTime = 0;  // local milliseconds
    bool settled = false;
    struct {
        uint32_t first = 0;
        uint32_t second = 0;
    } serverValues;       // only passed on
    int32_t clockMs = 0;  // the length of a fight that the servers run, and its ClockLead

    // What the map's creator has said about the fight.
    const SNodeInfo* stage = nullptr;
    const SMeetEnemy* encounter = nullptr;
    const SDropInfo* dropInfo = nullptr;
    CGameUser* user = nullptr;

private:
    friend class CGameCreature;
    friend class CGsMapMgr;

    size_t FindPlace(uint32_t id) const;
    size_t FindNext(uint32_t id, size_t oldPlace) const;
    void Forget(const CGameCreature& creature);
    void DismissAll();
    void AllotEnemy(uint32_t itemId, uint8_t count, const std::vector<uint16_t>& chances);
    void AddDrop(int slot, int itemId, uint8_t count);

    const SMapInfo& m_info;
    const uint32_t m_instanceId;
    float m_arenaSpeedRate = 1;
    std::vector<uint32_t> m_ids;  // ascending; those of m_creatures
    std::vector<CGameCreature*> m_creatures;
    std::array<SDropSlot, kDropSlots> m_drops;
};

// The system "map": it creates, numbers, ticks and owns the maps.
//
// A destroyed map is empty and can't be found any more, but stays in memory until the end of this system's tick.
class CGsMapMgr : public CGameSystemImp {
    QO_CLASS(CGsMapMgr)

public:
    bool Init(const qo_lib::QoIni& /*config*/) override { return true; }
    void Tick(uint32_t elapsedMs) override;
    void Exit() override;

    // An instance id of 0 uses the next free one. An existing map with the given id is destroyed.
    CMap* CreateMap(const SMapInfo* info, uint32_t instanceId = 0);
    CMap* CreateMap(uint32_t mapId, uint32_t instanceId = 0);
    CMap* CreateDefaultMap();
    CMap* FindMap(uint32_t instanceId) const;
    void DestroyMap(CMap* map);
    void DestroyMap(uint32_t instanceId);

private:
    std::map<uint32_t, std::unique_ptr<CMap>> m_maps;
    std::vector<std::unique_ptr<CMap>> m_destroyed;
    uint32_t m_nextInstanceId = 1;
};

CGsMapMgr* MapSystem_Shared();  // null without a world
