#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "common/model/creature/owned_npc.h"

class CGameUser;

enum EFamilyJob : uint8_t { kFamilyMember = 0, kFamilyElder = 5, kFamilyLeader = 10 };

constexpr int kGoldForAWorship = 1000;  // for each time that somebody has worshipped him

// A place in which a member leaves the copy of a hero for the others to hire.
struct FamilyGarrisonInfo {
    enum EPlaceCheck { kOpen = 0, kFamilyTooLow = 20, kVipTooLow = 24 };  // among the family's error codes

    bool IsEmpty() const { return heroId == 0; }
    EPlaceCheck CheckCanSetHero(const CGameUser& user) const;  // whether he meets the terms of this place
    void SetData();                                            // from the hero who has just been placed, or taken away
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

    COwnedNpc hero;      // a client has him only after asking for him
    bool hired = false;  // by the player at this device, for a fight
    bool waits = false;  // for that fight: he has been paid
};

// Who somebody is, as the family's lists show it.
struct SFamilyPerson {
    static SFamilyPerson Of(const CGameUser& user);

    uint64_t id = 0;  // of the role
    std::string name;
    std::string head;  // the picture
    uint16_t level = 0;
    uint8_t vipLevel = 0;
};

// One member. His garrison places get their terms from the settings when he is made.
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

// Somebody's wish to join.
struct FamilyApplyInfo : SFamilyPerson {
    static constexpr uint8_t kStoredVersion = 2;

    bool Serialize(qo_lib::QoPacket& packet);
    bool SerializeStored(qo_lib::QoPacket& packet, uint8_t version);

    bool handled = false;
    uint32_t expiryTime = 0;
};

// Somebody who was removed against his will.
struct FamilyKickInfo {
    uint64_t id = 0;
    uint32_t time = 0;
};
