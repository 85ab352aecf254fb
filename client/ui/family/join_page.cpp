/*
 * Lets a player without a family join, create or find one, on three panels behind tabs. The join
 * panel's list shows either the families from the server or a single found one, and m_showsFound
 * keeps a refresh from replacing the latter. Choosing a tab always runs ShowTab, which ends that
 * state and resets the counter for the guide. Creating a family is checked locally before any
 * payment is asked for.
 */
#include "client/ui/family/join_page.h"

#include <algorithm>
#include <cstdlib>

#include "client/systems/family_client.h"
#include "client/ui/family/emblem_picker.h"
#include "client/ui/family/family_window.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/framework/spending.h"
#include "client/ui/kit/ui_text.h"
#include "common/data/resources.h"
#include "common/expr/interface_state.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "engine/host/screen.h"
#include "engine/widgets/edit_box.h"
#include "qo_lib/ini.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    kJoinTab = 9, kCreateTab = 11, kFindTab = 13,
    kList = 20, kNobody = 21,
    kEmblem = 14, kChangeEmblem = 17, kCreate = 18, kName = 30, kPrice = 42,
    // Some values repeat those above, such as 21 and 30. They are unique only within a panel, so
    // these widgets are looked up by panel and tag together.
    kFind = 21, kId = 30,
};
enum RowTag { kRowName = 4, kRowId = 5, kRowLevel = 6, kNeedLevel = 7, kMembers = 8, kRowEmblem = 14, kJoin = 15 };
// clang-format on

enum EPanel { kJoinPanel = 101, kCreatePanel = 102, kFindPanel = 103 };

constexpr float kBarsDepth = 34;
constexpr float kNameWidth = 190;

// Has the form of the price function handed to Spend, hence the unused parameter. It returns a
// value in every case, which the creation relies on.
std::optional<int64_t> PriceOfFamily(const CGameUser&) {
    return static_cast<int>(GetSpecialSetting("family", "create_diamond"));
}

}  // namespace

bool FamilyNotHaveUI::init() {
    const Ref<Widget> row = LoadGameLayout("res/family_join.ExportJson");
    SetRoot(Add(LoadGameLayout("res/family_open.ExportJson"),
                At(ScreenSize().Middle() - Vec2{0, kBarsDepth}).Anchor(kMiddle)));
    if (!FamilyMgrSystem() || !row || !Root()) return false;
    // The panels get their contents first, because the lookups below reach into them.
    Get(kCreatePanel)
        .Add(LoadGameLayout("res/family_create.ExportJson"), At(Get(kCreatePanel).Middle()).Anchor(kMiddle));
    Get(kFindPanel).Add(LoadGameLayout("res/family_find.ExportJson"), At(Get(kFindPanel).Middle()).Anchor(kMiddle));

    m_list = CGridList::InPlaceOf(Get(kList), *row, [this](CWidgets& cell, int index) { FillRow(cell, index); });
    // The order counts: ShowFound chooses the join tab by its index 0.
    constexpr std::pair<int, int> kTabs[] = {
        {kJoinTab, kJoinPanel}, {kCreateTab, kCreatePanel}, {kFindTab, kFindPanel}};
    for (const auto& [tab, panel] : kTabs) {
        m_tabs.Add(Get<ImageView>(tab), [this, shown = panel] { ShowTab(shown); });
    }

    // Another tap on the chosen tab must run ShowTab too, since it is the way back from a found
    // family to the list.
    m_tabs.onTappedAgain = [this] { m_tabs.Choose(m_tabs.Chosen()); };

    InviteTyping(Get<EditBox>({kCreatePanel, kName}));
    InviteTyping(Get<EditBox>({kFindPanel, kId}));
    // The name panel starts with a valid choice; the list of emblems must not be empty.
    SetNewEmblem(FamilyMgrSystem()->GetEmblems().front());
    Format({kCreatePanel, kPrice}, static_cast<int>(GetSpecialSetting("family", "create_diamond")));
    OnTap({kCreatePanel, kChangeEmblem},
          [this] { ChooseEmblem(*this, [this](const std::string& emblem) { SetNewEmblem(emblem); }); });
    OnTap({kCreatePanel, kCreate}, [this] { TouchEvent_Button_Create_Create(); });
    OnTap({kFindPanel, kFind}, [this] {
        const std::string& typed = Get<EditBox>({kFindPanel, kId}).GetText();
        // Text without leading digits gives 0, and anything after the digits is ignored: "123abc"
        // searches for 123.
        if (FamilyMgrSystem()) FamilyMgrSystem()->Send_FindFamily(std::strtoull(typed.c_str(), nullptr, 10));
    });
    return HasAllWidgets();
}

void FamilyNotHaveUI::OnOpenUI() {
    if (!m_showsFound) m_tabs.Choose(m_tabs.Chosen());
}

// The guide only points to the list while it is visible and not empty.
void FamilyNotHaveUI::ShowTab(int shown) {
    for (const EPanel panel : {kJoinPanel, kCreatePanel, kFindPanel}) Show(panel, panel == shown);
    // Reset first for whichever tab is shown; for the join panel ShowFamilies then sets the
    // counter again.
    g_familyCanJoin = 0;
    m_showsFound = false;
    if (shown == kJoinPanel && FamilyMgrSystem()) ShowFamilies(FamilyMgrSystem()->GetJoinList());
}

void FamilyNotHaveUI::ShowFamilies(std::vector<FamilyBase> families) {
    // At least one row, even if the setting is 0, so that a found family has its place.
    const size_t limit = std::max<int>(1, GetSpecialSetting("family", "join_list_num"));
    m_families = std::move(families);
    // Counts all families, not just the rows: with 30 families and a limit of 20, the counter is
    // 30 and the list has 20 rows.
    g_familyCanJoin = static_cast<int32_t>(m_families.size());
    m_list->Refill(std::min(m_families.size(), limit));
    Show({kJoinPanel, kNobody}, m_families.empty());
}

void FamilyNotHaveUI::ShowFound(const FamilyBase& family) {
    // Must come first: choosing the tab fills the list from the server's families and clears
    // m_showsFound, which would undo the two lines below.
    m_tabs.Choose(0);
    ShowFamilies({family});
    m_showsFound = true;
}

void FamilyNotHaveUI::FillRow(CWidgets& row, int index) const {
    const FamilyBase& family = m_families[index];
    row.Get<ImageView>(kRowEmblem).SetFrame(family.emblem);
    row.SetText(kRowName, family.name);
    FitWidth(row.Get(kRowName), kNameWidth);
    row.Format(kRowLevel, family.level);
    row.Format(kNeedLevel, family.applyLevel);
    row.Format(kRowId, family.id);
    row.Format(kMembers, family.memberCount, family.maxMembers);
    // With 29 of 30 members and a required level of 20, a player of level 20 fits; at 30 of 30
    // nobody does.
    const bool takesHim = family.memberCount < family.maxMembers && GetUser()->GetLevel() >= family.applyLevel;
    row.Get(kJoin).SetBright(takesHim);
    // Captures the id, as m_families may be replaced before the tap.
    row.OnTap(kJoin, [id = family.id] {
        if (FamilyMgrSystem()) FamilyMgrSystem()->Send_JoinFamily(id);
    });
}

// Keeps the picture and m_emblem the same, so the player creates the family with the emblem on
// display.
void FamilyNotHaveUI::SetNewEmblem(const std::string& emblem) {
    m_emblem = emblem;
    Get<ImageView>({kCreatePanel, kEmblem}).SetFrame(emblem);
}

void FamilyNotHaveUI::TouchEvent_Button_Create_Create() {
    const CGameUser* user = GetUser();
    if (!user || !FamilyMgrSystem()) return;
    const std::string name = Get<EditBox>({kCreatePanel, kName}).GetText();
    // A rejected name or emblem ends here, before the player is asked to spend anything.
    if (const EFamilyError error = FamilyMgrSystem()->CheckCreateFamily(*user, name, m_emblem)) {
        return CGameFamilyOpenUI::ShowError(error);
    }
    // Copies of the name and emblem: later typing or another emblem does not change what is sent,
    // and the callback does not depend on this page.
    const auto send = [name, emblem = m_emblem] {
        if (FamilyMgrSystem()) FamilyMgrSystem()->Send_CreateFamily(name, emblem);
    };
    Spend(Parent(), {{ECoin::kDiamonds, *PriceOfFamily(*user)}, PriceOfFamily, send});
}
