/*
 * Lists up to six of the day's tasks, finished ones first, on a panel that slides to the left
 * until little more than its tab remains. updateUI sorts the user's task slots into done and still
 * to do, gives the rows their texts and fits the ground to the rows in use. Toggle flips the open
 * state, and TurnTab turns that state into the tab's angle and the panel's position. The state
 * lives outside the panel, so a new one starts the way the last was left.
 */
#include "client/ui/hud/day_task.h"

#include <algorithm>

#include "client/ui/framework/entrances.h"
#include "client/ui/framework/widgets.h"
#include "client/ui/framework/windows.h"
#include "common/data/task_table.h"
#include "common/model/user/user.h"
#include "common/systems/task/task_system.h"
#include "common/world/game_host.h"
#include "engine/pictures/nine_slice.h"
#include "engine/pictures/sprite.h"
#include "engine/text/label.h"

using namespace engine;

namespace {

constexpr Size kRowSize{163, 30};  // on a screen with enough room
constexpr float kRowMargin = 8;
constexpr float kGroundTop = 190;
constexpr float kFrame = 10;  // what the ground is higher than its rows
constexpr float kFoot = 4;    // keeps the last row off the frame
constexpr float kTitleHeight = 40;
constexpr float kHighestRoof = 258;  // of the shop, which stands below the panel on the lowest screen
constexpr Color kDone{0, 210, 0};
constexpr Color kUnderWay{255, 255, 0};
constexpr uint32_t kStoryTask = 1;
constexpr SPress kStill{1};

bool s_isOpenDayTask = true;  // outlives the HUD, which every battle replaces

}  // namespace

// One line of the panel.
class CGameTaskInfo : public Node {
public:
    explicit CGameTaskInfo(float height)
        : Node({kRowSize.width, height}),
          m_name(Put<Label>(At(kRowMargin, Middle().y).Anchor(kLeft), "", TextStyle(18))),
          m_value(Put<Label>(At(Width() - kRowMargin, Middle().y).Anchor(kRight), "", TextStyle(18))) {}

    void setInfo(const std::string& name, const std::string& value, bool done) {
        m_name.SetText(name);
        m_value.SetText(value);
        // The value is fitted first, to a quarter of the row, because the name gets what remains
        // to the left of it. The 1.5 margins are the name's own indent of 8 and a gap of 4.
        FitWidth(m_value, Width() / 4);
        FitWidth(m_name, m_value.Box().x - 1.5f * kRowMargin);
        for (Label* label : {&m_name, &m_value}) label->SetColor(done ? kDone : kUnderWay);
    }

private:
    Label& m_name;
    Label& m_value;
};

// The height left between the title and the shop's roof is shared by six rows, up to 30 each. A
// top at 458 leaves 150 and so 25 for a row; from 488 upwards they have their full height.
CGameUIDayTask::CGameUIDayTask(Vec2 topLeft)
    : Node({165, 230}),
      m_openPlace(topLeft),
      m_rowHeight(std::min(kRowSize.height, (topLeft.y - kTitleHeight - kFrame - kHighestRoof) / m_rows.size())) {
    auto& ground = Put<NineSlice>(At(0, kGroundTop).Anchor(kTopLeft), "task_back.png", Size{Width(), kGroundTop});
    // All start at the same place; updateUI stacks them.
    for (CGameTaskInfo*& row : m_rows) row = &ground.Put<CGameTaskInfo>(At(0, 0), m_rowHeight);
    auto& title = Put<Sprite>(At(0, Height()).Anchor(kTopLeft), "decorate_299.png");
    m_tab = &title.Put<Sprite>(At(0, 22.5f), "task_open.png");
    m_tab->SetX(Width() - m_tab->Width() / 2);
    SetAnchor(kTopLeft);
    // Also gives the tab its first direction, so a panel that was closed before appears closed,
    // without a slide.
    SetPosition(TurnTab());

    const auto groundTapped = [this] {
        // Of a closed panel only the edge can be tapped, and that opens it instead of the tasks.
        if (!s_isOpenDayTask) return Toggle();
        Enter(kFuncTasks);
        if (CGameBaseLayer* tasks = FindWindow(kFuncTasks)) tasks->OpenUI();  // on the day's page
    };
    const auto titleTapped = [this] { Toggle(); };
    MakeButton(ground, groundTapped, kStill);
    MakeButton(title, titleTapped, kStill);
    After(1, [this] { updateUI(); });
}

Vec2 CGameUIDayTask::TurnTab() {
    m_tab->SetRotation(s_isOpenDayTask ? 90 : 270);
    // Closed, it moves left by all but the width of the tab: with a tab 35 wide, by 130 of its
    // 165.
    return m_openPlace - Vec2{s_isOpenDayTask ? 0 : Width() - m_tab->Width(), 0};
}

void CGameUIDayTask::Toggle() {
    // A tap during the slide would start a second movement towards the other side.
    if (m_moving) return;
    m_moving = true;
    s_isOpenDayTask = !s_isOpenDayTask;
    // Runs with m_moving set, so the rows are visible during the slide in both directions. The
    // second update on arrival hides them if the panel is now closed.
    updateUI();
    const auto arrived = [this] {
        m_moving = false;
        updateUI();
    };
    Run(act::Sequence({act::MoveTo(0.2f, TurnTab()), act::Call(arrived)}));
}

void CGameUIDayTask::updateUI() {
    CGameUser* user = GetUser();
    const CUserTask* tasks = user ? FindUserTask(*user) : nullptr;
    std::vector<const SUserTaskInfo*> done, toDo;
    const auto sort = [&](const SUserTaskInfo& task) {
        if (!task.IsInUse() || task.row->type == kStoryTask) return;
        if (TaskSystem_Shared()->CanFinishTask(*task.row, *user)) {
            done.push_back(&task);
        } else if (task.row->targetValue > 0) {
            // An unfinished task without a target value has no progress to show and is left out.
            toDo.push_back(&task);
        }
    };
    if (tasks && TaskSystem_Shared()) std::for_each(tasks->slots.begin(), tasks->slots.end(), sort);
    // However many are done, the player also sees one that is left to do.
    done.resize(std::min(done.size(), m_rows.size() - (toDo.empty() ? 0 : 1)));
    // With 7 done and 3 to do, 5 and 1 are shown; with 2 and 9, it is 2 and 4. Neither list ever
    // grows here, so no null pointers are added.
    toDo.resize(std::min(toDo.size(), m_rows.size() - done.size()));
    size_t filled = 0;
    for (const SUserTaskInfo* task : done) {
        m_rows[filled++]->setInfo(task->row->name, LanStringFind("TASK_COMPLETE"), true);
    }
    for (const SUserTaskInfo* task : toDo) {
        const std::string progress = FormatText("%d/%d", task->GetProgress(*user), task->row->targetValue);
        m_rows[filled++]->setInfo(task->row->name, progress, false);
    }

    // No larger than its rows, since it hides the city. A closed panel would show the ends of their texts.
    for (size_t i = 0; i < m_rows.size(); ++i) {
        m_rows[i]->SetVisible(i < filled && (s_isOpenDayTask || m_moving));
        // Counted from the bottom: of three rows 30 high, the first stands at 64 and the last at
        // 4. The sum is done in float, as an unsigned one would wrap for the unused rows.
        m_rows[i]->SetY(kFoot + (static_cast<float>(filled) - 1 - i) * m_rowHeight);
    }
    Node& ground = *m_rows[0]->Parent();
    ground.SetVisible(filled > 0);
    // The ground hangs from its top left corner, so it loses height at the bottom.
    ground.SetSize({Width(), kFrame + filled * m_rowHeight});
}
