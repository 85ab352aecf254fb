/*
 * Shows the packages on sale as a row of cards, with a countdown to the end of the sale or, while
 * it is closed, to its start. The entrance asks for the list, and the event that answers opens the
 * window; the refresh event refills it if it is open. Each card hands its id and shown price to
 * BuyPackage, which runs the shop system's check before it spends diamonds. Refusals from that
 * check and from the purchase event meet in ShowError, which asks for a new list when a package is
 * no longer offered.
 */
#include "client/ui/shop/packages.h"

#include <algorithm>

#include "client/core/reactions.h"
#include "client/systems/shop_client.h"
#include "client/ui/framework/countdown.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/spending.h"
#include "client/ui/framework/toast.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/reward_icon.h"
#include "common/model/user/user.h"
#include "common/systems/item/item_system.h"
#include "common/world/game_host.h"
#include "engine/scrolling/scroll_view.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

enum WidgetTag { kClose = 17, kPackages = 7, kTimeLeft = 9, kNote = 10 };
enum CardTag {
    kIcon = 1,
    kName = 2,
    kFullPrice = 6,
    kPrice = 7,
    kStock = 8,
    kBuy = 9,
    kSoldOut = 11,
};

constexpr float kNameWidth = 176;
constexpr float kPriceWidth = 150;

const SError kErrors[] = {
    {kBuyLacksRoom, "BUY_FAIL_BAG", SError::kToast},
    {kBuyLacksGold, "NOT_ENOUGH_MONEY", SError::kOfferGold},
    {kBuyLacksDiamonds, "UI_NOR_RMB", SError::kOfferDiamonds},
    {kBuySoldOut, "UI_BUY_END"},
    {kBuyNotOffered, "UI_BUY_NOT_EXIST"},
    {kBuyLimitReached, "UI_BUY_LIMIT"},
    {kBuyLacksVipLevel, "BUY_FAIL_VIP_LV"},
};

const RegisterWindow<CGamePackage> window(kFuncPackages);

// The answer opens it.
const RegisterEntrance entrance(kFuncPackages, [](SEntrance& packages) {
    packages.open = [](EFUNC_TYPE, EFUNC_TYPE) {
        if (ShopSystem()) ShopSystem()->AskPackageInfo();
    };
});

void Event_PackageInfo() {
    if (auto* packages = OpenWindow<CGamePackage>(kFuncPackages)) packages->RefreshUI();
}

void Event_RefreshPackage() {
    // Unlike the answer to the entrance, a refresh must not open a window that the player has
    // closed.
    if (auto* packages = FindWindow<CGamePackage>(kFuncPackages)) packages->RefreshUI();
}

void Event_BuyPackage(CGameUser*, uint32_t, int error) {
    if (error == kBuyAllowed) return ShowToast(LanStringFind("UI_BUY_SUCCESS"));
    CGamePackage::ShowError(static_cast<EBuyError>(error));
}

const RegisterReactions reactions("packages", [](CReactions& on) {
    on.Event(EVENT_SHOP_PACKAGE_INFO, Event_PackageInfo);
    on.Event(EVENT_SHOP_PACKAGE_REFRESH, Event_RefreshPackage);
    on.Event(EVENT_SHOP_BUY_PACKAGE, Event_BuyPackage);
});

// Looks the package up again by its id, so the price is the current one and not that of the card.
// A package that has left the list has no price.
std::optional<int64_t> PriceOf(uint32_t packageId) {
    const SPackageInfo* package = ShopSystem() ? ShopSystem()->GetPackageInfo(packageId) : nullptr;
    if (!package) return std::nullopt;
    return package->FullPrice();
}

// When the server's clock is behind, the new list has ended too. Then the client asks for it again, but not
// immediately.
void AskForNextList(Node& opened) {
    // RefreshUI starts a new countdown with every list. If that one has run out too, the pause
    // keeps answer and request from chasing each other without a break.
    constexpr float kPause = 1;
    opened.After(kPause, [] {
        if (ShopSystem()) ShopSystem()->OnRefreshPackage();
    });
}

}  // namespace

void CGamePackage::ShowError(EBuyError error) {
    const char* lacking = FindLackingKey(error);
    // The table comes first; the general text about a lacking currency serves errors that the
    // table doesn't contain.
    if (!ShowErrorOf(kErrors, error) && lacking) ShowErrorText(SError::kToast, LanStringFind(lacking));
    if (error == kBuyNotOffered && ShopSystem()) ShopSystem()->OnRefreshPackage();
}

bool CGamePackage::init() {
    LoadPlist({"res/plist/offers.plist"});
    addFontPlist({"shop.plist"});
    if (!ShopSystem() || !LoadLayout("res/package_1.ExportJson")) return false;
    SetReturn(&Get(kClose));
    RefreshUI();
    return HasAllWidgets();
}

void CGamePackage::RefreshUI() {
    if (!ShopSystem()) return;
    const SPackageList& list = ShopSystem()->GetPackageInfo();
    const char* format = LanStringFind(list.IsClosed() ? "UI_PACKAGE_START" : "UI_PACKAGE_END");
    // The same countdown serves both states, and at its end the next list is requested either way.
    Countdown(Get<Text>(kTimeLeft), list.IsClosed() ? list.startTime : list.endTime, format,
              [this] { AskForNextList(*this); });
    Show(kNote, list.IsClosed());

    constexpr float kGap = 10;
    auto& view = Get<ScrollView>(kPackages);
    // The cards are rebuilt from nothing, so the position is kept here and set again after the new
    // content size; otherwise a refresh could move the row under the player's finger.
    const Vec2 offset = view.Offset();
    view.RemoveChildren();
    const Ref<Widget> sample = LoadGameLayout("res/package_2.ExportJson");
    if (!sample || list.IsClosed()) return;
    const float step = sample->Width() + kGap;
    // One gap stands before the first card and one after each: three cards 200 wide need 3 * 210 +
    // 10 = 640. Fewer cards still fill the view's width.
    view.SetContentSize({std::max(view.Width(), list.packages.size() * step + kGap), view.Height()});
    float x = kGap;
    for (const SPackageInfo& package : list.packages) {
        CWidgets card(view.Add(sample->Clone(), At(x, 0).Anchor(kBottomLeft)));
        ShowPackage(card, package);
        x += step;
    }
    view.ScrollTo(offset);
}

void CGamePackage::ShowPackage(CWidgets& card, const SPackageInfo& package) {
    const CItemBaseClass* item = ItemSystem_Shared()->GetItemBaseClass(package.itemId);
    // An unknown item gives an empty name and a normal price of 0. The product is widened first,
    // as it may exceed 32 bits.
    const int64_t normalPrice = item ? int64_t{item->prices[kCostDiamonds]} * package.itemCount : 0;
    card.SetText(kName, item ? item->name : std::string());
    FitWidth(card.Get(kName), kNameWidth);
    card.Replace(kIcon, CreateRewardIcon({static_cast<int32_t>(package.itemId), Saturate(package.itemCount)}));
    card.Format(kFullPrice, normalPrice);
    card.Format(kPrice, package.FullPrice());
    card.Format(kStock, package.stock);
    for (const int tag : {kFullPrice, kPrice}) FitWidth(card.Get(tag), kPriceWidth);

    const bool isSoldOut = package.stock == 0;
    card.Show(kSoldOut, isSoldOut);
    card.Allow(kBuy, !isSoldOut);
    if (!isSoldOut) {
        // The id and the price are copied, because the list that the package belongs to may be
        // replaced before the tap.
        card.OnTap(kBuy, [this, id = package.id, price = package.FullPrice()] { BuyPackage(id, price); });
    }
}

void CGamePackage::BuyPackage(uint32_t packageId, int64_t price) {
    if (!GetUser() || !ShopSystem()) return;
    const EBuyError error = ShopSystem()->CheckBuyPackage(*GetUser(), packageId);
    if (error != kBuyAllowed) return ShowError(error);
    Spend(this, {{ECoin::kDiamonds, price},
                 [packageId](const CGameUser&) { return PriceOf(packageId); },
                 [packageId] { ShopSystem()->OnBuyPackage(packageId); }});
}

void CGamePackage::addListener() {
    // Acts when the touch ends, and closes the window if that point lies outside its root.
    SwallowTouches().ended = [this](Touch& touch) {
        if (Root() && !Root()->IsHit(touch.point)) CloseUI();
    };
}
