#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "common/battle/fighters.h"

class CDisplayStandIn;
class CMap;
class CRulesHost;
class RoundFightInfo;
struct SNodeInfo;

struct SFightSetup {
    std::vector<CGameNpc*> heroes;          // from the front to the back; null for an empty place
    const SMeetEnemy* encounter = nullptr;  // its waves, one after the other
    std::vector<CGameNpc*> rivals;          // and these as a last wave
    bool inRounds = false;                  // a lane fight instead of a free one
    uint32_t mapId = 1;
    const SNodeInfo* stage = nullptr;  // its formulas run on the encounter's enemies
};

struct SFightResult {
    enum EOutcome { kUndecided, kWon, kLost, kTimeIsUp };

    EOutcome outcome = kUndecided;
    int wavesCleared = 0;
    uint8_t stars = 0;      // for a victory: three, minus one for each fallen hero, but at least one
    uint32_t duration = 0;  // milliseconds on the battle clock
};

// A fight without a display, as fast as it can be computed:
//
//     const SFightResult result = CHeadlessFight(rules, {heroes, ResFindMeetEnemy(7)}).Play();
//
// It runs like a stage in automatic mode, but nobody walks in or out. It ticks the host, so don't play it from within
// the world's tick. Until it is destroyed, the fighters can be looked at and changed. After that the map and its
// monsters are gone, and the heroes of both sides have recovered. With the same qoRandomSeed, the same fighters fight
// the same fight.
class CHeadlessFight {
public:
    static constexpr uint32_t kFrameTime = 25;

    CHeadlessFight(CRulesHost& host, const SFightSetup& setup);  // lost when its map is unknown or destroyed
    ~CHeadlessFight();

    bool Step();  // one frame; false when the fight is decided
    SFightResult Play();

    const SFightResult& GetResult() const { return m_result; }
    CMap* GetMap() const;                               // null once it is destroyed
    RoundFightInfo* GetRoom() const { return m_room; }  // of the present wave of a lane fight

private:
    void BeginWave();
    void Enter(CGameNpc& npc, size_t place, bool boss = false);
    void Arm(CGameNpc& npc);
    void RestHeroes();
    void Judge();
    void Bury(CGameNpc& npc);
    float GetStation(const CGameNpc& npc) const;
    bool IsInLineUp(const CGameNpc& npc) const;

    CRulesHost& m_host;
    const std::vector<uint32_t> m_heroIds;
    const std::vector<uint32_t> m_rivalIds;
    const bool m_inRounds;
    std::vector<const SMeetEnemy::SWave*> m_waves;  // null means the rivals
    CMap* const m_map;                              // stays in memory at least until the host's next tick
    const uint32_t m_mapInstanceId;
    RoundFightInfo* m_room = nullptr;
    std::unique_ptr<CDisplayStandIn> m_display;
    SFightResult m_result;
};
