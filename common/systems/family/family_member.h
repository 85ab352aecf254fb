#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "common/model/creature/owned_npc.h"

class CGameUser;

enum EFamilyJob : uint8_t { kFamilyMember = 0, kFamilyElder = 5, kFamilyLeader = 10 };

constexpr int kGoldForAWorship = 1000;  // for each salute from another member

// A place in which a member leaves the copy of a hero for the others to hire.
struct FamilyGarrisonInfo {
    enum EPlaceCheck { kOpen = 0, kFamilyTooLow = 20, kVipTooLow = 24 };  // among the family's error codes

    bool IsEmpty() const { return heroId == 0; }
    EPlaceCheck CheckCanSetHero(const CGameUser& user) const;  // whether the player meets the conditions of this place
    void SetData();                                            // from the hero that has just been placed or removed
    int GetGarrisonMoney() const;

    bool Serialize(qo_lib::QoPacket& packet);
    bool SerializeStored(qo_lib::QoPacket& packet, bool withHiredCount);

    // The terms of this place, from the settings.
    uint8_t needFamilyLevel = 0;
    uint8_t needVip = 0;  // as the player is shown it
    double goldRate = 0;
    double divideRate = 0;

    uint32_t heroId = 0;  // in npc.csv
    uint32_t heroObjId = 0;
    uint16_t level = 0;
    uint8_t star = 0;
    uint8_t color = 0;
    uint32_t combat = 0;
    uint32_t setTime = 0;
    uint32_t hiredCount = 0;
    int32_t price = 0;

    COwnedNpc hero;      // a client only has the hero after asking for it
    bool hired = false;  // by the player at this device, for a fight
    bool waits = false;  // already paid for that fight
};

// A player, as the family's lists show them.
struct SFamilyPerson {
    static SFamilyPerson Of(const CGameUser& user);

    uint64_t id = 0;  // of the role
    std::string name;
    std::string head;  // the picture
    uint16_t level = 0;
    uint8_t vipLevel = 0;
};

// One member. The garrison places get their conditions from the settings when the member is created.
struct FamilyMemberInfo : SFamilyPerson {
    static constexpr int kGarrisonSlots = 6;
    static constexpr uint8_t kStoredVersion = 4;

    FamilyMemberInfo();

    FamilyGarrisonInfo* FindGarrisonInfo(uint32_t heroId);

    bool Serialize(qo_lib::QoPacket& packet);  // without the garrison
    bool SerializeStored(qo_lib::QoPacket& packet, uint8_t version);

    uint8_t job = kFamilyMember;
    uint32_t lastActiveTime = 0;
    uint16_t worshipMoney = 0;  // waits to be collected
    uint16_t contribution = 0;  // today
    std::array<FamilyGarrisonInfo, kGarrisonSlots> garrison;
};

// A request to join.
struct FamilyApplyInfo : SFamilyPerson {
    static constexpr uint8_t kStoredVersion = 2;

    bool Serialize(qo_lib::QoPacket& packet);
    bool SerializeStored(qo_lib::QoPacket& packet, uint8_t version);

    bool handled = false;
    uint32_t expiryTime = 0;
};

// A player who was removed from the family.
struct FamilyKickInfo {
    uint64_t id = 0;
    uint32_t time = 0;
};
