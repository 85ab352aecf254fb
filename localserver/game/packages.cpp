// The gift packages: the same ones each day, restocked, and shared by all players of a server.

#include "common/protocol/shop.h"

#include <algorithm>

#include "common/data/res_table.h"
#include "common/data/resources.h"
#include "common/model/record/record_io.h"
#include "common/model/user/game_day.h"
#include "common/model/user/user.h"
#include "common/systems/shop/shop_system.h"
#include "localserver/realm/realm.h"
#include "localserver/realm/stored.h"

namespace localserver {
namespace {

// Sells a daily list of packages whose stock is shared within an area and whose purchases are also
// counted for each player. List builds the current offer from the table and the area's sales, and
// both the answers and the check in Buy use it. Neither counter needs a timer: CheckLimits and
// SalesOf compare the stored day with today and start again when it differs. CheckLimits therefore
// runs before a player's list is shown or used.
constexpr int kClosingHour = 4;  // until the day begins

const Column<SPackageInfo> kColumns[] = {
    {"ID", &SPackageInfo::id},       {"itemId", &SPackageInfo::itemId}, {"itemCount", &SPackageInfo::itemCount},
    {"price", &SPackageInfo::price}, {"stock", &SPackageInfo::stock},   {"limit", &SPackageInfo::limit},
};

struct Sales {
    uint32_t day = 0;
    std::map<uint32_t, uint32_t> sold;  // by package

    // The order of these fields is the stored layout, so changing it would misread earlier sales.
    bool Serialize(QoPacket& packet) {
        packet << day;
        SerializeMap<uint16_t>(packet, sold);
        return !packet.IsError();
    }
};

uint32_t Today() {
    return GetNowDay(CROSS_DAY_HOUR);
}

class Packages : public Feature {
    bool Start() override {
        Serve(c2s_shop::kPackageInfo, &Packages::Show);
        Serve(c2s_shop::kRefreshPackage, &Packages::Refresh);
        Serve(c2s_shop::kBuyPackage, &Packages::Buy);
        return LoadTable(m_goods, "packages.csv", ETexts::kNone);
    }
    void OnWholeUser(Player& player) override { Renew(player); }
    void OnNewDay(Player& player) override { Renew(player); }

    void Renew(Player& player) {
        CheckLimits(player);
        player.Send(s2c_shop::kRefreshPackage, List(player.area));
    }

    // The player's purchases only count for that day's list.
    static void CheckLimits(Player& player) {
        CShopContainer& shops = player.user->GetShops();
        if (shops.packageListVersion == Today()) return;
        shops.packageListVersion = Today();
        shops.packagesBought.clear();
        player.Send(s2c_shop::kResetLimit, shops.packageListVersion);
    }

    // Areas with the same listedAs share one stock. A new entry has day 0 and is set to today at
    // once.
    Sales& SalesOf(const Area& area) {
        Sales& sales = m_sales[area.listedAs];
        if (sales.day != Today()) sales = {Today(), {}};
        return sales;
    }

    SPackageList List(const Area& area) {
        SPackageList list;
        // Between the closing hour and CROSS_DAY_HOUR, the day counted from the former has already
        // advanced while Today() has not. The list then has no packages, only the time of the next
        // opening.
        if (GetNowDay(kClosingHour) != Today()) {
            list.startTime = GetNextTimeOf(CROSS_DAY_HOUR);
            return list;
        }
        list.state = 0;
        list.version = Today();
        list.endTime = GetNextTimeOf(kClosingHour);
        Sales& sales = SalesOf(area);
        for (const SPackageInfo* row : m_goods->Rows()) {
            // The row is copied, so the table keeps the full stock. Of 10 pieces with 3 sold, 7
            // remain; with 12 sold the minimum takes off 10 and leaves 0, where a plain
            // subtraction would wrap around.
            SPackageInfo& package = list.packages.emplace_back(*row);
            package.stock -= std::min(package.stock, sales.sold[row->id]);
        }
        return list;
    }

    Reply Show(Player& player) {
        CheckLimits(player);
        return Reply(s2c_shop::kPackageInfo, List(player.area));
    }

    Reply Refresh(Player& player) {
        CheckLimits(player);
        return Reply(s2c_shop::kRefreshPackage, List(player.area));
    }

    Reply Buy(Player& player, uint32_t packageId) {
        CheckLimits(player);
        CGameUser& user = *player.user;
        // The shop system checks against the list it was given last, which may be another area's
        // or out of date.
        ShopSystem_Shared()->SetPackageInfo(List(player.area));
        EBuyError error = ShopSystem_Shared()->CheckBuyPackage(user, packageId);
        std::vector<SReward> goods;
        if (error == kBuyAllowed) {
            const SPackageInfo& package = *ShopSystem_Shared()->GetPackageInfo(packageId);
            goods = {{static_cast<int32_t>(package.itemId), Saturate(package.itemCount)}};
            // Room is checked before anything is paid or counted, because the result of Grant is
            // ignored below.
            if (!HasRoom(user, goods)) error = kBuyLacksRoom;
        }
        if (error != kBuyAllowed) {
            player.Send(s2c_shop::kRefreshPackage, List(player.area));  // the player's list may be old
            return Reply(s2c_shop::kBuyPackage, SPackageBought{error, packageId});
        }

        const int64_t price = ShopSystem_Shared()->GetPackageInfo(packageId)->FullPrice();
        const uint32_t count = ++user.GetShops().packagesBought[packageId];
        // Counted before the list is built again, so the buyer sees the reduced stock.
        ++SalesOf(player.area).sold[packageId];
        user.RemoveDiamond(Saturate(price));
        player.Send(s2c_shop::kBuyPackage, SPackageBought{kBuyAllowed, packageId, count});
        player.Send(s2c_shop::kRefreshPackage, List(player.area));
        (void)Grant(player, goods);
        return Reply::None();
    }

    std::unique_ptr<CColumnTable<SPackageInfo, kColumns>> m_goods;
    Stored<Sales> m_sales{*this, "sales"};  // by area
};

const FeatureEntry g_packages("packages", Make<Packages>);

}  // namespace
}  // namespace localserver
