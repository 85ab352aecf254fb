/*
 * Shows the gifts of the first days, lets the player look through them and claims the open one.
 * init loads the gifts, and OverLoad then derives today's place from the user and redraws the day
 * buttons. SetCurIdx changes the selection and fills the slots from m_gifts. A claim changes
 * nothing on screen by itself: the taken event leads to ShowGift, which refreshes the window and
 * the HUD before it presents the rewards.
 */
#include <algorithm>
#include <array>

#include "client/core/client_events.h"
#include "client/core/reactions.h"
#include "client/systems/seven_days_client.h"
#include "client/ui/framework/marks.h"
#include "client/ui/framework/windows.h"
#include "client/ui/hud/ui_layer.h"
#include "client/ui/kit/hero_reveal.h"
#include "client/ui/kit/reward_icon.h"
#include "client/ui/kit/text_tools.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/seven_days/day_gifts.h"
#include "common/world/events.h"
#include "common/world/game_host.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

constexpr int kDays = CGameUser::SevenDays::kCount;
constexpr int kSlots = 5;

// The marker in the panel has the tag of the button beside it.
enum WidgetTag { kPanel = 2, kTake = 50, kToToday = 51, kClose = 60 };
enum PanelTag { kFirstDay = 8, kSlotPanel = 29, kMarker = 50 };
enum SlotTag { kFirstCount = 10, kFirstSlot = 30 };

// The gifts of the player's first seven days: one a day, in their order.
class CGame7Day : public CGameBaseLayer {
public:
    bool init() override;
    void OverLoad();

private:
    bool GetLuaItem();
    bool IsOpen(int day) const;
    void SetCurIdx(int day);
    void FillSlot(int slot);

    std::array<std::vector<SReward>, kDays> m_gifts;
    int m_today = -1;  // whose gift can be claimed, or was claimed today
    // Equal to m_today at the start, so the first OverLoad selects today. After that SetCurIdx
    // keeps it from 0 to kDays - 1, as FillSlot needs for its index into m_gifts.
    int m_selected = -1;
    Armature* m_glow = nullptr;
};

const RegisterWindow<CGame7Day> window(kFuncSevenDays);

bool CGame7Day::init() {
    LoadPlist({"res/plist/seven_days.plist"});
    // The gifts must be loaded before OverLoad, which fills the slots from them. One missing gift
    // makes the whole window fail.
    if (!GetUser() || !LoadLayout("res/qirilibao_1.ExportJson") || !GetLuaItem()) return false;
    SetReturn(&Get(kClose));
    // The position is only provisional, as OverLoad moves the glow to today's button.
    m_glow = AddEffect(Get(kPanel), "res/texiao/qirilibao_guangquan.ExportJson", "Animation1", At(0, 0).Z(2));
    for (int day = 0; day < kDays; ++day) OnTap({kPanel, kFirstDay + day}, [this, day] { SetCurIdx(day); });
    OnTap(kTake, [this] {
        // Checked again at the tap, because the user's state may have changed since the button was
        // shown.
        if (IsOpen(m_today) && SevenDaysSystem()) SevenDaysSystem()->Send7DayGet();
    });
    OnTap(kToToday, [this] { SetCurIdx(m_today); });
    OverLoad();
    return HasAllWidgets();
}

bool CGame7Day::GetLuaItem() {
    for (int day = 0; day < kDays; ++day) {
        std::optional<std::vector<SReward>> gift = DayGift(day);
        if (!gift) return false;
        m_gifts[day] = std::move(*gift);
    }
    return true;
}

bool CGame7Day::IsOpen(int day) const {
    // Needs both the right index and no claim today: with index 3 just after a claim, day 3
    // remains closed until IsSameDay turns false. An index of kDays opens nothing.
    return GetUser() && day == GetUser()->Get7DayIdx() && day < kDays && !GetUser()->IsSameDay();
}

// Once all is over, the last day stays in sight. Another day that the player is looking at stays selected.
void CGame7Day::OverLoad() {
    if (!GetUser()) return;
    // Must be worked out before m_today changes, or a player who was on the old day would not be
    // moved to the new one.
    const bool followsToday = m_selected == m_today;
    const int next = GetUser()->Get7DayIdx();
    // With index 3, today is day 3 before the claim; if today's claim is what led to index 3, it
    // is day 2. An index of kDays is clamped to the last day.
    m_today = std::clamp(GetUser()->IsSameDay() ? next - 1 : next, 0, kDays - 1);
    for (int day = 0; day < kDays; ++day) {
        // Days before the index are claimed, the open day has its own frame, and the rest,
        // including the next day after today's claim, look closed.
        const char* frame = day < next ? "decorate_292.png" : IsOpen(day) ? "decorate_293.png" : "decorate_289_1.png";
        Get<ImageView>({kPanel, kFirstDay + day}).SetFrame(frame);
    }
    if (m_glow) {
        m_glow->SetPosition(Get({kPanel, kFirstDay + m_today}).Position());
        m_glow->SetVisible(IsOpen(m_today));
    }
    SetCurIdx(followsToday ? m_today : m_selected);
}

void CGame7Day::SetCurIdx(int day) {
    m_selected = std::clamp(day, 0, kDays - 1);
    Get({kPanel, kMarker}).SetPosition(Get({kPanel, kFirstDay + m_selected}).Position());
    for (int slot = 0; slot < kSlots; ++slot) FillSlot(slot);
    Show(kTake, IsOpen(m_selected));
    Show(kToToday, m_selected != m_today);
}

void CGame7Day::FillSlot(int slot) {
    const std::vector<SReward>& gift = m_gifts[m_selected];
    // Slots past the end of the gift get an empty reward: a gift of two fills slots 0 and 1 and
    // clears 2 to 4. Entries beyond kSlots are not shown.
    const SReward reward = slot < static_cast<int>(gift.size()) ? gift[slot] : SReward();
    Widget& place = Get({kPanel, kSlotPanel, kFirstSlot + slot});
    // Without this, the icons of the previously selected day would stay under the new ones.
    place.RemoveChildren();
    const bool isKnown = place.Add(CreateRewardIcon({reward.code, 1}), At(place.Middle())) != nullptr;
    Show({kPanel, kSlotPanel, kFirstCount + slot}, isKnown);
    SetText({kPanel, kSlotPanel, kFirstCount + slot}, numToThreeString(reward.count));
}

void Refresh() {
    if (Hud()) Hud()->UpData7Day();
    if (auto* gifts = FindWindow<CGame7Day>(kFuncSevenDays)) gifts->OverLoad();
}

void ShowGift(const std::vector<SReward>* rewards, bool asFragments) {
    Refresh();
    // The pointer must not be null; an empty list only causes the refresh.
    if (rewards->empty()) return;
    // Holds its own copy of the rewards, since the reveal may call it after the event's list is
    // gone.
    const auto showAll = [gift = *rewards] { Broadcast(CEV_REWARDS, &gift, "Recharge_Get_TITLE"); };
    for (const SReward& reward : *rewards) {
        // Only the first hero is revealed, and the full list is left to showAll, which the reveal
        // receives. A gift without a hero goes straight to the list.
        if (reward.HeroId() != 0) return RevealHero(reward.HeroId(), asFragments, showAll);
    }
    showAll();
}

const RegisterReactions reactions("seven_days", [](CReactions& on) {
    on.Event(CEV_DAY_GIFT_TAKEN, ShowGift);
    on.Event(EV_UserCrossDay, Refresh);
    on.Event(CEV_USER_UPDATED, Refresh);  // the answer may have been lost with the connection
});

}  // namespace
