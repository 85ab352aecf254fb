#include "common/systems/misc/profile_rules.h"

#include <algorithm>
#include <string_view>

#include "common/data/head_table.h"
#include "common/data/vip_table.h"
#include "common/expr/game_expression.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/script/call_script.h"
#include "common/systems/hero/hero_container.h"
#include "qo_lib/util.h"

namespace {

// The characters that leave no ink of their own. UTF-8 sorts as the characters' numbers do.
constexpr struct {
    std::string_view first;
    std::string_view last;
} kInvisible[] = {
    {"", " "},                     // control codes and the blank
    {"\x7F", "\u00A0"},            // more control codes and the no-break space
    {"\u00AD", "\u00AD"},          // the soft hyphen
    {"\u0300", "\u036F"},          // accents for the letter before
    {"\u061C", "\u061C"},          // a mark of direction
    {"\u115F", "\u1160"},          // Korean fillers
    {"\u1680", "\u1680"},          // the Ogham space
    {"\u17B4", "\u17B5"},          // Khmer vowels that are not written
    {"\u180B", "\u180F"},          // Mongolian separators
    {"\u2000", "\u200F"},          // spaces of every width down to none, and joiners
    {"\u2028", "\u202F"},          // separators and changes of direction
    {"\u205F", "\u206F"},          // more of these
    {"\u2800", "\u2800"},          // Braille without a dot
    {"\u3000", "\u3000"},          // the ideographic space
    {"\u3164", "\u3164"},          // a Korean filler
    {"\uFE00", "\uFE0F"},          // choosers of a variant
    {"\uFEFF", "\uFEFF"},          // the mark of byte order
    {"\uFFA0", "\uFFA0"},          // a Korean filler
    {"\uFFF0", "\uFFFC"},          // marks of annotations
    {"\U000E0000", "\U000E0FFF"},  // tags, and more choosers of a variant
};

}  // namespace

std::string VisiblePart(std::string_view name) {
    std::string visible;
    for (size_t size = 0; !name.empty(); name.remove_prefix(size)) {
        for (size = 1; size < name.size() && (name[size] & 0xC0) == 0x80;) ++size;
        const std::string_view character = name.substr(0, size);
        const auto holdsIt = [character](const auto& range) {
            return character >= range.first && character <= range.last;
        };
        if (std::none_of(std::begin(kInvisible), std::end(kInvisible), holdsIt)) visible += character;
    }
    return visible;
}

EChangeNameError CheckNameForm(const std::string& name) {
    constexpr size_t kFewestBytes = 3;
    constexpr size_t kMostBytes = 21;
    constexpr int kFewestCharacters = 2;
    if (name.size() < kFewestBytes || name.size() > kMostBytes) return kNameWrongLength;

    int characters = 0;
    const bool sound = qo_lib::GetUTF8Size(name.data(), static_cast<int>(name.size()), characters);
    return sound && characters >= kFewestCharacters && !VisiblePart(name).empty() ? kNameAllowed
                                                                                  : kNameTooFewCharacters;
}

EChangeNameError CheckRename(const CGameUser* user, const std::string& name) {
    if (!user) return kNameNoUser;
    return user->data.diamonds < RenamePrice(*user) ? kNameLacksDiamonds : CheckNameForm(name);
}

int RenamePrice(const CGameUser& user) {
    constexpr int kPriceWithoutScript = 100;
    if (!user.profile.renamed) return 0;
    int price = 0;
    const bool known = CallScript("GetChangeNamePrice script error: %s", "GetChangeNamePrice", "i:i",
                                  static_cast<int>(user.profile.renames), &price);
    return known ? price : kPriceWithoutScript;
}

void SetUserName(CGameUser& user, const std::string& name) {
    user.name = name;
    for (CGameNpc* hero : user.GetHeroes().Heroes()) hero->name = name;
    if (CGameNpc* helper = user.GetHeroes().GetHero(CHeroContainer::kHelpHeroIndex)) helper->name = name;
}

bool CheckChangeHead(CGameUser* user, uint32_t headId, EHeadKind kind, int* unmet) {
    if (!user) return false;
    if (kind == kHeroHead) return user->GetHeroes().FindHeroByIndex(headId) != nullptr;
    const SShowHead* head = ResFindShowHead(headId);
    return head && GameExpr()->GetExprListBool(head->conditions, SExprContent(user), unmet);
}

std::optional<int> SkillPointPrice(const CGameUser& user) {
    const SVipInfo* vip = user.GetVipInfo();
    const size_t bought = user.skillPoints.purchases;
    if (!vip || bought >= vip->skillPointBuy.size()) return std::nullopt;
    return vip->skillPointBuy[bought];
}
