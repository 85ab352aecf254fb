#pragma once

#include <string>
#include <vector>

#include "common/model/creature/owned_npc.h"
#include "common/systems/tower/hero_state.h"

// How a fight in the tower has ended, by place in the line-up: for the player's own heroes and for the enemies.
struct STowerEnd {
    bool IsPossible() const;
    bool Serialize(qo_lib::QoPacket& packet);

    LineUp lineUp = kEmptyLineUp;
    std::array<SBabelHeroState, kLineUpSize> heroes;
    EnemyStates enemies;
};

// A player's climb of the tower: the floor with its enemies, and the remaining strength of the player's fighters.
//
// Resets, best floor and whether the floor is done are among the user's values, but also part of the forms here.
class CBabelHeroInfo {
public:
    // A hero's npc id and storage form, or nothing.
    struct SHiredData {
        bool Serialize(qo_lib::QoPacket& packet);
        std::vector<char> bytes;
    };

    // A hero from a family member's garrison. The record has its own copy of the hero.
    struct Hire {
        bool IsSet() const { return heroId != 0; }
        bool Serialize(qo_lib::QoPacket& packet);  // the hero's identity and remaining strength
        // Both return false, and nobody is hired, when there is no hero.
        bool MakeHero();  // from the hero's data
        bool TakeHero(COwnedNpc copy);

        uint64_t memberId = 0;
        uint32_t heroId = 0;  // in npc.csv; 0 when nobody is hired
        uint8_t color = 0;
        uint8_t star = 0;
        uint16_t level = 0;
        int32_t price = 0;
        int32_t combat = 0;
        int32_t position = -1;  // in the line-up, which is empty there
        SBabelHeroState state;
        SHiredData data;
        COwnedNpc hero;
    };

    explicit CBabelHeroInfo(CGameUser& user) : m_user(user) {}

    void SetEnemyData();  // makes the enemies of this floor
    void SetNewFloor();   // the next one, unless this is the last
    void RenewBabel();
    void CleanEnemy();

    bool IsFinishFloor() const { return AreAllDead(enemyStates); }
    bool IsFaight() const;  // anything has happened since the last reset
    int GetTotalGs() const { return GetLineUpCombat(m_user, lineUp); }
    int GetEnemyHp() const;

    void SaveHeroInfo() { heroStates.TakeFrom(m_user, lineUp); }
    void LoadHeroInfo() const { heroStates.ApplyTo(m_user); }
    void RemoveDeadHeroInfo();
    void UpdateHeroInfo(const STowerEnd& end);  // the dead stay dead

    bool SerializeHeroDB(qo_lib::QoPacket& packet);
    bool SerializeHeroIndexDB(qo_lib::QoPacket& packet) { return SerializeRosterSlots(packet, lineUp); }
    bool SerializeEnemy(qo_lib::QoPacket& packet);  // the floor and its five enemies, which must exist
    bool SerializeEnemyDB(qo_lib::QoPacket& packet);
    bool SerializeEnemyInfoDB(qo_lib::QoPacket& packet);  // reading puts the states on the enemies
    bool ReserialozeFightHero(qo_lib::QoPacket& out);     // each is read by COwnedNpc::SerializeOptional
    bool SerializeGarrison(qo_lib::QoPacket& packet) { return hire.Serialize(packet); }
    bool SaveGarrisonHero(qo_lib::QoPacket& out) { return hire.data.Serialize(out); }
    bool LoadGarrisonHero(qo_lib::QoPacket& in) { return hire.data.Serialize(in); }

    int32_t floor = 0;  // 0 before the first
    std::string enemyName;
    std::string enemyPicture;
    uint16_t enemyLevel = 0;
    std::array<COwnedNpc, kLineUpSize> enemies;
    EnemyStates enemyStates;

    SRosterStates heroStates;
    LineUp lineUp = kEmptyLineUp;
    Hire hire;
    uint8_t fastFights = 0;  // today

private:
    CGameUser& m_user;
};
