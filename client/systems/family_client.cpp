/*
 * Keeps the player's family in step with the server. A sender passes on a request and leaves the
 * family data untouched; the handlers registered in Init write the answers into CGameUser::family
 * and its record, then broadcast an event for the windows. The record is made and the family asked
 * for when the player's creature enters the world, and the record is dropped when it leaves, so
 * most handlers check for it first. Answers that carry a code go through IsRefused, which raises
 * the error event. Where a change is too wide to apply locally, the handler asks for the family
 * again.
 */
#include "client/systems/family_client.h"

#include <algorithm>
#include <utility>

#include "client/core/game_client.h"
#include "client/core/requests.h"
#include "common/data/resources.h"
#include "common/expr/interface_state.h"
#include "common/model/creature/creature_events.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/world.h"
#include "qo_lib/ini.h"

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

// The higher level first, then the older member.
bool FamilyMemberSort(const FamilyInfo::Member& a, const FamilyInfo::Member& b) {
    // The id settles equal levels, which gives a fixed order although std::sort is not stable.
    // Level 30 with id 7, level 30 with id 2 and level 41 with id 9 end up as 9, 2, 7.
    return a->level != b->level ? a->level > b->level : a->id < b->id;
}

// Shows the player the text for a code, unless the code is 0.
bool IsRefused(uint8_t code) {
    if (code != kFamilyOk) Broadcast(CEV_FAMILY_ERROR, int{code});
    // Every code but kFamilyOk counts as refused here, also one whose text is good news, so the
    // handlers that test this skip their change for it.
    return code != kFamilyOk;
}

}  // namespace

CGsFamilyMgrClt* FamilyMgrSystem() {
    return FindSystem<CGsFamilyMgrClt>(kFamilySystemName);
}

// The pointer doesn't own the record. Leaving the world releases it, so fetch it anew instead of
// keeping it.
FamilyInfo* OwnFamily() {
    return GetUser() ? GetUser()->family.record.get() : nullptr;
}

bool CGsFamilyMgrClt::Init(const qo_lib::QoIni& config) {
    // The base class goes first, and when it fails no command or listener is registered.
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

void CGsFamilyMgrClt::Send_OpenFamily() const {
    Ask(c2s_family::kOpen);
}
void CGsFamilyMgrClt::Send_CreateFamily(const std::string& name, const std::string& emblem) const {
    Ask(c2s_family::kCreate, name, emblem);
}
void CGsFamilyMgrClt::Send_JoinFamily(uint64_t familyId) const {
    Ask(c2s_family::kJoin, familyId);
}
void CGsFamilyMgrClt::Send_FindFamily(uint64_t familyId) {
    // Remembered because the result arrives as a join list, and RC_JoinList needs the id to tell
    // the two apart.
    m_wantedFamily = familyId;
    Ask(c2s_family::kFind, familyId);
}
void CGsFamilyMgrClt::Send_LeaveFamily() const {
    Ask(c2s_family::kLeave);
}
void CGsFamilyMgrClt::Send_GetApply() const {
    Ask(c2s_family::kGetApplications);
}
void CGsFamilyMgrClt::Send_DealApply(uint64_t userId, bool accept) const {
    Ask(c2s_family::kDealApplication, userId, accept);
}
void CGsFamilyMgrClt::Send_ChangeEmblem(const std::string& emblem) const {
    Ask(c2s_family::kChangeEmblem, emblem);
}
void CGsFamilyMgrClt::Send_ChangeIntroduction(const std::string& text) const {
    Ask(c2s_family::kChangeIntroduction, text);
}
void CGsFamilyMgrClt::Send_ChangeName(const std::string& name) const {
    Ask(c2s_family::kChangeName, name);
}
void CGsFamilyMgrClt::Send_KickMember(uint64_t memberId) const {
    Ask(c2s_family::kKickMember, memberId);
}
void CGsFamilyMgrClt::Send_ChangeMemberJob(uint64_t memberId) const {
    Ask(c2s_family::kChangeJob, memberId);
}
void CGsFamilyMgrClt::Send_ChangeLeader(uint64_t memberId) const {
    Ask(c2s_family::kChangeLeader, memberId);
}
void CGsFamilyMgrClt::Send_KickLeader() const {
    Ask(c2s_family::kKickLeader);
}
void CGsFamilyMgrClt::Send_DelKickLeader(bool agree) const {
    Ask(c2s_family::kDecideKickLeader, agree);
}
void CGsFamilyMgrClt::Send_CancelKickLeader() const {
    Ask(c2s_family::kCancelKickLeader);
}
void CGsFamilyMgrClt::Send_Worship(uint64_t memberId) const {
    Ask(c2s_family::kWorship, memberId);
}
void CGsFamilyMgrClt::Send_WorshipOpen(bool opens) {
    // Or-ed, so that a quiet request can't cancel an earlier one that is to open the window: true
    // followed by false stays true until RC_WorshipOpen clears it.
    m_asksForWorship |= opens;
    Ask(c2s_family::kOpenWorship);
}
void CGsFamilyMgrClt::Send_GetWorshipMoney() const {
    Ask(c2s_family::kTakeWorshipMoney);
}

void CGsFamilyMgrClt::Event_CrePostEnterWorld(CGameCreature* creature) {
    CGameUser* user = GetUser();
    // The event is raised for other creatures too, and only the player's own matters here.
    if (!user || creature != user) return;
    // Made before the request goes out, because the handlers store the answers in it. A record
    // that is already there is kept.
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

void CGsFamilyMgrClt::RC_Init(CGameUser& user, const SOwnFamily& own) {
    user.family.id = own.id;
    user.family.name = own.name;
    user.family.worships = own.worships;
    // Id 0 means no family. The record is emptied but stays in place, so pointers to the record
    // itself hold, while those to its members don't.
    if (own.id == 0 && user.family.record) {
        user.family.record->Clear();
        MarkGarrison(user);
        Broadcast(CEV_FAMILY_MEMBERS);
    }
    App()->SendRegister(0);
    Broadcast(CEV_FAMILY_OWN);
}

// What a search has found comes as a list of its own, and leaves the others as they are.
void CGsFamilyMgrClt::RC_JoinList(CGameUser&, Rows<uint8_t, FamilyBase> families) {
    // A search result is a list with exactly the wanted family. While 77 is wanted, a list of 77
    // and 80 is taken as the join list and the search goes on waiting.
    if (m_wantedFamily != 0 && families.size() == 1 && families.front().id == m_wantedFamily) {
        // Cleared before the event, so a listener can start another search at once without losing
        // its id.
        m_wantedFamily = 0;
        // The pointer leads into this call's own list, which is gone when the handler returns. A
        // listener has to copy what it wants to keep.
        Broadcast(CEV_FAMILY_FOUND, static_cast<const FamilyBase*>(&families.front()));
        return;
    }
    m_joinList = std::move(families);
    // Counted from m_joinList, since the list has just been moved out of families.
    g_familyCanJoin = static_cast<int32_t>(m_joinList.size());
    Broadcast(CEV_FAMILY_JOIN_LIST);
}

void CGsFamilyMgrClt::RC_MemberList(CGameUser&) {
    Broadcast(CEV_FAMILY_MEMBERS);
}

void CGsFamilyMgrClt::RC_Code(CGameUser&, EFamilyError code) {
    // The result is not needed: a refusal raises the error event, and success changes nothing
    // here.
    IsRefused(code);
}

void CGsFamilyMgrClt::RC_JoinFamily(CGameUser& user, EFamilyError code, uint32_t waitSeconds) {
    // Stored before the code is looked at, so a refusal brings the waiting time as well.
    user.family.waitSeconds = waitSeconds;
    IsRefused(code);
}

void CGsFamilyMgrClt::RC_GetApply(CGameUser& user, Rows<uint16_t, FamilyApplyInfo> applications) {
    if (!user.family.record) return;
    user.family.record->applications = std::move(applications);
    Broadcast(CEV_FAMILY_APPLICATIONS);
}

void CGsFamilyMgrClt::RC_DealApply(CGameUser&, EFamilyError code, uint64_t, bool) {
    // An accepted or declined application may change the family, so it is asked for again on
    // success. The applications are asked for in both cases, which also refreshes the list after a
    // refusal.
    if (!IsRefused(code)) Send_OpenFamily();
    Send_GetApply();
}

void CGsFamilyMgrClt::RC_ChangeEmblem(CGameUser& user, const std::string& emblem) {
    if (user.family.record) user.family.record->emblem = emblem;
    Broadcast(CEV_FAMILY_CHANGED);
}

void CGsFamilyMgrClt::RC_ChangeIntroduction(CGameUser& user, const std::string& text) {
    if (user.family.record) user.family.record->introduction = text;
    Broadcast(CEV_FAMILY_CHANGED);
}

void CGsFamilyMgrClt::RC_ChangeName(CGameUser& user, const Result<EFamilyError, std::string>& name) {
    if (IsRefused(name.code) || !user.family.record) return;
    // The name is held twice, for the user and in the record, and both must change together.
    user.family.name = user.family.record->name = name.value;
    // The answer carries no count of renames, so the client keeps its own in step.
    ++user.family.record->renames;
    Broadcast(CEV_FAMILY_CHANGED);
}

void CGsFamilyMgrClt::RC_Worship(CGameUser&, EFamilyError code) {
    if (!IsRefused(code)) Broadcast(CEV_FAMILY_WORSHIPPED);
}

void CGsFamilyMgrClt::RC_WorshipOpen(CGameUser& user, uint16_t money, int8_t worships) {
    user.family.worships = worships;
    if (FamilyMemberInfo* self = FindOwnFamilyMember(user)) self->worshipMoney = money;
    // The flag is read and cleared before the listeners run. The first answer after a request to
    // open gives true, and a further one gives false unless it was asked for again.
    Broadcast(CEV_FAMILY_WORSHIP, std::exchange(m_asksForWorship, false));
}

void CGsFamilyMgrClt::RC_GetWorshipMoney(CGameUser& user, uint16_t money) {
    if (FamilyMemberInfo* self = FindOwnFamilyMember(user)) self->worshipMoney = money;
    // Always false: taking the gold refreshes an open window but opens none, and a pending request
    // to open keeps its flag.
    Broadcast(CEV_FAMILY_WORSHIP, false);
}

void CGsFamilyMgrClt::RC_KickMember(CGameUser& user, EFamilyError code, uint64_t memberId) {
    // When the player is the one removed, nothing is done here; RC_LeaveFamily is the handler that
    // clears the player's own family.
    if (IsRefused(code) || !user.family.record || memberId == user.GetDbId()) return;
    user.family.record->RemoveMember(memberId, false);
    Broadcast(CEV_FAMILY_MEMBERS);
}

void CGsFamilyMgrClt::RC_LeaveFamily(CGameUser& user) {
    user.family.id = 0;
    user.family.name.clear();
    if (user.family.record) user.family.record->Clear();
    // Follows the clearing, so that the marks are set from the empty record.
    MarkGarrison(user);
    Broadcast(CEV_FAMILY_MEMBERS);
    Send_OpenFamily();  // for the families that the player can join now
}

void CGsFamilyMgrClt::RC_ChangeLeader(CGameUser& user, EFamilyError code, uint64_t memberId, uint32_t time) {
    if (IsRefused(code) || !user.family.record) return;
    // Notes just the pending hand-over and its time. The jobs of the members stay as they are.
    user.family.record->handOver = {memberId, time};
    Broadcast(CEV_FAMILY_MEMBERS);
}

void CGsFamilyMgrClt::RC_MemberInfo(CGameUser& user, SFamilyMembers&& members) {
    // The copy of the shared pointer keeps the record alive through the whole handler. Without a
    // record the message is read into a temporary one, which is dropped at the end.
    const auto record = user.family.record ? user.family.record : std::make_shared<FamilyInfo>();
    // A message that can't be read ends here, with no sorting, marking or event.
    if (!members.Read(*record)) return;
    std::sort(record->members.begin(), record->members.end(), FamilyMemberSort);
    MarkGarrison(user);
    Broadcast(CEV_FAMILY_MEMBERS);
}

void CGsFamilyMgrClt::RC_ChangeMemberJob(CGameUser& user, EFamilyError code, uint64_t memberId, EFamilyJob job) {
    if (IsRefused(code) || !user.family.record) return;
    // An unknown member is skipped. The pointer is used at once, as the next list of members would
    // make it invalid.
    if (FamilyMemberInfo* member = user.family.record->FindMember(memberId)) member->job = job;
    Broadcast(CEV_FAMILY_MEMBERS);
}

void CGsFamilyMgrClt::RC_KickLeader(CGameUser& user, EFamilyError code) {
    if (IsRefused(code) || !user.family.record) return;
    const uint32_t wait = GetSpecialSetting("family", "kick_leader_wait");
    // The answer brings no deadline, so it is worked out from the server's clock: at time 1000
    // with a setting of 600 it is 1600. The player is entered as the one who began the vote.
    user.family.record->deposition = {user.GetDbId(), GetServerTime() + wait};
    user.family.record->deposerName = user.name;
    Broadcast(CEV_FAMILY_MEMBERS);
}

void CGsFamilyMgrClt::RC_AskAnew(CGameUser&) {
    // The outcome isn't applied locally; the family is asked for again and arrives with the result
    // in it.
    Send_OpenFamily();
}
