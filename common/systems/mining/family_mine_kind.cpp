/*
 * Reads the three kinds of family mines from settings in which one string holds the values of all
 * kinds, separated by "|". ReadList splits and checks each string, and ReadFamilyMineKinds spreads
 * the values over the kinds. One bad list discards the whole result, so a caller never gets kinds
 * that are half filled.
 */
#include "common/systems/mining/family_mine_kind.h"

#include <string>

#include "common/data/columns.h"
#include "common/data/resources.h"
#include "qo_lib/ini.h"
#include "qo_lib/log.h"

namespace {

constexpr size_t kKinds = std::tuple_size_v<FamilyMineKinds>;

// Pairs each key with the int field it fills, so another int setting needs only a line here.
// upPower is a float and the weekly items are lists, so they are read separately.
constexpr struct {
    const char* key;
    int SFamilyMineKind::*value;
} kNumbers[] = {
    {"familyColor", &SFamilyMineKind::color},
    {"familyStar", &SFamilyMineKind::star},
    {"familyLevel", &SFamilyMineKind::level},
    {"familyHp", &SFamilyMineKind::hp},
    {"familyExp", &SFamilyMineKind::exp},
    {"familyMoney", &SFamilyMineKind::dailyMoney},
    {"familyDiamond", &SFamilyMineKind::dailyDiamonds},
    {"familyWeekSuiPian", &SFamilyMineKind::weeklyFragments},
    {"familyWeekMoney", &SFamilyMineKind::weeklyMoney},
    {"familyWeekDiamond", &SFamilyMineKind::weeklyDiamonds},
};

template <class Item>
bool ReadList(const char* key, std::vector<Item>& list) {
    list = SplitList<Item>(GetSpecialSetting("mining", key).value, "|");
    if (list.size() == kKinds) return true;
    qo_lib::qoLog().Error("CGsMiningMgr::Init  %s size() != %d error", key, static_cast<int>(kKinds));
    return false;
}

}  // namespace

std::optional<FamilyMineKinds> ReadFamilyMineKinds() {
    FamilyMineKinds kinds;
    for (const auto& number : kNumbers) {
        std::vector<int> list;
        if (!ReadList(number.key, list)) return std::nullopt;
        // "10|20|30" gives 10 to kind 0, 20 to kind 1 and 30 to kind 2.
        for (size_t i = 0; i < kKinds; ++i) kinds[i].*number.value = list[i];
    }
    std::vector<float> powers;
    std::vector<std::string> items, counts;
    if (!ReadList("familyUpPower", powers) || !ReadList("familyWeekItemID", items)) return std::nullopt;
    if (!ReadList("familyWeekItemNum", counts)) return std::nullopt;
    for (size_t i = 0; i < kKinds; ++i) {
        kinds[i].upPower = powers[i];
        // These settings are nested: "7,8|9|10" gives kind 0 the items 7 and 8. The counts need
        // the same shape, such as "1,5|2|2", because item and count belong together by index.
        kinds[i].weeklyItems = SplitList<int>(items[i], ",");
        kinds[i].weeklyItemCounts = SplitList<int>(counts[i], ",");
        if (kinds[i].weeklyItems.size() == kinds[i].weeklyItemCounts.size()) continue;
        qo_lib::qoLog().Error("CGsMiningMgr::Init  weekItemID.size() != weekItemNum.size() where type= %d error",
                              static_cast<int>(i));
        return std::nullopt;
    }
    return kinds;
}
