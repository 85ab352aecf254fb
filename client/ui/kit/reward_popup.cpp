/*
 * Shows a list of rewards in a popup, either made by a window itself or in answer to CEV_REWARDS.
 * SetInfo stores the rewards, builds a grid whose cells are filled by ShowReward, and shrinks the
 * popup when one row is enough. While the popup is new its icons spring up one after another;
 * cells that are filled later show theirs at once.
 */
#include "client/ui/kit/reward_popup.h"

#include <algorithm>

#include "client/core/client_events.h"
#include "client/core/reactions.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/framework/window_dispatcher.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/reward_icon.h"

using namespace engine;

namespace {

enum WidgetTag {
    kTitle = 34,
    kOk = 35,
    kRewards = 37,
    kLight = 38,
    kUpperPart = 39,
    kGround = 40,
    kIcon = 32,
    kName = 41,
    kAmount = 42,
};

constexpr float kTitleWidth = 330;

void ShowRewards(const std::vector<SReward>* rewards, const char* titleKey) {
    if (!Windows() || !rewards || !titleKey) return;
    const int tag = CGameCardTypeReward::kZ;
    Windows()->RemoveChild(tag);
    if (auto* popup = Windows()->Add(create<CGameCardTypeReward>(), CGameCardTypeReward::kZ, tag)) {
        popup->SetInfo(*rewards, LanStringFind(titleKey));
    }
}

// Registers the handler when the program's static objects are set up, so no other code has to call
// it.
const RegisterReactions reactions("rewards", [](CReactions& on) { on.Event(CEV_REWARDS, ShowRewards); });

void PopUp(Node& icon, int index) {
    constexpr float kDelay = 0.07f;
    constexpr int kLastDelayed = 9;
    icon.SetScale(0);
    // The first icon waits 0.15 seconds and the tenth 0.15 + 9 * 0.07 = 0.78. Later ones wait no
    // longer than the tenth.
    icon.Run(act::Sequence({act::Wait(0.15f + kDelay * std::min(index, kLastDelayed)), act::ScaleTo(0.12f, 1.2f),
                            act::ScaleTo(0.08f, 1)}));
}

}  // namespace

bool CGameCardTypeReward::init() {
    LoadPlist({"res/plist/rewards.plist"});
    if (!LoadLayout("res/sysset_reward.ExportJson")) return false;
    Get(kLight).Run(act::Forever(act::RotateBy(16, 360)));
    OnTap(kOk, [this] { CloseSoon(); }, {1.1f});
    return HasAllWidgets();
}

void CGameCardTypeReward::SetInfo(std::vector<SReward> rewards, const std::string& title) {
    // Kept in the popup, because the grid asks for rewards by index whenever it fills a cell.
    m_rewards = std::move(rewards);
    SetText(kTitle, title);
    FitWidth(Get(kTitle), kTitleWidth);

    const Ref<Widget> sample = LoadGameLayout("res/sysset_item.ExportJson");
    if (!sample) return;
    // As wide as its rewards, so that a few of them stand in the middle, and lower when they are one row.
    Widget& room = Get(kRewards);
    const int columns = static_cast<int>(room.Width() / sample->Width());
    const int count = static_cast<int>(m_rewards.size());
    // The height that a single row leaves unused. With a room of 400 x 250 and cells of 100 x 120,
    // three rewards give a grid of 300 x 120 and 130 lacking; five fill all four columns and lack
    // nothing.
    const float lacking = count <= columns ? room.Height() - sample->Height() : 0;
    const Size size{std::clamp(count, 1, columns) * sample->Width(), room.Height() - lacking};
    const auto fill = [this](CWidgets& cell, int index) { ShowReward(cell, index); };
    room.RemoveChildren();
    room.Put<CGridList>(At(room.Width() / 2, 0).Anchor(kBottom), size, sample, fill).Refill(m_rewards.size());

    // The ground loses the unused height, the upper part comes down by as much, and the whole
    // moves up by half of it to stay centred.
    Get(kGround).SetSize({Get(kGround).Width(), Get(kGround).Height() - lacking});
    Get(kUpperPart).SetY(Get(kUpperPart).Position().y - lacking);
    Root()->SetY(Root()->Position().y + lacking / 2);
    // The tenth icon has finished at 0.78 + 0.2 = 0.98 seconds, just before this.
    After(1, [this] { m_isNew = false; });
}

// A code that no table knows leaves its cell empty.
void CGameCardTypeReward::ShowReward(CWidgets& cell, int index) const {
    const SReward& reward = m_rewards[index];
    // Made with a count of 1, so that the icon shows no number of its own beside the amount in the
    // cell.
    Widget* icon = cell.Replace(kIcon, CreateRewardIcon({reward.code, 1}));
    cell.Show(kAmount, icon != nullptr);
    if (!icon) return;
    if (m_isNew) PopUp(*icon, index);
    cell.SetText(kName, RewardName(reward.code));
    cell.SetText(kAmount, FormatText("x%'d", reward.count));
}

void CGameCardTypeReward::addListener() {
    // Closes on the end of a touch, so that the OK button is not the only way out.
    SwallowTouches().ended = [this](Touch&) { CloseSoon(); };
}
