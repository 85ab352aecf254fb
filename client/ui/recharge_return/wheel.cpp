// The wheel that returns diamonds to players who have bought some.

#include <algorithm>

#include "client/core/reactions.h"
#include "client/systems/recharge_return_client.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/windows.h"
#include "client/ui/hud/ui_layer.h"
#include "client/ui/kit/text_tools.h"
#include "common/data/vip_table.h"
#include "common/model/user/user.h"
#include "common/protocol/recharge_return.h"
#include "common/script/call_script.h"
#include "common/systems/recharge_return/wheel.h"
#include "common/world/game_host.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    // Numbers repeat between the groups, such as 39 for kTotal and kMoreDiamonds, so these widgets
    // are found by their path from the group.
    kMain = 1, kClose = 3,
    kWheel = 13, kFirstSector = 14, kNumber = 1,
    kTen = 33, kOne = 34, kToday = 38, kTotal = 39, kRecharge = 44,
    kResults = 35, kResultList = 46, kLine = 42, kLineText = 1,
    kPurse = 36, kDiamonds = 37, kMoreDiamonds = 39,
};
// clang-format on

constexpr int kSectors = 8;

// Spin sends the request, and the answer arrives as EVENT_RECHARGE_RETURN. showResult then starts
// the wheel and a timer, and updateShow lists one result at each tick. Until the last one is
// listed, the number of diamonds stays as it was, here and in the HUD, so that it doesn't give the
// prize away.
class CGameRechargeLottery : public CGameBaseLayer {
public:
    CGameRechargeLottery() : CGameBaseLayer(150) {}
    bool init() override;
    void OpenUI() override { RefreshUI(); }
    void onExit() override;
    void OnPlayerChanged() override { RefreshUI(); }

    void RefreshUI();
    void showResult(const std::vector<SRechargeReturn>& results);
    void ShowError(uint8_t error);

private:
    void Spin(uint8_t spins);
    void TurnTo(int sector, float seconds);
    void updateShow(float);
    void AddLine(int diamonds);
    void RefreshDiamond();
    void GoRecharge();

    std::vector<SRechargeReturn> m_results;  // still to be listed, from the last to the first
    // Lines listed so far, from which AddLine computes the place of the next one.
    int m_lines = 0;
    bool m_idle = true;  // false until the wheel stands still and all results are listed
};

const RegisterWindow<CGameRechargeLottery> window(kFuncRechargeLottery);

const RegisterReactions reactions("recharge return", [](CReactions& on) {
    // If the window was closed in the meantime there is nothing to show, and onExit has already
    // released the diamonds.
    on.Event(EVENT_RECHARGE_RETURN, [](const SSpins* spins) {
        auto* wheel = FindWindow<CGameRechargeLottery>(kFuncRechargeLottery);
        if (!wheel) return;
        if (spins->error != kRechargeReturnAllowed) return wheel->ShowError(spins->error);
        wheel->showResult(spins->results);
    });
});

bool CGameRechargeLottery::init() {
    LoadPlist({"res/plist/daydiamond.plist"});
    if (!GetUser() || !LoadLayout("res/rechargereturn.ExportJson")) return false;
    const std::vector<int> numbers = WheelNumbers();
    // The sectors have consecutive tags from kFirstSector on. The smaller of the two counts is
    // used, so neither the numbers nor the sectors are exceeded.
    for (int i = 0; i < std::min<int>(kSectors, numbers.size()); ++i) {
        SetText({kWheel, kFirstSector + i, kNumber}, std::to_string(numbers[i]));
    }
    OnTap({kMain, kOne}, [this] { Spin(kOneSpin); });
    OnTap({kMain, kTen}, [this] { Spin(kTenSpins); });
    OnTap(kRecharge, [this] { GoRecharge(); });
    OnTap({kPurse, kMoreDiamonds}, [this] { GoRecharge(); });
    SetReturn(&Get(kClose));
    // The earlier results of the player, listed at once and without the wheel.
    for (const int diamonds : GetUser()->rechargeReturn.results) AddLine(diamonds);
    RefreshUI();
    return HasAllWidgets();
}

void CGameRechargeLottery::onExit() {
    // The window may be closed while the wheel turns. Without this the HUD would keep holding the
    // old number.
    if (Hud()) Hud()->HoldDiamonds(false);
    CGameBaseLayer::onExit();
}

void CGameRechargeLottery::RefreshUI() {
    const CGameUser* user = GetUser();
    if (!user) return;
    const SVipInfo* vip = user->GetVipInfo();
    // Spins used today and the number that the VIP level allows, or 0 without a VIP row.
    Format({kMain, kToday}, user->rechargeReturn.spinsToday, vip ? vip->rechargeReturn : 0);
    Format({kMain, kTotal}, SpinsLeft(*user));
    if (!m_idle) return;  // the diamonds follow when the wheel has stopped
    SetText({kPurse, kDiamonds}, numToThreeString(user->data.diamonds));
    if (Hud()) Hud()->HoldDiamonds(false);
}

void CGameRechargeLottery::Spin(uint8_t spins) {
    if (!m_idle || !RechargeReturn() || !Hud()) return;
    Hud()->HoldDiamonds(true);  // the prize arrives before the wheel has turned
    RechargeReturn()->SendRechargeReturn(spins);
}

// An empty answer has nothing to turn to. It is refused here because the code below and updateShow
// need at least one result.
void CGameRechargeLottery::showResult(const std::vector<SRechargeReturn>& results) {
    constexpr float kTurn = 2;
    constexpr float kPause = 0.5f;
    if (results.empty()) return;
    // This must precede RefreshUI, which then updates the spins but leaves the diamonds alone.
    m_idle = false;
    m_results = results;
    RefreshUI();
    // A single result appears after 2 seconds, when the wheel stops. Ten results appear every half
    // second while the wheel turns for 5 seconds. Either way the last line comes as it stops.
    const float pause = results.size() == 1 ? kTurn : kPause;
    // The wheel stops at the first result. As the list is worked off from the back, that is also
    // the last one to be listed.
    TurnTo(results.front().sector, pause * static_cast<float>(results.size()));
    Every(pause, &CGameRechargeLottery::updateShow);
}

void CGameRechargeLottery::TurnTo(int sector, float seconds) {
    double angle = 0;
    // The script knows the angle of a sector. If it fails, the wheel stays still, but the timer
    // lists the results all the same.
    if (!CallScript("GetRReturnRotate error: %s", "GetRReturnRotate", "i:f", sector, &angle)) return;
    Widget& wheel = Get(kWheel);
    wheel.StopActions();
    // The angle is relative, so the wheel must start from zero and not from where the last turn
    // ended.
    wheel.SetRotation(0);
    wheel.Run(act::EaseOut(act::RotateBy(seconds, static_cast<float>(angle))));
}

void CGameRechargeLottery::updateShow(float) {
    // m_results isn't empty here: showResult makes sure of it, and the timer stops with the last
    // result.
    AddLine(m_results.back().diamonds);
    m_results.pop_back();
    if (!m_results.empty()) return;
    StopTimer(&CGameRechargeLottery::updateShow);
    RefreshDiamond();
    m_idle = true;
}

// Below the one before. The list moves up when there is no room for it.
void CGameRechargeLottery::AddLine(int diamonds) {
    Widget& list = Get(kResultList);
    // kLine is a sample in the layout. Its copy is made visible and joins the list.
    const Ref<Widget> line = Get(kLine).Clone();
    const float height = line->Height();
    line->SetVisible(true);
    CWidgets(line.Get()).Format(kLineText, diamonds);
    // Heights count from the bottom. In a list 300 high with lines of 30, the third line hangs at
    // 300 - 60 = 240.
    list.Add(line, At(0, list.Height() - height * static_cast<float>(m_lines)).Anchor(kTopLeft));
    ++m_lines;
    // Six lines of 30 in a frame of 150 are 30 too high, so the list moves to 30. The target is
    // absolute and grows with the lines, so moves don't add up.
    const float beyond = height * static_cast<float>(m_lines) - Get(kResults).Height();
    if (beyond > 0) list.Run(act::MoveTo(0.2f, {0, beyond}));
}

void CGameRechargeLottery::RefreshDiamond() {
    constexpr float kSeconds = 0.2f;
    if (!GetUser()) return;
    if (Hud()) Hud()->HoldDiamonds(false);
    Widget& text = Get({kPurse, kDiamonds});
    SetText({kPurse, kDiamonds}, numToThreeString(GetUser()->data.diamonds));
    // An earlier pulse may have been cut off halfway, so the size is reset before the next one.
    text.StopActions();
    text.SetScale(1);
    text.Run(act::Sequence({act::ScaleTo(kSeconds, 1.1f), act::ScaleTo(kSeconds, 1)}));
}

void CGameRechargeLottery::GoRecharge() {
    CloseUI();
    Enter(kFuncRecharge);
}

void CGameRechargeLottery::ShowError(uint8_t error) {
    // No result will follow, so the wheel is still idle and this also releases the diamonds that
    // Spin has held.
    RefreshUI();
    if (error == kRechargeReturnNoSpins) {
        Confirm(
            this, LanStringFind("RECHARGE_RETURN_TIP"), [this] { GoRecharge(); }, "UI_GOTO_VIP");
        return;
    }
    if (error != kRechargeReturnUsedUp) return ShowErrorText(SError::kToast, LanStringFind("UNKONW_ERROR"));

    const SVipInfo* present = GetUser() ? GetUser()->GetVipInfo() : nullptr;
    if (!present) return;
    // Looks for the next level with more spins a day than the present one, and ends without one at
    // the end of the table. If the stored levels 3 and 4 allow 2 spins and level 5 allows 3, the
    // result is level 5, which the text calls VIP 4.
    const SVipInfo* better = present;
    while (better && better->rechargeReturn <= present->rechargeReturn) better = ResFindVipInof(better->level + 1);
    const std::string text = LanStringFind("RECHARGE_RETURN_TODAY");
    // No level offers more, so there is just a notice and no invitation to buy.
    if (!better) return ShowErrorText(SError::kToast, text);
    const std::string offer = FormatText(LanStringFind("RECHARGE_RETURN_TODAY1"), better->level - 1);
    Confirm(
        this, text + offer, [this] { GoRecharge(); }, "UI_UP_VIP");
}

}  // namespace
