#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace qo_lib {
class QoPacket;
}

enum ECampWarHeroState : uint8_t { kCampHeroIdle, kCampHeroDefending, kCampHeroAttacking, kCampHeroWounded };

// The condition of a hero in the camp war.
struct CampWarHeroData {
    void SetHeroState(uint8_t newState);  // the hero stays wounded until its cure is over
    void Heal();
    void HealIfCured();

    bool Serialize(qo_lib::QoPacket& packet);
    bool SerializeBase(qo_lib::QoPacket& packet);  // without the id

    uint32_t heroId = 0;  // in npc.csv
    float hpRate = 1;
    int32_t power = 1;
    uint32_t cureUntil = 0;
    uint8_t state = kCampHeroIdle;
    int16_t level = 1;
    uint8_t star = 1;
    uint8_t color = 1;
};

// How many seconds a wound lasts for each level, each star squared and each colour above the first.
struct SCureRates {
    int level = 0;
    int star = 0;
    int color = 0;
};
uint32_t GetCureSeconds(const CampWarHeroData& hero, const SCureRates& rates);

// One team in a city. A player's team shares its heroes with the player's record. A team that is read has its own
// heroes.
struct CampWarFightData {
    int GetTotleHp() const;
    // Distributes this many hit points, starting with the last hero. Heroes that get none are wounded and leave the
    // team.
    void SetTotleHp(int hp, const SCureRates& rates);
    void UpPower(int percent);
    void SetHeroState(uint8_t state);

    bool Serialize(qo_lib::QoPacket& packet);

    uint64_t ownerId = 0;  // 0 for a system army
    std::string ownerName;
    uint32_t head = 0;
    int16_t cityId = 0;
    int32_t serial = 0;  // within its city; 0 until it is placed
    uint8_t camp = 0;
    std::vector<std::shared_ptr<CampWarHeroData>> heroes;
};
