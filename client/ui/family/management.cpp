/*
 * Builds the window for running a family and turns the player's taps into requests to the server;
 * it changes no family data itself. init loads the layouts and puts three panels in the same
 * place, of which the tabs show one. OnOpenUI collects the members' ids and sets the number of
 * rows, and the fillers then look up each row's member or application in the family's current
 * data. Tap handlers keep ids instead of pointers, because the family can change while a row or a
 * question is on the screen.
 */
#include "client/ui/family/management.h"

#include "client/systems/family_client.h"
#include "client/ui/family/emblem_picker.h"
#include "client/ui/family/family_window.h"
#include "client/ui/family/text_input.h"
#include "client/ui/framework/countdown.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/hero_head.h"
#include "client/ui/kit/time_left.h"
#include "client/ui/kit/ui_text.h"
#include "common/data/language.h"
#include "common/data/resources.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "qo_lib/ini.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    kTitle = 51, kReturn = 50, kPages = 60,
    kMembersTab = 43, kApplicationsTab = 45, kSettingsTab = 46,
    kMembersPanel = 71, kApplicationsPanel = 72, kSettingsPanel = 73, kNobodyApplies = 74,
    kChangeEmblem = 24, kChangeIntroduction = 22, kChangeName = 26,
};
enum RowTag {
    // kKick and kRefuse are both 9, and kHandOver and kAccept both 11. The two kinds of row come
    // from different layouts, so these tags don't meet in one row.
    kHead = 1, kJobTitle = 123646,
    kKick = 9, kKickCaption = 10, kHandOver = 11, kHandOverCaption = 12, kJob = 13, kJobCaption = 14,
    kRefuse = 9, kAccept = 11,
};
// clang-format on

constexpr char kName[] = "Label_4";
constexpr char kLevel[] = "Label_6";
constexpr char kTime[] = "Label_8";
constexpr char kEmblem[] = "Image_21";
constexpr char kIntroduction[] = "Label_intro";

constexpr float kNameWidth = 150;
constexpr float kCaptionWidth = 104;

// Serves members and applicants alike, since both can be passed as an SFamilyPerson. The name is
// set before FitWidth, so that the fit is made for the new text.
void ShowPerson(CWidgets& row, const SFamilyPerson& person) {
    row.Replace(kHead, CHeroHead::CreateHead(person.head, 0, 0, false));
    row.SetText(kName, person.name);
    FitWidth(row.Get(kName), kNameWidth);
    row.Format(kLevel, person.level);
}

// The member may have left before the player has decided.
const FamilyMemberInfo* FindMember(uint64_t id) {
    const FamilyMemberInfo* member = OwnFamily() ? OwnFamily()->FindMember(id) : nullptr;
    // Having no family at all leads to the same message. The player has been told by the time null
    // is returned, so callers just stop.
    if (!member) CGameFamilyOpenUI::ShowError(kFamilyNoMember);
    return member;
}

// FillMember hides the three action buttons first, so a member's row shows just those for which
// this is called afterwards.
void SetButton(CWidgets& row, int button, int caption, const char* key, std::function<void()> action) {
    row.Show(button, true);
    row.SetText(caption, LanStringFind(key));
    FitWidth(row.Get(caption), kCaptionWidth);
    row.OnTap(button, std::move(action));
}

// Takes only the horizontal position from the button, so the text keeps the height that the layout
// gives it. The callback can refer to the text because the countdown is a child of that text and
// goes with it.
void ShowTime(CWidgets& row, int above, uint32_t endTime) {
    Text& text = row.Get<Text>(kTime);
    text.SetVisible(true);
    text.SetX(row.Get(above).Position().x);
    Countdown(text, endTime, [&text](uint32_t left) { text.SetText(TimeLeftText(left)); });
}

}  // namespace

void AskToDeposeLeader(Node* parent) {
    // ShowEldersActions has tested this when it filled the row, but the leader's state may have
    // changed between the filling and the tap.
    if (!OwnFamily() || !OwnFamily()->CanKickLeader()) return;
    Confirm(parent, LanStringFind("UI_FAMILY_BUTTON_MGR_JOB_KICK_LEADER2"),
            [] { FamilyMgrSystem()->Send_KickLeader(); });
}

bool FamilyManagerUI::init() {
    const Ref<Widget> member = LoadGameLayout("res/family_member_mgr.ExportJson");
    const Ref<Widget> application = LoadGameLayout("res/family_member_mgr1.ExportJson");
    const Ref<Widget> settings = LoadGameLayout("res/family_info_mgr.ExportJson");
    // Nothing is built unless there is a player and all three inner layouts are loaded, so the
    // code below needs no further tests for them.
    if (!GetUser() || !member || !application || !settings) return false;
    if (!LoadLayout("res/family_manage.ExportJson")) return false;
    SetReturn(&Get(kReturn));
    SetText(kTitle, LanStringFind("family_manage_title"));

    Widget& pages = Get(kPages);
    // Both lists get the full size of the pages and start in the same corner, so they would
    // overlap if ShowPanel didn't hide all panels but one. The loaded layout serves as the pattern
    // of a row.
    const auto list = [&pages](int tag, const Ref<Widget>& row, CGridList::Filler fill) {
        return &pages.Put<CGridList>(At(0, 0).Anchor(kBottomLeft).Tag(tag), pages.GetSize(), row, std::move(fill));
    };
    m_members = list(kMembersPanel, member, [this](CWidgets& row, int index) { FillMember(row, index); });
    m_applications =
        list(kApplicationsPanel, application, [this](CWidgets& row, int index) { FillApplication(row, index); });
    pages.Put<CGameUiText>(At(pages.Middle()).Tag(kNobodyApplies), LanStringFind("family_manage_none"),
                           TextStyle(22, {190, 200, 226}));
    pages.Add(settings, At(pages.Middle()).Anchor(kMiddle).Tag(kSettingsPanel));

    // Pairs each tab with its panel. A further panel must also be added to the loop in ShowPanel,
    // or it would never be hidden.
    constexpr std::pair<int, int> kTabs[] = {
        {kMembersTab, kMembersPanel}, {kApplicationsTab, kApplicationsPanel}, {kSettingsTab, kSettingsPanel}};
    for (const auto& [tab, panel] : kTabs) {
        m_tabs.Add(Get<ImageView>(tab), [this, shown = panel] {
            // The panel must be switched first: AskForApplications looks at whether the list of
            // applications is visible, and sends nothing otherwise.
            ShowPanel(shown);
            AskForApplications();
        });
    }
    // Tapping the chosen tab again doesn't change the panel, but it lets the player ask for new
    // applications without leaving the list.
    m_tabs.onTappedAgain = [this] { AskForApplications(); };
    OnTap(kChangeEmblem, [this] {
        ChooseEmblem(*this, [](const std::string& emblem) { FamilyMgrSystem()->Send_ChangeEmblem(emblem); });
    });
    OnTap(kChangeIntroduction, [] { OpenFamilyInput(EFamilyText::kIntroduction); });
    OnTap(kChangeName, [] { OpenFamilyInput(EFamilyText::kName); });
    // Comes after the panels and the note about missing applications have been created, since
    // ShowPanel sets the visibility of all of them.
    ShowPanel(kMembersPanel);
    return HasAllWidgets();
}

void FamilyManagerUI::ShowPanel(int shown) {
    for (const int panel : {kMembersPanel, kApplicationsPanel, kSettingsPanel}) Show(panel, panel == shown);
    // The note needs a family whose list of applications is empty. Without a family it stays
    // hidden, because nothing is known about applications then.
    Show(kNobodyApplies, shown == kApplicationsPanel && OwnFamily() && OwnFamily()->applications.empty());
}

// Nothing else tells of new ones.
void FamilyManagerUI::AskForApplications() const {
    if (m_applications->IsVisible()) FamilyMgrSystem()->Send_GetApply();
}

void FamilyManagerUI::OnOpenUI() {
    const FamilyInfo* family = OwnFamily();
    // Without a family the window keeps what it showed before. The fillers and questions make
    // their own tests for this case.
    if (!family) return;
    m_memberIds.clear();
    for (const FamilyInfo::Member& member : family->members) {
        // The player's own row is left out, so row numbers differ from positions in
        // family->members. With members 5, 7 and 9 and the player being 7, row 1 is member 9.
        if (member->id != GetUser()->GetDbId()) m_memberIds.push_back(member->id);
    }
    // The ids must be complete before this, because FillMember uses the row's index to read
    // m_memberIds.
    m_members->Refill(m_memberIds.size());
    m_applications->Refill(family->applications.size());
    // Applications can arrive or vanish while their panel is open, so the note is decided here
    // again and not just when a tab is tapped.
    Show(kNobodyApplies, m_applications->IsVisible() && family->applications.empty());

    Get<ImageView>(kEmblem).SetFrame(family->emblem);
    SetText(kIntroduction, TellText(family->introduction));
    // The introduction must stay inside its background with some margin: an image of 324 by 120
    // leaves 300 by 100 for the text.
    const Size room = Get("Image_8").GetSize();
    FitText(Get<Text>(kIntroduction), {room.width - 24, room.height - 20});
}

void FamilyManagerUI::FillMember(CWidgets& row, int index) const {
    FamilyInfo* family = OwnFamily();
    const FamilyMemberInfo* member = family ? family->FindMember(m_memberIds[index]) : nullptr;
    const FamilyMemberInfo* self = family ? FindOwnFamilyMember(*GetUser()) : nullptr;
    // The row's member may have left since the ids were collected, or the player may be out of the
    // family. The row is then hidden, as no action could be offered for it.
    if (!member || !self) return row.Root()->SetVisible(false);

    ShowPerson(row, *member);
    row.Show(kJobTitle, member->job != kFamilyMember);
    row.SetText(kJobTitle,
                LanStringFind(member->job == kFamilyLeader ? "family_member_lebel_6" : "family_member_lebel_7"));
    // Everything that depends on the player's position starts hidden, and the two functions below
    // show what applies. For a player who is neither leader nor elder it stays that way.
    for (const int button : {kHandOver, kKick, kJob}) row.Show(button, false);
    row.Show(kTime, false);
    if (self->job == kFamilyLeader) ShowLeadersActions(row, *member, *family);
    if (self->job == kFamilyElder) ShowEldersActions(row, *member, *family);
}

void FamilyManagerUI::ShowLeadersActions(CWidgets& row, const FamilyMemberInfo& member,
                                         const FamilyInfo& family) const {
    const uint64_t id = member.id;
    const uint64_t heir = family.handOver.memberId;
    // While nobody is chosen as heir, each row offers the handover. Once member 7 is chosen, row 7
    // offers to cancel it and shows the time left, and the other rows have no such button.
    if (heir == 0 || heir == id) {
        const char* key = heir == id ? "UI_FAMILY_BUTTON_MGR_CANCEL_CHANGE" : "UI_FAMILY_BUTTON_MGR_CHANGE";
        // Cancelling uses the same request with 0 for the member. The choice is fixed when the row
        // is filled, so it matches the caption that the player sees.
        SetButton(row, kHandOver, kHandOverCaption, key,
                  [id, heir] { FamilyMgrSystem()->Send_ChangeLeader(heir == id ? 0 : id); });
    }
    if (heir == id) ShowTime(row, kHandOver, family.handOver.time);
    SetButton(row, kKick, kKickCaption, "UI_FAMILY_BUTTON_MGR_KICK", [this, id] { AskToKick(id); });

    const bool isElder = member.job == kFamilyElder;
    const int maxElders = GetSpecialSetting("family", "max_elders_num");
    // A full set of elders blocks further promotions but not demotions. With a limit of 2 and two
    // elders, their rows still get the job button and the others don't. The kick button is set
    // above this return, so it isn't affected.
    if (!isElder && family.GetEldersNum() >= maxElders) return;
    const char* key = isElder ? "UI_FAMILY_BUTTON_MGR_JOB_DEL" : "UI_FAMILY_BUTTON_MGR_JOB_SET";
    SetButton(row, kJob, kJobCaption, key, [this, id] { AskToChangeJob(id); });
}

void FamilyManagerUI::ShowEldersActions(CWidgets& row, const FamilyMemberInfo& member, FamilyInfo& family) const {
    // An elder can remove ordinary members. Rows of other elders get no button, and the leader's
    // row is about deposing the leader.
    if (member.job == kFamilyMember) {
        return SetButton(row, kKick, kKickCaption, "UI_FAMILY_BUTTON_MGR_KICK",
                         [this, id = member.id] { AskToKick(id); });
    }
    if (member.job != kFamilyLeader) return;
    // A deposition is already running, so the button merely tells of it: it has an empty action,
    // is disabled, and the remaining time is shown with it.
    if (family.deposition.memberId != 0) {
        SetButton(row, kKick, kKickCaption, "UI_FAMILY_BUTTON_MGR_JOB_KICK_LEADER1", [] {});
        row.Allow(kKick, false);
        ShowTime(row, kKick, family.deposition.time);
    } else if (family.handOver.memberId == 0 && family.CanKickLeader()) {
        // Offered only while no handover is pending, as the leadership would otherwise be changing
        // in two ways at once.
        SetButton(row, kKick, kKickCaption, "UI_FAMILY_BUTTON_MGR_JOB_KICK_LEADER",
                  [this] { AskToDeposeLeader(Parent()); });
    }
}

void FamilyManagerUI::AskToKick(uint64_t id) const {
    if (!FindMember(id)) return;
    // The answer captures the id alone, so it needs neither this window nor the member's record
    // when the player finally agrees.
    Confirm(Parent(), LanStringFind("FAMILYE_KICK_NOTIFY"), [id] { FamilyMgrSystem()->Send_KickMember(id); });
}

void FamilyManagerUI::AskToChangeJob(uint64_t id) const {
    const FamilyMemberInfo* member = FindMember(id);
    if (!member) return;
    // The question follows the member's job at the time of the tap, which may differ from the
    // caption of a row filled earlier. The request names the member but not the new job.
    const char* question = member->job == kFamilyMember ? "FAMILYE_CHANGE_JOB1" : "FAMILYE_CHANGE_JOB2";
    Confirm(Parent(), LanStringFind(question), [id] { FamilyMgrSystem()->Send_ChangeMemberJob(id); });
}

void FamilyManagerUI::FillApplication(CWidgets& row, int index) const {
    const FamilyInfo* family = OwnFamily();
    // The list may have become shorter since Refill set the number of rows, so the index is tested
    // before it is used.
    if (!family || index >= static_cast<int>(family->applications.size())) return row.Root()->SetVisible(false);
    const FamilyApplyInfo& application = family->applications[index];
    ShowPerson(row, application);
    // Both buttons send the same request and differ in the flag. The id is copied, since the
    // application's record may be gone by the time of the tap.
    for (const bool accept : {true, false}) {
        row.OnTap(accept ? kAccept : kRefuse,
                  [id = application.id, accept] { FamilyMgrSystem()->Send_DealApply(id, accept); });
    }
}
