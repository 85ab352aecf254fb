/*
 * Answers what a player may explore, which tickets and levels that takes, and what further tickets
 * cost. Init reads the three lists of area ids; AskWhatIsOpen asks a script about each of them,
 * and its answer counts for IsOpen only after SetOpen has stored it. Areas and places are fetched
 * from scripts on request and not kept, so FindSpot walks from the lists through the areas to
 * their places. The checks change nothing: a purchase takes effect in AddBoughtTickets, after
 * CheckExploreCanBuy has allowed it.
 */
#include "common/systems/explore/explore_system.h"

#include <algorithm>

#include "common/data/columns.h"
#include "common/data/language.h"
#include "common/data/resources.h"
#include "common/data/script_config.h"
#include "common/data/vip_table.h"
#include "common/model/arithmetic.h"
#include "common/model/user/game_day.h"
#include "common/model/user/user.h"
#include "common/protocol/explore.h"
#include "common/script/call_script.h"
#include "common/systems/activity/activity_system.h"
#include "common/systems/campaign/stage_tables.h"
#include "common/systems/recharge/user_recharge.h"
#include "common/world/world.h"

QO_DEFINE_ABSTRACT_CLASS(CGameSystemExplore, CGameSystemImp)

namespace {

constexpr uint8_t kLastSharing = 2;
constexpr uint8_t kLastWithOwnTickets = 5;
constexpr int kMaxLevel = 255;

std::string TextOf(const qo_lib::QoLuaVar& key) {
    return key.ToText().empty() ? std::string() : LanStringFind(key.ToText().c_str());
}

// Types 0 to 2 share one count of purchases, and the types above them share the other, although 3
// to 5 hold separate tickets. Buying for type 3 therefore also moves the price for type 4.
template <class Explore>
auto& PurchasesOf(Explore& explore, uint8_t stageType) {
    return stageType <= kLastSharing ? explore.sharedPurchases : explore.placePurchases;
}

// Types 3 to 5 map to places[0] to places[2], so type 4 uses places[1]. A const Explore yields a
// const pointer, which lets both versions of FindExploreTickets use this template.
template <class Explore>
auto TicketsOf(Explore& explore, uint8_t stageType) -> decltype(&explore.shared) {
    if (stageType <= kLastSharing) return &explore.shared;
    return stageType <= kLastWithOwnTickets ? &explore.places[stageType - kLastSharing - 1] : nullptr;
}

}  // namespace

const SUserValues::Tickets* FindExploreTickets(const CGameUser& user, uint8_t stageType) {
    return TicketsOf(user.explore, stageType);
}

SUserValues::Tickets* FindExploreTickets(CGameUser& user, uint8_t stageType) {
    return TicketsOf(user.explore, stageType);
}

int SpecialTicketKind(const SNodeInfo& stage) {
    constexpr int kFirstSorts[] = {21, 25};
    if (!IsSpecialPlace(stage.type)) return -1;
    // The sorts of type 6 begin at 21 and those of type 7 at 25: type 7 with sort 26 is kind 1,
    // while type 6 with sort 24 would be kind 3 and so has no tickets.
    const int kind = stage.sort - kFirstSorts[stage.type - kStageFirstSpecial];
    return CExplorSD::IsKind(kind) ? kind : -1;
}

CGameSystemExplore* ExploreSystem_Shared() {
    return FindSystem<CGameSystemExplore>(kExploreSystemName);
}

// A list ends with its first id that is none.
bool CGameSystemExplore::Init(const qo_lib::QoIni&) {
    // The order decides which list belongs to which tab number.
    const std::string* const lists[] = {&CGsCfg::ExploreShwoId, &CGsCfg::Explore_ath, &CGsCfg::Explore_sd};
    for (int tab = 0; tab < kTabs; ++tab) {
        m_areas[tab] = SplitList<int>(*lists[tab], "|");
        const auto isNone = [](int id) { return id <= 0; };
        m_areas[tab].erase(std::find_if(m_areas[tab].begin(), m_areas[tab].end(), isNone), m_areas[tab].end());
    }
    // This list isn't cut at the first 0 as the areas are, because its numbers are found by
    // position and 0 is a usable count.
    m_freeSpecials = SplitList<int>(CGsCfg::Explore_sd_count, "|");
    return true;
}

// A negative level in the settings opens the system to players of any level.
bool CGameSystemExplore::CheckOpenSystem(const CGameUser* user) {
    return user && (CGsCfg::ExploreOpenLevel < 0 || user->GetLevel() >= CGsCfg::ExploreOpenLevel);
}

bool CGameSystemExplore::IsOpen(int tab, int areaId) const {
    if (tab < 0 || tab >= kTabs) return false;
    const std::vector<int>& areas = m_areas[tab];
    const size_t place = std::find(areas.begin(), areas.end(), areaId) - areas.begin();
    // An unlisted area gets the place areas.size() and fails the first test. The second covers
    // answers that are shorter than the list, or not set yet: until SetOpen is called, everything
    // is closed.
    return place < areas.size() && place < m_isOpen[tab].size() && m_isOpen[tab][place] == 1;
}

std::array<std::vector<uint8_t>, CGameSystemExplore::kTabs> CGameSystemExplore::AskWhatIsOpen() const {
    std::array<std::vector<uint8_t>, kTabs> isOpen;
    for (int tab = 0; tab < kTabs; ++tab) {
        for (const int area : m_areas[tab]) isOpen[tab].push_back(IsOpenToday(area));
    }
    return isOpen;
}

// A closed area is reported before a lacking level, so the level only matters for areas that are
// open.
EExploreAreaError CGameSystemExplore::CheckOpenExplore(const CGameUser* user, const SExploreData& area, int tab) const {
    if (!user) return kAreaNoUser;
    if (tab < 0 || tab >= kTabs) return kAreaUnknownTab;
    if (!IsOpen(tab, static_cast<int>(area.id))) return kAreaClosed;
    return user->GetLevel() < area.needLevel ? kAreaLacksLevel : kAreaOpen;
}

// Only the first obstacle is reported, in the order level, tickets, cool-down, stamina. A
// cool-down that ends in this very second no longer blocks.
EExplorePlaceError CGameSystemExplore::CheckEnter(const CGameUser* user, const SExplorePlaceData& place,
                                                  uint8_t stageType) {
    if (!user) return kPlaceNoUser;
    if (user->GetLevel() < place.needLevel) return kPlaceLacksLevel;
    if (const SUserValues::Tickets* tickets = FindExploreTickets(*user, stageType)) {
        if (tickets->count == 0) return kPlaceLacksTickets;
        if (tickets->coolDownEnd > GetServerTime()) return kPlaceCoolsDown;
    }
    return user->stamina.points < place.needStamina ? kPlaceLacksStamina : kPlaceOk;
}

std::optional<int> CGameSystemExplore::TicketPrice(const CGameUser& user, uint8_t stageType) {
    const SVipInfo* vip = user.GetVipInfo();
    // The number of purchases so far is the index of the next price: after two purchases the third
    // entry applies. A negative number reads as none, and past the last entry there is no price.
    const auto bought = static_cast<size_t>(std::max<int16_t>(PurchasesOf(user.explore, stageType), 0));
    if (!vip || bought >= vip->exploreBuy.size()) return std::nullopt;
    return vip->exploreBuy[bought];
}

// Types above 5 have no tickets here and get the same answer as a player who has bought all.
// Tickets that are left are looked at last, so a player who still has some but can't pay is told
// about the diamonds.
EExploreBuyError CGameSystemExplore::CheckExploreCanBuy(const CGameUser& user, uint8_t stageType) {
    const SUserValues::Tickets* tickets = FindExploreTickets(user, stageType);
    const std::optional<int> price = TicketPrice(user, stageType);
    if (!tickets || !price) return kExploreBoughtAll;
    if (user.data.diamonds < *price) return kExploreLacksDiamonds;
    return tickets->count > 0 ? kExploreHasTickets : kExploreBuyOk;
}

void CGameSystemExplore::AddBoughtTickets(CGameUser& user, uint8_t stageType) {
    SUserValues::Tickets* tickets = FindExploreTickets(user, stageType);
    if (!tickets) return;
    // The count is set, not raised. CheckExploreCanBuy refuses while a ticket is left, so a
    // purchase that passed it overwrites nothing. The diamonds are not taken here.
    tickets->count = static_cast<uint8_t>(std::clamp(CGsCfg::ExploreBuyNum, 0, UINT8_MAX));
    ++PurchasesOf(user.explore, stageType);
}

int CGameSystemExplore::MonthCardOf(const CGameUser& user) {
    const SMonthRecharge& card = user.GetRecharge().GetMonthRecharge();
    return card.endTime > GetServerTime() ? card.kind : 0;
}

void CGameSystemExplore::BeginDay(CGameUser& user) const {
    // The clamp keeps a large setting from wrapping in the 8-bit count: 300 becomes 255 and not
    // 44. Tickets left from the day before don't add up, since the count is replaced.
    const auto count = static_cast<uint8_t>(std::clamp(CGsCfg::ExploreCount, 0, UINT8_MAX));
    user.explore.shared.count = count;
    for (SUserValues::Tickets& place : user.explore.places) place.count = count;
    GetSDMaxCount(user, CExplorSD::kNewDay);
}

// Both sources have to be complete before a record is touched. When the script fails or fewer than
// six free counts are configured, every record stays as it was, also on a new day.
void CGameSystemExplore::GetSDMaxCount(CGameUser& user, CExplorSD::Update mode) const {
    constexpr size_t kKinds = CExplorSD::kKinds;
    // Six limits, three kinds for each of two records, in the same order as m_freeSpecials: kind 2
    // of record 1 is at 1 * 3 + 2 = 5.
    std::array<int, 2 * kKinds> most{};
    if (!CallScript("GetSDDayMAXBuyCount script error: %s", "GetSDDayMAXBuyCount", "i:iiiiii", MonthCardOf(user),
                    &most[0], &most[1], &most[2], &most[3], &most[4], &most[5]) ||
        m_freeSpecials.size() < most.size()) {
        return;
    }
    for (size_t record = 0; record < user.GetExploreSD().size(); ++record) {
        std::array<uint8_t, kKinds> free{};
        std::array<int32_t, kKinds> limits{};
        for (size_t kind = 0; kind < kKinds; ++kind) {
            free[kind] = static_cast<uint8_t>(std::clamp(m_freeSpecials[record * kKinds + kind], 0, UINT8_MAX));
            limits[kind] = most[record * kKinds + kind];
        }
        user.GetExploreSD()[record].upData(free, limits, mode);
    }
}

// A missing user gives kNoUser; a bad record or kind and a failing script give kNoOffer, the
// default. Otherwise the verdict is the script's own, and a negative price becomes 0.
CGameSystemExplore::SSpecialOffer CGameSystemExplore::GetSDBuyRmb(const CGameUser* user, int record, int kind) {
    SSpecialOffer offer;
    if (!user) offer.verdict = kNoUser;
    if (!user || record < 0 || record >= static_cast<int>(user->GetExploreSD().size()) || !CExplorSD::IsKind(kind)) {
        return offer;
    }
    int verdict = kNoOffer;
    int price = 0;
    const char* key = nullptr;
    if (!CallScript("GetBuySDCount script error: %s", "GetBuySDCount", "iiii:iis", MonthCardOf(*user), record, kind,
                    user->GetExploreSD()[record].tickets[kind].purchases, &verdict, &price, &key)) {
        return offer;
    }
    return {verdict, std::max(price, 0), key ? key : ""};
}

// Scripts don't have the game's clock, so the day is passed to them.
bool CGameSystemExplore::IsOpenToday(int areaId) {
    int isOpen = 0;
    if (GameScript()) GameScript()->Set("Today", static_cast<int>(GetNowDay(CROSS_DAY_HOUR)));
    // An area whose script fails counts as closed.
    return CallScript("IsOpenToday script error: %s", "IsOpenToday", "i:i", areaId, &isOpen) && isOpen == 1;
}

std::vector<int> CGameSystemExplore::GetEnemyLv(const CGameUser& user, const SNodeInfo& stage, int wave) {
    constexpr size_t kEnemies = 5;
    const char* offsets = nullptr;
    if (!IsSpecialPlace(stage.type) ||
        !CallScript("GetSDEnemyLv script error: %s", "GetSDEnemyLv", "ii:s", stage.id, wave, &offsets) || !offsets) {
        return {};
    }
    std::vector<int> levels;
    for (const int offset : SplitList<int>(offsets, ",")) {
        // For a player of level 30 the offsets -5, 0 and 300 give the levels 25, 30 and 255. A sum
        // below 0 falls back to the player's own level: level 3 with offset -5 gives 3. The 64-bit
        // sum can't overflow.
        const int64_t level = int64_t{user.GetLevel()} + offset;
        levels.push_back(level < 0 ? user.GetLevel() : static_cast<int>(std::min<int64_t>(level, kMaxLevel)));
    }
    // Without the minimum, resize would fill a short list with enemies of level 0.
    levels.resize(std::min(levels.size(), kEnemies));
    return levels;
}

std::vector<SReward> CGameSystemExplore::GetSDItem(const CGameUser& user, int32_t stageId) {
    qo_lib::QoLuaScript* script = ActivitySystem_Shared() ? ActivitySystem_Shared()->GetActivityScript() : nullptr;
    const char* text = nullptr;
    if (!script) return {};
    // This function is in the activity system's script and is called on it directly, so the error
    // is logged here.
    if (const char* error = script->Call("GetSDItem", "ii:s", MonthCardOf(user), stageId, &text)) {
        qo_lib::qoLog().Error("GetSDItem script error: %s", error);
        return {};
    }
    std::vector<SReward> items;
    for (const std::string& entry : SplitList<std::string>(text ? text : "")) {
        const std::vector<int> pile = SplitList<int>(entry, ",");
        // An entry is an item id and a count, as in "5001,3". Anything with another number of
        // parts, or with a part below 1, is left out and the rest still counts.
        if (pile.size() == 2 && pile[0] > 0 && pile[1] > 0) items.push_back({pile[0], pile[1]});
    }
    return items;
}

std::optional<SExploreData> CGameSystemExplore::GetExploreData(int areaId) {
    qo_lib::QoLuaTable table;
    if (!CallScript("Explore::ReturnAdventure script error: %s", "ReturnAdventure", "i:t", areaId, &table)) {
        return std::nullopt;
    }
    SExploreData area;
    area.id = static_cast<uint32_t>(table["id"].ToInt());
    area.needLevel = static_cast<uint8_t>(table["openneedlv"].ToInt());
    for (int i = 0; i < SExploreData::kPlaces; ++i) {
        // The script's keys count from 1: places[0] comes from battleid1 and places[3] from
        // battleid4.
        area.places[i] = table["battleid" + std::to_string(i + 1)].ToInt();
        area.items[i] = table["showget" + std::to_string(i + 1)].ToInt();
    }
    area.picture = table["backpath"].ToText();
    area.namePicture = table["namepath"].ToText();
    area.tip = TextOf(table["tip"]);
    area.desc = TextOf(table["desc"]);
    area.placeType = static_cast<uint8_t>(table["Etype"].ToInt());
    // An id of 0 means that there is no such area, whatever else the table holds.
    if (area.id == 0) return std::nullopt;
    return area;
}

std::optional<SExplorePlaceData> CGameSystemExplore::GetExplorePlaceData(int placeId) {
    qo_lib::QoLuaTable table;
    // Unused places of an area are 0, so they end here without a script call.
    if (placeId <= 0 ||
        !CallScript("Explore::ReturnAdventure script error: %s", "GetExplorePlaceData", "i:t", placeId, &table)) {
        return std::nullopt;
    }
    SExplorePlaceData place;
    place.id = static_cast<uint32_t>(table["id"].ToInt());
    place.needLevel = static_cast<uint8_t>(table["needlv"].ToInt());
    place.needStamina = static_cast<uint8_t>(table["needbp"].ToInt());
    // A negative time has to become 0 before the cast, or -1 would turn into a cool-down of more
    // than four billion seconds.
    place.coolDown = static_cast<uint32_t>(std::max(table["cdtime"].ToInt(), 0));
    place.stageId = table["battleid"].ToInt();
    place.picture = table["openbackpath"].ToText();
    place.rankPicture = table["diffimage"].ToText();
    place.sortPos = table["sortPos"].ToInt();
    if (place.id == 0) return std::nullopt;
    return place;
}

// Costs a script call for each area and each used place until the stage is found. When several
// places have the same stage, the first one in the order of tabs and lists wins. Areas that are
// closed today are searched too.
std::optional<CGameSystemExplore::SSpot> CGameSystemExplore::FindSpot(int32_t stageId) const {
    for (int tab = 0; tab < kTabs; ++tab) {
        for (const int areaId : m_areas[tab]) {
            const std::optional<SExploreData> area = GetExploreData(areaId);
            if (!area) continue;
            for (const int placeId : area->places) {
                const std::optional<SExplorePlaceData> place = GetExplorePlaceData(placeId);
                if (place && place->stageId == stageId) return SSpot{tab, *area, *place};
            }
        }
    }
    return std::nullopt;
}
