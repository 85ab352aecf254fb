/*
 * Shows a popup with the rewards of one task, and opens the window of received items when the
 * event for rewarded tasks arrives. ShowTaskReward adds the popup and then calls SetRole, which
 * turns the task's rewards into m_rewards and refills the list. FillRow draws each row from that
 * vector by index. While the popup is in the tree, its panel is reported as open.
 */
#include "client/ui/task/task_reward.h"

#include "client/core/game_client.h"
#include "client/core/reactions.h"
#include "client/systems/task_client.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/hero_reveal.h"
#include "client/ui/kit/reward_icon.h"
#include "client/ui/kit/show_item.h"
#include "common/data/task_table.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "common/world/game_host.h"

using namespace engine;

namespace {

constexpr int kZ = 20;
constexpr int kList = 20;
constexpr float kTitleWidth = 300;
constexpr float kNameWidth = 220;

class CGameTaskRewardUI : public CGameBaseLayer {
public:
    bool init() override;
    void onEnter() override;
    void onExit() override;

    void SetRole(const STaskInfo& task);

private:
    void addListener() override;
    void FillRow(CWidgets& row, int index) const;

    CGridList* m_list = nullptr;
    std::vector<SReward> m_rewards;
};

bool CGameTaskRewardUI::init() {
    LoadPlist({"res/plist/rewards.plist"});
    if (!GetUser() || !LoadLayout("res/task_finish.ExportJson")) return false;
    const Ref<Widget> row = LoadGameLayout("res/task_reward.ExportJson");
    if (!row) return false;
    m_list = CGridList::InPlaceOf(Get(kList), *row, [this](CWidgets& cell, int index) { FillRow(cell, index); });
    OnTap("Button_8", [this] { CloseSoon(); }, {1.1f});
    return HasAllWidgets();
}

void CGameTaskRewardUI::onEnter() {
    CGameBaseLayer::onEnter();
    App()->Panels().OpenPanel(kPanelTaskReward);
}

void CGameTaskRewardUI::onExit() {
    CGameBaseLayer::onExit();
    if (App()) App()->Panels().ClosePanel(kPanelTaskReward);
}

void CGameTaskRewardUI::addListener() {
    SwallowTouches().ended = [this](Touch&) { CloseUI(); };
}

void CGameTaskRewardUI::SetRole(const STaskInfo& task) {
    SetText("Label_6", task.name);
    FitWidth(Get("Label_6"), kTitleWidth);
    // Rewards are appended and m_rewards is not cleared before, so SetRole is meant for one call
    // per popup.
    for (const SReward& reward : CGameSystemTaskClt::RewardsShown(task, *GetUser())) {
        // A reward without a name gets neither a row nor a reveal.
        if (RewardName(reward.code).empty()) continue;
        const int32_t npcId = reward.HeroId();
        const bool isOwned = npcId != 0 && GetUser()->GetHeroes().FindHeroByIndex(npcId);
        // A hero the player already has is listed as the soul stones that replace the duplicate,
        // but is still revealed, marked as owned. HeroId gives 0 for a reward that is no hero.
        m_rewards.push_back(isOwned ? HeroSystem_Shared()->StonesForDuplicate(npcId) : reward);
        if (npcId != 0) RevealHero(npcId, isOwned);
    }
    // The list is refilled after the loop, because FillRow reads m_rewards by index.
    m_list->Refill(m_rewards.size());
}

void CGameTaskRewardUI::FillRow(CWidgets& row, int index) const {
    const SReward& reward = m_rewards[index];
    // The icon gets a count of 1, since the real amount stands in the label beside it.
    row.Replace("icon", CreateRewardIcon({reward.code, 1}));
    row.SetText("Label_3", RewardName(reward.code));
    FitWidth(row.Get("Label_3"), kNameWidth);
    row.SetText("Label_4", FormatText("x%'d", reward.count));
}

void ShowAll(const std::vector<SReward>* rewards, const std::vector<int32_t>* newHeroes) {
    if (auto* list = OpenWindow<CGameShowItem>(kFuncShowItem)) {
        list->setShowHero(*newHeroes);
        list->ShowItem(*rewards);
    }
}

const RegisterReactions reactions("task_reward", [](CReactions& on) { on.Event(CEV_TASKS_REWARDED, ShowAll); });

}  // namespace

void ShowTaskReward(Node& parent, const STaskInfo& task) {
    // SetRole needs the widgets and the list that init has built, so it is called only on a popup
    // that was really added.
    if (auto* popup = parent.Add(create<CGameTaskRewardUI>(), kZ)) popup->SetRole(task);
}
