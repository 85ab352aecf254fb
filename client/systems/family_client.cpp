#include "client/systems/family_client.h"

#include <algorithm>
#include <utility>

#include "client/core/game_client.h"
#include "common/data/resources.h"
#include "common/expr/interface_state.h"
#include "common/model/creature/creature_events.h"
#include "common/model/creature/npc.h"
#include "common/model/record/record_io.h"
#include "common/model/user/user.h"
#include "common/protocol/family.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/world.h"
#include "qo_lib/ini.h"

using qo_lib::QoPacket;

QO_DEFINE_CLASS(CGsFamilyMgrClt, CGsFamilyMgr, 0)

qo_lib::QoEventDefine CEV_FAMILY_OWN("FamilyOwn", "");
qo_lib::QoEventDefine CEV_FAMILY_JOIN_LIST("FamilyJoinList", "");
qo_lib::QoEventDefine CEV_FAMILY_FOUND("FamilyFound", "p");
qo_lib::QoEventDefine CEV_FAMILY_MEMBERS("FamilyMembers", "");
qo_lib::QoEventDefine CEV_FAMILY_APPLICATIONS("FamilyApplications", "");
qo_lib::QoEventDefine CEV_FAMILY_CHANGED("FamilyChanged", "");
qo_lib::QoEventDefine CEV_FAMILY_WORSHIP("FamilyWorship", "b");
qo_lib::QoEventDefine CEV_FAMILY_WORSHIPPED("FamilyWorshipped", "");
qo_lib::QoEventDefine CEV_FAMILY_ERROR("FamilyError", "i");

namespace {

constexpr int16_t kNoReply = 0;

// The higher level first, then the older member.
bool FamilyMemberSort(const FamilyInfo::Member& a, const FamilyInfo::Member& b) {
    return a->level != b->level ? a->level > b->level : a->id < b->id;
}

// Shows the player the text for a code, unless the code is 0.
bool IsRefused(uint8_t code) {
    if (code != kFamilyOk) Broadcast(CEV_FAMILY_ERROR, int{code});
    return code != kFamilyOk;
}

}  // namespace

CGsFamilyMgrClt* FamilyMgrSystem() {
    return FindSystem<CGsFamilyMgrClt>(kFamilySystemName);
}

bool CGsFamilyMgrClt::Init(const qo_lib::QoIni& config) {
    if (!CGsFamilyMgr::Init(config)) return false;
    using Self = CGsFamilyMgrClt;
    using namespace s2c_family;
    static const Command<Self> kCommands[] = {
        {kOwn, &Self::RC_Init, "s2c_family_info"},
        {kJoinList, &Self::RC_JoinList, "s2c_family_join_list"},
        {kMembersTold, &Self::RC_MemberList, "s2c_family_member_list"},
        {kCreated, &Self::RC_Code, "s2c_family_create_back"},
        {kJoined, &Self::RC_JoinFamily, "s2c_family_join_back"},
        {kFound, &Self::RC_Code, "s2c_family_find_back"},
        {kApplications, &Self::RC_GetApply, "s2c_family_get_apply_back"},
        {kApplicationDealt, &Self::RC_DealApply, "s2c_family_deal_apply_back"},
        {kEmblemChanged, &Self::RC_ChangeEmblem, "s2c_family_change_emblem_back"},
        {kIntroductionChanged, &Self::RC_ChangeIntroduction, "s2c_family_change_introduction_back"},
        {kWorshipped, &Self::RC_Worship, "s2c_family_worship_back"},
        {kWorship, &Self::RC_WorshipOpen, "s2c_family_worship_open_back"},
        {kMemberKicked, &Self::RC_KickMember, "s2c_family_kick_member_back"},
        {kLeft, &Self::RC_LeaveFamily, "s2c_family_leave_back"},
        {kLeaderChanging, &Self::RC_ChangeLeader, "s2c_family_change_leader_back"},
        {kMembers, &Self::RC_MemberInfo, "s2c_family_member_info"},
        {kWorshipMoney, &Self::RC_GetWorshipMoney, "s2c_family_get_worship_money_back"},
        {kNameChanged, &Self::RC_ChangeName, "s2c_family_change_name_back"},
        {kJobChanged, &Self::RC_ChangeMemberJob, "s2c_family_change_member_job_back"},
        {kLeaderVoteBegun, &Self::RC_KickLeader, "s2c_family_kick_leader_back"},
        {kLeaderVoteDecided, &Self::RC_AskAnew, "s2c_family_del_kick_leader_back"},
        {kLeaderVoteCancelled, &Self::RC_AskAnew, "s2c_family_cancel_kick_leader_back"},
    };
    RegisterCmd(this, kCommands);
    Listen(EVENT_CRE_ENTERWORLD, this, &Self::Event_CrePostEnterWorld);
    Listen(EVENT_CRE_LEAVEWORLD, this, &Self::Event_CrePostLeaveWorld);
    Listen(EVENT_ROSTER_READ, this, &Self::Event_RosterRead);
    return true;
}

// With the id of its reply, the player waits for that: where a second tap would pay or ask twice.
template <class... Fields>
void CGsFamilyMgrClt::Send(int16_t id, int16_t replyId, Fields... fields) const {
    if (GetUser()) App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), id), fields...), replyId);
}

void CGsFamilyMgrClt::Send_OpenFamily() const {
    Send(c2s_family::kOpen, kNoReply);
}
void CGsFamilyMgrClt::Send_CreateFamily(const std::string& name, const std::string& emblem) const {
    Send(c2s_family::kCreate, s2c_family::kCreated, name, emblem);
}
void CGsFamilyMgrClt::Send_JoinFamily(uint64_t familyId) const {
    Send(c2s_family::kJoin, s2c_family::kJoined, familyId);
}
void CGsFamilyMgrClt::Send_FindFamily(uint64_t familyId) {
    m_wantedFamily = familyId;
    Send(c2s_family::kFind, s2c_family::kFound, familyId);
}
void CGsFamilyMgrClt::Send_LeaveFamily() const {
    Send(c2s_family::kLeave, kNoReply);
}
void CGsFamilyMgrClt::Send_GetApply() const {
    Send(c2s_family::kGetApplications, s2c_family::kApplications);
}
void CGsFamilyMgrClt::Send_DealApply(uint64_t userId, bool accept) const {
    Send(c2s_family::kDealApplication, s2c_family::kApplicationDealt, userId, accept);
}
void CGsFamilyMgrClt::Send_ChangeEmblem(const std::string& emblem) const {
    Send(c2s_family::kChangeEmblem, kNoReply, emblem);
}
void CGsFamilyMgrClt::Send_ChangeIntroduction(const std::string& text) const {
    Send(c2s_family::kChangeIntroduction, kNoReply, text);
}
void CGsFamilyMgrClt::Send_ChangeName(const std::string& name) const {
    Send(c2s_family::kChangeName, s2c_family::kNameChanged, name);
}
void CGsFamilyMgrClt::Send_KickMember(uint64_t memberId) const {
    Send(c2s_family::kKickMember, kNoReply, memberId);
}
void CGsFamilyMgrClt::Send_ChangeMemberJob(uint64_t memberId) const {
    Send(c2s_family::kChangeJob, kNoReply, memberId);
}
void CGsFamilyMgrClt::Send_ChangeLeader(uint64_t memberId) const {
    Send(c2s_family::kChangeLeader, kNoReply, memberId);
}
void CGsFamilyMgrClt::Send_KickLeader() const {
    Send(c2s_family::kKickLeader, kNoReply);
}
void CGsFamilyMgrClt::Send_DelKickLeader(bool agree) const {
    Send(c2s_family::kDecideKickLeader, kNoReply, agree);
}
void CGsFamilyMgrClt::Send_CancelKickLeader() const {
    Send(c2s_family::kCancelKickLeader, kNoReply);
}
void CGsFamilyMgrClt::Send_Worship(uint64_t memberId) const {
    Send(c2s_family::kWorship, s2c_family::kWorshipped, memberId);
}
void CGsFamilyMgrClt::Send_WorshipOpen(bool opens) {
    m_asksForWorship |= opens;
    Send(c2s_family::kOpenWorship, s2c_family::kWorship);
}
void CGsFamilyMgrClt::Send_GetWorshipMoney() const {
    Send(c2s_family::kTakeWorshipMoney, s2c_family::kWorshipMoney);
}

void CGsFamilyMgrClt::Event_CrePostEnterWorld(CGameCreature* creature) {
    CGameUser* user = GetUser();
    if (!user || creature != user) return;
    if (!user->family.record) user->family.record = std::make_shared<FamilyInfo>();
    Send_OpenFamily();
}

void CGsFamilyMgrClt::Event_CrePostLeaveWorld(CGameCreature* creature) {
    if (GetUser() && creature == GetUser()) GetUser()->family.record = nullptr;
}

// The heroes are new, and their marks with them.
void CGsFamilyMgrClt::Event_RosterRead(CGameUser* user) {
    if (user && user == GetUser()) MarkGarrison(*user);
}

int CGsFamilyMgrClt::RC_Init(QoPacket& in) {
    SOwnFamily own;
    CGameUser* user = GetUser();
    if (!own.Serialize(in) || !user) return kUnreadable;
    user->family.id = own.id;
    user->family.name = own.name;
    user->family.worships = own.worships;
    if (own.id == 0 && user->family.record) {
        user->family.record->Clear();
        MarkGarrison(*user);
        Broadcast(CEV_FAMILY_MEMBERS);
    }
    App()->SendRegister(0);
    Broadcast(CEV_FAMILY_OWN);
    return kHandled;
}

// What a search has found comes as a list of its own, and leaves the others as they are.
int CGsFamilyMgrClt::RC_JoinList(QoPacket& in) {
    std::vector<FamilyBase> list;
    SerializeList<uint8_t>(in, list);
    if (in.IsError() || !GetUser()) return kUnreadable;
    if (m_wantedFamily != 0 && list.size() == 1 && list.front().id == m_wantedFamily) {
        m_wantedFamily = 0;
        Broadcast(CEV_FAMILY_FOUND, static_cast<const FamilyBase*>(&list.front()));
        return kHandled;
    }
    m_joinList = std::move(list);
    g_familyCanJoin = static_cast<int32_t>(m_joinList.size());
    Broadcast(CEV_FAMILY_JOIN_LIST);
    return kHandled;
}

int CGsFamilyMgrClt::RC_MemberList(QoPacket&) {
    Broadcast(CEV_FAMILY_MEMBERS);
    return kHandled;
}

int CGsFamilyMgrClt::RC_Code(QoPacket& in) {
    uint8_t code = 0;
    if (!in.ReadByte(code) || !GetUser()) return kUnreadable;
    IsRefused(code);
    return kHandled;
}

int CGsFamilyMgrClt::RC_JoinFamily(QoPacket& in) {
    uint8_t code = 0;
    uint32_t waitSeconds = 0;
    if ((in << code << waitSeconds).IsError() || !GetUser()) return kUnreadable;
    GetUser()->family.waitSeconds = waitSeconds;
    IsRefused(code);
    return kHandled;
}

int CGsFamilyMgrClt::RC_GetApply(QoPacket& in) {
    std::vector<FamilyApplyInfo> applications;
    SerializeList<uint16_t>(in, applications);
    if (in.IsError() || !GetUser()) return kUnreadable;
    if (!GetUser()->family.record) return kHandled;
    GetUser()->family.record->applications = std::move(applications);
    Broadcast(CEV_FAMILY_APPLICATIONS);
    return kHandled;
}

int CGsFamilyMgrClt::RC_DealApply(QoPacket& in) {
    uint8_t code = 0;
    uint64_t userId = 0;
    bool accepted = false;
    if ((in << code << userId << accepted).IsError() || !GetUser()) return kUnreadable;
    if (!IsRefused(code)) Send_OpenFamily();
    Send_GetApply();
    return kHandled;
}

int CGsFamilyMgrClt::RC_ChangeEmblem(QoPacket& in) {
    std::string emblem;
    if ((in << emblem).IsError() || !GetUser()) return kUnreadable;
    if (GetUser()->family.record) GetUser()->family.record->emblem = emblem;
    Broadcast(CEV_FAMILY_CHANGED);
    return kHandled;
}

int CGsFamilyMgrClt::RC_ChangeIntroduction(QoPacket& in) {
    std::string text;
    if ((in << text).IsError() || !GetUser()) return kUnreadable;
    if (GetUser()->family.record) GetUser()->family.record->introduction = text;
    Broadcast(CEV_FAMILY_CHANGED);
    return kHandled;
}

int CGsFamilyMgrClt::RC_ChangeName(QoPacket& in) {
    uint8_t code = 0;
    std::string name;
    in << code;
    if (code == kFamilyOk) in << name;
    CGameUser* user = GetUser();
    if (in.IsError() || !user) return kUnreadable;
    if (IsRefused(code) || !user->family.record) return kHandled;
    user->family.name = user->family.record->name = name;
    ++user->family.record->renames;
    Broadcast(CEV_FAMILY_CHANGED);
    return kHandled;
}

int CGsFamilyMgrClt::RC_Worship(QoPacket& in) {
    uint8_t code = 0;
    if (!in.ReadByte(code) || !GetUser()) return kUnreadable;
    if (!IsRefused(code)) Broadcast(CEV_FAMILY_WORSHIPPED);
    return kHandled;
}

int CGsFamilyMgrClt::RC_WorshipOpen(QoPacket& in) {
    uint16_t money = 0;
    int8_t worships = 0;
    if ((in << money << worships).IsError() || !GetUser()) return kUnreadable;
    GetUser()->family.worships = worships;
    if (FamilyMemberInfo* self = FindOwnFamilyMember(*GetUser())) self->worshipMoney = money;
    Broadcast(CEV_FAMILY_WORSHIP, std::exchange(m_asksForWorship, false));
    return kHandled;
}

int CGsFamilyMgrClt::RC_GetWorshipMoney(QoPacket& in) {
    uint16_t money = 0;
    if (!in.ReadWord(money) || !GetUser()) return kUnreadable;
    if (FamilyMemberInfo* self = FindOwnFamilyMember(*GetUser())) self->worshipMoney = money;
    Broadcast(CEV_FAMILY_WORSHIP, false);
    return kHandled;
}

int CGsFamilyMgrClt::RC_KickMember(QoPacket& in) {
    uint8_t code = 0;
    uint64_t memberId = 0;
    if ((in << code << memberId).IsError() || !GetUser()) return kUnreadable;
    if (IsRefused(code) || !GetUser()->family.record || memberId == GetUser()->GetDbId()) return kHandled;
    GetUser()->family.record->RemoveMember(memberId, false);
    Broadcast(CEV_FAMILY_MEMBERS);
    return kHandled;
}

int CGsFamilyMgrClt::RC_LeaveFamily(QoPacket&) {
    if (!GetUser()) return kHandled;
    GetUser()->family.id = 0;
    GetUser()->family.name.clear();
    if (GetUser()->family.record) GetUser()->family.record->Clear();
    MarkGarrison(*GetUser());
    Broadcast(CEV_FAMILY_MEMBERS);
    Send_OpenFamily();  // for the families that the player can join now
    return kHandled;
}

int CGsFamilyMgrClt::RC_ChangeLeader(QoPacket& in) {
    uint8_t code = 0;
    FamilyBase::Succession handOver;
    if ((in << code << handOver.memberId << handOver.time).IsError() || !GetUser()) return kUnreadable;
    if (IsRefused(code) || !GetUser()->family.record) return kHandled;
    GetUser()->family.record->handOver = handOver;
    Broadcast(CEV_FAMILY_MEMBERS);
    return kHandled;
}

int CGsFamilyMgrClt::RC_MemberInfo(QoPacket& in) {
    CGameUser* user = GetUser();
    const auto record = user && user->family.record ? user->family.record : std::make_shared<FamilyInfo>();
    if (!record->SerializeMembers(in) || !user) return kUnreadable;
    std::sort(record->members.begin(), record->members.end(), FamilyMemberSort);
    MarkGarrison(*user);
    Broadcast(CEV_FAMILY_MEMBERS);
    return kHandled;
}

int CGsFamilyMgrClt::RC_ChangeMemberJob(QoPacket& in) {
    uint8_t code = 0;
    uint64_t memberId = 0;
    uint8_t job = 0;
    if ((in << code << memberId << job).IsError() || !GetUser()) return kUnreadable;
    if (IsRefused(code) || !GetUser()->family.record) return kHandled;
    if (FamilyMemberInfo* member = GetUser()->family.record->FindMember(memberId)) member->job = job;
    Broadcast(CEV_FAMILY_MEMBERS);
    return kHandled;
}

int CGsFamilyMgrClt::RC_KickLeader(QoPacket& in) {
    uint8_t code = 0;
    const CGameUser* user = GetUser();
    if (!in.ReadByte(code) || !user) return kUnreadable;
    if (IsRefused(code) || !user->family.record) return kHandled;
    const uint32_t wait = GetSpecialSetting("family", "kick_leader_wait");
    user->family.record->deposition = {user->GetDbId(), GetServerTime() + wait};
    user->family.record->deposerName = user->name;
    Broadcast(CEV_FAMILY_MEMBERS);
    return kHandled;
}

int CGsFamilyMgrClt::RC_AskAnew(QoPacket&) {
    Send_OpenFamily();
    return kHandled;
}
