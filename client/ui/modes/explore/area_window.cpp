// The areas of exploration, in three tabs. A tap on an open one leads to its places; on a closed one, to its
// description.

#include <utility>

#include "client/core/client_events.h"
#include "client/core/reactions.h"
#include "client/systems/explore_client.h"
#include "client/ui/framework/marks.h"
#include "client/ui/framework/tabs.h"
#include "client/ui/framework/toast.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/adaptive_desc.h"
#include "client/ui/kit/reward_icon.h"
#include "client/ui/modes/explore/place_window.h"
#include "common/data/resources.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/world/game_host.h"
#include "engine/scrolling/list_view.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    kGround = 1, kList = 3, kFirstTab = 20, kInfo = 101, kInfoCaption = 1001, kRules = 102,
};
enum CellTag {
    kPicture = 1, kName = 3, kDescription = 1000, kTip = 1002, kFinds = 1003, kText = 1004, kFirstItem = 1006,
    kTreasure = 1087,
};
// clang-format on

constexpr int kTreasureTab = 2;
constexpr int kTreasureCodeVersion = 2;
constexpr Color kClosedColor{100, 100, 100};

class CGameExplore : public CGameBaseLayer {
public:
    bool init() override;
    // Opening again shows the tab chosen last. Choosing it leads to ShowTab, which lists the areas
    // anew.
    void OpenUI() override { OverLoad(m_tabs.Chosen()); }
    void OverLoad(int tab) { m_tabs.Choose(tab); }
    void AskAgain() { SysExplore_Clt()->SenderOpen(m_tabs.Chosen()); }

private:
    void ShowTab(int tab);
    Ref<Widget> MakeCell(const SExploreData& area);
    void Enter(int areaId);
    void ShowDescriptions(bool shown);

    CTabs m_tabs;
    Ref<Widget> m_sample;
    std::vector<int> m_areas;  // those that are listed; each cell has its area's id as its tag
    // The tab that the list was last filled for. -1 matches no tab, so the first filling does not
    // count as a refill.
    int m_listedTab = -1;
    // Whether all descriptions are shown at once. A single one opened by tapping a closed area
    // does not set it.
    bool m_describes = false;
    Rect m_listPlace;  // a few areas stand in its middle
};

const RegisterWindow<CGameExplore> window(kFuncExplore, kBelowBars);

const RegisterReactions reactions("explore areas", [](CReactions& on) {
    on.Event(CEV_EXPLORE_OPENED, [](int tab) {
        // The window is looked up again after this, as opening it may fail.
        if (!FindWindow(kFuncExplore)) OpenWindow(kFuncExplore);
        if (auto* areas = FindWindow<CGameExplore>(kFuncExplore)) areas->OverLoad(tab);
    });
    const auto askAgain = [] {
        if (auto* areas = FindWindow<CGameExplore>(kFuncExplore)) areas->AskAgain();
    };
    on.Event(CEV_USER_UPDATED, askAgain);  // the answer may have gone down with the connection
    on.Event(EV_UserCrossDay, askAgain);   // the fog moves on
    // This answers the request sent by Enter. The places are shown only when the answer is
    // kAreaOpen; otherwise the player is told and the list is asked for again.
    on.Event(CEV_EXPLORE_AREA, [askAgain](int error, int areaId) {
        if (error == kAreaOpen) return ShowExplorePlaces(areaId);
        ShowToast(LanStringFind("EXPLORE_ERROR_Time"));
        askAgain();  // it was open when the window was filled
    });
});

bool CGameExplore::init() {
    LoadPlist({"res/plist/explore.plist"});
    addFontPlist({"enchant_explore_family_geway.plist"});
    m_sample = LoadGameLayout("res/Explore_2.ExportJson");
    if (!GetUser() || !SysExplore_Clt() || !m_sample || !LoadLayout("res/Explore_1.ExportJson")) return false;
    SetReturn("button_18.png");
    ReturnBreathingLight();

    const bool hasTreasures = GetCodeVersion() == kTreasureCodeVersion;
    // The third tab is added only for the treasure version: the loop then covers tabs 0 to 2, and
    // otherwise 0 and 1. The unused tab's picture and the rules button are hidden below.
    for (int tab = 0; tab <= (hasTreasures ? kTreasureTab : kTreasureTab - 1); ++tab) {
        m_tabs.Add(Get<ImageView>(kFirstTab + tab), [this, tab] { ShowTab(tab); });
    }
    // Remembered before the first filling, since ShowTab resizes and moves the list. Measuring it
    // later would take the narrowed width for the room available.
    m_listPlace = Get(kList).Box();
    Show(kFirstTab + kTreasureTab, hasTreasures);
    Show(kRules, hasTreasures);
    OnTap(kRules, [this] { ShowDescription(this, "explore_Label_3"); });
    OnTap(kInfo, [this] { ShowDescriptions(!m_describes); });
    OnTap(kGround, [this] { ShowDescriptions(false); }, {1, 0});
    return HasAllWidgets();
}

// Where the guide points: at the first area that is open.
void CGameExplore::ShowTab(int tab) {
    // The player may be reading the descriptions when the fog moves.
    const bool describes = std::exchange(m_listedTab, tab) == tab && m_describes;
    auto& list = Get<ListView>(kList);
    list.Clear();
    // Must be emptied together with the list, because its ids are used to look up cells by tag.
    m_areas.clear();
    if (!SysExplore_Clt()) return;
    bool hasOpen = false;
    for (const int areaId : SysExplore_Clt()->AreasOf(tab)) {
        const std::optional<SExploreData> area = CGameSystemExplore::GetExploreData(areaId);
        // An area without data gets neither a cell nor an entry in m_areas, so the two stay in
        // step.
        if (!area) continue;
        Widget* cell = list.Append(MakeCell(*area));
        m_areas.push_back(areaId);
        const bool isOpen = SysExplore_Clt()->IsOpen(tab, areaId);
        // hasOpen is exchanged only for an open area, so the first of them sets the guide's
        // position and later ones leave it.
        if (isOpen && !std::exchange(hasOpen, true)) g_guideEffectPos = cell->ToWorld(cell->Middle());
        for (const int part : {kPicture, kName}) CWidgets(cell).Get(part).SetColor(isOpen ? kWhite : kClosedColor);
    }
    // No wider than its areas, or it would lie over the tabs.
    const float width = std::min(m_listPlace.width, m_sample->Width() * static_cast<float>(m_areas.size()));
    list.SetSize({width, m_listPlace.height});
    list.SetX(m_listPlace.x + (m_listPlace.width - width) / 2);
    // The cells are new, so the state has to be applied to them again, and the caption with it.
    ShowDescriptions(describes);
}

// Builds one cell from a copy of the sample. The area lives only as long as the loop step that
// reads it, so the tap handler takes its id by value.
Ref<Widget> CGameExplore::MakeCell(const SExploreData& area) {
    const Ref<Widget> cell = m_sample->Clone();
    // ShowDescriptions and Enter find the cell in the list by this tag.
    cell->SetTag(static_cast<int>(area.id));
    CWidgets widgets(cell.Get());
    widgets.Get<ImageView>(kPicture).SetFrame(area.picture);
    widgets.Get<ImageView>(kName).SetFrame(area.namePicture);
    widgets.OnTap(kPicture, [this, id = static_cast<int>(area.id)] { Enter(id); }, {0.97f, 0});
    widgets.SetText(kTip, area.tip);
    widgets.SetText(kText, area.desc);

    const bool isTreasure = IsSpecialPlace(area.placeType);
    // An ordinary area shows its finds; a special one shows a treasure text instead, chosen by its
    // type.
    widgets.Show(kFinds, !isTreasure);
    if (isTreasure) {
        widgets.SetText(kTreasure,
                        LanStringFind(area.placeType == kStageFirstSpecial ? "explore_js_Label" : "explore_js_Label1"));
    }
    for (size_t i = 0; i < area.items.size(); ++i) {
        // The slots have consecutive tags, so item 0 replaces 1006 and item 1 replaces 1007.
        widgets.Replace(kFirstItem + static_cast<int>(i), CreateRewardIcon({area.items[i], 1}));
    }
    return cell;
}

void CGameExplore::Enter(int areaId) {
    const std::optional<SExploreData> area = CGameSystemExplore::GetExploreData(areaId);
    if (!area || !SysExplore_Clt()) return;
    // While all descriptions are shown, a tap on a picture just closes them. It takes another tap
    // to enter.
    if (m_describes) return ShowDescriptions(false);
    // Checked at the tap and not taken from the cell's colour, as the area may have closed since
    // the list was filled.
    const bool isOpen = SysExplore_Clt()->CheckOpenExplore(GetUser(), *area, m_tabs.Chosen()) == kAreaOpen;
    for (const int id : m_areas) {
        Node& description = CWidgets(Get<ListView>(kList).Child(id)).Get({kPicture, kDescription});
        // On a closed area the tapped description changes between shown and hidden, and the others
        // close, so one at most stays open. On an open area all of them close.
        description.SetVisible(!isOpen && id == areaId && !description.IsVisible());
    }
    if (isOpen) SysExplore_Clt()->SenderInBattle(area->id, m_tabs.Chosen());
}

// The one place that changes m_describes, so that the flag, the button's caption and the cells
// agree.
void CGameExplore::ShowDescriptions(bool shown) {
    m_describes = shown;
    SetText({kInfo, kInfoCaption}, LanStringFind(shown ? "EXPLORE_DESC_CLOSE" : "EXPLORE_DESC"));
    for (const int id : m_areas) CWidgets(Get<ListView>(kList).Child(id)).Show({kPicture, kDescription}, shown);
}

}  // namespace
