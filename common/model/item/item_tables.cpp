/*
 * Turns CSV lines into rows for items, equipment and recipes, and answers two questions from
 * loaded rows: which bag page an item belongs on and what a bonus is worth. Each LoadLine clears
 * the row, copies cells into it by column name, and then accepts or rejects it by its contents. An
 * item row must pass FindFault, so code that uses accepted rows can rely on matching list lengths
 * and sensible stack sizes.
 */
#include "common/model/item/item_tables.h"

#include "common/expr/game_expression.h"
#include "common/systems/shop/currencies.h"

using qo_lib::QoCsvLine;
using qo_lib::QoCsvValue;

namespace {

constexpr uint32_t kLastItemId = 65534;

// Both ends belong to the range and the ranges don't overlap, so their order doesn't matter. Type
// 10 is on the equipment page and 11 on the consumables page, while 0 and 801 match nothing and
// fall to kBagGeneral.
constexpr struct {
    int firstType;
    int lastType;
    EITEM_BAG_TYPE page;
} kPages[] = {
    {1, 10, kBagEquipment},    {11, 200, kBagConsumables},     {201, 300, kBagSoulStones},
    {301, 400, kBagMaterials}, {401, 600, kBagEquipmentChips}, {601, 800, kBagScrollChips},
};

// The cell is a list of pairs such as 3|20, which stores 20 under 3. A pair with fewer than two
// numbers is skipped, further numbers are ignored, and a repeated key takes the later value.
void ReadReleaseValues(const QoCsvValue& cell, CItemBaseClass& row) {
    for (const std::string& pair : SplitList<std::string>(cell.Str())) {
        const std::vector<int> numbers = SplitList<int>(pair, "|");
        if (numbers.size() >= 2) row.releaseValues[numbers[0]] = numbers[1];
    }
}

// Ties each column name to the member that takes its cell. ReleaseValue names a function instead,
// because its cell holds pairs. Prices aren't listed here, since their columns come from
// kCurrencies.
const Column<CItemBaseClass> kItemColumns[] = {
    {"ID", &CItemBaseClass::id},
    {"m_CampType", &CItemBaseClass::campType},
    {"m_Name", &CItemBaseClass::name},
    {"m_Icon", &CItemBaseClass::icon},
    {"defaultIcon", &CItemBaseClass::defaultIcon},
    {"m_Intro", &CItemBaseClass::intro},
    {"m_Desc", &CItemBaseClass::desc},
    {"m_activityType", &CItemBaseClass::activityType},
    {"m_Type", &CItemBaseClass::type},
    {"m_UseType", &CItemBaseClass::useType},
    {"m_DefaultColor", &CItemBaseClass::defaultColor},
    {"m_vecCostType", &CItemBaseClass::costTypes},
    {"m_SellValue", &CItemBaseClass::sellValue},
    {"m_ItemLevel", &CItemBaseClass::itemLevel},
    {"m_ItemMaxLevel", &CItemBaseClass::itemMaxLevel},
    {"m_bCanSmithing", &CItemBaseClass::canSmithing},
    {"m_bCountable", &CItemBaseClass::countable},
    {"m_bConsume", &CItemBaseClass::consume},
    {"m_bNeedLog", &CItemBaseClass::needLog},
    {"m_bCanFeed", &CItemBaseClass::canFeed},
    {"m_InitCount", &CItemBaseClass::initCount},
    {"m_MaxCount", &CItemBaseClass::maxCount},
    {"m_MinLv", &CItemBaseClass::minLevel},
    {"m_ReleaseCondition", &CItemBaseClass::releaseConditions},
    {"m_ReleaseEnd", &CItemBaseClass::releaseEnd},
    {"ReleaseValue", ReadReleaseValues},
    {"m_FeedExp", &CItemBaseClass::feedExp},
    {"m_ReleaseMaxItem", &CItemBaseClass::releaseMaxItem},
    {"m_EquipConditionDesc", &CItemBaseClass::conditionTexts},
    {"BattleId", &CItemBaseClass::battleIds},
    {"otherSource", &CItemBaseClass::otherSources},
    {"otherSourceIcon", &CItemBaseClass::otherSourceIcons},
    {"otherSourceDesc", &CItemBaseClass::otherSourceTexts},
    {"equipHeroId", &CItemBaseClass::equipHeroIds},
    {"heroColorLv", &CItemBaseClass::heroColorLevels},
    {"synthesisEquip", &CItemBaseClass::synthesisEquips},
};

const Column<CItemEquipClass> kEquipColumns[] = {
    {"ID", &CItemEquipClass::id},
    {"m_ProDes", &CItemEquipClass::propertyTexts},
    {"m_NeedExp", &CItemEquipClass::needExp},
    {"m_NeedGold", &CItemEquipClass::needGold},
    {"m_NeedDiamond", &CItemEquipClass::needDiamond},
};

// A bonus has two columns: its name after "m_V" for the value, and after "m_E" for the formula.
constexpr struct {
    EAttr attr;
    const char* name;
} kBonusColumns[] = {
    {kAttrStr, "Power"},
    {kAttrLif, "Life"},
    {kAttrDex, "Agile"},
    {kAttrWit, "Magic"},
    {kAttrLucky, "Lucky"},
    {kAttrOrvik, "Cup"},
    {kAttrMaxHp, "MaxHp"},
    {kAttrPhyA, "PhyDps"},
    {kAttrMagicA, "MagicDps"},
    {kAttrOrvikA, "Orvikatk"},
    {kAttrPhyD, "PhyDef"},
    {kAttrMagicD, "MagicDef"},
    {kAttrOrvikD, "orvikdef"},
    {kAttrPhyChit, "Chit"},
    {kAttrMagicChit, "MagicChit"},
    {kAttrHit, "Hit"},
    {kAttrDodge, "Dodge"},
    {kAttrMoveSpeed, "MoveSpeed"},
    {kAttrSuckBloodRate, "Vampire"},
    {kAttrChitRate, "ChitDamage"},
    {kAttrHpRecovery, "HPRegain"},
    {kAttrMpRecovery, "MPRegain"},
    {kAttrTreatRate, "Curing"},
    {kAttrIgnorePhy, "IgnorePhyDef"},
    {kAttrIgnoreMagic, "IgnoreMagicDef"},
    {kAttrPhyRate, "PhyRate"},
    {kAttrMagicRate, "MagicRate"},
};
// A new attribute without a line above stops the build. Only the sizes are compared, so an
// attribute listed twice in place of another would pass.
static_assert(std::size(kBonusColumns) == kAttrCount);

const Column<SItemSynthesis> kSynthesisColumns[] = {
    {"ID", &SItemSynthesis::id},
    {"type", &SItemSynthesis::type},
    {"needGold", &SItemSynthesis::needGold},
    {"itemIDs", &SItemSynthesis::itemIds},
    {"itemCount", &SItemSynthesis::itemCounts},
};

// What is wrong with the row, or null.
const char* FindFault(const CItemBaseClass& item) {
    const size_t sources = item.otherSources.size();
    if (item.id > kLastItemId) return "its id is too high";
    // An empty list is accepted too.
    if (!item.costTypes.empty() && item.costTypes.size() != CItemBaseClass::kShopCount) {
        return "m_vecCostType needs one number for each shop";
    }
    // An item at level 5 with a maximum of 5 is rejected if it can be smithed.
    if (item.canSmithing && item.itemLevel >= item.itemMaxLevel) return "it has no level to be smithed to";
    // A stack must start with at least one piece and fit within its own limit: 1 of 99 passes, 10
    // of 5 doesn't. The bag relies on maxCount for its room checks.
    if (item.countable && (item.initCount == 0 || item.maxCount < item.initCount)) return "m_InitCount is no stack";
    // The three lists are read side by side, with one entry in each for every source, so a shorter
    // one would leave a source without its icon or text.
    if (item.otherSourceIcons.size() != sources || item.otherSourceTexts.size() != sources) {
        return "the otherSource lists differ in length";
    }
    if (item.heroColorLevels.size() != item.equipHeroIds.size()) return "equipHeroId and heroColorLv differ in length";
    return nullptr;
}

}  // namespace

EITEM_BAG_TYPE CItemBaseClass::GetBagType() const {
    for (const auto& range : kPages) {
        if (type >= range.firstType && type <= range.lastType) return range.page;
    }
    return kBagGeneral;
}

// A value of 10 with a formula that gives 5 totals 15. The formula depends on the context, so the
// total may differ later, which is why EquipData remembers what it added.
int SPV::GetTotal(const SExprContent& context) const {
    return formula ? WrapAdd(value, GameExpr()->GetExprInteger(formula, context)) : value;
}

// Every row starts empty, because lists are appended to.
ERowResult CGameResTableItem::LoadLine(const QoCsvLine& line, CItemBaseClass& row, bool) {
    row = {};
    ReadColumns(line, kItemColumns, row);
    for (const SCurrency& currency : kCurrencies) ReadCell(line[currency.priceColumn], row.prices[currency.type]);
    // Needs the whole row, so it runs after all the cells are read. It reports the first fault it
    // meets.
    const char* fault = FindFault(row);
    return fault ? RejectRow("item %u: %s", row.id, fault) : kRowAccepted;
}

bool CGameResTableItem::IsOptional(const std::string& column) const {
    return column == "m_CampType" || column == "defaultIcon" || column == "m_activityType";
}

ERowResult CGameResTableEquip::LoadLine(const QoCsvLine& line, CItemEquipClass& row, bool) {
    row = {};
    ReadColumns(line, kEquipColumns, row);
    // The entry for Power reads m_VPower and m_EPower into the bonus at kAttrStr. EquipData later
    // uses the same attribute numbers as indexes.
    for (const auto& [attr, name] : kBonusColumns) {
        ReadCell(line[std::string("m_V") + name], row.bonuses[attr].value);
        ReadCell(line[std::string("m_E") + name], row.bonuses[attr].formula);
    }
    return row.id <= kLastItemId ? kRowAccepted : RejectRow("equipment %u: its id is too high", row.id);
}

// A bonus that no equipment gives needs no columns.
bool CGameResTableEquip::IsOptional(const std::string& column) const {
    // The bonus columns are recognised by their first three characters, so a new line in
    // kBonusColumns needs no change here. m_NeedExp starts with m_N and stays required.
    return column == "m_ProDes" || column.compare(0, 3, "m_V") == 0 || column.compare(0, 3, "m_E") == 0;
}

ERowResult CGameResTableSynthesis::LoadLine(const QoCsvLine& line, SItemSynthesis& row, bool) {
    row = {};
    ReadColumns(line, kSynthesisColumns, row);
    // The count at a position belongs to the material at the same position.
    if (row.itemIds.empty() || row.itemIds.size() != row.itemCounts.size()) {
        return RejectRow("recipe %u needs materials, and a count for each", row.id);
    }
    // The list can't be empty at this point, so any size other than 1 means several kinds.
    const bool mixesChips = row.type == SItemSynthesis::kFromChips && row.itemIds.size() != 1;
    return mixesChips ? RejectRow("recipe %u takes more than one kind of chip", row.id) : kRowAccepted;
}
