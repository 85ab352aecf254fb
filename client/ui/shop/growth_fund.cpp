// The window of the growth fund: what it pays by the player's level, and what by the number of its buyers.

#include <algorithm>
#include <array>
#include <vector>

#include "client/core/reactions.h"
#include "client/systems/shop_client.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/framework/spending.h"
#include "client/ui/framework/tabs.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/text_tools.h"
#include "common/data/income_tables.h"
#include "common/data/script_config.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag { kBanner = 5, kFirstTab = 6, kSecondTab = 7, kPages = 10, kClose = 19 };
enum PageTag { kBuy = 3, kCount = 4, kList = 5, kBuyFirst = 7, kBought = 18 };
enum RowTag { kIcon = 2, kNeed = 4, kDiamonds = 8, kState = 9, kStateText = 90 };
// clang-format on

constexpr int kPageCount = 2;  // by SGrowth::EType
constexpr float kNeedWidth = 330;

class CGameGrowUI : public CGameBaseLayer {
public:
    CGameGrowUI() : CGameBaseLayer(150) {}

    bool init() override;
    void OnPlayerChanged() override { Refresh(); }  // a level brings a reward
    void Refresh();

private:
    struct SPage {
        CWidgets widgets;
        // A row's index in the list is an index into this vector, both when the row is filled and
        // when it is tapped, so the order must not change after MakePage.
        std::vector<uint16_t> rewardIds = {};  // the first stands on top
        CGridList* list = nullptr;
    };

    bool MakePage(int type, const char* layout, const Ref<Widget>& row);
    void ShowPage(int type);
    void FillRow(CWidgets& row, uint16_t rewardId) const;
    void AskToBuy();

    // The callbacks made in MakePage keep references to these elements. A fixed array never moves
    // them; a growing container could leave the references dangling.
    std::array<SPage, kPageCount> m_pages;
    CTabs m_tabs;
    bool m_hasAgreed = false;  // to the price; the player isn't asked again when the server has refused
};

const RegisterWindow<CGameGrowUI> window(kFuncGrowthFund);

const RegisterReactions reactions("growth_fund", [](CReactions& on) {
    // The news refreshes a window that is open and doesn't open one.
    on.Event(CEV_GROWTH_FUND, [] {
        if (auto* fund = FindWindow<CGameGrowUI>(kFuncGrowthFund)) fund->Refresh();
    });
});

bool CGameGrowUI::init() {
    LoadPlist({"res/plist/grow.plist"});
    // One row is loaded for both pages, and MakePage clones it for each list.
    const Ref<Widget> row = LoadGameLayout("res/growth_4.ExportJson");
    if (!GetUser() || !ShopSystem() || !row || !LoadLayout("res/growth_1.ExportJson")) return false;
    // Both pages must exist before ShowPage and Refresh run, because those two go through both of
    // them without testing their widgets.
    if (!MakePage(SGrowth::kByLevel, "res/growth_2.ExportJson", row)) return false;
    if (!MakePage(SGrowth::kByBuyers, "res/growth_3.ExportJson", row)) return false;

    m_tabs.Add(Get<ImageView>(kFirstTab), [this] { ShowPage(SGrowth::kByLevel); });
    m_tabs.Add(Get<ImageView>(kSecondTab), [this] { ShowPage(SGrowth::kByBuyers); });
    m_pages[SGrowth::kByLevel].widgets.OnTap(kBuy, [this] { AskToBuy(); });
    SetReturn(&Get(kClose));
    ShowPage(SGrowth::kByLevel);
    Refresh();
    // The window already shows what the client holds when this request goes out. Later news comes
    // in through CEV_GROWTH_FUND, which calls Refresh.
    ShopSystem()->Send_OpenGrowth();
    return HasAllWidgets();
}

bool CGameGrowUI::MakePage(int type, const char* layout, const Ref<Widget>& row) {
    SPage& page = m_pages[type];
    // The widgets are looked up below the page's own root, which lets both layouts use the same
    // PageTag numbers.
    page.widgets = CWidgets(Get(kPages).Add(LoadGameLayout(layout), At(0, 0).Anchor(kBottomLeft)));
    if (!page.widgets.Root()) return false;
    for (const SGrowth* reward : GetAllGrow(static_cast<uint8_t>(type))) page.rewardIds.push_back(reward->id);
    // With ids 1, 2, 3 from the table the list starts with 3, at index 0.
    std::reverse(page.rewardIds.begin(), page.rewardIds.end());
    page.list = CGridList::InPlaceOf(page.widgets.Get(kList), *row->Clone(), [this, &page](CWidgets& cell, int index) {
        FillRow(cell, page.rewardIds[index]);
    });
    page.list->onCellTapped = [&page](int index) {
        if (ShopSystem()) ShopSystem()->Send_GetGrowth(page.rewardIds[index]);
    };
    return page.widgets.HasAllWidgets();
}

void CGameGrowUI::ShowPage(int type) {
    for (int page = 0; page < kPageCount; ++page) m_pages[page].widgets.Root()->SetVisible(page == type);
    Get<ImageView>(kBanner).SetFrame(type == SGrowth::kByLevel ? "growth_12.png" : "growth_5.png");
}

// Runs on a new level, on the fund's event and at the end of init. It reads everything afresh from
// the user and the shop system, so it can be called at any time once the pages are made.
void CGameGrowUI::Refresh() {
    if (!GetUser() || !ShopSystem()) return;
    const bool isBought = GetUser()->growthFund.bought;
    CWidgets& own = m_pages[SGrowth::kByLevel].widgets;
    own.Show(kBuy, !isBought);
    own.Show(kBought, isBought);
    // The VIP level is stored one higher than it is shown: a stored 5 reads as 4, and both 0 and 1
    // read as 0.
    own.Format(kCount, std::max(GetUser()->GetVipLevel() - 1, 0));
    CWidgets& all = m_pages[SGrowth::kByBuyers].widgets;
    all.Format(kCount, ShopSystem()->GetGrowthBuyers());
    all.Show(kBuyFirst, !isBought);
    // The number of rows stays the same, but their states may have changed, so the lists are
    // filled again.
    for (const SPage& page : m_pages) page.list->Refill(page.rewardIds.size());
}

void CGameGrowUI::FillRow(CWidgets& row, uint16_t rewardId) const {
    const SGrowth* reward = ResFindGrowInfo(rewardId);
    // A reward that isn't in the table hides its row instead of leaving the sample's texts in it.
    if (!reward || !GetUser() || !ShopSystem()) return row.Root()->SetVisible(false);
    row.Get<ImageView>(kIcon).SetFrame(reward->icon);
    row.SetText(kDiamonds, numToThreeString(reward->diamonds));
    const char* need = reward->type == SGrowth::kByLevel ? "UI_GROW_DESC" : "UI_GROW_REWARD_DESC";
    row.SetText(kNeed, FormatText(LanStringFind(need), reward->limit));
    FitWidth(row.Get(kNeed), kNeedWidth);

    // Taken is tested before ready, for the picture and for the text alike. A reward that is
    // neither tells the player either that the fund is unpaid or that the condition isn't met yet.
    const bool isTaken = GetUser()->isGrowth(rewardId);
    const bool isReady = ShopSystem()->CheckGetGrowth(*GetUser(), rewardId);
    row.Get<ImageView>(kState).SetFrame(isTaken ? "growth_8.png" : isReady ? "growth_4.png" : "growth_3.png");
    const char* locked = GetUser()->growthFund.bought ? "UI_GROW_LOCKED" : "UI_GROW_UNPAID";
    row.SetText(kStateText, LanStringFind(isTaken ? "UI_GROW_TAKEN" : isReady ? "UI_GROW_GET" : locked));
}

// The VIP level is checked first, then the diamonds, and the question about the price comes last,
// so the player isn't asked to agree to a purchase that these checks would refuse.
void CGameGrowUI::AskToBuy() {
    if (!GetUser() || !ShopSystem()) return;
    // Compares stored levels, which are one above the shown ones. With growVipLv at 3, a stored 3
    // (shown as 2) is refused and a stored 4 (shown as 3) passes.
    if (GetUser()->GetVipLevel() <= CGsCfg::growVipLv) {
        const int vipLevel = std::max(GetUser()->GetVipLevel() - 1, 0);
        const std::string text = FormatText(LanStringFind("VIP_LOTTERY_TIP"), CGsCfg::growVipLv, vipLevel);
        const auto goThere = [this] {
            CloseUI();
            Enter(kFuncRecharge);
        };
        Confirm(this, text, goThere, "UI_GOTO_VIP");
        return;
    }
    if (GetUser()->data.diamonds < CGsCfg::growDiamond) return OfferMoreAndClose(*this, ECoin::kDiamonds);

    const SPurchase fund{{ECoin::kDiamonds, CGsCfg::growDiamond},
                         [](const CGameUser& user) -> std::optional<int64_t> {
                             // No price means that there is nothing left to buy, as when the fund
                             // was bought while the question stood open.
                             if (user.growthFund.bought) return std::nullopt;
                             return CGsCfg::growDiamond;
                         },
                         [this] {
                             // Set when the purchase is carried out, not when the question
                             // appears, so a player who declines is asked again next time.
                             m_hasAgreed = true;
                             ShopSystem()->Send_BuyGrowth();
                         }};
    if (m_hasAgreed) {
        Spend(this, fund);
    } else {
        ConfirmSpending(this, FormatText(LanStringFind("UI_GROW_BUY"), CGsCfg::growDiamond), fund);
    }
}

}  // namespace
