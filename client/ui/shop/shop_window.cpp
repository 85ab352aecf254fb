/*
 * Shows the goods of one shop, with its keeper, its currency and its next refresh, in a window
 * class that several shops share. CShopWindow fixes the shop to start with, SetShop switches to
 * another, and OverLoaded redraws everything from the user's record. Model events find the right
 * window through Opened, which takes a shop number. A tap on an offer opens the purchase or makes
 * the keeper speak, while the refresh button spends diamonds. The cards stand in the order of the
 * shop's entries, so an index from the model also finds its card.
 */
#include "client/ui/shop/shop_window.h"

#include <array>

#include "client/core/client_events.h"
#include "client/core/reactions.h"
#include "client/systems/shop_client.h"
#include "client/ui/framework/countdown.h"
#include "client/ui/framework/spending.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/item_icon.h"
#include "client/ui/kit/text_tools.h"
#include "client/ui/kit/ui_text.h"
#include "client/ui/kit/wearers.h"
#include "client/ui/shop/auto_sell.h"
#include "client/ui/shop/buy_item.h"
#include "common/model/item/item_tables.h"
#include "common/model/user/game_day.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/script/call_script.h"
#include "common/systems/item/item_system.h"
#include "common/systems/recharge/recharge_system.h"
#include "common/systems/shop/currencies.h"
#include "engine/pictures/sprite.h"
#include "engine/scrolling/scroll_view.h"
#include "engine/widgets/image_view.h"
#include "qo_lib/util.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    kTitle = 4, kRefreshTime = 5, kCoin = 18, kCoinCount = 19,
    kGoods = 8, kKeeper = 2, kWords = 6, kWordsText = 9, kRefresh = 20,
    kOffer = 30, kName = 31, kIcon = 32, kPriceCoin = 33, kPrice = 34, kSold = 35,
};
// clang-format on

constexpr Size kNameRoom{172, 40};
constexpr float kPriceWidth = 90;
// One past the last shop, so the first SetShop with a real shop isn't mistaken for a repeated one.
constexpr int kNoShop = kShopCount;

// The occasions on which the shopkeeper speaks. The script contains the words.
enum EOccasion { kShopShown = 1, kKeeperTouched, kOfferBought, kSoldOfferTouched };
// Spoken when the script has no words for a greeting or a touch of the keeper.
constexpr std::array shopword = {"SHOP_WORD_1", "SHOP_WORD_2"};

// Indexed by the number of the shop, so the rows must keep the order of EShop. Two shops share
// kFuncShop, which is why a window's id alone doesn't tell which shop it shows. Rows without a
// currency keep kCostTypeCount, and the header then hides its coin.
constexpr struct SShopWindow {
    EFUNC_TYPE id;
    EShop shop;
    const char* titleKey;
    int costType = kCostTypeCount;  // a currency of its own stands in the header
} kWindows[] = {
    {kFuncShop, kGeneralShop, "SHOP_TITLE_GENERAL"},
    {kFuncMerchant, kMerchantShop, "SHOP_TITLE_MERCHANT"},
    {kFuncTowerShop, kTowerShop, "SHOP_TITLE_TOWER", kCostBabel},
    {kFuncShop, kOrvikShop, "SHOP_TITLE_ORVIK", kCostOrvik},
    {kFuncDuelShop, kLbsShop, "SHOP_TITLE_DUEL", kCostLbs},
    {kFuncPveOrvikShop, kPveOrvikShop, "SHOP_TITLE_PVE_ORVIK", kCostPve},
    {kFuncCampWarShop, kFeatShop, "SHOP_TITLE_FEAT", kCostFeats},
};

// The goods of one shop, which its keeper talks about.
class CGameShopLyaer : public CGameBaseLayer {
public:
    CGameShopLyaer() : CGameBaseLayer(150) {}
    bool init() override;
    void onEnter() override;

    void SetShop(int shop);
    int GetShop() const { return m_shop; }
    void OverLoaded();
    void SetSoldOut(int index);
    void showBuyWord() { Say(kOfferBought); }
    void SetCoinIconNum(int amount);

private:
    const CShop* Goods() const { return GetUser() ? GetUser()->GetShops().GetShop(m_shop) : nullptr; }

    void ShowHeader();
    void ShowNextRefresh();
    void ListGoods(const CShop& goods);
    void FillOffer(CWidgets& offer, const SShopInfo& info) const;
    void TouchOffer(uint32_t entryId);
    void TouchEvent_RefreshShop();
    void Say(EOccasion occasion);
    void setWordString(const std::string& words);
    void OfferAutoSell(float) { showAutoSell(*this); }

    int m_shop = kNoShop;
    // Holds the sample card after init has taken it out of the layout; ListGoods clones it for
    // each offer.
    Ref<Widget> m_sample;
    // Parallel to the entries of the shop: card 3 belongs to entry 3. SetSoldOut relies on this.
    std::vector<Ref<Widget>> m_offers;
};

template <EShop kShop>
class CShopWindow : public CGameShopLyaer {
    bool init() override {
        if (!CGameShopLyaer::init()) return false;
        // The base class must have its sample card and texts first, because SetShop draws the
        // goods at once.
        SetShop(kShop);
        return true;
    }
};

const RegisterWindow<CShopWindow<kGeneralShop>> general(kFuncShop, kBelowBars);
const RegisterWindow<CShopWindow<kMerchantShop>> merchant(kFuncMerchant, kBelowBars);
const RegisterWindow<CShopWindow<kTowerShop>> tower(kFuncTowerShop);
const RegisterWindow<CShopWindow<kLbsShop>> duel(kFuncDuelShop);
const RegisterWindow<CShopWindow<kPveOrvikShop>> pveOrvik(kFuncPveOrvikShop);
const RegisterWindow<CShopWindow<kFeatShop>> feat(kFuncCampWarShop);

CGameShopLyaer* Opened(int shop) {
    // The shop number is checked before it is used as an index into kWindows.
    auto* window = CShopContainer::isEnableShop(shop) ? FindWindow<CGameShopLyaer>(kWindows[shop].id) : nullptr;
    // An event for the shop kOrvikShop must not redraw the window while it shows kGeneralShop
    // under the same id.
    return window && window->GetShop() == shop ? window : nullptr;
}

void Event_ShopRefresh(CGameUser* user, int shop) {
    if (user != GetUser()) return;
    if (CGameShopLyaer* window = Opened(shop)) window->OverLoaded();
}

void Event_ShopBuyItem(CGameUser* user, int shop, uint32_t entryId) {
    CGameShopLyaer* window = user == GetUser() ? Opened(shop) : nullptr;
    int index = 0;
    // The window is tested first: it is null for another user's event and for a shop that isn't on
    // screen. The lookup also yields the entry's index, which is the index of its card.
    if (!window || !user->GetShops().GetShop(shop)->GetShopInfo(entryId, &index)) return;
    // Marks the one card instead of listing the goods again, so the others stay as they are.
    window->SetSoldOut(index);
    window->showBuyWord();
    if (const SCurrency* currency = FindCurrency(kWindows[shop].costType)) {
        window->SetCoinIconNum(currency->HeldBy(*user));
    }
}

void ShowPurses() {
    for (int shop = 0; shop < kShopCount; ++shop) {
        const SCurrency* currency = Opened(shop) ? FindCurrency(kWindows[shop].costType) : nullptr;
        if (currency) Opened(shop)->SetCoinIconNum(currency->HeldBy(*GetUser()));
    }
}

const RegisterReactions reactions("shop-window", [](CReactions& on) {
    on.Event(EV_UserCurrencyChanged, ShowPurses);
    on.Event(EVENT_SHOP_REFRESH, Event_ShopRefresh);
    on.Event(EVENT_SHOP_MAN_COME, [](CGameUser* user) { Event_ShopRefresh(user, kMerchantShop); });
    on.Event(EVENT_SHOP_BUY_ITEM, Event_ShopBuyItem);
    on.Event(CEV_USER_UPDATED, [] {
        // Tries all shops; Opened lets through those that are on screen.
        for (int shop = 0; shop < kShopCount; ++shop) Event_ShopRefresh(GetUser(), shop);
    });
    // From a certain VIP level on, the merchant stays permanently.
    for (qo_lib::QoEventDefine* gained : {&EVENT_RECHARGE, &EV_UserRewardVip}) {
        on.Event(*gained, [] { Event_ShopRefresh(GetUser(), kMerchantShop); });
    }
});

bool CGameShopLyaer::init() {
    LoadPlist({"res/plist/shop.plist"});
    addFontPlist({"shop.plist"});
    if (!LoadLayout("res/shop_1.ExportJson")) return false;
    StandBelowBars();
    SetReturn("button_18.png");
    ReturnBreathingLight();

    // The reference must be taken before Remove, which could otherwise destroy the widget along
    // with its last owner.
    m_sample = &Get(kOffer);
    m_sample->Remove();
    m_sample->SetVisible(true);
    // The bubble's text fades together with it. It starts out invisible, until the keeper first
    // speaks.
    Get(kWords).CascadeOpacity(true);
    Get(kWords).SetOpacity(0);
    OnTap(kKeeper, [this] { Say(kKeeperTouched); });
    OnTap(kRefresh, [this] { TouchEvent_RefreshShop(); });
    return HasAllWidgets();
}

void CGameShopLyaer::onEnter() {
    constexpr float kSeconds = 0.2f;
    CGameBaseLayer::onEnter();
    Once(kSeconds, &CGameShopLyaer::OfferAutoSell);
}

void CGameShopLyaer::SetShop(int shop) {
    // ShowShop calls this after init has already chosen a shop. Asking for the same one again
    // changes nothing, so the goods aren't drawn twice and the greeting isn't restarted.
    if (shop == m_shop || !CShopContainer::isEnableShop(shop)) return;
    // Set before OverLoaded, since Goods and the methods that draw read the shop from here.
    m_shop = shop;
    OverLoaded();
    Say(kShopShown);
}

void CGameShopLyaer::OverLoaded() {
    const CShop* goods = Goods();
    // ShowHeader and ShowNextRefresh use the user and the shop system without a test, so both are
    // made sure of here; Goods gives null without a user.
    if (!goods || !ShopSystem()) return;
    ShowHeader();
    ShowNextRefresh();
    ListGoods(*goods);
}

void CGameShopLyaer::ShowHeader() {
    const SShopWindow& shop = kWindows[m_shop];
    SetText(kTitle, LanStringFind(shop.titleKey));
    const SCurrency* currency = FindCurrency(shop.costType);
    Show(kCoin, currency);
    Show(kCoinCount, currency);
    if (!currency) return;
    Get<ImageView>(kCoin).SetFrame(currency->picture);
    SetCoinIconNum(currency->HeldBy(*GetUser()));
}

void CGameShopLyaer::SetCoinIconNum(int amount) {
    SetText(kCoinCount, FormatText("%'d", amount));
}

void CGameShopLyaer::ShowNextRefresh() {
    Text& text = Get<Text>(kRefreshTime);
    // A countdown from an earlier call would go on writing over the new text, for example after a
    // change to a shop that shows an hour.
    StopCountdown(text);
    if (m_shop == kMerchantShop && !IsMerchantStayingForGood(*GetUser())) {
        // The system gives the time that is left, while Countdown wants the moment of the end, so
        // the server's time is added.
        const uint32_t leaveTime = GetServerTime() + static_cast<uint32_t>(ShopSystem()->GetShopManLeaveTime());
        return Countdown(text, leaveTime, std::string(LanStringFind("UI_SHOP_MAN_LEAVE")) + kClockFormat);
    }
    const int hour = ShopSystem()->GetNextRefresh(m_shop);
    // The sign tells the day: 18 means today at 18, -9 means tomorrow at 9, and 0 also counts as
    // tomorrow, at midnight.
    const char* day = LanStringFind(hour >= 1 ? "SHOP_TODAY_TIME" : "SHOP_TOMORROW_TIME");
    text.SetText(LanStringFind("SHOP_AUTO_REFRESH") + FormatText(day, std::abs(hour)));
    // This countdown writes nothing, so the text above stays. It serves to call the method again
    // at midnight.
    Countdown(
        text, GetNextTimeOf(0), [](uint32_t) {}, [this] { ShowNextRefresh(); });  // tomorrow becomes today
}

// Two rows, filled column by column; more goods than there is room for stand closer.
void CGameShopLyaer::ListGoods(const CShop& goods) {
    constexpr float kGap = 40;
    constexpr float kSmallGap = 20;
    constexpr float kOverhang = 100;
    auto& view = Get<ScrollView>(kGoods);
    for (const Ref<Widget>& offer : m_offers) offer->Remove();
    m_offers.clear();

    const Size cell = m_sample->GetSize();
    // Rounds up, so seven goods take four columns, the last one half filled.
    const auto columns = static_cast<float>((goods.entries.size() + 1) / 2);
    // No gap follows the last column: four columns of 200 with gaps of 40 take 4 * 240 - 40 = 920.
    const auto widthWith = [&](float gap) { return columns * (cell.width + gap) - gap; };
    // The wide gap stays while the goods exceed the view by less than kOverhang. In a view of 850,
    // those 920 are below 950 and keep it; five columns would take 1160, so they close up to 1080.
    const float gap = widthWith(kGap) < view.Width() + kOverhang ? kGap : kSmallGap;
    view.SetContentSize({std::max(widthWith(gap), view.Width()), view.Height()});

    for (const SShopInfo& info : goods.entries) {
        const size_t index = m_offers.size();
        const Ref<Widget> offer = m_sample->Clone();
        CWidgets widgets(offer.Get());
        FillOffer(widgets, info);
        // Keeps the entry's id and not a reference to the entry, which may be gone after a
        // refresh.
        MakeButton(*offer, [this, entryId = info.entryId] { TouchOffer(entryId); }, {0.95f});
        // Even indexes stand in the upper row, odd ones below. With cells of 200 and gaps of 40,
        // index 5 is in column 2, lower row, with its middle at 100 + 2 * 240 = 580.
        const float x = cell.width / 2 + static_cast<float>(index / 2) * (cell.width + gap);
        view.Add(offer, At(x, index % 2 == 0 ? view.Height() - cell.height / 2 : cell.height / 2));
        m_offers.push_back(offer);
    }
}

void CGameShopLyaer::FillOffer(CWidgets& offer, const SShopInfo& info) const {
    // Set before the item is looked up, so the mark is right even for an unknown item.
    offer.Show(kSold, info.sold != 0);
    const CItemBaseClass* item = ItemSystem_Shared()->GetItemBaseClass(info.itemId);
    if (!item) return;
    offer.SetText(kName, item->name);
    FitText(offer.Get<Text>(kName), kNameRoom);

    Widget& place = offer.Get(kIcon);
    if (Node* icon = place.Add(CGameItemIcon::CreateItemIcon(item, info.amount, true), At(place.Middle()))) {
        const bool isWanted = isHaveHeroEquip(item->id);
        const Vec2 corner{icon->Width(), icon->Height()};
        // One badge at most: isHaveHeroEquip goes first and decides the picture, and
        // isHaveHeroEquip1 counts when it says no.
        if (isWanted || isHaveHeroEquip1(item->id)) {
            icon->Put<Sprite>(At(corner).Anchor(kTopRight), isWanted ? "decorate_06_z.png" : "decorate_06.png");
        }
    }

    const std::optional<SShopPrice> price = CGameSystemShop::PriceOf(info, m_shop);
    offer.Show(kPriceCoin, price.has_value());
    // Without a price there is no currency to take a picture from, and the coin has just been
    // hidden.
    if (!price) return;
    offer.Get<ImageView>(kPriceCoin).SetFrame(kCurrencies[price->costType].picture);
    offer.SetText(kPrice, numToThreeString(price->amount));
    FitWidth(offer.Get(kPrice), kPriceWidth);
}

void CGameShopLyaer::SetSoldOut(int index) {
    // The index comes from the model's entries, which may hold more than the cards drawn so far;
    // one without a card is ignored.
    if (index >= 0 && index < static_cast<int>(m_offers.size())) CWidgets(m_offers[index].Get()).Show(kSold, true);
}

void CGameShopLyaer::TouchOffer(uint32_t entryId) {
    // Looks the entry up at the moment of the tap, as it may have been sold or replaced since its
    // card was drawn.
    const SShopInfo* info = GetUser() ? GetUser()->GetShops().GetShop(m_shop)->GetShopInfo(entryId, nullptr) : nullptr;
    if (!info) return;
    info->sold ? Say(kSoldOfferTouched) : ShowBuyItem(m_shop, entryId);
}

void CGameShopLyaer::TouchEvent_RefreshShop() {
    if (!GetUser() || !ShopSystem()) return;
    // Serves twice: for the price in the question, and within the purchase to tell what the
    // refresh costs by then. It copies the shop, so a switch in this window can't change which one
    // is paid for.
    const auto priceNow = [shop = m_shop](const CGameUser& user) -> std::optional<int64_t> {
        if (ShopSystem()->CheckRestShop(user, shop)) return std::nullopt;  // the price is about to be reset
        return ShopSystem()->DiamondRefreshPrice(user, shop);
    };
    const std::optional<int64_t> price = priceNow(*GetUser());
    if (!price) return;
    const int diamonds = GetUser()->data.diamonds;
    if (diamonds < *price) {
        return OfferMore(this, ECoin::kDiamonds, FormatText(LanStringFind("UI_SHOP_TO_VIP"), *price, diamonds));
    }
    const auto send = [shop = m_shop] { ShopSystem()->OnDiaRefreshShop(shop); };
    ConfirmSpending(this, FormatText(LanStringFind("UI_SHOP_REFRESH"), *price, diamonds),
                    {{ECoin::kDiamonds, *price}, priceNow, send});
}

void CGameShopLyaer::Say(EOccasion occasion) {
    const char* key = nullptr;
    // A script that runs but gives no key counts as no answer. A purchase or a touch of a sold
    // offer then passes in silence, since the lines below cover the other two occasions.
    if (CallScript("GetShopWord error: %s", "GetShopWord", "ii:s", m_shop, int{occasion}, &key) && key) {
        setWordString(LanStringFind(key));
    } else if (occasion == kShopShown) {
        setWordString(LanStringFind(shopword[0]));
    } else if (occasion == kKeeperTouched) {
        setWordString(LanStringFind(shopword[qo_lib::qoRandom(shopword.size(), 0)]));
    }
}

// The shopkeeper stops speaking after a while.
void CGameShopLyaer::setWordString(const std::string& words) {
    constexpr float kMargins = 60;
    constexpr float kWidest = 560;
    Widget& bubble = Get(kWords);
    SetText(kWordsText, words);
    // The text is fitted before it is measured. Text 1000 wide is scaled by 0.5 to the 500
    // allowed, and the bubble becomes 500 + 60 = 560 wide.
    FitWidth(Get(kWordsText), kWidest - kMargins);
    const Node& text = Get(kWordsText);
    bubble.SetSize({text.Width() * text.Scale().x + kMargins, bubble.Height()});
    // Without this, the fading of the previous words would go on and hide the new ones too early.
    bubble.StopActions();
    bubble.SetOpacity(255);
    bubble.Run(act::Sequence({act::Wait(2), act::FadeOut(1.275f)}));
}

}  // namespace

void ShowShop(EShop shop) {
    // For kOrvikShop the window opens with the general shop, which its init chooses, and is
    // switched here. For a shop that init has already chosen, SetShop does nothing.
    if (auto* window = OpenWindow<CGameShopLyaer>(kWindows[shop].id)) window->SetShop(shop);
}
