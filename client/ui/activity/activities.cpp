// The window of the activities of limited time.

#include <algorithm>
#include <map>
#include <tuple>

#include "client/core/reactions.h"
#include "client/systems/activity_client.h"
#include "client/ui/activity/activity_page.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/actions.h"
#include "client/ui/kit/show_item.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/game_host.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag { kClose = 1, kList = 2, kPage = 10, kUpArrow = 200, kDownArrow = 201, kNone = 999 };
enum EntryTag { kEntry = 20, kPicture = 21, kName = 22, kChosen = 23 };
// clang-format on

constexpr float kNameWidth = 146;
constexpr int kListSlot = 1;

// The list and the page beside it both follow m_chosen. A page is built when its activity is first
// chosen and afterwards merely hidden or shown, until OpenUI throws all pages away and starts
// afresh.
class CGameActivity : public CGameBaseLayer {
public:
    bool init() override;
    void OpenUI() override;  // the list is as the server has it

    void ReloadReward();
    void ReloadTop();

private:
    void FillEntry(CWidgets& entry, int index) const;
    void ChooseActivity(uint64_t activityId);
    void ShowArrows(ScrollEvent event);
    CActivityPage* Page() const;

    CGridList* m_list = nullptr;
    // In the order of the list, whose cell indices are used directly as indices here.
    std::vector<uint64_t> m_ids;
    std::map<uint64_t, CActivityPage*> m_pages;  // those that the player has looked at; in the layout's tree
    // Zero until something is chosen, and possibly an activity that has ended, until OpenUI
    // chooses again.
    uint64_t m_chosen = 0;
};

const RegisterWindow<CGameActivity> window(kFuncActivities);

CGameActivity* Opened() {
    return FindWindow<CGameActivity>(kFuncActivities);
}

// Must be called before the heroes arrive.
std::vector<int32_t> NewHeroes(const std::vector<SReward>& rewards) {
    std::vector<int32_t> heroes;
    for (const SReward& reward : rewards) {
        const int32_t npcId = reward.HeroId();
        // Rewards that aren't heroes have the id 0. The hero is looked up by its id, but the
        // reward's code is what goes into the result.
        if (npcId != 0 && !GetUser()->GetHeroes().FindHeroByIndex(npcId)) heroes.push_back(reward.code);
    }
    return heroes;
}

void ShowTaken(const SActivityReward* taken) {
    if (taken) {
        if (auto* list = OpenWindow<CGameShowItem>(kFuncShowItem)) {
            list->setShowHero(NewHeroes(taken->rewards));
            list->ShowItem(taken->rewards);
        }
    }
    // Done without a reward list as well, so that the pages are up to date in either case.
    if (Opened()) Opened()->ReloadReward();
}

// These events also arrive while the window is closed, so the reactions look for it first.
const RegisterReactions reactions("activity", [](CReactions& on) {
    on.Event(EVENT_ACTIVITY_INIT, [] {
        if (Opened()) Opened()->OpenUI();
    });
    on.Event(CEV_ACTIVITY_TOP, [] {
        if (Opened()) Opened()->ReloadTop();
    });
    on.Event(CEV_ACTIVITY_REWARD, ShowTaken);
});

// By kind, and of one kind the latest first.
bool activity_info_sort(const SActivityInfo* a, const SActivityInfo* b) {
    // The ids are swapped between the two sides, which reverses their order within a kind: kind 1
    // with ids 5 and 9 and kind 2 with id 7 sort as 9, 5, 7.
    return std::tie(a->kind, b->id) < std::tie(b->kind, a->id);
}

bool CGameActivity::init() {
    constexpr Vec2 kWay{0, 15};
    LoadPlist({"res/plist/activity.plist"});
    // Without the activity system the window doesn't open, which lets the other methods use it
    // unchecked.
    if (!CGsActivityCltSystem() || !LoadLayout("res/Activity_1.ExportJson")) return false;
    SetReturn(&Get(kClose));
    m_list =
        CGridList::InPlaceOf(Get(kList), Get(kEntry), [this](CWidgets& entry, int index) { FillEntry(entry, index); });
    m_list->onCellTapped = [this](int index) { ChooseActivity(m_ids[index]); };
    m_list->OnScroll([this](ScrollEvent event) { ShowArrows(event); });
    for (const int arrow : {kUpArrow, kDownArrow}) MoveByFade(Get(arrow), kWay, true);
    Show(kNone, false);
    // What the client holds may be out of date; EVENT_ACTIVITY_INIT makes the reaction above call
    // OpenUI again.
    CGsActivityCltSystem()->Send_CheckActivity();
    return HasAllWidgets();
}

void CGameActivity::OpenUI() {
    std::vector<const SActivityInfo*> activities;
    // The pointers lead into the system's own list and serve just for sorting; what the window
    // keeps is the ids.
    for (const SActivityInfo& activity : CGsActivityCltSystem()->GetActivities()) activities.push_back(&activity);
    std::sort(activities.begin(), activities.end(), activity_info_sort);
    m_ids.clear();
    for (const SActivityInfo* activity : activities) m_ids.push_back(activity->id);

    // The reading position has to be saved before the page is removed.
    const Vec2 read = Page() ? Page()->Content().Offset() : Vec2();
    Get(kPage).RemoveChildren();
    // The pages went with the children of kPage, so these pointers must go too before Page() is
    // next called.
    m_pages.clear();
    m_list->Refill(m_ids.size());
    m_list->ScrollTo(m_list->Offset());  // for the arrows
    Show(kNone, CGsActivityCltSystem()->GetActivityNum() == 0);
    if (m_ids.empty()) return;
    // The player's choice survives a refresh if the activity is still listed; otherwise the first
    // one is chosen.
    const bool isStillThere = std::find(m_ids.begin(), m_ids.end(), m_chosen) != m_ids.end();
    ChooseActivity(isStillThere ? m_chosen : m_ids.front());
    // The page has just been built anew and starts at its top, so the saved position is restored.
    if (isStillThere && Page()) Page()->Content().ScrollTo(read);
}

void CGameActivity::FillEntry(CWidgets& entry, int index) const {
    const SActivityInfo* activity = CGsActivityCltSystem()->FindActivity(m_ids[index]);
    if (!activity) return entry.Root()->SetVisible(false);
    const int kind = activity->pictures.list;
    const std::string picture = kind ? CGsActivityCltSystem()->GetImageName(kind, kListSlot) : std::string();
    // The picture is hidden if the activity has none or its frame can't be set.
    entry.Show(kPicture, !picture.empty() && entry.Get<ImageView>(kPicture).SetFrame(picture));
    entry.SetText(kName, activity->name);
    FitWidth(entry.Get(kName), kNameWidth);
    entry.Show(kChosen, activity->id == m_chosen);
}

void CGameActivity::ChooseActivity(uint64_t activityId) {
    // Must precede the change of m_chosen, by which Page() finds the page to hide.
    if (CActivityPage* former = Page()) former->SetVisible(false);
    m_chosen = activityId;
    // Refilled to move the mark of the chosen entry, which FillEntry sets.
    m_list->Refill(m_ids.size());
    if (CActivityPage* page = Page()) return page->SetVisible(true);
    // A page that couldn't be made isn't stored, so choosing the activity again tries once more.
    if (CActivityPage* page = Get(kPage).Add(create<CActivityPage>(activityId))) m_pages[activityId] = page;
}

void CGameActivity::ShowArrows(ScrollEvent event) {
    // A smallest offset of -120 means that 120 units don't fit and the list scrolls; at 0 all of
    // it is visible and both arrows stay hidden. Between the two ends both are shown.
    const bool hasMore = m_list->SmallestOffset().y < 0;
    Show(kUpArrow, hasMore && event != ScrollEvent::kAtTop);
    Show(kDownArrow, hasMore && event != ScrollEvent::kAtBottom);
}

CActivityPage* CGameActivity::Page() const {
    const auto page = m_pages.find(m_chosen);
    return page == m_pages.end() ? nullptr : page->second;
}

// An answer may arrive when the player has moved on to another page.
void CGameActivity::ReloadReward() {
    for (const auto& [id, page] : m_pages) page->ReloadReward();
}

void CGameActivity::ReloadTop() {
    for (const auto& [id, page] : m_pages) page->ReloadTop();
}

}  // namespace
