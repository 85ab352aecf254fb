// The login shop: one discounted offer a day, which shows itself when the player comes into the game.

#include "client/ui/shop/login_shop.h"

#include "client/core/fonts.h"
#include "client/core/reactions.h"
#include "client/systems/shop_client.h"
#include "client/ui/framework/countdown.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/spending.h"
#include "client/ui/framework/toast.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/text_tools.h"
#include "client/ui/kit/ui_text.h"
#include "common/data/resources.h"
#include "common/data/script_config.h"
#include "common/expr/game_expression.h"
#include "common/model/user/game_day.h"
#include "common/model/user/user.h"
#include "common/script/call_script.h"
#include "common/systems/item/item_system.h"
#include "common/world/game_host.h"
#include "engine/widgets/image_view.h"
#include "qo_lib/ini.h"

using namespace engine;

bool g_bShowLoginShop = true;

namespace {

using Offer = CShopContainer::LoginOffer;

// clang-format off
enum WidgetTag {
    kClose = 10, kPicture = 31, kName = 29, kIntro = 7, kCount = 28, kTimeLeft = 9,
    kFullPrice = 17, kPrice = 20, kBuy = 6, kBuyWord = 32,
};
// clang-format on

constexpr float kNameWidth = 300;
constexpr Size kIntroRoom{300, 60};

class CGameLoginShop : public CGameBaseLayer {
public:
    CGameLoginShop() : CGameBaseLayer(200) {}

    bool init() override;
    void RefreshUI();

private:
    bool ShowOffer(const Offer& offer);
    void Watch(float) { RefreshUI(); }
    void TouchEvent_BuyItem();

    Offer m_offer;  // as the player reads it
};

const RegisterWindow<CGameLoginShop> window(kFuncLoginShop, kQuestionZ + 1);

const RegisterEntrance entrance(kFuncLoginShop, [](SEntrance& shop) {
    // The first function decides, the second explains a refusal. A player below the level reads
    // which level is needed; otherwise the tip names the hours.
    shop.gate = {[](const CGameUser& user) { return ShopSystem() && ShopSystem()->CanOpenLoginShop(user); },
                 [](const CGameUser& user) {
                     const int level = GetSpecialSetting("shopTime", "loginShopOpenLevel");
                     ShowTip(user.GetLevel() < level
                                 ? FormatText(LanStringFind("BUILD_OPEN_LEVEL"), level)
                                 : FormatText(LanStringFind("OPEN_LOGIN_SHOP"), CGsCfg::openlogin, CGsCfg::closelogin));
                 }};
    shop.isPresent = [](const CGameUser& user) { return user.GetShops().loginOffer.Exists(); };
    // An offer that is already bought or can't be opened now may still be present at the entrance,
    // but without a mark.
    shop.isMarked = [](const CGameUser& user) {
        return user.GetShops().loginOffer.IsOpen() && ShopSystem() && ShopSystem()->CanOpenLoginShop(user);
    };
});

void Event_LoginShop() {
    if (auto* shop = FindWindow<CGameLoginShop>(kFuncLoginShop)) shop->RefreshUI();
    // The entrance is refreshed even with the window closed, since its presence and its mark
    // depend on the offer.
    RefreshEntrance(kFuncLoginShop);
}

// It arrives after the player's record, and the player may still be in a fight.
void ShowOfferOnce() {
    const CGameUser* user = GetUser();
    // While anything is missing the flag stays set, and the next tick tries again. Once the flag
    // is cleared, each tick ends at the first test.
    if (!g_bShowLoginShop || !user || !Windows() || !ShopSystem() || !user->GetShops().loginOffer.Exists()) return;
    // Cleared before the decision, so an offer that can't be opened at this moment won't open by
    // itself later either.
    g_bShowLoginShop = false;
    const bool isOffered = user->GetShops().loginOffer.IsOpen() && ShopSystem()->CanOpenLoginShop(*user);
    if (isOffered) OpenWindow(kFuncLoginShop);
}

const RegisterReactions reactions("login_shop", [](CReactions& on) {
    on.Event(EVENT_SHOP_LOGIN_SHOP, Event_LoginShop);
    on.EveryTick(ShowOfferOnce);
});

// Whether the offer is bought isn't compared. A purchase therefore leaves it the same offer, and
// RefreshUI changes the button without drawing the rest again.
bool IsSame(const Offer& a, const Offer& b) {
    return a.itemId == b.itemId && a.count == b.count && a.unitPrice == b.unitPrice;
}

// The price that was shown to the player, if that is still the offer.
std::optional<int64_t> PriceOf(const Offer& shown, const CGameUser& user) {
    const Offer& offer = user.GetShops().loginOffer;
    if (!offer.IsOpen() || !IsSame(offer, shown)) return std::nullopt;
    return offer.FullPrice();
}

bool CGameLoginShop::init() {
    LoadPlist({"res/plist/offers.plist"});
    addFontPlist({"offers.plist"});
    if (!GetUser() || !ShopSystem() || !LoadLayout("res/Discount.ExportJson")) return false;
    // Must come before RefreshUI, which compares the user's offer with the m_offer that is stored
    // here. An unknown item keeps the window from opening.
    if (!ShowOffer(GetUser()->GetShops().loginOffer)) return false;
    SetReturn(&Get(kClose));
    OnTap(kBuy, [this] { TouchEvent_BuyItem(); });
    RefreshUI();
    Every(1, &CGameLoginShop::Watch);  // the answer to a purchase may be lost with the connection
    return HasAllWidgets();
}

bool CGameLoginShop::ShowOffer(const Offer& offer) {
    const CItemBaseClass* item = ItemSystem_Shared()->GetItemBaseClass(offer.itemId);
    // Leaves before m_offer or a widget is touched, so a failure doesn't mix two offers.
    if (!item) return false;
    // A copy, because the user's record may be replaced while the window is open; the difference
    // between the two is how RefreshUI notices a new offer.
    m_offer = offer;

    SetText(kName, item->name);
    FitWidth(Get(kName), kNameWidth);
    // Expr_ReplaceStr changes the string in place, so it works on a copy and the item table keeps
    // its placeholders.
    std::string intro = item->intro;
    Expr_ReplaceStr(intro, SExprContent(GetUser()));
    SetText(kIntro, intro);
    FitText(Get<Text>(kIntro), kIntroRoom);
    Format(kCount, m_offer.count);
    Show(kCount, m_offer.count > 1);
    // Widened before the multiplication: 3,000,000 diamonds times 1,000 is 3,000,000,000, which a
    // signed 32-bit product can't hold.
    SetText(kFullPrice, numToThreeString(int64_t{item->prices[kCostDiamonds]} * m_offer.count));
    SetText(kPrice, numToThreeString(m_offer.FullPrice()));

    const char* picture = nullptr;
    const bool answered = CallScript("GetLoginItemIcon script error: %s", "GetLoginItemIcon", "i:s",
                                     static_cast<int>(m_offer.itemId), &picture);
    // A failed script or a null name leaves the picture as it stands.
    if (answered && picture) Get<ImageView>(kPicture).SetFrame(picture);

    // Equal opening and closing hours stand for a shop that doesn't close, so there is no end to
    // count down to and 0 is passed.
    const bool everCloses = CGsCfg::openlogin != CGsCfg::closelogin;
    Countdown(Get<Text>(kTimeLeft), everCloses ? GetNextTimeOf(CGsCfg::closelogin) : 0, kClockFormat);
    return true;
}

// The next day brings another offer.
void CGameLoginShop::RefreshUI() {
    if (!GetUser()) return;
    const Offer& offer = GetUser()->GetShops().loginOffer;
    // Watch comes here every second, so an unchanged offer skips ShowOffer, and with it the texts,
    // the script call and a new countdown. If the new offer's item is unknown, the window closes.
    if (!IsSame(offer, m_offer) && !ShowOffer(offer)) return CloseUI();
    Get(kBuy).SetBright(!offer.IsBought());
    Get<ImageView>(kBuyWord).SetFrame(offer.IsBought() ? "font_338.png" : "font_337.png");
}

void CGameLoginShop::TouchEvent_BuyItem() {
    // Bought is tested first, so that a player who has the offer isn't sent to get more diamonds
    // for it.
    if (!GetUser() || !ShopSystem()) return;
    if (GetUser()->GetShops().loginOffer.IsBought()) return ShowToast(this, LanStringFind("LOGIN_SHOP_BUYED"));
    if (GetUser()->data.diamonds < m_offer.FullPrice()) return OfferMoreAndClose(*this, ECoin::kDiamonds);
    if (!ShopSystem()->CanOpenLoginShop(*GetUser())) return ShowTip(LanStringFind("BUY_FAIL_LOGIN_SHOP"));
    Spend(this, {{ECoin::kDiamonds, m_offer.FullPrice()},
                 [shown = m_offer](const CGameUser& user) { return PriceOf(shown, user); },
                 [] { ShopSystem()->OnLoginShop(); }});
}

}  // namespace
