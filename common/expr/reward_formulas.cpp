// Formulas that give something to a player or take it away. Rewards are never taken back: in reverse they do the same.

#include <algorithm>

#include "common/expr/formula.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/reward.h"
#include "common/model/user/user.h"
#include "common/systems/family/family.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "common/systems/item/item_system.h"
#include "common/world/events.h"
#include "common/world/game_host.h"
#include "qo_lib/lua.h"

using qo_lib::qoLog;

namespace {

// True when somebody collects the rewards, and has received this one.
bool IsCollected(const CFormulaCall& call, SReward reward) {
    // Amounts of 0 or less aren't collected. The caller then goes on and applies them, so a loss
    // reaches the player even while rewards are being collected.
    if (!call.content.rewards || reward.count <= 0) return false;
    call.content.rewards->push_back(reward);
    return true;
}

bool AddStamina(CGameUser& user, const CFormulaCall& call) {
    const int32_t amount = call.Int(0);
    if (IsCollected(call, {kRewardStamina, amount})) return true;
    if (amount > 0) {
        user.AddUserBp(static_cast<int16_t>(amount));
    } else {
        // The sign picks the operation, and the user's methods get an amount without it:
        // AddBP(-20) subtracts 20. An amount of 0 comes here too and subtracts 0.
        user.SubUserBp(static_cast<int16_t>(Negate(amount)));
    }
    return true;
}

// One template serves each currency that has a pair of methods to add and remove it; kCode is the
// reward code under which a gain is collected. An amount of -50 calls kRemove with 50.
template <int32_t kCode, auto kAdd, auto kRemove>
bool AddWealth(CGameUser& user, const CFormulaCall& call) {
    const int32_t amount = call.Int(0);
    if (IsCollected(call, {kCode, amount})) return true;
    if (amount > 0) {
        (user.*kAdd)(amount);
    } else {
        (user.*kRemove)(Negate(amount));
    }
    return true;
}

bool AddVipPoints(CGameUser& user, const CFormulaCall& call) {
    const int32_t amount = call.Int(0);
    if (IsCollected(call, {kRewardVipPoints, amount})) return true;
    if (amount > 0) {
        user.AddRewardVip(amount);
    } else {
        // The points are unsigned, so no more is taken than there is: with 30 points, an amount of
        // -50 takes 30 and leaves 0.
        user.vip.rewardPoints -= std::min<uint32_t>(user.vip.rewardPoints, Negate(amount));
    }
    return true;
}

bool AddUserExp(CGameUser& user, const CFormulaCall& call) {
    if (IsCollected(call, {kRewardExp, call.Int(0)})) return true;
    // Zero and negative amounts are passed on as they are, since there is no separate method for a
    // loss here.
    user.AddExp(call.Int(0), true, false);
    return true;
}

// Works on two slots: self must be the player and target the hero who gains. This gain bypasses
// the list of collected rewards and goes to the hero directly.
bool AddHeroExp(const CGameUser& user, const CFormulaCall& call) {
    CGameNpc* hero = ObjectCast<CGameNpc>(call.content.target);
    if (!hero) return false;
    hero->AddExp(call.Int(0), &user, false, false);
    return true;
}

bool AddFamilyExp(const CGameUser& user, const CFormulaCall& call) {
    // The local shared_ptr keeps the record alive during the call, even if the user's own pointer
    // is replaced meanwhile. A player without a family makes the call fail.
    const std::shared_ptr<FamilyInfo> family = user.family.record;
    if (!family) return false;
    family->AddExp(call.Int(0));
    return true;
}

// An unknown item gives nothing, and items that don't fit into the bag are lost.
void GiveItem(const CGameUser& user, uint32_t itemId, int32_t count, EItemLog reason) {
    const CGsItem* items = ItemSystem_Shared();
    std::unique_ptr<CItemInstance> item = items && count > 0 ? items->CreateItem(itemId) : nullptr;
    if (!item) return;
    item->count = count;
    // Ownership passes to the bag with the move, so item must not be used after this line.
    user.GetBags().AddItem(std::move(item), reason);
}

bool AddItem(const CGameUser& user, const CFormulaCall& call) {
    // Checked before anything is collected, so the call fails as a whole when there is no item
    // system.
    if (!ItemSystem_Shared()) return false;
    // The product is formed in 64 bits, so that Saturate sees it before it can overflow. With
    // multiplier 3 a count of 5 becomes 15; with multiplier 0 it stays 5.
    const int32_t count = Saturate(int64_t{std::max(call.content.multiplier, 1)} * call.Int(1));
    if (!IsCollected(call, {call.Int(0), count})) GiveItem(user, call.Int(0), count, kItemLogReward);
    return true;
}

// A hero that the player already has arrives as soul stones.
bool AddHero(const CGameUser& user, const CFormulaCall& call) {
    const CGameSystemHero* system = HeroSystem_Shared();
    if (!system) return false;
    // The collected reward is always the hero itself. Whether the player already has that hero is
    // looked at only when it is given directly.
    if (IsCollected(call, {HeroRewardCode(call.Int(0)), 1})) return true;
    const uint32_t npcId = call.Int(0);
    if (!user.GetHeroes().FindHeroByIndex(npcId)) {
        CGameNpc* hero = system->CreateNpc(npcId);
        // When the roster refuses the hero, it is still owned here and has to be destroyed.
        if (hero && !user.GetHeroes().AddHero(hero)) CGameSystemHero::DestroyNpc(hero);
    } else if (const SCallHero* row = system->FindCallHero(npcId)) {
        // A duplicate without a row in the table gives nothing, and the call still succeeds.
        GiveItem(user, row->soulId, CGameSystemHero::CountSoulsForDuplicate(npcId), kItemLogDuplicateHero);
    }
    return true;
}

bool OpenBox(CGameCreature& opener, const CFormulaCall& call) {
    CItemInstance* box = call.content.item;
    // The box comes from the context and not from an argument, so the formula works only when it
    // is evaluated for an item of the box type.
    if (!box || !box->itemClass || box->itemClass->type != CItemBaseClass::kTypeItemBox || !GameScript()) return false;
    int itemId = 0;
    int count = 0;
    // The script takes the id of the box class and returns an item id and a count. Nothing has
    // been given yet when it fails.
    if (const char* error = GameScript()->Call("GetItemBox_Item", "i:ii", box->itemClass->id, &itemId, &count)) {
        qoLog().Error("Explore::GetItemBox_Item script error: %s", error);
        return false;
    }
    const CGameUser* user = ObjectCast<CGameUser>(&opener);
    // The opener may be any creature, but only a player receives the item. The event below is sent
    // in either case, also when the reward was collected.
    if (user && !IsCollected(call, {itemId, count})) GiveItem(*user, itemId, count, kItemLogItemBox);
    Broadcast(EVENT_ITEM_GET_SHOW, &opener, box, itemId, count);
    return true;
}

// The wrapper decides who is affected: AddItem gives to the target, AddUserExp to self. In a
// context made from a single creature both are the same.
CFormula g_formulas[] = {
    {"AddBP", "amount", OnTarget<AddStamina>},
    {"AddDiamond", "amount", OnTarget<AddWealth<kRewardDiamonds, &CGameUser::AddDiamond, &CGameUser::RemoveDiamond>>},
    {"AddMoney", "amount", OnTarget<AddWealth<kRewardGold, &CGameUser::AddMoney, &CGameUser::RemoveMoney>>},
    {"AddItem", "item count", OnTarget<AddItem>},
    {"AddHero", "npc", OnTarget<AddHero>},
    {"AddHeroExp", "amount", OnSelf<AddHeroExp>},
    {"AddUserExp", "amount", OnSelf<AddUserExp>},
    {"AddFamilyExp", "amount", OnSelf<AddFamilyExp>},
    {"AddRewardVip", "points", OnSelf<AddVipPoints>},
    {"ItemBoxItem", "", OnSelf<OpenBox>},
};

}  // namespace
