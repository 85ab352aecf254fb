#include "common/systems/misc/profile_rules.h"

#include "common/data/head_table.h"
#include "common/expr/game_expression.h"
#include "common/model/user/user.h"
#include "common/script/call_script.h"
#include "common/systems/hero/hero_container.h"
#include "qo_lib/util.h"

EChangeNameError CheckNameForm(const std::string& name) {
    constexpr size_t kFewestBytes = 3;
    constexpr size_t kMostBytes = 21;
    constexpr int kFewestCharacters = 2;
    if (name.size() < kFewestBytes || name.size() > kMostBytes) return kNameWrongLength;

    int characters = 0;
    const bool sound = qo_lib::GetUTF8Size(name.data(), static_cast<int>(name.size()), characters);
    return sound && characters >= kFewestCharacters ? kNameAllowed : kNameTooFewCharacters;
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

bool CheckChangeHead(CGameUser* user, uint32_t headId, EHeadKind kind, int* unmet) {
    if (!user) return false;
    if (kind == kHeroHead) return user->GetHeroes().FindHeroByIndex(headId) != nullptr;
    const SShowHead* head = ResFindShowHead(headId);
    return head && GameExpr()->GetExprListBool(head->conditions, SExprContent(user), unmet);
}
