// The golden hand turns diamonds into gold: once, or several times in a row with a list of what each has brought.

#include <algorithm>

#include "client/core/reactions.h"
#include "client/systems/golden_hand_client.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/spending.h"
#include "client/ui/framework/windows.h"
#include "client/ui/golden_hand/price.h"
#include "client/ui/golden_hand/several_uses.h"
#include "client/ui/kit/text_tools.h"
#include "client/ui/kit/ui_text.h"
#include "common/data/income_tables.h"
#include "common/data/resources.h"
#include "common/data/vip_table.h"
#include "common/model/arithmetic.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "engine/figures/armature.h"
#include "engine/scrolling/scroll_view.h"
#include "qo_lib/ini.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    kMain = 1, kHand = 41, kPrice = 21, kGain = 22, kSummary = 31,
    kCancel = 11, kUse = 13, kSeveral = 17, kSeveralCaption = 18, kSeveralNote = 42,
    kResults = 3, kResultList = 19,
};
// clang-format on

constexpr char kHandFile[] = "res/texiao/golden_hand.ExportJson";

// The lines of the list of results.
constexpr float height = 20;
// The gap between two lines, so each further line takes 25.
constexpr float dis = 5;

// Returns the colour for a multiplier. 4, 6, 8 and 10 have their own, and any other, such as 2,
// gets the last one.
Color GetRateName(int multiplier) {
    switch (multiplier) {
        case 4:
            return {209, 50, 50};
        case 6:
            return {226, 75, 235};
        case 8:
            return {97, 190, 248};
        case 10:
            return {251, 128, 87};
        default:
            return {251, 97, 159};
    }
}

// The row gives the price and the gold, while the number of uses so far comes from the user.
// Without a VIP row the limit reads 0.
std::string Offer(const CGameUser& user, const SGoldHand& row) {
    const SVipInfo* vip = user.GetVipInfo();
    return FormatText(LanStringFind("UI_GOLD_HAND"), row.diamonds, row.gold, user.goldHand.uses,
                      vip ? vip->handMaxCount : 0);
}

// The first displayed VIP level that can use it several times at once.
int FirstVipWithRates() {
    // Goes up from level 1 to the first row with a handWeightTotal. Displayed levels are one lower
    // than those of the table, so row 4 gives 3. If the table ends first, the result is 0.
    const SVipInfo* row = ResFindVipInof(1);
    while (row && row->handWeightTotal == 0) row = ResFindVipInof(row->level + 1);
    return row ? row->level - 1 : 0;
}

// Prices, gains and buttons are worked out from the user on each refresh. The results of several
// uses arrive together, and a timer lists them one by one; meanwhile m_idle holds back the taps.
class CGameGoldUI : public CGameBaseLayer {
public:
    bool init() override;
    void OpenUI() override { refreshUI(); }
    void OnPlayerChanged() override { refreshUI(); }  // the player's VIP level may allow more

    void refreshUI();
    void runMoreAction(const std::vector<uint8_t>& multipliers);
    void PlayHand();

private:
    void Touch_Gold();
    void Touch_MoreGold();
    void moreAction(float);
    void AddLine(int number, const SGoldHand& row, int multiplier);
    void ShowResults();
    void OfferRecharge(const std::string& text);
    static bool HasHigherVip();

    // Null if the figure can't be loaded. The window then works without the animation.
    Armature* m_hand = nullptr;
    std::vector<uint8_t> m_multipliers;  // that of the last use comes first
    int m_next = -1;                     // of these, to be listed
    bool m_idle = true;                  // false while the results are being listed
};

const RegisterWindow<CGameGoldUI> window(kFuncGoldenHand);

const RegisterReactions reactions("golden hand", [](CReactions& on) {
    on.Event(EVENT_GOLD_HAND, [] {
        auto* hand = FindWindow<CGameGoldUI>(kFuncGoldenHand);
        if (!hand) return;
        // The reply changes the number of uses, so the next price has to be shown.
        hand->refreshUI();
        hand->PlayHand();
    });
    on.Event(EVENT_GOLD_HAND_MORE, [](const std::vector<uint8_t>* multipliers) {
        if (auto* hand = FindWindow<CGameGoldUI>(kFuncGoldenHand)) hand->runMoreAction(*multipliers);
    });
});

bool CGameGoldUI::init() {
    LoadPlist({"res/plist/golden_hand.plist"});
    if (!GetUser() || !LoadLayout("res/Golden.ExportJson")) return false;
    m_hand = Get(kHand).Add(Armature::FromFile(kHandFile), At(0, 0));
    if (m_hand) m_hand->Play("wait");
    Show(kResults, false);
    // Wraps an action so that m_idle is tested at the moment of the tap. While results are being
    // listed, all three buttons do nothing, the one for closing included.
    const auto whenIdle = [this](void (CGameGoldUI::*action)()) {
        return [this, action] {
            if (m_idle) (this->*action)();
        };
    };
    OnTap(kCancel, whenIdle(&CGameGoldUI::CloseSoon));
    OnTap(kUse, whenIdle(&CGameGoldUI::Touch_Gold));
    OnTap(kSeveral, whenIdle(&CGameGoldUI::Touch_MoreGold));
    refreshUI();
    return HasAllWidgets();
}

void CGameGoldUI::refreshUI() {
    const CGameUser* user = GetUser();
    // Shows the row of the next use. After the last one there is none, so the row of the use just
    // made stays in sight: with 20 rows and 20 uses, row 21 is not found and row 20 is shown.
    const SGoldHand* row = user ? ResFindGoldHand(user->goldHand.uses + 1) : nullptr;
    if (!row && user) row = ResFindGoldHand(user->goldHand.uses);
    if (!row) return;
    SetText(kPrice, numToThreeString(row->diamonds));
    SetText(kGain, numToThreeString(row->gold));
    SetText(kSummary, Offer(*user, *row));
    // A lack of diamonds still counts as having uses, because a tap then offers more diamonds.
    const auto hasUses = [](EGoldHandResult check) {
        return check == kGoldHandAllowed || check == kGoldHandNoDiamonds;
    };
    Get(kUse).SetBright(hasUses(user->CheckGoldHand()));  // a tap on the grey button says why

    int count = 0;
    int cost = 0;
    // Only the result matters here. Count and cost are filled because the call asks for them.
    const EGoldHandResult several = user->CheckMoreHand(count, cost, nullptr);
    const bool allows = several != kGoldHandVipTooLow;
    Allow(kSeveral, allows);
    // Allow has just set the brightness too, so this has to follow it. A button may thus be grey
    // and still take a tap, which then explains what is lacking.
    Get(kSeveral).SetBright(hasUses(several));
    Show(kSeveralCaption, allows);
    Show(kSeveralNote, !allows);
    if (!allows) SetText(kSeveralNote, FormatText(LanStringFind("UI_GOLDHAND_FROM_VIP"), FirstVipWithRates()));
}

void CGameGoldUI::PlayHand() {
    if (!m_hand || !m_hand->Play("give")) return;
    // The first milestone after "give" has begun brings the hand back to "wait".
    m_hand->OnMilestone([hand = m_hand](Armature::Milestone) {
        hand->OnMilestone({});
        hand->Play("wait");
    });
}

bool CGameGoldUI::HasHigherVip() {
    // Tells whether the table has a row above the player's level. At the top, a recharge would
    // open up nothing more, so the callers show a tip instead.
    return GetUser() && ResFindVipInof(GetUser()->GetVipLevel() + 1);
}

void CGameGoldUI::OfferRecharge(const std::string& text) {
    const auto goThere = [this] {
        // Closing may destroy this window, so what follows must not use any of its members.
        CloseUI();
        Enter(kFuncRecharge);
    };
    Confirm(this, text, goThere, "UI_GOTO_VIP");
}

void CGameGoldUI::Touch_Gold() {
    const CGameUser* user = GetUser();
    if (!user) return;
    switch (user->CheckGoldHand()) {
        case kGoldHandAllowed: {
            const SGoldHand& row = *ResFindGoldHand(user->goldHand.uses + 1);
            // Captures nothing, so it doesn't depend on this window when the player confirms.
            const auto use = [] {
                if (GoldHand()) GoldHand()->SendGoldHand();
            };
            ConfirmSpending(this, Offer(*user, row), {{ECoin::kDiamonds, row.diamonds}, PriceOfHand, use});
            return;
        }
        case kGoldHandNoDiamonds:
            return OfferMore(this, ECoin::kDiamonds);
        default:
            // What is left here are the results other than a lack of diamonds, such as having no
            // uses left. A higher VIP level is offered while there is one.
            if (HasHigherVip()) return OfferRecharge(LanStringFind("UI_GOLDHADN_MAX"));
            ShowTip(LanStringFind("VIP_USED_UP_AT_TOP"));
    }
}

void CGameGoldUI::Touch_MoreGold() {
    if (!GetUser()) return;
    // Only the texts use this number. Whether there are enough uses is decided by CheckMoreHand,
    // which also fills in the uses, their cost and the gold.
    const int fewest = GetSpecialSetting("goldhand", "mincount");
    int uses = 0;
    int cost = 0;
    int gold = 0;
    switch (GetUser()->CheckMoreHand(uses, cost, &gold)) {
        case kGoldHandAllowed:
            return ConfirmSeveralUses(*this, uses, cost, gold);
        case kGoldHandVipTooLow:
            return OfferRecharge(LanStringFind("UI_GOLDHAND_VIP"));
        case kGoldHandNoDiamonds:
            return OfferMoreAndClose(*this, ECoin::kDiamonds);
        default:
            if (HasHigherVip()) return OfferRecharge(FormatText(LanStringFind("UI_GOLDHAND_COUNT_VIP"), fewest));
            ShowTip(FormatText(LanStringFind("UI_GOLDHAND_COUNT"), fewest));
    }
}

void CGameGoldUI::runMoreAction(const std::vector<uint8_t>& multipliers) {
    // The uses have been counted even if there is nothing to list, so this comes before the test
    // for an empty list.
    refreshUI();
    if (multipliers.empty()) return;
    ShowResults();
    PlayHand();
    m_multipliers = multipliers;
    // The last use comes first in the vector, so counting down from the end lists the uses in the
    // order in which they were made.
    m_next = static_cast<int>(multipliers.size()) - 1;
    // Holds back the buttons until moreAction has listed the last result.
    m_idle = false;
    auto& list = Get<ScrollView>(kResultList);
    list.RemoveChildren();
    const auto count = static_cast<float>(multipliers.size());
    // Ten results need 10 * 20 + 11 * 5 = 255. The content is at least as high as the view, so a
    // short list still begins at the top.
    list.SetContentSize({list.Width(), std::max(list.Height(), count * height + (count + 1) * dis)});
    list.JumpToTop();
    // Adds one line per tick: ten results take ten ticks, and the next one ends the list.
    Every(0.1f, &CGameGoldUI::moreAction);
}

// The window makes room for them at its side.
void CGameGoldUI::ShowResults() {
    // The parts have already moved if the results are in sight. A second series must not shift
    // them again.
    if (Get(kResults).IsVisible()) return;
    // Half the width that is added, with a gap of 10: results 290 wide move both parts 150 to the
    // left, which keeps the pair in the middle.
    const float shift = (Get(kResults).Width() + 10) / 2;
    Show(kResults, true);
    Get(kResults).SetOpacity(0);
    Get(kResults).Run(act::FadeIn(0.2f));
    for (const int part : {kMain, kResults}) Get(part).Run(act::MoveBy(0.15f, {-shift, 0}));
}

void CGameGoldUI::moreAction(float) {
    // Ends the series after the last result, or when the user is gone. The buttons work again only
    // from here on.
    if (m_next < 0 || !GetUser()) {
        StopTimer(&CGameGoldUI::moreAction);
        Get<ScrollView>(kResultList).JumpToBottom();
        m_idle = true;
        return;
    }
    // With 12 uses after a series of 5, m_next runs from 4 down to 0. This gives the uses 8 to 12,
    // and the line numbers below run from 1 to 5.
    const int use = GetUser()->goldHand.uses - m_next;  // those in the list are counted already
    const int number = static_cast<int>(m_multipliers.size()) - m_next;
    // A use without a row in the table leaves its place empty, since the numbers go on.
    if (const SGoldHand* row = ResFindGoldHand(use)) AddLine(number, *row, m_multipliers[m_next]);
    --m_next;
}

void CGameGoldUI::AddLine(int number, const SGoldHand& row, int multiplier) {
    constexpr float kFontSize = 20;
    const auto lines = static_cast<float>(number);
    auto& list = Get<ScrollView>(kResultList);
    // The lines begin at 10, 35, 60 and so on. The third of three ends at 80, which is just the
    // content height that runMoreAction sets for them.
    const float fromTop = (lines - 1) * height + (lines + 1) * dis;
    Node& line =
        list.Put<Node>(At(0, list.ContentSize().height - fromTop).Anchor(kTopLeft), Size{list.Width(), height});
    // The product is formed in 64 bits and then limited, so it can't overflow an int. A multiplier
    // of 0 counts as 1.
    const int gold = Saturate(int64_t{row.gold} * std::max(1, multiplier));
    const std::string text = FormatText(LanStringFind("UI_GOLDHAND_GETNUM"), gold);
    Text& gain = line.Put<CGameUiText>(At(6, height / 2).Anchor(kLeft), text, TextStyle(kFontSize).Outlined());
    if (multiplier > 1) {
        constexpr float kSeconds = 0.1f;
        // Stands behind the gain, whose width depends on the number and the language: with a gain
        // 120 wide it is placed at 166.
        Text& rate = line.Put<CGameUiText>(At(6 + gain.Width() + 40, height / 2),
                                           FormatText(LanStringFind("UI_GOLD_RATE"), multiplier),
                                           TextStyle(kFontSize - 1).Outlined());
        rate.SetColor(GetRateName(multiplier));
        // Twice the size and then half of that leads back to the text's own size.
        rate.Run(act::Sequence({act::ScaleBy(kSeconds, 2), act::Wait(kSeconds), act::ScaleBy(kSeconds, 0.5f)}));
    }
    if (fromTop + height / 2 > list.Height()) list.ScrollTo(list.Offset() + Vec2{0, height + dis}, 0.02f);
}

}  // namespace
