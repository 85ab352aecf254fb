#pragma once

#include <cstdint>
#include <string>

#include "common/model/user/line_up.h"
#include "common/systems/family/family.h"
#include "common/systems/family/family_system.h"
#include "common/systems/hero/sent_hero.h"
#include "common/world/message.h"

// The messages of the game system "family". Members and applicants are named by the ids of their roles, families by
// their own.

inline constexpr char kFamilySystemName[] = "family";

// The family's members, read into its record.
using SFamilyMembers = Form<&FamilyInfo::SerializeMembers>;

// The player's own family. Without one the id is 0.
struct SOwnFamily {
    uint64_t id = 0;
    std::string name;
    int8_t worships = 0;  // today

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << id << name << worships).IsError(); }
};

// What has come into a place of the player's garrison.
struct SGarrisonChange {
    uint8_t place = 0;
    int32_t rosterPosition = 0;
    Sent<FamilyGarrisonInfo> hero;

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << place << rosterPosition << hero).IsError(); }
};

// A hero in a member's garrison.
struct SGarrisonHero {
    uint64_t memberId = 0;
    uint32_t heroId = 0;
    SSentHero hero;

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << memberId << heroId << hero).IsError(); }
};

struct SHireReply {
    EFamilyError code = kFamilyOk;
    uint64_t memberId = 0;
    EHeroLineUpType lineUpKind{};  // as in the request
    uint32_t heroId = 0;

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << code << memberId << lineUpKind << heroId).IsError(); }
};

struct SHiredHero {
    SHireReply reply;
    SSentHero hero;  // only with kFamilyOk

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << reply;
        if (reply.code == kFamilyOk && !packet.IsError()) packet << hero;
        return !packet.IsError();
    }
};

namespace s2c_family {
template <class... Fields>
using Message = SystemMessage<kFamilySystemName, Fields...>;

constexpr Message<SOwnFamily> kOwn{101};
constexpr Message<Rows<uint8_t, FamilyBase>> kJoinList{102};
constexpr Message<> kMembersTold{103};  // the window of a member may show what kMembers has brought
constexpr Message<EFamilyError> kCreated{104};
constexpr Message<EFamilyError, uint32_t> kJoined{105};  // error, seconds to wait
constexpr Message<EFamilyError> kFound{106};
constexpr Message<Rows<uint16_t, FamilyApplyInfo>> kApplications{107};
constexpr Message<EFamilyError, uint64_t, bool> kApplicationDealt{108};  // error, applicant, accepted
constexpr Message<std::string> kEmblemChanged{109};
constexpr Message<std::string> kIntroductionChanged{110};
constexpr Message<Result<EFamilyError, SGarrisonChange>> kHeroSet{111};
constexpr Message<EFamilyError, uint8_t> kHeroCalledBack{112};  // error, garrison place
constexpr Message<EFamilyError> kWorshipped{113};
constexpr Message<uint16_t, int8_t> kWorship{114};  // money that waits, worships today
constexpr Message<Result<EFamilyError, SGarrisonHero>> kHero{115};
constexpr Message<EFamilyError, uint64_t> kMemberKicked{116};  // error, member
constexpr Message<> kLeft{117};
constexpr Message<EFamilyError, uint64_t, uint32_t> kLeaderChanging{118};  // error, member, time
constexpr Message<SFamilyMembers> kMembers{119};
constexpr Message<uint16_t> kWorshipMoney{120};  // money that waits
constexpr Message<SHiredHero> kHired{121};
constexpr Message<Result<EFamilyError, std::string>> kNameChanged{122};
constexpr Message<EFamilyError, uint64_t, EFamilyJob> kJobChanged{123};  // error, member, new job
constexpr Message<EFamilyError> kLeaderVoteBegun{124};
constexpr Message<> kLeaderVoteDecided{125};
constexpr Message<> kLeaderVoteCancelled{126};
}  // namespace s2c_family

namespace c2s_family {
template <class... Fields>
using Request = SystemRequest<kFamilySystemName, Fields...>;

constexpr Request<> kOpen{101};
constexpr Request<std::string, std::string> kCreate{102, s2c_family::kCreated};  // name, emblem
constexpr Request<uint64_t> kJoin{103, s2c_family::kJoined};                     // family
constexpr Request<uint64_t> kFind{104, s2c_family::kFound};                      // family
constexpr Request<> kGetApplications{105, s2c_family::kApplications};
constexpr Request<uint64_t, bool> kDealApplication{106, s2c_family::kApplicationDealt};  // applicant, accepted
constexpr Request<std::string> kChangeEmblem{107};
constexpr Request<std::string> kChangeIntroduction{108};
constexpr Request<uint8_t, int32_t> kSetHero{109, s2c_family::kHeroSet};     // garrison place, roster position
constexpr Request<uint8_t> kCallBackHero{110, s2c_family::kHeroCalledBack};  // garrison place
constexpr Request<uint64_t> kWorship{111, s2c_family::kWorshipped};          // member
constexpr Request<> kOpenWorship{112, s2c_family::kWorship};
constexpr Request<uint64_t, uint32_t> kGetHero{113, s2c_family::kHero};  // member, hero
constexpr Request<uint64_t> kKickMember{114};                            // member
constexpr Request<> kLeave{115};
constexpr Request<uint64_t> kChangeLeader{116};  // member; 0 calls a hand-over off
constexpr Request<> kTakeWorshipMoney{117, s2c_family::kWorshipMoney};
constexpr Request<uint64_t, uint32_t, EHeroLineUpType> kHire{118, s2c_family::kHired};  // member, hero, line-up
constexpr Request<std::string> kChangeName{119, s2c_family::kNameChanged};
constexpr Request<uint64_t> kChangeJob{120};  // member: an elder becomes a member, a member an elder
constexpr Request<> kKickLeader{121};
constexpr Request<bool> kDecideKickLeader{122};  // the leader gives way or stays
constexpr Request<> kCancelKickLeader{123};
}  // namespace c2s_family
