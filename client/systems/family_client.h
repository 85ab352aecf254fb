#pragma once

#include <string>
#include <vector>

#include "common/protocol/family.h"
#include "common/systems/family/family_system.h"
#include "common/world/events.h"

class CGameCreature;

extern qo_lib::QoEventDefine CEV_FAMILY_OWN;           // the player's family, or that there is none, has arrived
extern qo_lib::QoEventDefine CEV_FAMILY_JOIN_LIST;     // the families that the player can join have arrived
extern qo_lib::QoEventDefine CEV_FAMILY_FOUND;         // const FamilyBase*: the family that the player has searched for
extern qo_lib::QoEventDefine CEV_FAMILY_MEMBERS;       // the player's family and its members have changed
extern qo_lib::QoEventDefine CEV_FAMILY_APPLICATIONS;  // so are those who want to join it
extern qo_lib::QoEventDefine CEV_FAMILY_CHANGED;       // the player has changed its emblem, motto or name
extern qo_lib::QoEventDefine CEV_FAMILY_WORSHIP;       // bool the player has asked for it: the gold from salutes
extern qo_lib::QoEventDefine CEV_FAMILY_WORSHIPPED;    // the player has saluted a member
extern qo_lib::QoEventDefine CEV_FAMILY_ERROR;         // int EFamilyError, which may also be good news

// The game system "family" on the client: the player's family as the server has sent it, and the player's requests.
//
// CGameUser::family.record exists from the entry into the world on, and is empty while the player has no family. A new
// list of members may arrive at any moment and replaces them all, so nobody may keep a pointer to one. Their garrisons
// have their own class, see garrison_client.h.
class CGsFamilyMgrClt : public CGsFamilyMgr {
    QO_CLASS(CGsFamilyMgrClt)

public:
    bool Init(const qo_lib::QoIni& config) override;

    const std::vector<FamilyBase>& GetJoinList() const { return m_joinList; }

    // The windows run the checks before these.
    void Send_OpenFamily() const;
    void Send_CreateFamily(const std::string& name, const std::string& emblem) const;
    void Send_JoinFamily(uint64_t familyId) const;
    void Send_FindFamily(uint64_t familyId);
    void Send_LeaveFamily() const;

    void Send_GetApply() const;
    void Send_DealApply(uint64_t userId, bool accept) const;
    void Send_ChangeEmblem(const std::string& emblem) const;
    void Send_ChangeIntroduction(const std::string& text) const;
    void Send_ChangeName(const std::string& name) const;

    void Send_KickMember(uint64_t memberId) const;
    void Send_ChangeMemberJob(uint64_t memberId) const;
    void Send_ChangeLeader(uint64_t memberId) const;  // 0 calls the hand-over off
    void Send_KickLeader() const;
    void Send_DelKickLeader(bool agree) const;
    void Send_CancelKickLeader() const;

    void Send_Worship(uint64_t memberId) const;
    void Send_WorshipOpen(bool opens = true);  // the answer then opens its window
    void Send_GetWorshipMoney() const;

private:
    void Event_CrePostEnterWorld(CGameCreature* creature);
    void Event_CrePostLeaveWorld(CGameCreature* creature);
    void Event_RosterRead(CGameUser* user);

    void RC_Init(CGameUser& user, const SOwnFamily& own);
    void RC_JoinList(CGameUser&, Rows<uint8_t, FamilyBase> families);
    void RC_MemberList(CGameUser&);
    void RC_JoinFamily(CGameUser& user, EFamilyError code, uint32_t waitSeconds);
    void RC_Code(CGameUser&, EFamilyError code);  // created or found
    void RC_GetApply(CGameUser& user, Rows<uint16_t, FamilyApplyInfo> applications);
    void RC_DealApply(CGameUser&, EFamilyError code, uint64_t, bool);
    void RC_ChangeEmblem(CGameUser& user, const std::string& emblem);
    void RC_ChangeIntroduction(CGameUser& user, const std::string& text);
    void RC_ChangeName(CGameUser& user, const Result<EFamilyError, std::string>& name);
    void RC_Worship(CGameUser&, EFamilyError code);
    void RC_WorshipOpen(CGameUser& user, uint16_t money, int8_t worships);
    void RC_GetWorshipMoney(CGameUser& user, uint16_t money);
    void RC_KickMember(CGameUser& user, EFamilyError code, uint64_t memberId);
    void RC_LeaveFamily(CGameUser& user);
    void RC_ChangeLeader(CGameUser& user, EFamilyError code, uint64_t memberId, uint32_t time);
    void RC_MemberInfo(CGameUser& user, SFamilyMembers&& members);
    void RC_ChangeMemberJob(CGameUser& user, EFamilyError code, uint64_t memberId, EFamilyJob job);
    void RC_KickLeader(CGameUser& user, EFamilyError code);
    void RC_AskAnew(CGameUser&);  // the vote is over

    std::vector<FamilyBase> m_joinList;
    uint64_t m_wantedFamily = 0;  // that the player is searching for
    bool m_asksForWorship = false;
};

CGsFamilyMgrClt* FamilyMgrSystem();  // null without a world
FamilyInfo* OwnFamily();             // the player's, as CGameUser::family.record
