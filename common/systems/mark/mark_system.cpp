/*
 * Applies the rules for engraving, levelling and washing marks. Prices, needed levels and growth
 * come from script functions, and the checks compare them with what the player has. The changes
 * look up the record with FindMark, alter it in place and refresh the heroes' bonuses, which
 * brings in MarkBonus through g_markBonus. They neither run the checks nor take payment, so both
 * are up to the caller.
 */
#include "common/systems/mark/mark_system.h"

#include <algorithm>

#include "common/data/resources.h"
#include "common/model/arithmetic.h"
#include "common/model/item/bags.h"
#include "common/model/user/user.h"
#include "common/protocol/mark.h"
#include "common/script/call_script.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/roster_bonus.h"
#include "common/systems/mark/mark_bonus.h"
#include "common/world/world.h"
#include "qo_lib/ini.h"

QO_DEFINE_CLASS(CGsMarkMgr, CGameSystemImp, 0)

namespace {

// The second argument is ignored, so each hero of a player gets the same bonus from the marks.
const CRosterBonus g_markBonus(kMarkBonusName,
                               [](const CGameUser& user, const CGameNpc&) { return MarkBonus(user.GetMarks()); });

// Three numbers of a script, one for each entry.
template <class Field, class... Arguments>
void FillEntries(MarkUserInfo& mark, Field MarkUserInfo::Entry::*field, const char* errorText, const char* function,
                 const char* signature, Arguments... arguments) {
    // The script writes to this buffer and not to the mark, so a failed call leaves the entries
    // untouched. The buffer is also needed because attributeCode is a uint8_t, while the script's
    // results are ints. In a signature such as "ii:iii", two ints go in and three come out.
    int values[3] = {};
    if (!CallScript(errorText, function, signature, arguments..., &values[0], &values[1], &values[2])) return;
    for (size_t i = 0; i < mark.entries.size(); ++i) mark.entries[i].*field = static_cast<Field>(values[i]);
}

}  // namespace

CGsMarkMgr* MarkSystem_Shared() {
    return FindSystem<CGsMarkMgr>(kMarkSystemName);
}

bool CGsMarkMgr::Init(const qo_lib::QoIni&) {
    return true;
}

int CGsMarkMgr::Setting(const char* key) {
    return GetSpecialSetting("mark", key);
}

MarkUserInfo* CGsMarkMgr::FindMark(const CGameUser& user, int place) {
    // Places count from 1 and the array from 0, so place 2 is index 1. The pointer is to the
    // player's own record, and changes through it take effect at once.
    return place == kLeftMark || place == kRightMark ? &user.GetMarks()[place - kLeftMark] : nullptr;
}

EMarkError CGsMarkMgr::CheckEnter(const CGameUser& user) {
    return user.GetLevel() < Setting("enter_level") ? kMarkNotOpen : kMarkOk;
}

// Only the first obstacle is reported, in the order level, gold, items.
EMarkError CGsMarkMgr::CheckUpLevel(const CGameUser& user, const MarkUserInfo& mark) {
    if (user.GetLevel() < GetMarkUpNeedLevel(mark.level)) return kMarkLacksUserLevel;
    const SMarkPrice price = GetMarkUpCost(mark.level);
    if (user.data.money < price.gold) return kMarkLacksGold;
    return HasItems(user, price.items) ? kMarkOk : kMarkLacksItems;
}

EMarkError CGsMarkMgr::CheckWash(const CGameUser& user, const MarkUserInfo& mark, uint8_t mode) {
    const SMarkPrice price = GetMarkWashCost(mark.level);
    // The script prices both currencies, but just the one that the mode selects is compared. Items
    // are needed in either mode.
    if (mode == kWashForGold && user.data.money < price.gold) return kMarkLacksGold;
    if (mode != kWashForGold && user.data.diamonds < price.diamonds) return kMarkLacksDiamonds;
    return HasItems(user, price.items) ? kMarkOk : kMarkLacksItems;
}

bool CGsMarkMgr::HasItems(const CGameUser& user, int count) {
    return user.GetBags().GetItemCount(Setting("item_id")) >= count;
}

void CGsMarkMgr::Engrave(CGameUser& user, int place, uint8_t type) {
    MarkUserInfo* mark = FindMark(user, place);
    if (!mark) return;
    // Reset comes first because the script calls below read the new type and level 1 from the
    // mark. Type 0 skips them and leaves the entries empty.
    mark->Reset(type);
    if (mark->IsOpen()) {
        GetMarkAttrType(*mark);
        GetMarkAttrPotential(*mark);
        GetMarkAttrAttr(*mark);
    }
    // Also runs for type 0, so that the heroes lose what the former mark gave them.
    user.GetHeroes().RefreshBonuses();
}

void CGsMarkMgr::Clear(CGameUser& user, int place) {
    Engrave(user, place, 0);
}

void CGsMarkMgr::RaiseLevel(CGameUser& user, int place) {
    MarkUserInfo* mark = FindMark(user, place);
    // The level is an int16_t, so at 32767 it stays where it is instead of overflowing.
    if (!mark || !mark->IsOpen() || mark->level == INT16_MAX) return;
    ++mark->level;
    // Only the level values are fetched again. The potentials and the washed values stay as they
    // were.
    GetMarkAttrAttr(*mark);
    user.GetHeroes().RefreshBonuses();
}

void CGsMarkMgr::SettleWash(CGameUser& user, int place, bool keep) {
    MarkUserInfo* mark = FindMark(user, place);
    if (!mark || !mark->washPending) return;
    // Cleared before the choice is looked at, so that a wash is settled once, kept or not. A
    // second call returns above and cannot add the same results again.
    mark->washPending = 0;
    if (!keep) return;
    for (MarkUserInfo::Entry& entry : mark->entries) {
        // An offer can be negative, but the sum does not fall below 0: 5 washed with an offer of
        // -8 gives 0. Adding in 64 bits keeps the sum exact until Saturate brings it back to an
        // int.
        entry.washedValue = std::max(0, Saturate(int64_t{entry.washedValue} + entry.washResult));
    }
    user.GetHeroes().RefreshBonuses();
}

int CGsMarkMgr::GetMarkUpNeedLevel(int markLevel) {
    int level = 0;
    CallScript("CGsMarkMgr::MarkGetUpLevel error: %s", "MarkGetUpLevel", "i:i", markLevel, &level);
    return level;
}

SMarkPrice CGsMarkMgr::GetMarkUpCost(int markLevel) {
    SMarkPrice price;
    CallScript("CGsMarkMgr::MarkGetUpCost error: %s", "MarkGetUpCost", "i:ii", markLevel, &price.gold, &price.items);
    return price;
}

int CGsMarkMgr::GetMarkClearCost(int markLevel) {
    int diamonds = 0;
    CallScript("CGsMarkMgr::MarkGetClearCost error: %s", "MarkGetClearCost", "i:i", markLevel, &diamonds);
    return diamonds;
}

SMarkPrice CGsMarkMgr::GetMarkWashCost(int markLevel) {
    SMarkPrice price;
    CallScript("CGsMarkMgr::MarkGetWashCost error: %s", "MarkGetWashCost", "i:iii", markLevel, &price.gold,
               &price.items, &price.diamonds);
    return price;
}

int CGsMarkMgr::GetMarkWashAttr(uint8_t mode, int washedValue, int potential, int markLevel) {
    int offer = 0;
    // The offer is only returned. Storing it in washResult and setting washPending, which
    // SettleWash relies on, is left to the caller.
    CallScript("CGsMarkMgr::MarkGetWashAttr error: %s", "MarkGetWashAttr", "iiii:i", int{mode}, washedValue, potential,
               markLevel, &offer);
    return offer;
}

void CGsMarkMgr::GetMarkAttrType(MarkUserInfo& mark) {
    FillEntries(mark, &MarkUserInfo::Entry::attributeCode, "CGsMarkMgr::MarkGetType error: %s", "MarkGetType", "i:iii",
                int{mark.type});
}

void CGsMarkMgr::GetMarkAttrPotential(MarkUserInfo& mark) {
    FillEntries(mark, &MarkUserInfo::Entry::potential, "CGsMarkMgr::MarkGetPotential error: %s", "MarkGetPotential",
                "ii:iii", int{mark.type}, int{mark.level});
}

void CGsMarkMgr::GetMarkAttrAttr(MarkUserInfo& mark) {
    FillEntries(mark, &MarkUserInfo::Entry::levelValue, "CGsMarkMgr::MarkGetAttr error: %s", "MarkGetAttr", "ii:iii",
                int{mark.type}, int{mark.level});
}
