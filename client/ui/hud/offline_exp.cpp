/*
 * Offers the experience for the time the player was away, as a button that leads to a question.
 * ShowLeaveTime asks a player whose VIP level is too low to recharge, and others to pay with
 * diamonds. The button and its question take turns: Ask hides the button, and cancelling or going
 * to recharge brings it back. Refresh keeps to this as well and leaves the button hidden while a
 * question is open.
 */
#include "client/ui/hud/offline_exp.h"

#include "client/systems/absence_client.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/marks.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/spending.h"
#include "client/ui/framework/tip_layer.h"
#include "common/model/user/user.h"
#include "common/systems/absence/absence_rules.h"

using namespace engine;

namespace {

void BuyAbsence() {
    if (AbsenceSystem()) AbsenceSystem()->SendBuyVipLeaveTime();
}

// Both texts begin with the length of the absence and its experience.
std::string Describe(const char* key, const SUserValues::Absence& absence, int64_t first, int64_t second) {
    // Split into hours, minutes and seconds: 3725 becomes 1, 2 and 5.
    const uint32_t seconds = absence.seconds;
    return FormatText(LanStringFind(key), seconds / 3600, seconds / 60 % 60, seconds % 60, absence.exp, first, second);
}

}  // namespace

COfflineExpButton::COfflineExpButton() : Sprite("font_expx3_01.png"), m_vipNeeded(AbsenceVipNeeded()) {
    constexpr float kScale = 0.7f;
    SetScale(kScale);
    SetVisible(false);
    AddEffect(*this, kShiningFrame, "Animation3", At(Middle()).Scale(0.9f));
    MakeButton(*this, [this] { ShowLeaveTime(); }, {0.6f / kScale});
}

void COfflineExpButton::Refresh() {
    const bool isAsked = m_question && m_question->IsRunning();
    SetVisible(GetUser() && IsAbsenceOnOffer(*GetUser()) && !isAsked);
}

void COfflineExpButton::ShowLeaveTime() {
    // The offer may have ended since the button was shown; Refresh then hides it.
    if (!GetUser() || !IsAbsenceOnOffer(*GetUser())) return Refresh();
    const SUserValues::Absence absence = GetUser()->absence;
    const int vip = GetUser()->GetVipLevel();
    if (vip < m_vipNeeded) {
        const int shownLevel = m_vipNeeded - 1;  // stored levels are one higher than displayed ones
        return Ask(Describe("UI_LEAVE_TIME_TIP1", absence, shownLevel, shownLevel), "UI_GOTO_VIP",
                   [this] { GoToRecharge(); });
    }

    const std::optional<int64_t> price = AbsencePrice(*GetUser());
    if (!price) return;
    const SPurchase purchase{{ECoin::kDiamonds, *price}, AbsencePrice, BuyAbsence};
    Ask(Describe("UI_LEAVE_TIME_TIP2", absence, *price, absence.exp), "BUTTON_OK", [this, purchase] {
        if (!GetUser()) return;
        // The diamonds are read when the player agrees, not when the question opens, and compared
        // with the price that was shown.
        if (GetUser()->data.diamonds < purchase.shown.amount) return GoToRecharge();
        Spend(Parent(), purchase);
        // The button comes back only if the absence is still on offer after the purchase.
        SetVisible(IsAbsenceOnOffer(*GetUser()));
    });
}

void COfflineExpButton::Ask(const std::string& text, const char* okKey, std::function<void()> onOk) {
    m_question = Confirm(Parent(), text, std::move(onOk), okKey);
    // If no question could be opened, the button must stay, or there would be no way back to it.
    if (!m_question) return;
    m_question->setTouchCancelCallBack([this] { SetVisible(true); });
    SetVisible(false);
}

void COfflineExpButton::GoToRecharge() {
    SetVisible(true);
    Enter(kFuncRecharge);
}
