#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "common/expr/damage_data.h"
#include "qo_lib/event.h"

class CGameNpc;
class RoundFightNpc;

extern qo_lib::QoEventDefine EVENT_ROUND_FIGHT_SHOW_DMG;  // CGameCreature*, const SDamageData*

// A round in which a fighter can't decide anything.
struct RoundFightStep {
    void Serialize(qo_lib::QoPacket& packet);

    int16_t round = 0;
    uint32_t fighterId = 0;
    uint8_t value = 0;
    uint32_t param1 = 0;
    uint32_t param2 = 0;
};

// A hit or heal, and the hit points that the fighter has left.
struct RoundFightDmg {
    void Serialize(qo_lib::QoPacket& packet);

    int16_t round = 0;
    uint32_t fighterId = 0;
    uint32_t hp = 0;
    uint16_t fury = 0;
    SDamageData damage;
};

// A lane fight, in which each fighter has one turn every 100 ms.
//
// In a live room the fighters decide by themselves, and the damages that the display reports are recorded. A room that
// is read from a packet replays such a record with npcs that are added in the recorded order. The room owns
// its fighters, but not their npcs. It only ends by itself when the time is up: its creator must check who has won.
class RoundFightInfo {
public:
    enum EMode : uint8_t { kLive = 1, kReplay = 2 };
    enum EState : uint8_t { kRunning = 1, kOver = 4 };

    static constexpr uint32_t kRoundTime = 100;

    RoundFightInfo();
    explicit RoundFightInfo(qo_lib::QoPacket& in);  // a broken record sets the packet's error flag
    ~RoundFightInfo();

    bool _Serialize(qo_lib::QoPacket& packet);  // writes the rounds that have been played

    RoundFightNpc& AddNpc(CGameNpc& npc, uint8_t side);
    RoundFightNpc* GetFight(const CGameNpc& npc) const;
    const std::vector<std::unique_ptr<RoundFightNpc>>& GetFighters() const { return m_fighters; }
    void SetUserMovePos(const CGameNpc& npc, float x);
    void ReleaseNpcs();

    // Each entry waits for a turn of its fighter.
    void AddDmg(const RoundFightNpc& fighter, const SDamageData& damage);
    void AddStep(const RoundFightNpc& fighter, uint8_t value);

    void update(uint32_t elapsedMs);  // plays one round at most
    void CountResult();               // plays all that are left
    void Reload();                    // what has been played waits again

    EMode GetMode() const { return m_mode; }
    bool IsOver() const { return m_state != kRunning; }
    int16_t GetRound() const { return m_round; }

    bool usesPvpCdRate = true;
    int16_t result = -1;  // only passed on
    uint32_t timeLimit = 90000;

private:
    // Records that are waiting, in their order, and those that have been played.
    template <class Record>
    struct STrack {
        const Record* Take(uint32_t fighterId, int16_t round);  // the fighter's next record counts as played
        void Rewind();
        void Serialize(qo_lib::QoPacket& packet);

        std::vector<Record> pending;
        std::vector<Record> played;
    };

    const RoundFightDmg* GetFightDmg(uint32_t fighterId) { return m_damages.Take(fighterId, m_round); }
    const RoundFightStep* GetFightStep(uint32_t fighterId) { return m_steps.Take(fighterId, m_round); }
    void PlayTurn(RoundFightNpc& fighter);
    void Do_Dmg(CGameNpc& npc, RoundFightDmg record) const;

    const EMode m_mode = kLive;
    uint8_t m_state = kRunning;
    int16_t m_round = 0;
    uint32_t m_elapsed = 0;
    uint32_t m_nextFighterId = 1;
    std::vector<std::unique_ptr<RoundFightNpc>> m_fighters;
    STrack<RoundFightStep> m_steps;
    STrack<RoundFightDmg> m_damages;
};
