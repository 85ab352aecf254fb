/*
 * Shows the player's tasks in two sorted lists and claims their rewards. UpdateUI rebuilds both
 * vectors in m_rows from the user's tasks and refills the list, whose rows FillRow draws by index
 * from the chosen tab's vector, so the vectors must be current before a refill. A tap on a
 * finishable row, or the button for all of them, sends a request through the task system. The task
 * events lead back to UpdateUI and ShowReward, which both take the waiting mask away.
 */
#include "client/ui/task/task_window.h"

#include <algorithm>
#include <tuple>

#include "client/core/reactions.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/framework/marks.h"
#include "client/ui/framework/rich_label.h"
#include "client/ui/framework/toast.h"
#include "client/ui/framework/ui_constants.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/hero_head.h"
#include "client/ui/kit/reward_icon.h"
#include "client/ui/kit/wait_mask.h"
#include "client/ui/task/go_to.h"
#include "client/ui/task/task_reward.h"
#include "common/data/task_table.h"
#include "common/model/user/user.h"
#include "common/systems/recharge/user_recharge.h"
#include "common/world/game_host.h"
#include "engine/pictures/sprite.h"

using namespace engine;

namespace {

enum WidgetTag { kReturn = 10, kOneKey = 11, kList = 12, kNoTasks = 13, kMask = 50 };
constexpr int kMaskZ = 10;

constexpr const char* kTabs[] = {"Image_7", "Image_7_0"};  // of the story, and of the day

constexpr char kGround[] = "ground";
constexpr char kIcon[] = "icon";
constexpr char kName[] = "Label_3";
constexpr char kDescription[] = "Label_4";
constexpr char kRewardCaption[] = "Label_5";
constexpr char kRewards[] = "rewards";
constexpr char kProgress[] = "Label_5_1";
constexpr char kCardNote[] = "Label_5_2";
constexpr char kDone[] = "Image_8";
constexpr char kGoTo[] = "Button_5";
constexpr char kGoToCaption[] = "Label_6";

constexpr float kTextWidth = 440;
constexpr float kRightWidth = 176;

constexpr uint32_t kStoryTask = 1;
constexpr uint32_t kNowhere = 6;  // a kind of task that no window helps with

const RegisterWindow<CGameTaskOpenUI> window(kFuncTasks, kBelowBars);

// Searches the parent's children from this window onwards and answers true when a later one is a
// CGameBaseLayer too. Other kinds of nodes do not count, and a window without a parent is not
// covered.
bool IsCovered(const CGameBaseLayer& covered) {  // by another window
    if (!covered.Parent()) return false;
    const auto layers = covered.Parent()->Children();
    const auto own = std::find(layers.begin(), layers.end(), &covered);
    return std::any_of(own, layers.end(), [&covered](const Ref<Node>& layer) {
        return layer != &covered && dynamic_cast<const CGameBaseLayer*>(layer.Get());
    });
}

// The entrance is refreshed even while the window is closed, since its mark does not depend on the
// window.
void Refresh() {
    RefreshEntrance(kFuncTasks);
    if (auto* opened = FindWindow<CGameTaskOpenUI>(kFuncTasks)) opened->UpdateUI();
}

void ShowFinished(const CGameUser* user, int taskId) {
    const STaskInfo* task = ResFindTask(taskId);
    auto* opened = FindWindow<CGameTaskOpenUI>(kFuncTasks);
    // The event names a user, and the popup appears only for the player's own one, only while the
    // window is open and only for a task that the table knows.
    if (opened && task && user == GetUser()) opened->ShowReward(*task);
}

const RegisterReactions reactions("task", [](CReactions& on) {
    on.Event(CEV_TASKS_CHANGED, Refresh);
    on.Event(EV_CreFinishTask, ShowFinished);
});

}  // namespace

bool CGameTaskOpenUI::init() {
    LoadPlist({"res/plist/task.plist"});
    if (!GetUser() || !LoadLayout("res/task_show.ExportJson")) return false;
    SetReturn(&Get(kReturn));
    const Ref<Widget> row = LoadGameLayout("res/task_info.ExportJson");
    if (!row) return false;
    m_list = CGridList::InPlaceOf(Get(kList), *row, [this](CWidgets& cell, int index) { FillRow(cell, index); });
    m_list->onCellTapped = [this](int index) { TouchEvent_Task(index); };
    // The tabs come after the list, because ShowTab uses m_list, and before UpdateUI, which asks
    // them for the chosen rows.
    for (const char* tab : kTabs) m_tabs.Add(Get<ImageView>(tab), [this] { ShowTab(); });
    OnTap(kOneKey, [this] { TouchEvent_OneKey(); });
    UpdateUI();
    return HasAllWidgets();
}

void CGameTaskOpenUI::setTaskType(int type) {
    m_tabs.Choose(type == 0 ? kDailyTab : kStoryTab);
}

void CGameTaskOpenUI::ShowTab() {
    // The rows are those of the last UpdateUI and are not gathered anew. The list goes to its top,
    // as the old position belonged to the other tab.
    m_list->Refill(Rows().size());
    m_list->JumpToTop();
    Show(kNoTasks, Rows().empty());
}

void CGameTaskOpenUI::UpdateUI() {
    SetTongXunShow(false);
    // Counted before the rows are cleared, because the jump at the end of this method needs the
    // former number.
    const auto before = CountFinishable();
    for (auto& rows : m_rows) rows.clear();
    const CGameSystemTaskClt* system = TaskSystem();
    CGameUser* user = GetUser();
    const CUserTask* tasks = user ? FindUserTask(*user) : nullptr;
    // Both vectors are already empty here, so without a user, tasks or task system the list must
    // be emptied as well, or it would ask for rows that are gone.
    if (!tasks || !system) return m_list->Refill(0);

    const auto add = [this](const STaskInfo& task, CGameSystemTaskClt::EState state) {
        // Any type other than the story's goes to the list of the day.
        m_rows[task.type == kStoryTask ? kStoryTab : kDailyTab].push_back({task.id, state});
    };
    for (const SUserTaskInfo& held : tasks->slots) {
        const auto state = system->StateOf(held, *user);
        // held.row is followed only for a task that is not hidden, so StateOf has to answer
        // kHidden for a slot without a row.
        if (state != CGameSystemTaskClt::kHidden) add(*held.row, state);
    }
    // The card that can still be bought is added as under way, so that a tap on its row claims
    // nothing and its button stays available.
    if (const STaskInfo* card = system->UnboughtCard(*user)) add(*card, CGameSystemTaskClt::kUnderWay);

    for (const ETab tab : {kStoryTab, kDailyTab}) {
        std::vector<SRow>& rows = m_rows[tab];
        std::sort(rows.begin(), rows.end(), [](const SRow& a, const SRow& b) {
            // The states are compared with their sides swapped, so the higher state comes first,
            // and equal states are ordered by rising id. Tasks 7 and 5 in a high state and 3 in a
            // lower one give 5, 7, 3. kFinishable must stay the highest state shown, because the
            // red dot below looks only at the first row.
            return std::make_tuple(b.state, a.taskId) < std::make_tuple(a.state, b.taskId);
        });
        const bool hasFinishable = !rows.empty() && rows[0].state == CGameSystemTaskClt::kFinishable;
        SetRedDot(Get(kTabs[tab]), hasFinishable, 4);
    }
    m_list->Refill(Rows().size());
    // This looks at the tasks of both tabs. A dark button still takes taps, and TouchEvent_OneKey
    // then answers with a toast.
    Get(kOneKey).SetBright(!system->GetCanFinishTask(*user).empty());
    // A player who returns first sees what has been completed elsewhere. While the player looks at the list, it stays
    // where it is.
    if (CountFinishable() > before && IsCovered(*this)) m_list->JumpToTop();
    Show(kNoTasks, Rows().empty());
}

ptrdiff_t CGameTaskOpenUI::CountFinishable() const {
    return std::count_if(Rows().begin(), Rows().end(),
                         [](const SRow& row) { return row.state == CGameSystemTaskClt::kFinishable; });
}

void CGameTaskOpenUI::ShowReward(const STaskInfo& task) {
    SetTongXunShow(false);
    m_list->JumpToTop();
    ShowTaskReward(*this, task);
}

// It removes itself when no answer comes.
void CGameTaskOpenUI::SetTongXunShow(bool shown) {
    // The old mask goes first, so there is at most one, and showing it again starts a new one.
    RemoveChild(kMask);
    if (shown) Add(create<CGameTaskTongXun>(), kMaskZ, kMask);
}

void CGameTaskOpenUI::TouchEvent_Task(int index) {
    // The row is copied, because UpdateUI empties the vector behind Rows() and a reference would
    // not survive that.
    const SRow row = Rows()[index];
    if (row.state != CGameSystemTaskClt::kFinishable || !TaskSystem()) return;
    std::string missing;
    if (TaskSystem()->FinishTask(row.taskId, &missing)) return;  // the HUD covers all until the answer comes
    SetTongXunShow(true);                                        // and this holds off further taps for a while
    if (!missing.empty()) ShowToast(missing);
}

void CGameTaskOpenUI::TouchEvent_OneKey() {
    if (!TaskSystem() || !GetUser()) return;
    if (TaskSystem()->GetCanFinishTask(*GetUser()).empty()) return ShowToast(LanStringFind("UI_NO_TASK"));
    if (TaskSystem()->OnOneKeyFinish()) SetTongXunShow(true);
}

void CGameTaskOpenUI::FillRow(CWidgets& row, int index) {
    const auto [taskId, state] = Rows()[index];
    const STaskInfo* task = ResFindTask(static_cast<int>(taskId));
    // A task that the table does not know keeps its place in the list, but its row is invisible.
    if (!task || !GetUser()) return row.Root()->SetVisible(false);

    row.Replace(kIcon, CHeroHead::CreateHead(task->icon, 0, 0, false));
    row.SetText(kName, task->name);
    FitWidth(row.Get(kName), kTextWidth);
    const Ref<CGameRichLabel> description = create<CGameRichLabel>();
    // The layout's own text serves as the sample for colour and size, so both are read before the
    // rich label replaces it.
    Text& sample = row.Get<Text>(kDescription);
    description->setText(task->description, sample.GetColor(), MyFont, sample.Style().size, 0, 0);
    FitWidth(*row.Replace(kDescription, description), kTextWidth);
    ShowRewards(row, *task);

    const bool isDone = state == CGameSystemTaskClt::kFinishable;
    row.Show(kDone, isDone);
    // A finished row is claimed by a tap on the row itself, so it needs neither progress nor a
    // button, and the rest is skipped.
    if (isDone) {
        row.Get<ImageView>(kGround).SetFrame("task_row_done.png");
        for (const char* widget : {kProgress, kGoTo}) row.Show(widget, false);
        return;
    }
    row.Show(kGoTo, task->type != kStoryTask && task->tinyType != kNowhere);
    // The kind is copied into the handler, which runs long after this call has ended.
    row.OnTap(kGoTo, [this, kind = task->tinyType] { OpenGoToScene(*this, kind); });
    if (CGameSystemTaskClt::IsCard(taskId)) {
        ShowCardDays(row);
    } else {
        ShowProgress(row, *task);
    }
    FitWidth(row.Get(kProgress), kRightWidth);
}

void CGameTaskOpenUI::ShowProgress(CWidgets& row, const STaskInfo& task) {
    CUserTask* tasks = FindUserTask(*GetUser());
    const SUserTaskInfo* held = tasks ? tasks->FindTask(task.id) : nullptr;
    // A task without a target, or one the user does not hold, shows no progress. Otherwise it
    // reads like "3/10".
    row.Show(kProgress, held && task.targetValue > 0);
    if (held) row.SetText(kProgress, FormatText("%d/%d", held->GetProgress(*GetUser()), task.targetValue));
}

// Today's gift of an active card has been claimed. Otherwise it would be a finished task.
void CGameTaskOpenUI::ShowCardDays(CWidgets& row) {
    constexpr uint32_t kSecondsPerDay = 86400;
    constexpr uint32_t kLastDays = 2;
    const SMonthRecharge& card = GetUser()->GetRecharge().GetMonthRecharge();
    const uint32_t now = GetServerTime();
    // This check must come before the subtraction below, which is unsigned and would wrap around
    // for a card that has ended. The button stays as FillRow has set it.
    if (card.endTime < now) return row.SetText(kProgress, LanStringFind("UI_TASK_YUEKA_NONE"));
    // Only whole days count: with 100000 seconds left and 30 extra days, 100000 / 86400 gives 1,
    // and the row shows 31.
    const uint32_t days = card.extraDays + (card.endTime - now) / kSecondsPerDay;
    row.SetText(kProgress, FormatText(LanStringFind("UI_TASK_YUEKA_HAVE"), days));
    row.Show(kCardNote, days > 0);  // its last hours bring nothing
    FitWidth(row.Get(kCardNote), kRightWidth);
    row.SetText(kGoToCaption, LanStringFind("UI_TASK_TEXT_XUFEI"));
    // This overrides what FillRow has set: the button for renewing appears only with two days or
    // fewer left.
    row.Show(kGoTo, days <= kLastDays);
}

// Side by side, right behind their caption. What the tables do not know is left out.
void CGameTaskOpenUI::ShowRewards(CWidgets& row, const STaskInfo& task) {
    constexpr float kGap = 10;
    constexpr float kIconSize = 34;
    Widget& place = row.Get(kRewards);
    place.SetX(row.Get(kRewardCaption).Box().Right());
    const float y = place.Height() / 2;
    float x = kGap;
    for (const SReward& reward : CGameSystemTaskClt::RewardsShown(task, *GetUser())) {
        // Currencies have a plain picture of their own. Everything else gets a reward icon, here
        // without a tip.
        const char* picture = CurrencyPicture(reward.code);
        const Ref<Node> icon = picture ? Ref<Node>(create<Sprite>(picture))
                                       : Ref<Node>(CreateRewardIcon({reward.code, 1}, ERewardTip::kNone));
        if (!icon) continue;
        icon->SetScale(kIconSize / icon->Height());
        place.Add(icon, At(x, y).Anchor(kLeft).Scale(kIconSize / icon->Height()));
        // x moves on by the icon's height, which suits square pictures. The first icon stands at
        // 10 and its amount at 10 + 34 + 4 = 48, and if that text is 30 wide, the next icon
        // follows at 48 + 30 + 10 = 88.
        x += kIconSize + 4;
        const TextStyle style = TextStyle(20, {255, 243, 210}).Outlined();
        x += place.Put<Text>(At(x, y).Anchor(kLeft), FormatText("x%'d", reward.count), style).Width() + kGap;
    }
}
