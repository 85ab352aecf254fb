/*
 * Turns a talent's type, bonus, level and errors into what the player reads, for both the talent
 * page and the refining window. The type picks a row of language keys, and types outside the table
 * give an empty text. Errors are matched against a second table, after the item and the counts
 * that their texts may mention have been gathered.
 */
#include "client/ui/hero/detail/talent_texts.h"

#include "client/ui/framework/prompts.h"
#include "common/battle/skill/skill_container.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/user/user.h"
#include "common/systems/item/item_system.h"
#include "common/world/game_host.h"

namespace {

// By the talent's type, from 1.
constexpr struct {
    // Key of the type's bare name.
    const char* nameKey;
    // Key of a format into which the bonus value is put.
    const char* bonusKey;
} kTypes[] = {
    {"TALENT_PHYATT", "TALENT_SKILL_PHYATT"}, {"TALENT_SPELL", "TALENT_SKILL_SPELL"},
    {"TALENT_PHYARM", "TALENT_SKILL_PHYARM"}, {"TALENT_MAGICRES", "TALENT_SKILL_MAGICRES"},
    {"TALENT_HPMAX", "TALENT_SKILL_HPMAX"},   {"TALENT_HIT", "TALENT_SKILL_HIT"},
    {"TALENT_DODGE", "TALENT_SKILL_DODGE"},
};

// Only the lack of diamonds carries a flag besides its key.
constexpr SError kErrors[] = {
    {kTalentInvalid, "TALENT_ERROR_NULL"},       {2, "TALENT_ERROR_ID"},
    {kTalentHasNoItem, "TALENT_ERROR_ITEM"},     {kTalentLacksItems, "TALENT_ERROR_ITEM_COUNT"},
    {kTalentLacksColor, "TALENT_ERROR_STAR"},    {6, "TALENT_ERROR_SKILL"},
    {kTalentLacksLevel, "TALENT_ERROR_NEED_LV"}, {kTalentLacksDiamonds, "UI_NOR_RMB", SError::kOfferDiamonds},
};

// Guards the index type - 1. With seven rows, 7 reads the last one, while 0 (no talent) and 8 are
// refused.
bool IsType(int type) {
    return type >= 1 && type <= static_cast<int>(std::size(kTypes));
}

}  // namespace

std::string GetTalentTypeName(int type) {
    return IsType(type) ? LanStringFind(kTypes[type - 1].nameKey) : "";
}

std::string GetTalentBonusText(int type, int value) {
    return IsType(type) ? FormatText(LanStringFind(kTypes[type - 1].bonusKey), value) : "";
}

int GetTalentLevel(const CGameNpc& hero) {
    const CSkillInstance* skill = hero.Skills().GetTalentSkill();
    // Without the skill the level counts as 1, so the lookups of price and highest bonus have a
    // level to ask for.
    return skill ? skill->level : 1;
}

void ShowTalentError(ETalentError error, const CGameNpc& hero) {
    // The item, its price and the number held are gathered for every error, whichever of them the
    // text needs. A missing item or user becomes an empty name or a count of 0.
    uint32_t itemId = 0;
    int needed = 0;
    CSkillContainer::GetTalentItem(hero.GetNpcId(), static_cast<uint8_t>(GetTalentLevel(hero)), itemId, needed);
    const CItemBaseClass* item = ItemSystem_Shared() ? ItemSystem_Shared()->GetItemBaseClass(itemId) : nullptr;
    const int held = GetUser() ? GetUser()->GetBags().GetItemCount(itemId) : 0;
    ShowErrorOf(kErrors, error, item ? item->name : "", held, needed);
}
