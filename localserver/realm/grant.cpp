/*
 * Hands out rewards one by one and collects what the player could not receive. Add sorts by kind:
 * values go straight to Give, heroes that the player has become soul stones, and what does not fit
 * is offered to the features as overflow. Finish sends the whole user once if a new hero or item
 * had no relay to report it. RewardsOf fills such a list from formulas, and HasRoom tells
 * beforehand whether the bag can take its items together.
 */
#include <algorithm>
#include <map>

#include "common/expr/game_expression.h"
#include "common/model/item/bags.h"
#include "common/model/item/item_tables.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "common/systems/item/item_system.h"
#include "localserver/realm/feature.h"
#include "localserver/realm/gifts.h"
#include "localserver/realm/realm.h"

namespace localserver {
namespace {

constexpr std::pair<ERewardKind, Gift> kValues[] = {
    {ERewardKind::Diamonds, Gift::kDiamonds},
    {ERewardKind::Gold, Gift::kMoney},
    {ERewardKind::Exp, Gift::kExp},
    {ERewardKind::Stamina, Gift::kStamina},
    {ERewardKind::VipPoints, Gift::kVipPoints},
};

// One call of Grant.
class Granting {
public:
    explicit Granting(Player& player) : m_player(player), m_user(*player.user), m_features(player.realm.features) {}

    void Add(const SReward& reward) {
        // Dropped silently: it isn't among the rewards returned.
        if (reward.count <= 0) return;
        if (reward.Kind() == ERewardKind::Hero) return AddHeroes(reward);
        if (reward.Kind() == ERewardKind::Item) return AddItems(reward);
        for (const auto& [kind, gift] : kValues) {
            if (kind == reward.Kind() && Give(m_user, gift, reward.count, 0)) return;
        }
        Reject(reward);
    }

    std::vector<SReward> Finish() {
        if (m_untold) m_player.SendWholeUser();
        return std::move(m_left);
    }

private:
    void AddHeroes(SReward reward) {
        const auto npcId = static_cast<uint32_t>(reward.HeroId());
        // For a new hero with a count of 3, one is given and 2 remain to become stones; at 10
        // stones a duplicate that makes 20.
        if (!m_user.GetHeroes().FindHeroByIndex(npcId)) {
            if (m_user.GetHeroes().GetHeroCount() >= CHeroContainer::kMaxHeroes) return Overflow(reward);
            if (!Give(m_user, Gift::kHero, 1, npcId)) return Reject(reward);
            m_untold |= !m_features.IsRelayed(EVENT_HERO_ADDED);
            if (--reward.count == 0) return;
        }
        const SCallHero* row = HeroSystem_Shared()->FindCallHero(npcId);
        if (!row) return Reject(reward);
        // Multiplied in 64 bits, so a large count is limited and doesn't overflow.
        const int32_t stones = Saturate(int64_t{reward.count} * CGameSystemHero::CountSoulsForDuplicate(npcId));
        // The stones pass through Add again, so they are checked and handled like a reward of
        // their own.
        Add({static_cast<int32_t>(row->soulId), stones});
    }

    void AddItems(const SReward& reward) {
        const auto itemId = static_cast<uint32_t>(reward.ItemId());
        // Give answers false both for an unknown item and for a full bag. This instance, discarded
        // at once, tells the two apart.
        if (!ItemSystem_Shared()->CreateItem(itemId)) return Reject(reward);
        if (!Give(m_user, Gift::kItem, reward.count, itemId)) return Overflow(reward);
        m_untold |= !m_features.IsRelayed(EVENT_ITEM_BAGITEM_AFTER_ADD);
    }

    void Overflow(const SReward& reward) {
        if (!m_features.PassOverflow(m_player, reward)) m_left.push_back(reward);
    }

    void Reject(const SReward& reward) {
        qo_lib::qoLog().Error("the tables know no reward with the code %d", reward.code);
        m_left.push_back(reward);
    }

    Player& m_player;
    CGameUser& m_user;
    Features& m_features;
    std::vector<SReward> m_left;
    bool m_untold = false;  // no relay has told the client about a new hero or item
};

}  // namespace

std::vector<SReward> Grant(Player& player, const std::vector<SReward>& rewards) {
    Granting granting(player);
    for (const SReward& reward : rewards) granting.Add(reward);
    return granting.Finish();
}

void GrantAndTell(Player& player, const std::vector<SReward>& rewards) {
    if (!Grant(player, rewards).empty()) player.user->SysMsg("BATTLE_BAG_FULL", kSysMsgCenter);
}

std::vector<SReward> RewardsOf(const Player& player, const std::vector<qo_lib::QoExpr*>& formulas) {
    std::vector<SReward> rewards;
    SExprContent context(player.user);
    context.rewards = &rewards;
    for (qo_lib::QoExpr* formula : formulas) {
        if (formula) GameExpr()->ExecuteExprList({formula}, context);
    }
    return rewards;
}

bool HasRoom(const CGameUser& user, const std::vector<SReward>& rewards) {
    // Sums the pieces of an item over all rewards: two rewards of 3 are checked as 6.
    std::map<int32_t, int64_t> pieces;
    for (const SReward& reward : rewards) {
        if (reward.Kind() == ERewardKind::Item && reward.count > 0) pieces[reward.ItemId()] += reward.count;
    }
    const CBag& bag = user.GetBags();
    int64_t grids = 0;
    for (const auto& [itemId, count] : pieces) {
        if (!bag.CheckAddItem(itemId, Saturate(count))) return false;
        const bool stacks = ItemSystem_Shared()->GetItemBaseClass(itemId)->countable;
        // A stacking item needs one grid if the bag has none of it, else no new one; other items
        // need a grid a piece. Three pieces that don't stack and 50 of a new stacking item need 4.
        if (!stacks || !bag.GetItemWithIndex(itemId)) grids += stacks ? 1 : count;
    }
    // Each item may fit alone while together they don't, so the sum is compared with the free
    // grids.
    return grids <= CBag::kGridCount - bag.GetBagSize();
}

}  // namespace localserver
