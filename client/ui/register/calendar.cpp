/*
 * Draws the daily sign-in calendar and sends its claims. OpenUI reads the user's monthCount, works
 * out which place is open and how many days to list, and then refills the grid, whose cells are
 * drawn by FillCell. Places count from 0, so monthCount is both the number of signed days and the
 * place of the next one. A tap sends the requests at once and may open the reward popup, while
 * sign-in events and the change of day lead back to OpenUI.
 */
#include "client/core/client_events.h"
#include "client/core/reactions.h"
#include "client/systems/register_client.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/framework/marks.h"
#include "client/ui/framework/rich_label.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/adaptive_desc.h"
#include "client/ui/kit/reward_icon.h"
#include "client/ui/kit/ui_text.h"
#include "client/ui/register/day_reward.h"
#include "common/data/income_tables.h"
#include "common/data/resources.h"
#include "common/model/user/game_day.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/world/game_host.h"

using namespace engine;

namespace {

enum WidgetTag { kCount = 9, kDays = 10, kRules = 12, kMonth = 19, kClose = 20, kSample = 30 };
enum SampleTag { kIcon = 31, kVip = 32, kVipLevel = 33, kSigned = 34 };

constexpr float kMonthWidth = 330;
constexpr int kHighestVipMark = 20;
constexpr float kFrameScale = 1.58f;

// The month's calendar. A tap anywhere on it signs in, and a tap on a day also shows that day's reward.
class CGameRegisterOpenUI : public CGameBaseLayer {
public:
    bool init() override;
    void OpenUI() override;

private:
    void FillCell(CWidgets& cell, int place) const;
    void TouchEvent_Scroll(const Touch& touch);

    CGridList* m_days = nullptr;
    Ref<CGameRichLabel> m_count = create<CGameRichLabel>();
    int m_dayCount = 0;
    int m_openPlace = -1;  // of the day that has a reward for the player now
};

const RegisterWindow<CGameRegisterOpenUI> window(kFuncSignIn);

// The last day on which the player has signed in stays open for its VIP reward.
int FindOpenPlace(const CGameUser& user) {
    // With monthCount 5, places 0 to 4 are signed. An allowed sign-in opens place 5; otherwise a
    // pending VIP reward opens place 4. With neither, the result is -1, which matches no cell.
    if (CGsRegisterMgr::CheckCanGet(user)) return user.signIn.monthCount;
    const SRegisterInfo* row = nullptr;
    return RegisterSystem()->CheckCanGetVip(user, row, false) ? user.signIn.monthCount - 1 : -1;
}

// Up to the first day without a reward.
int CountDays(const CGameUser& user) {
    int count = 0;
    for (; count < RegisterSystem()->GetDayCount(); ++count) {
        const SRegisterInfo* row = RegisterSystem()->FindShown(user, count);
        // A missing row ends the count just like an icon of 0, so the grid has no gaps: rewards at
        // places 0 to 29 and none at 30 give 30, whatever follows.
        if (!row || row->showRewardIcon == 0) break;
    }
    return count;
}

bool CGameRegisterOpenUI::init() {
    LoadPlist({"res/plist/register.plist"});
    if (!GetUser() || !RegisterSystem() || !LoadLayout("res/register_open.ExportJson")) return false;
    SetReturn(&Get(kClose));
    OnTap(kRules, [this] { ShowDescription(this, "UI_REGISTER_BUTTON_DESCINFO"); });

    // The sample label only lends its style and position to the rich label, and stays hidden
    // itself.
    Text& sample = Get<Text>(kCount);
    sample.SetVisible(false);
    TextCopy(*m_count, sample);
    Root()->Add(m_count, At(sample.Position()));

    m_days =
        CGridList::InPlaceOf(Get(kDays), Get(kSample), [this](CWidgets& cell, int place) { FillCell(cell, place); });
    // Only a touch that has ended and passes IsTap signs in; without that test, dragging the list
    // would send the claims too.
    m_days->OnTouch([this](Widget&, TouchPhase phase, const Touch& touch) {
        if (phase == TouchPhase::kEnded && IsTap(touch)) TouchEvent_Scroll(touch);
    });
    OpenUI();
    // This has to follow OpenUI, which sets m_openPlace and fills the grid.
    m_days->ScrollToCell(m_openPlace);
    return HasAllWidgets();
}

void CGameRegisterOpenUI::OpenUI() {
    const CGameUser* user = GetUser();
    if (!user || !RegisterSystem()) return;
    SetText(kMonth, FormatText(LanStringFind("UI_REGISTER_TEXT_MONTH"), GetNowMonth(CROSS_DAY_HOUR)));
    FitWidth(Get(kMonth), kMonthWidth);
    m_count->setString(FormatText(LanStringFind("UI_REGISTER_TEXT_NUM"), user->signIn.monthCount));

    // Both values are set before Refill because FillCell compares its place with m_openPlace. The
    // tap handler later uses m_dayCount as the limit of its search.
    m_openPlace = FindOpenPlace(*user);
    m_dayCount = CountDays(*user);
    m_days->Refill(m_dayCount);
}

void CGameRegisterOpenUI::FillCell(CWidgets& cell, int place) const {
    CGameUser* user = GetUser();
    const SRegisterInfo* row = user && RegisterSystem() ? RegisterSystem()->FindShown(*user, place) : nullptr;
    if (!row) return;
    cell.Replace(kIcon, CreateRewardIcon(ShownReward(*row, *user), ERewardTip::kNone));
    cell.Show(kVip, row->needVip >= 1 && row->needVip <= kHighestVipMark);
    cell.Format(kVipLevel, row->needVip);
    // With monthCount 5 and the VIP reward of place 4 pending, only places 0 to 3 get the signed
    // mark, and place 4 gets the shining frame and the red dot instead.
    cell.Show(kSigned, place < user->signIn.monthCount && place != m_openPlace);
    if (place != m_openPlace) return;
    Node& slot = *cell.Root();
    AddEffect(slot, kShiningFrame, "Animation3", At(slot.Middle()).Scale(kFrameScale));
    SetRedDot(slot, true, 12);
}

void CGameRegisterOpenUI::TouchEvent_Scroll(const Touch& touch) {
    const CGameUser* user = GetUser();
    if (!user || !RegisterSystem()) return;
    // Taken before the requests go out, so that the popup gets the place being signed even if
    // monthCount moves on.
    const int today = user->signIn.monthCount;
    const bool signs = RegisterSystem()->Send_GetReward();
    RegisterSystem()->Send_GetVipReward();

    for (int place = 0; place < m_dayCount; ++place) {
        const Node* cell = m_days->CellAt(place);
        // A cell whose parent hangs in no other node is not on display, so it can't be what was
        // hit.
        if (!cell || !cell->Parent()->Parent()) continue;
        if (!cell->IsHit(touch.point)) continue;
        // When the tap signs in, the popup shows the day being signed, not the one under the
        // finger: with monthCount 5, a tap on place 2 shows place 5. When nothing is signed, it
        // shows place 2.
        if (auto* popup = Add(create<CGameRegisterRewardUI>(), 1)) popup->ShowReward(signs ? today : place);
        return;
    }
}

void Refresh() {
    RefreshEntrance(kFuncSignIn);
    // A refresh only updates a calendar that is already there, whereas the taken event below goes
    // through OpenWindow.
    if (CGameBaseLayer* calendar = FindWindow(kFuncSignIn)) calendar->OpenUI();
}

const RegisterReactions reactions("register", [](CReactions& on) {
    on.Event(CEV_SIGN_IN_TOLD, Refresh);
    on.Event(EV_UserCrossDay, Refresh);
    on.Event(CEV_SIGN_IN_TAKEN, [] {
        if (CGameBaseLayer* calendar = OpenWindow(kFuncSignIn)) calendar->OpenUI();
    });
});

}  // namespace
