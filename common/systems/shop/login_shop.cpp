// The login shop: one offer a day, open for most of the day.

#include "common/data/resources.h"
#include "common/data/script_config.h"
#include "common/model/user/user.h"
#include "common/systems/shop/shop_system.h"
#include "common/world/game_host.h"
#include "qo_lib/ini.h"
#include "qo_lib/time.h"

bool CGameSystemShop::CanOpenLoginShop(const CGameUser& user) const {
    const int openLevel = GetSpecialSetting("shopTime", "loginShopOpenLevel");
    if (user.GetLevel() < openLevel) return false;

    const int hour = qo_lib::QoTime(GetServerTime()).hour;
    const int opens = CGsCfg::openlogin;
    const int closes = CGsCfg::closelogin;
    if (opens == closes) return true;
    const bool isAfterOpening = hour >= opens;
    const bool isBeforeClosing = hour < closes;
    // Hours that run past midnight need only one of the two conditions: open from 10 to 2, hour 23
    // passes the first, hour 1 passes the second, and hour 5 passes neither.
    return opens < closes ? isAfterOpening && isBeforeClosing : isAfterOpening || isBeforeClosing;
}

// Looks only at the offer and the diamonds; CanOpenLoginShop covers the level and the hours. Five
// items at 20 diamonds need 100.
bool CGameSystemShop::CanBuyLoginShop(const CGameUser& user) const {
    const CShopContainer::LoginOffer& offer = user.GetShops().loginOffer;
    return offer.IsOpen() && user.data.diamonds >= offer.FullPrice();
}
