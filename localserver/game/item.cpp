// What a player does with the items in the bag and the equipment of the heroes.

#include "common/protocol/item.h"

#include <algorithm>
#include <set>

#include "common/data/npc_table.h"
#include "common/data/resources.h"
#include "common/data/script_config.h"
#include "common/expr/game_expression.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/item/equipment.h"
#include "common/model/reward.h"
#include "common/model/user/user.h"
#include "common/protocol/sync.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "common/systems/item/item_system.h"
#include "localserver/realm/gifts.h"
#include "localserver/realm/realm.h"
#include "qo_lib/ini.h"
#include "qo_lib/util.h"

namespace localserver {
namespace {

constexpr char kNotPossible[] = "MSG_NOT_POSSIBLE";  // the client uses the same rules, so its data is out of date
constexpr int kHeroExpValue = 2;                     // the key under which an item says what it feeds a hero

// The help hero counts as no hero at all, so the requests below can neither feed nor equip it
// through its index.
CGameNpc* HeroAt(const Player& player, int index) {
    return index == CHeroContainer::kHelpHeroIndex ? nullptr : player.user->GetHeroes().GetHero(index);
}

CItemInstance* WornBy(CGameNpc* hero, int slot) {
    return hero ? hero->Equipment().GetEquip(slot) : nullptr;
}

// The results of the removals are ignored, so the caller must have made sure that the bag holds
// all of it.
void Take(CGameUser& user, const ItemCounts& items) {
    for (const auto& [itemId, pieces] : items) user.GetBags().SubItemCount(itemId, pieces, kItemLogNone);
}

// The different pieces of one list, or nothing when a count is below 1 or the sum is none.
std::optional<ItemCounts> Sum(const std::vector<SItemPile>& piles) {
    ItemCounts sums;
    for (const SItemPile& pile : piles) {
        // Piles of the same item add up: 2 and 3 pieces of one id become a single entry of 5. The
        // sum is made in 64 bits, so that two large counts are refused instead of overflowing.
        const int64_t sum = int64_t{sums[pile.itemId]} + pile.count;
        if (pile.count < 1 || sum > INT32_MAX) return std::nullopt;
        sums[pile.itemId] = static_cast<int>(sum);
    }
    if (sums.empty()) return std::nullopt;
    return sums;
}

// Notes what boxes give while it lives.
class BoxContents : public qo_lib::QoObject {
public:
    explicit BoxContents(const CGameUser& user) : m_user(user) {
        Listen(EVENT_ITEM_GET_SHOW, this, &BoxContents::Note);
    }

    const std::map<int, int64_t>& Items() const { return m_items; }

private:
    void Note(CGameCreature* opener, CItemInstance*, int itemId, int count) {
        // The event also comes for other creatures, so the opener decides whether it belongs here.
        // The counts are 64 bits wide because many boxes may give the same item.
        if (opener == &m_user) m_items[itemId] += count;
    }

    const CGameUser& m_user;
    std::map<int, int64_t> m_items;
};

// What a piece of it feeds a hero, if it does.
int HeroExpOf(const CItemBaseClass& itemClass) {
    const auto found = itemClass.releaseValues.find(kHeroExpValue);
    return found == itemClass.releaseValues.end() ? 0 : found->second;
}

class Item : public Feature {
    bool Start() override {
        Serve(c2s_item::kUse, &Item::Use);
        Serve(c2s_item::kUseExpItems, &Item::UseExpItems);
        Serve(c2s_item::kEquip, &Item::Equip);
        Serve(c2s_item::kEquipFully, &Item::EquipFully);
        Serve(c2s_item::kSynthesise, &Item::Synthesise);
        Serve(c2s_item::kSell, &Item::Sell);
        Serve(c2s_item::kSellAll, &Item::SellAll);
        Serve(c2s_item::kSmith, &Item::Smith);
        Serve(c2s_item::kSmithFully, &Item::SmithFully);
        Serve(c2s_item::kChangeChip, &Item::ChangeChip);

        // These events carry each change of the bag to the client. That is why the methods below
        // change the bag without sending its contents, and answer with the outcome alone.
        Relay(EVENT_ITEM_BAGITEM_AFTER_ADD, &Item::Tell<s2c_item::kBagItemAdded>);
        Relay(EVENT_ITEM_BAGITEM_UPDATE, &Item::Tell<s2c_item::kBagItemUpdate>);
        Relay(EVENT_ITEM_BAGITEM_AFTER_REMOVE, &Item::TellRemoved);
        return true;
    }

    template <const auto& kMessage>
    void Tell(Player& player, CGameUser& user, int grid) {
        // The place may be empty by the time the event is handled, and then there is nothing to
        // send.
        if (const CItemInstance* item = user.GetBags().GetItemWithGrid(grid)) player.Send(kMessage, grid, *item);
    }
    void TellRemoved(Player& player, CGameUser&, int grid) { player.Send(s2c_item::kBagItemRemoved, grid); }

    // It works on a copy, because the stack may be gone before the last piece has been used.
    Reply Use(Player& player, const SItemUse& use) {
        CGameUser& user = *player.user;
        int count = use.count;
        CGameNpc* hero = HeroAt(player, use.heroIndex);
        const CItemBaseClass* wanted = ItemSystem_Shared()->GetItemBaseClass(use.itemId);
        // An item that feeds heroes is refused when it is aimed at a hero, because this method
        // doesn't report the gained experience.
        const bool feedsHero = hero && wanted && HeroExpOf(*wanted) > 0;  // UseExpItems tells the client
        if (feedsHero || !ItemSystem_Shared()->CheckUseItem(&user, use.itemId, use.grid, count, hero)) {
            return Refuse(player, kNotPossible, Reply::None());
        }
        const std::unique_ptr<CItemInstance> copy =
            ItemSystem_Shared()->CreateItemFromExist(*user.GetBags().GetItemWithGrid(use.grid));
        const CItemBaseClass& itemClass = *copy->itemClass;
        // Items that aren't consumed stay in the bag, but their formulas run all the same.
        if (itemClass.consume) user.GetBags().SubItemCount(use.itemId, count, kItemLogNone);

        // It must exist before the formulas run, or what they give goes unnoted.
        const BoxContents contents(user);
        std::vector<SReward> rewards;
        // Every piece gets a context of its own with a multiplier of 1, so 10 pieces mean ten runs
        // of the formulas and not one run times ten. The rewards of all runs gather in one list,
        // which is added up and granted once.
        for (int piece = 0; piece < count; ++piece) {
            SExprContent context(&user);
            if (hero) context.target = hero;
            context.item = copy.get();
            context.multiplier = 1;
            context.rewards = &rewards;  // the formulas themselves would lose what finds no room
            GameExpr()->ExecuteExprList(itemClass.releaseEnd, context);
        }
        (void)Grant(player, AddUp(rewards));
        ShowContents(player, contents);
        return Reply(s2c_item::kUsed, use.itemId, count);
    }

    // The ids and the counts go out as two separate lists made from the same vector, so they match
    // by position. A use that showed no items sends nothing.
    static void ShowContents(Player& player, const BoxContents& contents) {
        std::vector<SReward> items;
        for (const auto& [itemId, count] : contents.Items()) items.push_back({itemId, Saturate(count)});
        if (!items.empty()) player.Send(s2c_item::kShowGained, JoinCodes(items), JoinCounts(items));
    }

    Reply UseExpItems(Player& player, const SExpItemUse& use) {
        CGameUser& user = *player.user;
        const CItemBaseClass* itemClass = ItemSystem_Shared()->GetItemBaseClass(use.itemId);
        const int exp = itemClass ? HeroExpOf(*itemClass) : 0;
        // In this list the ids are those of heroes, not items: each entry says how many pieces of
        // the one item a hero gets. A hero named twice gets the sum.
        const std::optional<ItemCounts> wanted = Sum(use.heroes);
        // The first test also covers an unknown item, because exp is 0 then. It must stay in front
        // of the level test, which dereferences the class.
        if (exp <= 0 || !wanted || user.GetLevel() < itemClass->minLevel) {
            return Refuse(player, kNotPossible, Reply(s2c_item::kExpItemsUsed));
        }
        // Each call takes its pieces from the bag before the next begins. If there are too few for
        // everyone, the heroes fed first get theirs and the later ones get less or nothing.
        for (const auto& [npcId, pieces] : *wanted) Feed(player, npcId, use.itemId, pieces, exp);
        return Reply(s2c_item::kExpItemsUsed);
    }

    // Piece by piece, until the hero is at the limit or the bag is empty.
    static void Feed(Player& player, uint32_t npcId, uint32_t itemId, int pieces, int exp) {
        CGameUser& user = *player.user;
        CGameNpc* hero = user.GetHeroes().FindHeroByIndex(npcId);
        int index = 0;
        // The hero was found by npc id, but the message below needs its place in the roster, which
        // this second lookup fills in.
        if (!hero || !user.GetHeroes().FindHero(hero->GetObjId(), &index)) return;
        int eaten = 0;
        const int most = std::min(pieces, user.GetBags().GetItemCount(itemId));
        // Eaten counts the pieces that really went in. With 10 pieces wanted, 6 in the bag and a
        // hero who reaches the limit after 4, only 4 are taken and 4 times the experience is
        // reported.
        for (; eaten < most && hero->CanAddExp(exp); ++eaten) hero->AddExp(exp, false, false);
        if (eaten == 0) return;
        user.GetBags().SubItemCount(itemId, eaten, kItemLogNone);
        player.Send(s2c_sync::kExp, SGainedExp{false, index, Saturate(int64_t{exp} * eaten)});
    }

    // Both ways of equipping answer with this message. A refused request sends it with
    // kNoHeroIndex and an empty item.
    static Reply Equipped(int slot, int heroIndex, const CItemInstance& item) {
        return Reply(s2c_item::kEquipped, static_cast<uint8_t>(slot), static_cast<uint8_t>(heroIndex), item);
    }

    Reply Equip(Player& player, uint32_t itemId, int32_t slot, int32_t heroIndex) {
        CGameNpc* hero = HeroAt(player, heroIndex);
        CItemInstance* item = player.user->GetBags().GetItemWithIndex(itemId);
        // A slot that is already filled is refused, so nothing worn is replaced here. The null
        // tests come first because the later ones use both pointers.
        if (!hero || !item || !hero->Equipment().CheckEquip(item, slot, true) || WornBy(hero, slot)) {
            return Refuse(player, kNotPossible, Equipped(0, kNoHeroIndex, CItemInstance()));
        }
        std::unique_ptr<CItemInstance> piece = TakePiece(*player.user, *item);
        // Moving the pointer doesn't move the item it points to, so this reference still names the
        // worn piece when the answer is built.
        CItemInstance& worn = *piece;
        hero->Equipment().Equip(std::move(piece), slot, false, true);
        hero->data.Recompute();
        return Equipped(slot, heroIndex, worn);
    }

    // Splits one piece off a stack. The copy is made before the bag is touched, because the stack
    // may vanish with its last piece. For the same reason a caller shouldn't use the passed item
    // afterwards.
    static std::unique_ptr<CItemInstance> TakePiece(CGameUser& user, const CItemInstance& item) {
        std::unique_ptr<CItemInstance> piece = ItemSystem_Shared()->CreateItemFromExist(item);
        piece->count = 1;
        user.GetBags().SubItemCount(item.itemId, 1, kItemLogNone);
        return piece;
    }

    Reply EquipFully(Player& player, int32_t heroIndex) {
        CGameUser& user = *player.user;
        const CGsItem& items = *ItemSystem_Shared();
        std::map<int, SKeyEquip> plan;
        // Without a hero the plan stays empty, and the request ends with the closing answer alone.
        if (HeroAt(player, heroIndex)) items.GetOneKeyEquip(&user, heroIndex, plan);
        for (const auto& [slot, pick] : plan) {
            const auto itemId = static_cast<uint32_t>(pick.itemId);
            std::unique_ptr<CItemInstance> piece;
            // A piece in the bag is preferred, and one is crafted only if there is none. A slot
            // for which neither works is passed over, and the others still get their turn.
            if (const CItemInstance* held = user.GetBags().GetItemWithIndex(itemId)) {
                piece = TakePiece(user, *held);
            } else if (PayFor(user, itemId, 1)) {
                piece = items.CreateItem(itemId);
            }
            CGameNpc* hero = HeroAt(player, heroIndex);
            if (!piece || !hero) continue;
            CItemInstance& worn = *piece;
            // Each slot that is filled gets its own message. If the piece can't be worn, it goes
            // into the bag, since it has already been taken or paid for. This counts on Equip
            // leaving the pointer alone when it fails.
            if (hero->Equipment().Equip(std::move(piece), slot, true, true)) {
                player.Send(Equipped(slot, heroIndex, worn));
            } else {
                user.GetBags().AddItem(std::move(piece), kItemLogNone);
            }
        }
        // The hero's values are worked out once for all slots, not after every piece.
        if (CGameNpc* hero = HeroAt(player, heroIndex)) hero->data.Recompute();
        return Reply(s2c_item::kEquippedFully);
    }

    // Takes what is needed for this many pieces: materials, pieces that had to be crafted first, and gold.
    static bool PayFor(CGameUser& user, uint32_t itemId, int count) {
        const CGsItem& items = *ItemSystem_Shared();
        ItemCounts materials;
        int gold = 0;
        // The first call fills in the materials and gold, and the second tests them. Nothing is
        // taken until both have passed, so false means that the player has lost nothing. The
        // caller has to make the item itself.
        if (!items.GetSynthesisItem(&user, itemId, count, materials, gold)) return false;
        if (!items.CheckItemSynthesis(&user, itemId, count, materials, gold)) return false;
        Take(user, materials);
        user.RemoveMoney(gold);
        return true;
    }

    static bool PayForChips(CGameUser& user, const SItemSynthesis& rule, int count) {
        // Gold goes into the check as all the money the player has and comes back as what would be
        // left. If 1000 goes in and 800 comes back, the price taken below is 200.
        int gold = user.data.money;
        // The product must exist before anything is taken for it.
        if (!ItemSystem_Shared()->GetItemBaseClass(rule.id)) return false;
        if (!ItemSystem_Shared()->CheckChipSynthesis(&user, &rule, gold, count)) return false;
        // A recipe from chips uses only its first ingredient, taken count times over.
        user.GetBags().SubItemCount(rule.itemIds[0], rule.itemCounts[0] * count, kItemLogNone);
        user.RemoveMoney(user.data.money - gold);
        return true;
    }

    Reply Synthesise(Player& player, uint32_t recipe, int32_t count) {
        CGameUser& user = *player.user;
        const SItemSynthesis* rule = ItemSystem_Shared()->GetItemSynthesis(recipe);
        const bool fromChips = rule && rule->type == SItemSynthesis::kFromChips;
        // Payment is the last part of the condition, so it happens only for a known recipe and a
        // count of at least 1. If it succeeds, the item is given without any further test.
        if (!rule || count < 1 || !(fromChips ? PayForChips(user, *rule, count) : PayFor(user, recipe, count))) {
            return Refuse(player, kNotPossible, Reply::None());
        }
        // The id of the recipe is also the id of the item it makes.
        Give(user, Gift::kItem, count, recipe);
        return Reply(s2c_item::kSynthesised, rule->type, recipe);
    }

    Reply Sell(Player& player, uint32_t objId, int32_t count) {
        CGameUser& user = *player.user;
        int grid = 0;
        const CItemInstance* item = user.GetBags().GetItemWithObjID(objId, &grid);
        // The count may not exceed this one stack, even if the bag holds more of the item
        // elsewhere.
        if (!item || !item->itemClass || item->itemClass->sellValue == 0 || count < 1 || count > item->count) {
            return Refuse(player, kNotPossible, Reply(s2c_item::kSold));
        }
        // The price is worked out before the removal, because the item may be gone after it. The
        // product is made in 64 bits and cut to range when it is paid.
        const int64_t price = int64_t{item->itemClass->sellValue} * count;
        // Countable items are taken by their id. Any other item is removed by its place, so that
        // exactly the chosen piece goes and not another with the same id.
        if (item->itemClass->countable) {
            user.GetBags().SubItemCount(item->itemId, count, kItemLogNone);
        } else {
            user.GetBags().RemoveItem(grid, kItemLogNone);
        }
        user.AddMoney(Saturate(price));
        return Reply(s2c_item::kSold);
    }

    Reply SellAll(Player& player, const SIdList& list) {
        CGameUser& user = *player.user;
        int64_t price = 0;
        // The set makes each id count once, however often the client lists it.
        for (const uint32_t itemId : std::set<uint32_t>(list.begin(), list.end())) {
            const CItemBaseClass* itemClass = ItemSystem_Shared()->GetItemBaseClass(itemId);
            const int pieces = user.GetBags().GetItemCount(itemId);
            // Ids that are unknown, have no price or aren't in the bag are skipped, and the rest
            // is still sold. The answer is the same whatever was sold.
            if (!itemClass || itemClass->sellValue == 0 || pieces < 1) continue;
            // An item adds to the price only if its pieces have really left the bag.
            if (user.GetBags().SubItemCount(itemId, pieces, kItemLogNone))
                price += int64_t{itemClass->sellValue} * pieces;
        }
        if (price > 0) user.AddMoney(Saturate(price));
        return Reply(s2c_item::kSold);
    }

    Reply Smith(Player& player, uint8_t slot, uint8_t heroIndex, const SItemPiles& piles) {
        CGameUser& user = *player.user;
        const CGsItem& items = *ItemSystem_Shared();
        CGameNpc* hero = HeroAt(player, heroIndex);
        CItemInstance* item = WornBy(hero, slot);
        const std::optional<ItemCounts> materials = Sum(piles);
        const auto feeds = [&items](const auto& material) {
            const CItemBaseClass* itemClass = items.GetItemBaseClass(material.first);
            return itemClass && itemClass->canFeed;
        };
        uint32_t exp = 0;
        // The item is null when the hero is missing or the slot is empty, and CheckEquipAddExp is
        // relied on to refuse that. CheckCanSmith then fills in the experience that the materials
        // are worth.
        if (!materials || !std::all_of(materials->begin(), materials->end(), feeds) ||
            !items.CheckEquipAddExp(&user, item) || !items.CheckCanSmith(&user, item, *materials, nullptr, &exp)) {
            return Refuse(player, kNotPossible, Reply(s2c_item::kSmithed, SSmithing{}));
        }

        Take(user, *materials);
        // The old level is kept, because it can't be read any more once the experience has been
        // added.
        const uint8_t oldLevel = item->equip->level;
        hero->Equipment().Alter(slot, [&](CItemInstance& piece) { items.AddEquipSmithingExp(&user, &piece, exp); });
        // The item is fetched again, so that the code below doesn't depend on the pointer from
        // before Alter.
        item = WornBy(hero, slot);
        // Gold is charged for each point of experience: 120 points at a needGold of 5 cost 600.
        // The product is made in 64 bits.
        user.RemoveMoney(Saturate(int64_t{exp} * item->equip->equipClass->needGold));
        // The hero collects the experience put into the equipment. Advancing the hero sets these
        // points back to 0.
        hero->Equipment().enchantPoints += exp;
        // The deed counts the levels gained, so experience that doesn't complete a level isn't
        // counted.
        if (item->equip->level > oldLevel) Count(player, Deed::kEquipUp, item->itemId, item->equip->level - oldLevel);
        return Reply(s2c_item::kSmithed,
                     SSmithing{slot, heroIndex, item->equip->level, item->equip->exp, hero->Equipment().enchantPoints});
    }

    Reply SmithFully(Player& player, uint8_t slot, uint8_t heroIndex) {
        CGameUser& user = *player.user;
        const CGsItem& items = *ItemSystem_Shared();
        CGameNpc* hero = HeroAt(player, heroIndex);
        CItemInstance* item = WornBy(hero, slot);
        const int lowestVip = GetSpecialSetting("enchant", "onekeylv");
        int diamonds = 0;
        int exp = 0;
        // The VIP level must be above the setting, not equal to it: with a setting of 3, level 4
        // is the first that may do this. The check then fills in the price in diamonds and the
        // experience it stands for.
        if (user.GetVipLevel() <= lowestVip || !items.CheckEquipAddExp(&user, item) ||
            !items.CheckOneKeySmith(&user, item, &diamonds, &exp)) {
            return Refuse(player, kNotPossible, Reply(s2c_item::kSmithedFully, uint8_t{0}, kNoHeroIndex, uint32_t{0}));
        }

        user.RemoveDiamond(diamonds);
        // The missing levels must be counted before the piece is raised, since the difference is 0
        // afterwards. A piece at level 2 of 5 counts as 3 levels. The id is copied here too, so
        // that item isn't needed after Alter.
        const int levels = item->itemClass->itemMaxLevel - item->equip->level;
        const uint32_t itemId = item->itemId;
        hero->Equipment().Alter(slot, [](CItemInstance& piece) {
            piece.equip->level = piece.itemClass->itemMaxLevel;
            // At the highest level no started experience is left over.
            piece.equip->exp = 0;
        });
        // The experience is added to the hero's points just as in Smith, though it was paid for in
        // diamonds.
        hero->Equipment().enchantPoints += exp;
        Count(player, Deed::kEquipUp, itemId, levels);
        return Reply(s2c_item::kSmithedFully, slot, heroIndex, hero->Equipment().enchantPoints);
    }

    Reply ChangeChip(Player& player, int32_t count, uint32_t npcId, uint32_t targetNpcId) {
        constexpr int kMany = 5;  // any other number of draws has no price
        CGameUser& user = *player.user;
        const CGameSystemHero& heroes = *HeroSystem_Shared();
        // A target of 0 asks for stones of heroes drawn by chance. Any other target names the hero
        // whose stones the player wants, and that must be a different one who takes part as well.
        const bool isRandom = targetNpcId == 0;
        const bool mayChoose =
            TakesPart(user, npcId) && (isRandom || (targetNpcId != npcId && TakesPart(user, targetNpcId)));
        if (!mayChoose || (count != 1 && count != kMany) ||
            !ItemSystem_Shared()->CheckChangeChip(&user, count, npcId, targetNpcId)) {
            return Refuse(player, kNotPossible, Reply(s2c_item::kChipsChanged, SChangedChips{}));
        }

        std::map<uint32_t, int32_t> stones;
        // Draws of the same stone add up in the map: if 2 of 5 draws agree, that stone gets twice
        // getchipnum and is one reward. The draws come before payment, because the room needed
        // depends on their outcome.
        for (int i = 0; isRandom && i < count; ++i) stones[DrawChip(npcId)] += CGsCfg::getchipnum;
        // TakesPart has already found a call row for the target, so the lookup can be
        // dereferenced.
        if (!isRandom) stones[heroes.FindCallHero(targetNpcId)->soulId] = count * CGsCfg::getchipnum;
        std::vector<SReward> rewards;
        SChangedChips changed;
        if (!isRandom) changed.kind = SChangedChips::kDirected;
        for (const auto& [itemId, pieces] : stones) {
            rewards.push_back({static_cast<int32_t>(itemId), pieces});
            changed.chips.push_back({itemId, pieces});
        }
        // Nothing has been taken up to here, so a full bag costs the player neither stones nor
        // diamonds.
        if (!HasRoom(user, rewards)) {
            return Refuse(player, "SYNTHESIS_ERROR_BAG", Reply(s2c_item::kChipsChanged, SChangedChips{}));
        }

        // The stones of the given hero are paid for each draw, at a price that depends on the
        // mode.
        user.GetBags().SubItemCount(heroes.FindCallHero(npcId)->soulId,
                                    count * (isRandom ? CGsCfg::RandomCost : CGsCfg::costchipnum), kItemLogNone);
        // Five draws have a price of their own, which isn't worked out from that of one. Diamonds
        // are taken for random draws only.
        if (isRandom) user.RemoveDiamond(count == kMany ? CGsCfg::RandomFiveDiamond : CGsCfg::RandomOneDiamond);
        (void)Grant(player, rewards);
        return Reply(s2c_item::kChipsChanged, changed);
    }

    // Heroes that belong to a camp don't take part, and neither do those that the player doesn't have.
    static bool IsOfNoCamp(uint32_t npcId) {
        const SNpc* npc = ResFindNpc(npcId);
        return npc && npc->campType == 0;
    }
    static bool TakesPart(const CGameUser& user, uint32_t npcId) {
        // The call row is required because ChangeChip reads the soul id from it without another
        // test.
        return IsOfNoCamp(npcId) && HeroSystem_Shared()->FindCallHero(npcId) && user.GetHeroes().FindHeroByIndex(npcId);
    }

    // A soul stone of another hero.
    static uint32_t DrawChip(uint32_t npcId) {
        std::vector<uint32_t> stones;
        for (const SCallHero* call : HeroSystem_Shared()->AllCallHeroes()) {
            // The player need not have these heroes, unlike the two named in the request. The hero
            // whose stones are being paid is left out, so a draw can't simply return them.
            if (IsOfNoCamp(call->id) && call->id != npcId) stones.push_back(call->soulId);
        }
        // The draw picks an index into the list, so each listed hero counts once. The test for an
        // empty list keeps it from drawing out of nothing.
        return stones.empty() ? 0 : stones[qo_lib::qoRandom(static_cast<int>(stones.size()), 0)];
    }
};

const FeatureEntry g_item("item", Make<Item>);

}  // namespace
}  // namespace localserver
