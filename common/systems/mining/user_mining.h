#pragma once

#include "common/systems/mining/plunder.h"

// The state of both sides of a raid after the player's fights, and the fighters for the next one.
struct SPlunderStates {
    bool SerializePlunderHero(qo_lib::QoPacket& packet);

    SRosterStates heroStates;
    LineUp lineUp = kEmptyLineUp;
    EnemyStates enemyStates;
};

// A player's mines, the raids on them, the player's own raid, and the player's part in the war for
// the family mines.
//
// The enemies of a raid belong to the raided mine, and those of the family war to this record.
class CUserMiningInfo : public SPlunderStates {
public:
    static constexpr size_t kMaxPlunders = 10;

    explicit CUserMiningInfo(CGameUser& user) : m_user(user) {}

    bool OpenMining(CGsMiningInfoOne mine);  // false when no slot is free
    void CloseMining(uint32_t mineId);       // its heroes are free again
    void MarkMiners() const;                 // exactly the heroes who work in a mine
    CGsMiningInfoOne* GetMining(uint32_t mineId);

    void SetPlunderInfo(std::vector<CPlunderInfo> entries);  // keeps the newest
    bool CheckHavePlunderFight(uint32_t plunderId) const;

    CGameNpc* GetEnemy(int position) const;  // a guard of the plundered mine
    int GetEnemyHp() const;
    int GetTotalGs() const { return GetLineUpCombat(m_user, lineUp); }
    bool CheckPlunderOver() const { return AreAllDead(enemyStates); }
    void ResetPlunderData();
    void SaveHeroInfo() { heroStates.TakeFrom(m_user, lineUp); }
    void LoadHeroInfo() const { heroStates.ApplyTo(m_user); }
    void RemoveDeadHeroInfo();
    // Adds the report of the fight just fought to the plunder. The own heroes are shown as their states say.
    CPlunderFightInfo& CreateFightInfo();

    int GetFamilyTotalGs() const { return GetLineUpCombat(m_user, familyLineUp); }
    bool CheckFamilyFightOver() const;

    bool SerializeMining(qo_lib::QoPacket& packet);
    bool SerializePlunder(qo_lib::QoPacket& packet);
    bool SerializePlunderFight(qo_lib::QoPacket& packet, uint32_t plunderId);
    bool SerializeSelfPlunder(qo_lib::QoPacket& packet);
    bool SerializeFamilyHero(qo_lib::QoPacket& packet) { return SerializeRosterSlots(packet, familyLineUp); }
    bool Serialize(qo_lib::QoPacket& packet);  // all of it, as a server keeps it

    std::array<CGsMiningInfoOne, 3> mines;
    std::array<CPlunderInfo, kMaxPlunders> plunders;  // the newest first, the empty ones last

    int16_t plundersLeft = 0;  // today
    int16_t plundersBought = 0;
    CSelfPlunderInfo plunder;

    uint32_t familyFightCoolDownEnd = 0;
    uint32_t familyRewardDay = 0;
    LineUp familyLineUp = kEmptyLineUp;
    std::array<COwnedNpc, kLineUpSize> familyEnemies;

private:
    CGameUser& m_user;
};
