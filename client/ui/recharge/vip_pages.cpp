/*
 * Fills the page of a VIP level, turns to its neighbours and sells the pack that belongs to it.
 * The state is m_page, a stored level, while packs and texts use VipLevel(), which is one lower.
 * refreshVipIntro is the one place that changes the page, and it ends with ShowPack, so that text
 * and pack belong to the same level. A purchase passes through BuyPack and Spend to the shop
 * system.
 */
#include "client/ui/recharge/vip_pages.h"

#include <algorithm>

#include "client/systems/shop_client.h"
#include "client/ui/framework/rich_label.h"
#include "client/ui/framework/spending.h"
#include "client/ui/framework/ui_constants.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/item_icon.h"
#include "client/ui/kit/show_item.h"
#include "client/ui/kit/text_tools.h"
#include "client/ui/shop/packages.h"
#include "common/data/vip_table.h"
#include "common/model/user/user.h"
#include "common/systems/item/item_system.h"
#include "common/world/game_host.h"
#include "engine/scrolling/scroll_view.h"

using namespace engine;

namespace {

// Some numbers occur twice, such as 23 for kIntro and kPackPrice. Widgets of the pack must
// therefore be addressed through kPack.
enum WidgetTag {
    kLevel = 22,
    kIntro = 23,
    kBack = 24,
    kBackLevel = 27,
    kBackButton = 28,
    kNext = 29,
    kNextLevel = 32,
    kNextButton = 33,

    kPack = 11,  // and on it
    kPackIcon = 12,
    kPackBuy = 13,
    kPackBuyText = 1,
    kPackValue = 18,
    kPackPrice = 23,
    kPackName = 24,
};

constexpr int kFirstPage = 2;  // VIP 0 has none
constexpr int kLastPage = UINT8_MAX;

const SVipInfo* RowOf(int page) {
    // The range is checked before the cast, which would turn 256 into 0.
    return page >= kFirstPage && page <= kLastPage ? ResFindVipInof(static_cast<uint8_t>(page)) : nullptr;
}

// No price means that there is nothing to buy: the level has no pack, or the player already has
// it.
std::optional<int64_t> PackPrice(const CGameUser& user, int vipLevel) {
    const std::optional<SVipPacks> pack = CGameSystemShop::GetVipPacksInfo(vipLevel);
    if (!pack || user.isBuyVipPacks(static_cast<uint8_t>(vipLevel))) return std::nullopt;
    return pack->FullPrice();
}

}  // namespace

// The handlers keep this pointer, so the object must stay where it was constructed.
CVipPages::CVipPages(CGameBaseLayer& window, Node& panel) : CWidgets(&panel), m_window(window) {
    OnTap(kBackButton, [this] { refreshVipIntro(m_page - 1); });
    OnTap(kNextButton, [this] { refreshVipIntro(m_page + 1); });
    OnTap({kPack, kPackBuy}, [this] { BuyPack(); });
    OnTap({kPack, kPackIcon}, [this] { LookIntoPack(); });
}

void CVipPages::refreshVipIntro(int page) {
    // Anything below the first page leads to it, also a refresh before a page was chosen. Beyond
    // the last row nothing changes, not even m_page.
    page = std::max(page, kFirstPage);
    const SVipInfo* row = RowOf(page);
    if (!row) return;
    m_page = page;
    Show(kBack, RowOf(page - 1) != nullptr);
    Show(kNext, RowOf(page + 1) != nullptr);
    // Page 5 is that of VIP 4, with VIP 3 behind it and VIP 5 ahead.
    const std::pair<int, int> levels[] = {{kBackLevel, page - 2}, {kLevel, page - 1}, {kNextLevel, page}};
    for (const auto& [tag, level] : levels) SetText(tag, FormatText(LanStringFind("UI_VIP_LEVEL"), level));

    auto& view = Get<ScrollView>(kIntro);
    view.RemoveChildren();
    const Ref<CGameRichLabel> intro = create<CGameRichLabel>();
    intro->setText(row->intro, {255, 243, 210}, MyFont, 20, view.Width(), 4);
    // The height is known once the text has been wrapped to the width of the view. It must be set
    // before the text is added, since the text hangs from the top of the content.
    view.SetContentSize({view.Width(), intro->GetHeight()});
    view.Add(intro, At(0, view.ContentSize().height).Anchor(kTopLeft));
    ShowPack(VipLevel());
}

void CVipPages::ShowPack(int vipLevel) {
    const std::optional<SVipPacks> pack = CGameSystemShop::GetVipPacksInfo(vipLevel);
    // Without a pack, or with an item that isn't known, the whole panel of the pack is hidden.
    const CItemBaseClass* item = pack ? ItemSystem_Shared()->GetItemBaseClass(pack->itemId) : nullptr;
    Show(kPack, item && GetUser());
    if (!item || !GetUser()) return;

    // vipLevel is a displayed level but GetVipLevel returns a stored one, hence the plain
    // comparison below: a player with the stored level 4 is VIP 3 and can buy the packs up to 3.
    const EBuyError error = CGameSystemShop::CanBuyVipPacks(*GetUser(), vipLevel);
    // The player's level counts even without enough diamonds, because more diamonds wouldn't unlock the pack.
    const bool isForSale = error != kBuySoldOut && vipLevel < GetUser()->GetVipLevel();
    Widget& button = Get({kPack, kPackBuy});
    button.SetBright(isForSale);
    button.SetTouchable(isForSale);
    SetText({kPack, kPackBuy, kPackBuyText}, LanStringFind(error == kBuySoldOut ? "UI_VIP_BUYED" : "UI_VIP_BUY"));

    SetText({kPack, kPackName}, FormatText(LanStringFind("UI_VIP_PACKS_NAME"), vipLevel));
    // What the items would cost one by one, to compare with the price of the pack. The cast comes
    // before the multiplication, so that the product can't overflow.
    SetText({kPack, kPackValue}, numToThreeString(int64_t{item->prices[kCostDiamonds]} * pack->itemCount));
    SetText({kPack, kPackPrice}, numToThreeString(pack->FullPrice()));
    Widget& holder = Get({kPack, kPackIcon});
    // This runs on every turn of the page, and the icons would pile up.
    holder.RemoveChildren();
    holder.Add(CGameItemIcon::CreateItemIcon(item, pack->itemCount, true), At(holder.Middle()));
}

void CVipPages::BuyPack() {
    const std::optional<int64_t> price = GetUser() ? PackPrice(*GetUser(), VipLevel()) : std::nullopt;
    if (!price) return;
    const EBuyError error = CGameSystemShop::CanBuyVipPacks(*GetUser(), VipLevel());
    // Too few diamonds are no reason to stop here, because Spend deals with the payment. Other
    // errors are shown at once.
    if (error != kBuyAllowed && error != kBuyLacksDiamonds) return CGamePackage::ShowError(error);
    // The level is copied, because the player may have turned to another page by the time this
    // runs.
    const auto buy = [level = VipLevel()] { ShopSystem()->OnSendVipPacks(level); };
    const auto priceNow = [level = VipLevel()](const CGameUser& user) { return PackPrice(user, level); };
    Spend(&m_window, {{ECoin::kDiamonds, *price}, priceNow, buy});
}

void CVipPages::LookIntoPack() const {
    const std::optional<SVipPacks> pack = CGameSystemShop::GetVipPacksInfo(VipLevel());
    auto* list = pack ? OpenWindow<CGameShowItem>(kFuncShowItem) : nullptr;
    if (!list) return;
    list->setTitle(LanStringFind("UI_VIP_PACKS_INFO"));
    list->ShowItem(PairRewards(pack->showIds, pack->showCounts));
}
