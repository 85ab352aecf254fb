// The login shop: the same offer for everybody, and a new one each day.

#include "common/data/res_table.h"
#include "common/data/script_config.h"
#include "common/model/user/game_day.h"
#include "common/model/user/user.h"
#include "common/protocol/shop.h"
#include "common/systems/shop/shop_system.h"
#include "localserver/realm/realm.h"
#include "localserver/realm/stored.h"

namespace localserver {
namespace {

using Offer = CShopContainer::LoginOffer;

// Sells one offer a day, picked from a table by the number of the day. TellOffer writes it into
// the user's shops and sends it, after the whole user and again when the day changes; Buy then
// sells what is written there. Purchases are kept by role with their day, so that an offer already
// bought is still closed when it is told again.
const Column<Offer> kColumns[] = {
    {"itemId", &Offer::itemId},
    {"count", &Offer::count},
    {"unitPrice", &Offer::unitPrice},
};

// Nothing has to be cleared at the change of day: a purchase stops counting once Today() gives
// another number.
struct LastPurchase {
    uint32_t day = 0;

    bool Serialize(QoPacket& packet) { return !(packet << day).IsError(); }
};

// An offer ends when the shop closes, so that nobody can buy one that they haven't seen.
uint32_t Today() {
    return GetNowDay(CGsCfg::closelogin);
}

class LoginShop : public Feature {
    bool Start() override {
        Serve(c2s_shop::kLoginShop, &LoginShop::Buy);
        // Must use the same setting as Today(), or the players would be told the old offer again.
        Daily(CGsCfg::closelogin, &LoginShop::ChangeOffer);
        // An empty table fails the start, because TellOffer divides by the number of rows.
        return LoadTable(m_offers, "login_offers.csv", ETexts::kNone) && !m_offers->Rows().empty();
    }

    // The whole user carries none.
    void OnWholeUser(Player& player) override { TellOffer(player); }

    void ChangeOffer() {
        for (Player& player : GetRealm().players.All()) {
            if (player.phase == Player::kPlaying) TellOffer(player);
        }
    }

    void TellOffer(Player& player) {
        Offer& offer = player.user->GetShops().loginOffer;
        // The rows take turns: with 7 of them, day 20000 gives index 1, the second row. The copy
        // also overwrites closed, which is therefore set afterwards.
        offer = *m_offers->Rows()[Today() % m_offers->Rows().size()];
        const auto bought = m_purchases.find(player.roleId);
        offer.closed = bought != m_purchases.end() && bought->second.day == Today();
        player.Send(s2c_shop::kLoginOffer, offer);
    }

    Reply Buy(Player& player) {
        constexpr uint8_t kRefused = 0;
        constexpr uint8_t kBought = 1;
        CGameUser& user = *player.user;
        Offer& offer = user.GetShops().loginOffer;
        if (!ShopSystem_Shared()->CanOpenLoginShop(user) || !ShopSystem_Shared()->CanBuyLoginShop(user)) {
            return Refuse(player, "BUY_FAIL_LOGIN_SHOP", Reply(s2c_shop::kLoginShop, kRefused));
        }
        const std::vector<SReward> goods = {{static_cast<int32_t>(offer.itemId), offer.count}};
        // Checked before the diamonds are taken, so nobody pays for goods that don't fit.
        if (!HasRoom(user, goods)) return Refuse(player, "BUY_FAIL_BAG", Reply(s2c_shop::kLoginShop, kRefused));

        user.RemoveDiamond(Saturate(offer.FullPrice()));
        offer.closed = 1;
        // The flag above lasts only until the next TellOffer, which restores it from this entry.
        m_purchases[player.roleId].day = Today();
        player.Send(s2c_shop::kLoginShop, kBought);
        (void)Grant(player, goods);
        return Reply::None();
    }

    std::unique_ptr<CColumnTable<Offer, kColumns>> m_offers;
    Stored<LastPurchase> m_purchases{*this, "purchases"};  // by role
};

const FeatureEntry g_loginShop("login_shop", Make<LoginShop>);

}  // namespace
}  // namespace localserver
