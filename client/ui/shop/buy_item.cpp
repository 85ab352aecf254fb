/*
 * Shows one shop entry and buys it. The window keeps only the shop and the entry id, and Offer
 * looks the entry up anew each time, so a shop refresh can't leave it with an old pointer.
 * SetOffer, player changes and shop refreshes all end in UpdateUI, which redraws everything or
 * closes. A purchase is first checked in OnBuyItem and then handed to Spend along with the means
 * to ask for the current price and to send the request.
 */
#include "client/ui/shop/buy_item.h"

#include "client/core/reactions.h"
#include "client/systems/shop_client.h"
#include "client/ui/framework/spending.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/item_icon.h"
#include "client/ui/kit/item_intro.h"
#include "client/ui/kit/text_tools.h"
#include "client/ui/kit/wearers.h"
#include "common/model/item/bags.h"
#include "common/model/user/user.h"
#include "common/systems/item/item_system.h"
#include "common/world/game_host.h"
#include "engine/scrolling/scroll_view.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    kClose = 20, kIcon = 2, kName = 3, kOwned = 4, kFragments = 15,
    kIntroView = 40, kIntro = 14, kCount = 16, kCoin = 11, kPrice = 12, kPurse = 17, kBuy = 9,
};
// clang-format on

constexpr float kNameWidth = 290;

// Errors listed here have their own message, and some offer the missing currency. For the others
// OnBuyItem looks for a lacking key and falls back on BUY_FAIL.
constexpr SError kErrors[] = {
    {kBuyLacksRoom, "BUY_FAIL_BAG", SError::kToast},
    {kBuyLacksGold, "NOT_ENOUGH_MONEY", SError::kOfferGold},
    {kBuyLacksDiamonds, "UI_NOR_RMB", SError::kOfferDiamonds},
    {kBuyLacksFeats, "BUY_FAIL", SError::kToast},  // only the packages say that it is merit
};

ECoin CoinOf(int costType) {
    // Every cost type besides gold and diamonds becomes kOther, which is also what makes ShowPrice
    // display the purse.
    return costType == kCostGold ? ECoin::kGold : costType == kCostDiamonds ? ECoin::kDiamonds : ECoin::kOther;
}

class CGameBuyItemLayer : public CGameBaseLayer {
public:
    CGameBuyItemLayer() : CGameBaseLayer(150) {}
    bool init() override;
    void OnPlayerChanged() override { UpdateUI(); }

    void SetOffer(int shop, uint32_t entryId);
    void UpdateUI();  // closes when it is no longer on offer

private:
    const SShopInfo* Offer() const;
    void ShowPrice(const SShopInfo& offer);
    void ShowFragments(uint32_t itemId, int owned);
    bool OnBuyItem();  // true when there is nothing more to do here

    // Holds no real shop until SetOffer is called.
    int m_shop = kShopCount;
    uint32_t m_entryId = 0;
};

const RegisterWindow<CGameBuyItemLayer> window(kFuncBuyItem);

const RegisterReactions reactions("buy-item", [](CReactions& on) {
    on.Event(EVENT_SHOP_REFRESH, [] {
        if (auto* opened = FindWindow<CGameBuyItemLayer>(kFuncBuyItem)) opened->UpdateUI();
    });
});

bool CGameBuyItemLayer::init() {
    if (!LoadLayout("res/buyItem.ExportJson")) return false;
    SetReturn(&Get(kClose));
    OnTap(kBuy, [this] {
        if (OnBuyItem()) CloseSoon();
    });
    CloseUnlessFilled();
    return HasAllWidgets();
}

void CGameBuyItemLayer::SetOffer(int shop, uint32_t entryId) {
    m_shop = shop;
    m_entryId = entryId;
    UpdateUI();
}

const SShopInfo* CGameBuyItemLayer::Offer() const {
    CShop* shop = GetUser() ? GetUser()->GetShops().GetShop(m_shop) : nullptr;
    return shop ? shop->GetShopInfo(m_entryId, nullptr) : nullptr;
}

void CGameBuyItemLayer::UpdateUI() {
    const SShopInfo* offer = Offer();
    // The instance exists only for this redraw, to supply the item's class and its introduction. A
    // missing offer, item or class closes the window.
    const std::unique_ptr<CItemInstance> item = offer ? ItemSystem_Shared()->CreateItem(offer->itemId) : nullptr;
    if (!item || !item->itemClass) return CloseUI();

    const int owned = GetUser()->GetBags().GetItemCount(offer->itemId);
    SetText(kName, item->itemClass->name);
    FitWidth(Get(kName), kNameWidth);
    SetText(kOwned, FormatText(LanStringFind("buyItem_label_4"), owned));
    SetText(kCount, FormatText(LanStringFind("buyItem_label_16"), offer->amount));
    Widget& icon = Get(kIcon);
    // UpdateUI runs many times on the same widgets, so the old icon has to go before a new one is
    // added. The wearers panel below is removed by its tag for the same reason.
    icon.RemoveChildren();
    icon.Add(CGameItemIcon::CreateItemIcon(item->itemClass, offer->amount, true), At(icon.Middle()));
    ShowItemIntro(Get<ScrollView>(kIntroView), Get<Text>(kIntro), *item);
    ShowFragments(offer->itemId, owned);
    ShowPrice(*offer);

    constexpr int kWearersTag = 102;
    Root()->RemoveChild(kWearersTag);
    const bool isEquipment = item->itemClass->useType == CItemBaseClass::kUseEquip;
    if (isEquipment) {
        // Anchored by its left edge at the root's full width, so the panel begins where the window
        // ends.
        Root()->Add(HeroCanEquip(offer->itemId, 1),
                    At(Root()->Width(), Root()->Middle().y).Anchor(kLeft).Tag(kWearersTag));
    }
}

void CGameBuyItemLayer::ShowFragments(uint32_t itemId, int owned) {
    const SItemSynthesis* recipe = ItemSystem_Shared()->GetChipSynthesis(itemId);
    // A recipe without counts is treated like no recipe, because front() needs at least one
    // element. Holding 7 pieces when the first count is 20 passes 7 and 20 to the label.
    Show(kFragments, recipe && !recipe->itemCounts.empty());
    if (recipe && !recipe->itemCounts.empty()) Format(kFragments, owned, recipe->itemCounts.front());
}

void CGameBuyItemLayer::ShowPrice(const SShopInfo& offer) {
    const std::optional<SShopPrice> price = CGameSystemShop::PriceOf(offer, m_shop);
    Show(kCoin, price.has_value());
    Show(kPrice, price.has_value());
    Show(kPurse, price && CoinOf(price->costType) == ECoin::kOther);  // the HUD shows gold and diamonds
    // An offer without a price keeps its coin, price and purse hidden, and nothing below may read
    // the empty optional.
    if (!price) return;
    // The cost type serves as the index, so each type that PriceOf can return needs its entry in
    // kCurrencies.
    const SCurrency& currency = kCurrencies[price->costType];
    Get<ImageView>(kCoin).SetFrame(currency.picture);
    SetText(kPrice, numToThreeString(price->amount));
    SetText(kPurse,
            FormatText(LanStringFind("SHOP_PURSE"), LanStringFind(currency.nameKey), currency.HeldBy(*GetUser())));
}

bool CGameBuyItemLayer::OnBuyItem() {
    const SShopInfo* offer = Offer();
    if (!offer || !ShopSystem()) return true;
    // No result from the check counts as an entry that is not on offer.
    const EBuyError error = ShopSystem()->CheckBuyItem(*GetUser(), m_shop, m_entryId).value_or(kBuyNotOffered);
    if (error != kBuyAllowed) {
        const char* lacking = FindLackingKey(error);
        if (!ShowErrorOf(kErrors, error)) ShowErrorText(SError::kToast, LanStringFind(lacking ? lacking : "BUY_FAIL"));
        // Lacking gold is the one refusal that leaves the window open, so the purchase can be
        // tried again from here. After the others, such as lacking diamonds, it closes.
        return error != kBuyLacksGold;
    }

    // Both lambdas capture the ids by value, not the window or the offer, so they depend on
    // neither staying alive. An entry that has gone, was sold or has no price gives no value; if
    // the price went from 100 to 120, this returns 120.
    const auto priceNow = [shop = m_shop, entryId = m_entryId](const CGameUser& user) -> std::optional<int64_t> {
        const SShopInfo* now = user.GetShops().GetShop(shop)->GetShopInfo(entryId, nullptr);
        const std::optional<SShopPrice> price = now && !now->sold ? CGameSystemShop::PriceOf(*now, shop) : std::nullopt;
        return price ? std::optional(price->amount) : std::nullopt;
    };
    const auto send = [shop = m_shop, entryId = m_entryId] { ShopSystem()->OnBuyItem(shop, entryId); };
    // Relies on the check above: an allowed purchase must have a price, or there would be nothing
    // to dereference.
    const SShopPrice price = *CGameSystemShop::PriceOf(*offer, m_shop);
    return Spend(this, {{CoinOf(price.costType), price.amount}, priceNow, send});
}

}  // namespace

void ShowBuyItem(int shop, uint32_t entryId) {
    // The offer has to be set after opening, since the window starts without one. If it can't be
    // opened, nothing happens.
    if (auto* opened = OpenWindow<CGameBuyItemLayer>(kFuncBuyItem)) opened->SetOffer(shop, entryId);
}
