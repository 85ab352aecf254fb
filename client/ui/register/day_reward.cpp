/*
 * Shows what one calendar day gives and whether it is being claimed, was claimed before or is
 * still to come. ShowReward compares the place with the user's monthCount, builds one panel, or
 * two if the day has a VIP reward, and picks the caption of the button. CreateInfo builds each
 * panel and turns a hero the player owns into stones. No claim is sent from here: the calendar
 * does that before it calls ShowReward.
 */
#include "client/ui/register/day_reward.h"

#include "client/systems/register_client.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/kit/hero_reveal.h"
#include "client/ui/kit/reward_icon.h"
#include "common/data/income_tables.h"
#include "common/expr/game_expression.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "common/world/game_host.h"

using namespace engine;

namespace {

enum WidgetTag { kOkCaption = 6, kOk = 13, kGoToVip = 14, kSingle = 20, kUpper = 21, kLower = 22 };
enum InfoTag { kHeading = 33, kIcon = 34, kLight = 35 };

constexpr char kName[] = "Label_4";
constexpr char kAmount[] = "Label_4_0";
constexpr float kNameWidth = 200;
constexpr float kGap = 10;

bool Owns(const CGameUser& user, int32_t npcId) {
    return user.GetHeroes().FindHeroByIndex(npcId) != nullptr;
}

}  // namespace

// The count is an expression evaluated with the user as its context, so it has to be computed for
// the current player and not kept as a fixed number.
SReward ShownReward(const SRegisterInfo& row, CGameUser& user) {
    return {row.showRewardIcon, GameExpr()->GetExprInteger(row.showRewardNum, SExprContent(&user))};
}

bool CGameRegisterRewardUI::init() {
    if (!LoadLayout("res/register_reward.ExportJson")) return false;
    OnTap(kOk, [this] { TouchEvent_Button_OK(); });
    OnTap(kGoToVip, [this] { TouchEvent_Button_Recharge(); });
    return HasAllWidgets();
}

void CGameRegisterRewardUI::addListener() {
    SwallowTouches().ended = [this](Touch&) { CloseSoon(); };
}

void CGameRegisterRewardUI::ShowReward(int place) {
    CGameUser* user = GetUser();
    const SRegisterInfo* row = user && RegisterSystem() ? RegisterSystem()->FindShown(*user, place) : nullptr;
    if (!row) return CloseUI();

    const SReward reward = ShownReward(*row, *user);
    // With monthCount 5, places 0 to 4 are signed, and place 5 is the one that can be signed now.
    // Place 7 is neither, so its headings stay plain and the button only closes.
    const bool isSigned = place < user->signIn.monthCount;
    const bool signsNow = CGsRegisterMgr::CheckCanGet(*user) && place == user->signIn.monthCount;
    const SRegisterInfo* open = nullptr;
    // Only the last signed day can have a VIP reward pending: with monthCount 5 that is place 4.
    // The field outlives this call because the OK button reads it.
    m_vipPending =
        !signsNow && place + 1 == user->signIn.monthCount && RegisterSystem()->CheckCanGetVip(*user, open, false);
    const bool claimsNow = signsNow || m_vipPending;
    const auto heading = [](const std::string& text, bool taken) {
        return taken ? text + LanStringFind("UI_REGISTER_TEXT_REWARD_GET") : text;
    };

    const bool hasVipReward = row->needVip > 0;
    Replace(hasVipReward ? kUpper : kSingle,
            CreateInfo(heading(LanStringFind("UI_REGISTER_TEXT_REWARD"), !signsNow && isSigned), reward));
    if (hasVipReward) {
        const std::string text = FormatText(LanStringFind("UI_REGISTER_TEXT_REWARD_VIP"), row->needVip);
        // While the VIP reward is pending, the upper heading says that the reward was taken and
        // this one doesn't. For an older signed day both say so.
        Replace(kLower, CreateInfo(heading(text, !claimsNow && isSigned), reward));
        // Mirrors the button against the VIP button: in a root 640 wide with the VIP button at
        // 200, it goes to 440. Without a VIP reward it keeps its place from the layout.
        Get(kOk).SetX(Root()->Width() - Get(kGoToVip).Position().x);
    }
    Show(kGoToVip, hasVipReward);
    SetText(kOkCaption, LanStringFind(claimsNow ? "UI_REGISTER_TEXT_GET" : "UI_REGISTER_TEXT_CLOSE"));

    const bool takesVip = m_vipPending && RegisterSystem()->CheckCanGetVip(*user, open, true);
    // Ownership is passed along so that the reveal can tell a new hero from a duplicate.
    if ((signsNow || takesVip) && reward.HeroId() != 0) RevealHero(reward.HeroId(), Owns(*user, reward.HeroId()));
}

// A hero that the player already has arrives as soul stones.
Ref<Widget> CGameRegisterRewardUI::CreateInfo(const std::string& heading, SReward reward) {
    const Ref<Widget> panel = LoadGameLayout("res/register_reward_info.ExportJson");
    if (!panel) return nullptr;
    // The swap comes before any widget is filled, so icon, name and amount all describe the
    // stones.
    if (GetUser() && HeroSystem_Shared() && reward.HeroId() != 0 && Owns(*GetUser(), reward.HeroId())) {
        reward = HeroSystem_Shared()->StonesForDuplicate(reward.HeroId());
    }

    CWidgets info(panel.Get());
    info.SetText(kHeading, heading);
    info.Get(kLight).Run(act::Forever(act::RotateBy(18, 360)));
    // The icon is made for a count of 1 because the real count has its own label. If there is no
    // icon, the light and that label are hidden.
    Widget* icon = info.Replace(kIcon, CreateRewardIcon({reward.code, 1}));
    info.Show(kLight, icon != nullptr);
    info.Show(kAmount, icon != nullptr);
    info.SetText(kName, RewardName(reward.code));
    FitWidth(info.Get(kName), kNameWidth);
    info.SetText(kAmount, FormatText("x%'d", reward.count));
    // The name must have its text and its fitted width by now, since the amount starts 10 to the
    // right of it: a name ending at 180 puts the amount at 190.
    info.Get(kAmount).SetX(info.Get(kName).Box().Right() + kGap);
    return panel;
}

void CGameRegisterRewardUI::TouchEvent_Button_OK() {
    CGameUser* user = GetUser();
    const SRegisterInfo* row = nullptr;
    const bool lacksLevel = m_vipPending && user && RegisterSystem() && !CGsRegisterMgr::CheckCanGet(*user) &&
                            RegisterSystem()->CheckCanGetVip(*user, row, false) && row->needVip >= user->GetVipLevel();
    if (lacksLevel) user->SysMsg(LanStringFind("REGISTER_NOT_VIP_LEVEL"), kSysMsgTipBox);
    CloseSoon();
}

void CGameRegisterRewardUI::TouchEvent_Button_Recharge() {
    CloseSoon();
    Enter(kFuncRecharge, kFuncSignIn);
}
