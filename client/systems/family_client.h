#pragma once

#include <string>
#include <vector>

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
    template <class... Fields>
    void Send(int16_t id, int16_t replyId, Fields... fields) const;

    void Event_CrePostEnterWorld(CGameCreature* creature);
    void Event_CrePostLeaveWorld(CGameCreature* creature);
    void Event_RosterRead(CGameUser* user);

    int RC_Init(qo_lib::QoPacket& in);
    int RC_JoinList(qo_lib::QoPacket& in);
    int RC_MemberList(qo_lib::QoPacket& in);
    int RC_JoinFamily(qo_lib::QoPacket& in);
    int RC_Code(qo_lib::QoPacket& in);  // created or found
    int RC_GetApply(qo_lib::QoPacket& in);
    int RC_DealApply(qo_lib::QoPacket& in);
    int RC_ChangeEmblem(qo_lib::QoPacket& in);
    int RC_ChangeIntroduction(qo_lib::QoPacket& in);
    int RC_ChangeName(qo_lib::QoPacket& in);
    int RC_Worship(qo_lib::QoPacket& in);
    int RC_WorshipOpen(qo_lib::QoPacket& in);
    int RC_GetWorshipMoney(qo_lib::QoPacket& in);
    int RC_KickMember(qo_lib::QoPacket& in);
    int RC_LeaveFamily(qo_lib::QoPacket& in);
    int RC_ChangeLeader(qo_lib::QoPacket& in);
    int RC_MemberInfo(qo_lib::QoPacket& in);
    int RC_ChangeMemberJob(qo_lib::QoPacket& in);
    int RC_KickLeader(qo_lib::QoPacket& in);
    int RC_AskAnew(qo_lib::QoPacket& in);  // the vote is over

    std::vector<FamilyBase> m_joinList;
    uint64_t m_wantedFamily = 0;  // that the player is searching for
    bool m_asksForWorship = false;
};

CGsFamilyMgrClt* FamilyMgrSystem();  // null without a world
