#pragma once

#include <cstdint>
#include <string>

#include "common/model/user/line_up.h"
#include "common/systems/family/family_member.h"
#include "common/world/wire.h"

// The commands of the game system "family". Members, applicants and families travel by the ids of their roles and of
// the family, as uint64. A code is an EFamilyError, and what follows it comes with every code unless it says otherwise.

constexpr char kFamilySystemName[] = "family";

namespace c2s_family {
enum Id : int16_t {
    kOpen = 101,
    kCreate = 102,  // string name, string emblem
    kJoin = 103,    // uint64 family
    kFind = 104,    // uint64 family
    kGetApplications = 105,
    kDealApplication = 106,     // uint64 applicant, bool accepted
    kChangeEmblem = 107,        // string emblem
    kChangeIntroduction = 108,  // string text
    kSetHero = 109,             // byte garrison place, int32 roster position
    kCallBackHero = 110,        // byte garrison place
    kWorship = 111,             // uint64 member
    kOpenWorship = 112,
    kGetHero = 113,     // uint64 member, uint32 hero
    kKickMember = 114,  // uint64 member
    kLeave = 115,
    kChangeLeader = 116,  // uint64 member; 0 calls a hand-over off
    kTakeWorshipMoney = 117,
    kHire = 118,        // uint64 member, uint32 hero, int32 EHeroLineUpType
    kChangeName = 119,  // string name
    kChangeJob = 120,   // uint64 member: an elder becomes a member, a member an elder
    kKickLeader = 121,
    kDecideKickLeader = 122,  // bool: the leader gives way or stays
    kCancelKickLeader = 123,
};
constexpr const char* SystemOf(Id) {
    return kFamilySystemName;
}
}  // namespace c2s_family

namespace s2c_family {
enum Id : int16_t {
    kOwn = 101,                  // SOwnFamily
    kJoinList = 102,             // byte count, FamilyBase each
    kMembersTold = 103,          // nothing: the window of a member may show what 119 has brought
    kCreated = 104,              // byte code
    kJoined = 105,               // byte code, uint32 seconds to wait
    kFound = 106,                // byte code
    kApplications = 107,         // uint16 count, FamilyApplyInfo each
    kApplicationDealt = 108,     // byte code, uint64 applicant, bool accepted
    kEmblemChanged = 109,        // string emblem
    kIntroductionChanged = 110,  // string text
    kHeroSet = 111,              // byte code; with 0: byte place, int32 roster position, FamilyGarrisonInfo
    kHeroCalledBack = 112,       // byte code, byte place
    kWorshipped = 113,           // byte code
    kWorship = 114,              // uint16 money that waits, byte worships today
    kHero = 115,                 // byte code; with 0: uint64 member, uint32 hero, the hero's form
    kMemberKicked = 116,         // byte code, uint64 member
    kLeft = 117,
    kLeaderChanging = 118,   // byte code, uint64 member, uint32 time
    kMembers = 119,          // FamilyInfo::SerializeMembers
    kWorshipMoney = 120,     // uint16 money that waits
    kHired = 121,            // SHireReply; with code 0 the hero's form
    kNameChanged = 122,      // byte code; with 0: string name
    kJobChanged = 123,       // byte code, uint64 member, byte EFamilyJob
    kLeaderVoteBegun = 124,  // byte code
    kLeaderVoteDecided = 125,
    kLeaderVoteCancelled = 126,
};
constexpr const char* SystemOf(Id) {
    return kFamilySystemName;
}
}  // namespace s2c_family

// The player's own family. Without one the id is 0.
struct SOwnFamily {
    uint64_t id = 0;
    std::string name;
    int8_t worships = 0;  // today

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << id << name << worships).IsError(); }
};

struct SHireReply {
    uint8_t code = 0;
    uint64_t memberId = 0;
    int32_t lineUpKind = 0;  // as in the request
    uint32_t heroId = 0;

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << code << memberId << lineUpKind << heroId).IsError(); }
};
