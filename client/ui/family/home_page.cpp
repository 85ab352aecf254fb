/*
 * Shows a member the own family, its members and a running vote against the leader. OnOpenUI is
 * the entry for every refresh: it checks family and membership once, then the Reload methods fill
 * the parts and may read the player's record unchecked. The job and the vote decide which buttons
 * show and what they do. Taps send requests to the server or open dialogs; they do not change the
 * family record here. Rows find their member by index when they are filled, but a worship tap
 * finds it by id.
 */
#include "client/ui/family/home_page.h"

#include <algorithm>

#include "client/systems/family_client.h"
#include "client/ui/family/family_window.h"
#include "client/ui/family/management.h"
#include "client/ui/framework/countdown.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/adaptive_desc.h"
#include "client/ui/kit/hero_head.h"
#include "client/ui/kit/player_card.h"
#include "client/ui/kit/time_left.h"
#include "client/ui/kit/ui_text.h"
#include "common/data/language.h"
#include "common/data/resources.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "engine/host/screen.h"
#include "engine/widgets/loading_bar.h"
#include "qo_lib/ini.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    kName = 123456, kManage = 52, kManageCaption = 53, kGarrison = 54, kWorship = 56, kLeave = 60, kRules = 62,
    kManageTime = 123723, kIntroductionCaption = 64,
    kVote = 200, kVoteLine = 201, kVoteCaption = 123832, kVoteStarter = 123837, kVoteState = 123838,
    kVoteTimeCaption = 123834, kVoteTime = 123839, kVoteHint = 123835,
    kVoteAgree = 123833, kVoteCancel = 123836, kVoteCancelCaption = 123841,
};
enum RowTag { kRowHead = 1, kJob = 6, kRowWorship = 12, kVip = 123547, kVipNumber = 123548 };
// clang-format on

constexpr char kEmblem[] = "Image_19";
constexpr char kLevel[] = "Label_21";
constexpr char kExp[] = "Label_20";
constexpr char kExpBar[] = "ProgressBar_18";
constexpr char kId[] = "Label_22";
constexpr char kMemberCount[] = "Label_23";
constexpr char kIntroduction[] = "Label_32";
constexpr char kMembers[] = "ScrollView_34";
constexpr char kRowName[] = "Label_4";
constexpr char kRowLevel[] = "Label_11";
constexpr char kContribution[] = "Label_5";

constexpr float kBarsDepth = 34;
constexpr float kRowNameWidth = 170;

// The texts of a line stand right behind each other, in any language.
float PlaceBehind(Node& text, const Node& former) {
    // Uses the former text's current box, so that text must already have its content and position.
    // The returned right edge is the width of the line so far.
    text.SetX(former.Box().Right());
    return text.Box().Right();
}

}  // namespace

bool FamilyHaveUI::init() {
    const Ref<Widget> row = LoadGameLayout("res/family_member.ExportJson");
    SetRoot(Add(LoadGameLayout("res/family_list.ExportJson"),
                At(ScreenSize().Middle() - Vec2{0, kBarsDepth}).Anchor(kMiddle)));
    // Nothing below may run without the layouts, as the widgets are taken from them by reference.
    if (!GetUser() || !row || !Root()) return false;
    m_members = CGridList::InPlaceOf(Get(kMembers), *row, [this](CWidgets& cell, int index) { FillRow(cell, index); });
    m_members->onCellTapped = [this](int index) { ShowUserInfo(index); };

    OnTap(kGarrison, [] { OpenWindow(kFuncFamilyGarrison); });
    OnTap(kWorship, [] { FamilyMgrSystem()->Send_WorshipOpen(); });
    OnTap(kLeave, [this] { TouchEvent_Button_Back(); });
    OnTap(kManage, [this] { TouchEvent_Button_Mgr(); });
    OnTap(kRules, [this] {
        // The setting is in seconds and the text names whole days: 604800 becomes 7, and a
        // remainder is cut off.
        constexpr int kDay = 24 * 60 * 60;
        const int elders = GetSpecialSetting("family", "max_elders_num");
        const int secondsAway = GetSpecialSetting("family", "kick_leader_need");
        ShowDescription(this, "UI_FAMILY_BUTTON_DESCINFO", elders, secondsAway / kDay);
    });
    // True accepts the claim and gives up the position; the leader's other button sends false.
    OnTap(kVoteAgree, [] { FamilyMgrSystem()->Send_DelKickLeader(true); });
    return HasAllWidgets();
}

// Null when the family is gone or the list has become shorter than the index. Use the result at
// once and do not keep it, since the record can change.
const FamilyMemberInfo* FamilyHaveUI::MemberAt(int index) const {
    const FamilyInfo* family = OwnFamily();
    return family && index < static_cast<int>(family->members.size()) ? family->members[index].get() : nullptr;
}

void FamilyHaveUI::OnOpenUI() {
    FamilyInfo* family = OwnFamily();
    // The Reload methods dereference the player's own record without a test, so they must not be
    // called before this check.
    if (!family || !FindOwnFamilyMember(*GetUser())) return;
    ReloadWidget(*family);
    ReloadMemberKick(*family);
    ReloadMgr(*family);
    // Last, because ReloadMemberKick has just set the height of the list.
    m_members->Refill(family->members.size());
}

void FamilyHaveUI::ReloadWidget(const FamilyInfo& family) {
    SetText(kName, family.name);
    Get<ImageView>(kEmblem).SetFrame(family.emblem);
    Format(kLevel, family.level);
    Format(kId, family.id);
    Format(kMemberCount, family.memberCount, family.maxMembers);
    Show(kIntroductionCaption, !family.introduction.empty());
    SetText(kIntroduction, TellText(family.introduction));
    // Needs the final text, so it follows SetText. The size to fit comes from a separate widget of
    // the layout.
    FitText(Get<Text>(kIntroduction), Get("introduction").GetSize());

    // No further experience needed marks the highest level. The numbers are hidden then, and the
    // bar avoids a division by zero.
    const bool isHighest = family.needExp == 0;
    SetText(kExp, FormatText("%'d/%'d", family.exp, family.needExp));
    Show(kExp, !isHighest);
    // Multiplying by the float first keeps the fraction: 250 of 1000 gives 25, where a plain
    // integer quotient would give 0.
    Get<LoadingBar>(kExpBar).SetPercent(isHighest ? 0 : 100.f * family.exp / family.needExp);
}

void FamilyHaveUI::ShowTimeLeft(int tag, uint32_t endTime) {
    Text& text = Get<Text>(tag);
    // The callback refers to the label itself, so the countdown must not outlive it.
    Countdown(text, endTime, [&text](uint32_t left) { text.SetText(TimeLeftText(left)); });
}

// The members make room for it.
void FamilyHaveUI::ReloadMemberKick(const FamilyInfo& family) {
    // A member id of 0 means that no vote runs; otherwise it is the id of the member who started
    // it.
    const bool runs = family.deposition.memberId != 0;
    // With a list of 600 and a vote panel of 120, the members keep 480 while the vote runs and get
    // the 600 back afterwards.
    const float room = Get(kMembers).Height() - (runs ? Get(kVote).Height() : 0);
    m_members->SetSize({m_members->Width(), room});
    Show(kVote, runs);
    // The hidden label would otherwise go on counting for a vote that has ended.
    if (!runs) return StopCountdown(Get(kVoteTime));

    const bool isLeader = FindOwnFamilyMember(*GetUser())->job == kFamilyLeader;
    const bool isStarter = family.deposition.memberId == GetUser()->GetDbId();
    SetText(kVoteStarter, family.deposerName);
    SetText(kVoteState, LanStringFind(isLeader ? "UI_FAMILY_KICK_TEXT3" : "UI_FAMILY_KICK_TEXT2"));
    // From left to right, after the texts are set: each call needs the final box of the text
    // before it.
    PlaceBehind(Get(kVoteStarter), Get(kVoteCaption));
    float width = PlaceBehind(Get(kVoteState), Get(kVoteStarter));
    // The hint is visible to the leader only, so for others it must not add to the width.
    if (isLeader) width = PlaceBehind(Get(kVoteHint), Get(kVoteState));
    // Shrinks a line that is too long and leaves a short one as it is: room for 600 and texts of
    // 750 give a scale of 0.8.
    Get(kVoteLine).SetScale(std::min(1.f, Get(kVoteLine).Width() / width));
    ShowTimeLeft(kVoteTime, family.deposition.time);
    PlaceBehind(Get(kVoteTime), Get(kVoteTimeCaption));

    Show(kVoteHint, isLeader);
    Show(kVoteAgree, isLeader);
    // Members who are neither the leader nor the starter see the vote without buttons.
    Show(kVoteCancel, isLeader || isStarter);
    SetText(kVoteCancelCaption, LanStringFind(isLeader ? "UI_FAMILY_BUTTON_MGR_CANCEL" : "BUTTON_CANCEL"));
    // One button with two meanings: the leader rejects the claim, the starter withdraws it. The
    // handler is set again with each refresh during a vote, so it follows a change of leader.
    OnTap(kVoteCancel, [isLeader] {
        if (isLeader) {
            FamilyMgrSystem()->Send_DelKickLeader(false);
        } else {
            FamilyMgrSystem()->Send_CancelKickLeader();
        }
    });
}

// A leader must hand over before leaving. Ordinary members can only claim the position of a leader who has been away
// for too long.
void FamilyHaveUI::ReloadMgr(FamilyInfo& family) {
    const uint8_t job = FindOwnFamilyMember(*GetUser())->job;
    const bool voteRuns = family.deposition.memberId != 0;
    // A claim cannot start while the position is being handed over to someone.
    const bool mayVote = family.handOver.memberId == 0 && family.CanKickLeader();
    const bool isMember = job == kFamilyMember;
    const bool mayLeave = job != kFamilyLeader || family.members.size() == 1;  // a leader hands over first
    Show(kLeave, mayLeave);
    // The leader and the elders see the button at all times, ordinary members only when they can
    // start a vote or one is running.
    Show(kManage, !isMember || voteRuns || mayVote);
    // Without a button to leave, it takes that place.
    Get(kManage).SetX(Get(mayLeave ? kManageTime : kLeave).Position().x);
    // During a vote an ordinary member's button only informs, with its caption and the time left.
    Allow(kManage, !isMember || !voteRuns);

    // The job is tested first, so a running vote does not change the caption for the leader and
    // the elders.
    const char* caption = !isMember  ? "family_list_label_53"
                          : voteRuns ? "UI_FAMILY_BUTTON_MGR_JOB_KICK_LEADER1"
                                     : "UI_FAMILY_BUTTON_MGR_JOB_KICK_LEADER";
    SetText(kManageCaption, LanStringFind(caption));
    FitWidth(Get(kManageCaption), Get(kManage).Width() - 24);
    Show(kManageTime, isMember && voteRuns);
    ShowTimeLeft(kManageTime, family.deposition.time);
}

void FamilyHaveUI::FillRow(CWidgets& row, int index) const {
    const FamilyMemberInfo* member = MemberAt(index);
    // The family may have shrunk since the list was filled.
    if (!member) return row.Root()->SetVisible(false);
    row.Replace(kRowHead, CHeroHead::CreateHead(member->head, 0, 0, false));
    row.SetText(kRowName, member->name);
    FitWidth(row.Get(kRowName), kRowNameWidth);
    row.Format(kRowLevel, member->level);
    row.Format(kContribution, member->contribution);
    row.Show(kJob, member->job != kFamilyMember);
    row.SetText(kJob, LanStringFind(member->job == kFamilyLeader ? "family_member_lebel_6" : "family_member_lebel_7"));
    // A stored 3 is shown as 2, and a stored 1 would be 0 and stays hidden.
    row.Show(kVip, member->vipLevel >= 2);  // as stored, one above what is shown
    row.SetText(kVipNumber, std::to_string(member->vipLevel - 1));

    // Only members far enough above the player can be worshipped: with a required distance of 5, a
    // player of level 30 sees the button from level 35 on.
    row.Show(kRowWorship, member->level >= GetUser()->GetLevel() + CGsFamilyMgr::GetWorshipLevel());
    // The id is captured, not the pointer, because the member may leave before the tap. The lookup
    // then fails and gives kFamilyNoMember.
    row.OnTap(kRowWorship, [id = member->id] {
        const FamilyInfo* family = OwnFamily();
        const FamilyMemberInfo* worshipped = family ? family->FindMember(id) : nullptr;
        const EFamilyError error =
            worshipped ? FamilyMgrSystem()->CheckWorship(*GetUser(), *worshipped) : kFamilyNoMember;
        if (error) return CGameFamilyOpenUI::ShowError(error);
        FamilyMgrSystem()->Send_Worship(id);
    });
}

void FamilyHaveUI::ShowUserInfo(int index) {
    const FamilyMemberInfo* member = MemberAt(index);
    // A tap on the player's own row does nothing.
    if (!member || member->id == GetUser()->GetDbId()) return;
    ShowPlayerCard(*this, {member->id, member->name, member->head, member->level, OwnFamily()->name});
}

void FamilyHaveUI::TouchEvent_Button_Back() {
    // Only the question differs for the last member; the request is the same. The callback
    // captures nothing of this page, which may be removed while the dialog is open.
    const bool isAlone = OwnFamily() && OwnFamily()->members.size() == 1;
    Confirm(Parent(), LanStringFind(isAlone ? "FAMILYE_LEAVE_LAST" : "FAMILYE_LEAVE_FAMILY"),
            [] { FamilyMgrSystem()->Send_LeaveFamily(); });
}

void FamilyHaveUI::TouchEvent_Button_Mgr() {
    FamilyInfo* family = OwnFamily();
    const FamilyMemberInfo* self = family ? FindOwnFamilyMember(*GetUser()) : nullptr;
    if (!self) return;
    // The management opens only when the answer arrives. The cast to a reference throws if the
    // parent is of another type, so this page must be a direct child of the family window.
    if (self->job != kFamilyMember) return dynamic_cast<CGameFamilyOpenUI&>(*Parent()).AskForApplications();
    AskToDeposeLeader(Parent());
}
