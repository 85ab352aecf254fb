#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "common/model/creature/owned_npc.h"
#include "common/model/user/line_up.h"

namespace qo_lib {
class QoPacket;
}

class CGameUser;
struct SFamilyMineKind;

constexpr int kFamilyMineCount = 5;
constexpr int KindOfFamilyMine(int place) {  // silver, gold or diamond, as an index of FamilyMineKinds
    return place / 2;
}

// One member's team for the defence of the family's mine, in the state in which it was chosen. Or one of the mine's own
// guards, without hero data.
struct CFamilyMiningHeroInfo {
    void SetValue(const CGameUser& user, const LineUp& heroes);
    int GetDefenseHp() const;

    bool Serialize(qo_lib::QoPacket& packet);        // who the defender is, and how strong
    bool SerializeSlots(qo_lib::QoPacket& packet);   // the heroes' places in the defender's roster
    bool SerializeFriend(qo_lib::QoPacket& packet);  // how they look
    bool SerializeEnemy(qo_lib::QoPacket& packet);   // themselves, for a fight
    bool SerializeStored(qo_lib::QoPacket& packet);

    // For a fight against this defender. Heroes whose data isn't known have all their skills at the highest level.
    std::array<COwnedNpc, kLineUpSize> MakeHeroes() const;

    uint64_t memberId = 0;
    std::string name;
    int16_t level = 0;
    std::string picture;
    int32_t combat = 0;
    std::vector<char> heroData;

    LineUp slots = kEmptyLineUp;
    std::array<int32_t, kLineUpSize> npcIds{};
    std::array<int16_t, kLineUpSize> levels = {1, 1, 1, 1, 1};
    std::array<uint8_t, kLineUpSize> colors = {1, 1, 1, 1, 1};
    std::array<uint8_t, kLineUpSize> stars = {1, 1, 1, 1, 1};
    std::array<int32_t, kLineUpSize> maxHp{};
};

// A family's claim to a mine, and the defenders that it still has to beat.
struct CFamilyMiningApplylive {
    uint64_t familyId = 0;
    std::vector<uint64_t> alive;  // known to the family itself
    uint8_t aliveCount = 0;       // known to everybody
};

// One of the five mines for which families fight.
class CFamilyMiningInfo {
public:
    bool HaveSendApply(uint64_t familyId) const { return FindApplication(familyId) != nullptr; }
    void SendApply(uint64_t familyId);
    const CFamilyMiningApplylive* FindApplication(uint64_t familyId) const;
    bool CheckCanFight(uint64_t familyId, uint64_t defenderId) const;  // not beaten yet
    void KillDefense(uint64_t familyId, uint64_t defenderId);
    // The share of the defenders that the family has beaten. A family that hasn't applied gets the share of the best
    // one.
    float GetFightJindu(uint64_t familyId) const;

    const CFamilyMiningHeroInfo* FindDefense(uint64_t memberId) const;
    void SendDefense(const CGameUser& user, const LineUp& heroes);        // the member's new or first team
    void RemoveDefense(uint64_t memberId);                                // the member has left the family
    void ResetHeroAlive();                                                // the war begins
    void ReplaceWinner();                                                 // by another that has beaten every defender
    void SetAlive(uint64_t familyId, std::vector<uint64_t> defenderIds);  // the family still has to beat them
    void _CreateNpcFamilyMining(const SFamilyMineKind& kind);             // guards for a mine without a family

    bool Serialize(qo_lib::QoPacket& packet);
    bool SerializeApplications(qo_lib::QoPacket& packet);  // reading keeps what is known of the families that stay

    uint64_t ownerId = 0;   // a family's; 0 while its own guards hold it
    uint64_t winnerId = 0;  // the first family that has beaten every defender
    std::string name;       // the owner's, or the key of what its own guards are called, as are their names
    std::vector<CFamilyMiningHeroInfo> defenders;
    uint8_t defenderCount = 0;  // as the servers have sent it
    std::vector<CFamilyMiningApplylive> applications;

private:
    CFamilyMiningApplylive* FindApplication(uint64_t familyId);
    void CheckWinner(const CFamilyMiningApplylive& application);
};
