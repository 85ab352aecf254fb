#pragma once

#include <memory>
#include <vector>

#include "common/model/user/line_up.h"
#include "common/systems/family/family_member.h"
#include "qo_lib/packet.h"

namespace qo_lib {
class QoDict;
}

class CStoredFields;

enum EFamilyJoinType : uint8_t { kAdmitsNobody = 0, kAdmitsAtOnce = 1, kAdmitsApplicants = 2 };

// What everybody can see of a family.
struct FamilyBase {
    // A member who will become leader at a given time. After it has been called off, the time says when that happened.
    struct Succession {
        uint64_t memberId = 0;
        uint32_t time = 0;
    };

    bool Serialize(qo_lib::QoPacket& packet);

    uint64_t id = 0;
    std::string name;
    std::string emblem;
    std::string introduction;
    uint16_t renames = 0;

    uint16_t applyLevel = 1;
    uint8_t joinType = kAdmitsApplicants;
    uint16_t memberCount = 0;
    uint16_t maxMembers = 5;

    uint8_t level = 1;
    uint32_t exp = 0;
    uint32_t needExp = 0;  // 0 at the last level

    Succession handOver;    // by the leader's will
    Succession deposition;  // from a leader who has been away for too long
    std::string deposerName;
};

// A whole family with its members and applicants. Its members' users share it: make it with make_shared.
class FamilyInfo : public FamilyBase, public std::enable_shared_from_this<FamilyInfo> {
public:
    using Member = std::shared_ptr<FamilyMemberInfo>;

    FamilyMemberInfo* FindMember(uint64_t memberId) const;
    FamilyMemberInfo* GetLeader();  // a family without one makes its first member leader
    int GetEldersNum() const;
    bool CheckCanJoin() const { return joinType != kAdmitsNobody && memberCount < maxMembers; }
    void AddMember(const SFamilyPerson& person);
    void AddMember(CGameUser& user);
    void RemoveMember(uint64_t memberId, bool left);  // anybody who hasn't left voluntarily is recorded as removed

    // Keeps only the hired heroes who are still fighting, because the player of this device has no family any more.
    void Clear();

    // A member's user has changed.
    void MemberChangeName(const CGameUser& user);
    void MemberChangeHead(const CGameUser& user);
    void MemberChangeLevel(const CGameUser& user);
    void MemberChangeVipLevel(const CGameUser& user);
    void ReloadMemberData(const CGameUser& user);

    FamilyApplyInfo& AddApply(const CGameUser& user);  // the caller sets its expiry time
    FamilyApplyInfo* FindApply(uint64_t userId);
    void RemoveApply(uint64_t userId);
    void AutoRemoveApply();    // the expired ones
    int GetApplySize() const;  // the requests that haven't been handled yet

    void AddExp(int amount);
    void GetFamilyInfo();  // takes the values of its level from the table

    bool CanKickLeader();
    void CheckChangeLeader();
    bool CheckKickLeader();                // true when the leader has been deposed
    void CallOff(Succession& succession);  // the hand-over or the deposition
    void Tick();

    // The family with its members and their garrisons. Reading replaces the members. Heroes that the player has looked
    // at or hired stay in their places. A hired hero without a place stays until it has left its map. A damaged form
    // changes nothing.
    bool SerializeMembers(qo_lib::QoPacket& packet);
    void ReloadMemberPak() { ++m_memberPakVersion; }  // the members must be sent again
    uint32_t GetMemberPakVersion() const { return m_memberPakVersion; }

    bool Save(qo_lib::QoDict& record);  // without id, name and emblem
    bool Load(qo_lib::QoDict& record);

    std::vector<Member> members;
    std::vector<FamilyApplyInfo> applications;
    std::vector<FamilyKickInfo> kicked;
    uint16_t perExp = 1000;
    uint32_t worshipBonus = 0;  // salutes a day, in addition to those of the VIP level

private:
    template <class Change>
    void ChangeMember(const CGameUser& user, Change change);
    bool Succeed(Succession& succession);
    void KeepUntold(const std::vector<Member>& before);
    void StoreFields(CStoredFields& fields);

    std::vector<COwnedNpc> m_stillFighting;
    uint32_t m_memberPakVersion = 1;
    uint32_t m_nextSaveTime = 0;
    uint32_t m_lastUpdateDay = 0;
};

FamilyMemberInfo* FindOwnFamilyMember(const CGameUser& user);  // null without a family
// The place in the garrisons of the player's family where that hero stands, or null. A client only holds the hero
// itself after looking at it or hiring it.
FamilyGarrisonInfo* FindGarrison(const CGameUser& user, uint64_t memberId, uint32_t heroId);
CGameNpc* FindHiredHero(const CGameUser& user, const SHire& hire);
CGameNpc* TakeHiredHero(const CGameUser& user, const SHire& hire);  // for a fight; the next fight costs gold again
// Marks the player's heroes who stand in the player's garrison. They can't work in the mines at the same time, and the
// other way round.
void MarkGarrison(const CGameUser& user);
