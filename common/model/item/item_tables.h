#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "common/data/res_table.h"
#include "common/model/creature/attributes.h"
#include "common/systems/shop/cost_type.h"

struct SExprContent;

// The pages of the bag. An item is on one of the first seven. When counting, kBagGeneral stands for the four pages
// before it, and kBagAllChips for the two before it.
enum EITEM_BAG_TYPE : int {
    kBagConsumables,
    kBagEquipment,
    kBagMaterials,
    kBagSoulStones,
    kBagGeneral,
    kBagScrollChips,
    kBagEquipmentChips,
    kBagAllChips,
    kBagTypeCount
};

// A row of "itemtalbe.csv": what all items with the same id have in common.
struct CItemBaseClass {
    enum EUseType : int { kUseEquip = 1, kUseFromBag = 2 };
    static constexpr int kTypeItemBox = 197;  // a script chooses its content
    static constexpr size_t kShopCount = 7;

    EITEM_BAG_TYPE GetBagType() const;

    uint32_t id = 0;
    uint8_t campType = 0;
    std::string name;
    std::string icon;
    std::string defaultIcon;
    std::string intro;
    std::string desc;
    uint8_t activityType = 0;
    int type = 0;
    int useType = 0;
    int defaultColor = 0;

    std::vector<int> costTypes;                     // an ECostType for each shop, or none at all
    std::array<uint32_t, kCostTypeCount> prices{};  // of one piece, by ECostType
    uint32_t sellValue = 0;

    uint8_t itemLevel = 0;  // the first and the last smithing level
    uint8_t itemMaxLevel = 0;
    bool canSmithing = false;
    bool canFeed = false;
    int feedExp = 0;  // what it gives as smithing material

    bool countable = false;
    uint8_t initCount = 0;
    uint16_t maxCount = 0;
    bool consume = false;
    bool needLog = false;

    uint8_t minLevel = 0;
    std::vector<qo_lib::QoExpr*> releaseConditions;
    std::vector<std::string> conditionTexts;  // one for each condition
    std::vector<qo_lib::QoExpr*> releaseEnd;  // the effect of using it
    std::map<int, int> releaseValues;
    qo_lib::QoExpr* releaseMaxItem = nullptr;  // the most pieces used at once

    std::vector<int> battleIds;  // that drop it
    std::vector<int> otherSources;
    std::vector<std::string> otherSourceIcons;
    std::vector<std::string> otherSourceTexts;
    std::vector<int> equipHeroIds;  // the heroes that wear it, and at which colour level
    std::vector<int> heroColorLevels;
    std::vector<int> synthesisEquips;  // the items that can be made from it
};

// What a piece of equipment adds to one attribute: a value, and a formula for the additional value from smithing.
struct SPV {
    int GetTotal(const SExprContent& context) const;

    int16_t value = 0;
    qo_lib::QoExpr* formula = nullptr;
};

// A row of "equiptable.csv", with the id of its item.
struct CItemEquipClass {
    uint32_t id = 0;
    std::vector<std::string> propertyTexts;
    qo_lib::QoExpr* needExp = nullptr;  // for the next smithing level
    int needGold = 0;                   // for each point of smithing experience
    int needDiamond = 0;                // a factor in the price of smithing to the last level at once
    std::array<SPV, kAttrCount> bonuses;
};

// A row of "synthesis.csv": how to make one piece of the item with this id.
struct SItemSynthesis {
    static constexpr uint8_t kFromChips = 1;  // then there is exactly one material

    uint32_t id = 0;
    uint8_t type = 0;
    int needGold = 0;
    std::vector<int> itemIds;
    std::vector<int> itemCounts;  // as many as ids
};

class CGameResTableItem : public CGameResTable<CItemBaseClass> {
    ERowResult LoadLine(const qo_lib::QoCsvLine& line, CItemBaseClass& row, bool reload) override;
    bool IsOptional(const std::string& column) const override;
};

class CGameResTableEquip : public CGameResTable<CItemEquipClass> {
    ERowResult LoadLine(const qo_lib::QoCsvLine& line, CItemEquipClass& row, bool reload) override;
    bool IsOptional(const std::string& column) const override;
};

class CGameResTableSynthesis : public CGameResTable<SItemSynthesis> {
    ERowResult LoadLine(const qo_lib::QoCsvLine& line, SItemSynthesis& row, bool reload) override;
};
