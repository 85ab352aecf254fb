// What each request must take from the player, who pays it exactly once.
#include <map>

#include "common/battle/skill/skill_container.h"
#include "common/data/income_tables.h"
#include "common/data/resources.h"
#include "common/data/script_config.h"
#include "common/data/task_table.h"
#include "common/data/vip_table.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/item/equipment.h"
#include "common/model/user/user.h"
#include "common/protocol/absence.h"
#include "common/protocol/battle.h"
#include "common/protocol/camp_war.h"
#include "common/protocol/explore.h"
#include "common/protocol/family.h"
#include "common/protocol/golden_hand.h"
#include "common/protocol/group.h"
#include "common/protocol/hero.h"
#include "common/protocol/item.h"
#include "common/protocol/lbs.h"
#include "common/protocol/lottery.h"
#include "common/protocol/mark.h"
#include "common/protocol/mining.h"
#include "common/protocol/misc.h"
#include "common/protocol/orvik.h"
#include "common/protocol/pve_orvik.h"
#include "common/protocol/shop.h"
#include "common/protocol/task.h"
#include "common/protocol/tower.h"
#include "common/protocol/world_boss.h"
#include "common/systems/absence/absence_rules.h"
#include "common/systems/camp_war/camp_war_system.h"
#include "common/systems/campaign/battle_system.h"
#include "common/systems/explore/explore_system.h"
#include "common/systems/group/group_system.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "common/systems/item/item_system.h"
#include "common/systems/lbs/lbs_system.h"
#include "common/systems/lottery/draws.h"
#include "common/systems/mark/mark_system.h"
#include "common/systems/mining/mining_system.h"
#include "common/systems/misc/profile_rules.h"
#include "common/systems/orvik/orvik_system.h"
#include "common/systems/pve_orvik/pve_orvik_system.h"
#include "common/systems/shop/shop_system.h"
#include "common/systems/task/task_system.h"
#include "common/systems/tower/tower_system.h"
#include "common/systems/world_boss/world_boss_system.h"
#include "localserver/game/camp_war.h"
#include "qo_lib/ini.h"
#include "tests/localserver_inside/probe.h"

namespace localserver {
namespace {

// The rest stands last, so a price written with three values leaves it at 0.
struct Price {
    int gold = 0;
    int diamonds = 0;
    ItemCounts items = {};
    int rest = 0;  // diamonds that must remain
};
Price Gold(int amount) {
    return {amount, 0, {}};
}
Price Diamonds(int amount) {
    return {0, amount, {}};
}
Price Items(uint32_t itemId, int count) {
    return {0, 0, {{itemId, count}}};
}

// Leona is a veteran, who can pay for everything. The parameter is what she has beyond each price: nothing shows that
// just enough will do, and more than the price shows that it is taken once.
class PricesTest : public ProbeTest, public testing::WithParamInterface<int> {
protected:
    void SetUp() override {
        ProbeTest::SetUp();
        ASSERT_TRUE(servers.AddRole("annika", kVeteransServer, "Leona"));
        m_visit = Enter("annika", kVeteransServer);
        // The id is static because the static helpers need it, and each test sets it anew for its
        // own realm.
        s_roleId = Find("Leona").roleId;  // she changes her name
    }

    static Player& Leona() { return *Probe::running->GetRealm().players.FindByRole(s_roleId); }
    static CGameUser& User() { return *Leona().user; }
    static CGameNpc& Hero(uint32_t npcId) { return *User().GetHeroes().FindHeroByIndex(npcId); }
    // Hides the Ask of ProbeTest, which speaks for Annika. The name is read from the user at each
    // request, so it still fits after a change of name.
    template <class Id, class... Fields>
    static void Ask(Id id, const Fields&... fields) {
        AskAs(User().name.c_str(), id, fields...);
    }

    static CampWars& GetCampWars() { return Probe::running->GetRealm().features.Get<CampWars>(); }

    // The request takes this price, and nothing from a player who has less.
    template <class Id, class... Fields>
    static void Costs(const Price& price, Id id, const Fields&... fields) {
        // Names the system and the number of the request in each failure, as all requests share
        // the checks below.
        SCOPED_TRACE(SystemOf(id) + (" " + std::to_string(id.id)));
        // A price of nothing would pass without proving anything. This also catches the callers
        // that put 0 in place of a price that is not offered.
        EXPECT_TRUE(price.gold > 0 || price.diamonds > 0 || !price.items.empty());
        auto& purse = User().data;
        // Sets the purse to exactly these amounts, sends the request and gives back what is left
        // of both.
        const auto ask = [&](int gold, int diamonds) {
            purse.money = gold;
            purse.diamonds = diamonds;
            Ask(id, fields...);
            return std::pair(purse.money, purse.diamonds);
        };
        const int gold = price.gold;
        const int diamonds = price.diamonds + price.rest;
        // The refusals come first, as a successful request may change the state and with it the
        // price. Only one currency is short at a time: for 100 gold and 5 diamonds she has 99 and
        // 5, then 100 and 4.
        if (gold > 0) EXPECT_EQ(ask(gold - 1, diamonds), std::pair(gold - 1, diamonds));
        if (diamonds > 0) EXPECT_EQ(ask(gold, diamonds - 1), std::pair(gold, diamonds - 1));

        ItemCounts left;
        // Counted right before the paid request, so whatever it takes must be the price and no
        // more.
        for (const auto& [itemId, count] : price.items) left[itemId] = User().GetBags().GetItemCount(itemId) - count;
        const int more = GetParam();
        // At a price of 500 gold she comes with 500 or with 1'000'500, and must keep 0 or
        // 1'000'000. If it were taken twice, the second purse would show 999'500.
        const auto [goldLeft, diamondsLeft] = ask(gold + more, diamonds + more);
        if (gold > 0) EXPECT_EQ(goldLeft, more);  // requests without a price in gold may bring some
        // Checked for prices in gold or items as well, which must not touch the diamonds.
        EXPECT_EQ(diamondsLeft, price.rest + more);
        for (const auto& [itemId, count] : left) EXPECT_EQ(User().GetBags().GetItemCount(itemId), count) << itemId;
        // The purse is filled again for the plain requests and the checks of the rules that
        // follow.
        purse.money = purse.diamonds = 10'000'000;
    }

private:
    static inline uint64_t s_roleId = 0;
    Visit m_visit;
};

// Every test runs twice, once with the exact price and once with a million more of both
// currencies.
INSTANTIATE_TEST_SUITE_P(Beyond, PricesTest, testing::Values(0, 1'000'000));

TEST_P(PricesTest, OfHeroes) {
    const CGameSystemHero& rules = *HeroSystem_Shared();
    const auto& calls = rules.AllCallHeroes();
    // Takes the first hero whom the rules let her call now, so the test does not depend on a
    // certain one.
    const auto call = std::find_if(calls.begin(), calls.end(),
                                   [&rules](const SCallHero* one) { return rules.CheckCanCallHero(&User(), one->id); });
    ASSERT_NE(call, calls.end());
    Costs({(*call)->goldCount, 0, {{(*call)->soulId, (*call)->soulCount}}}, c2s_hero::kCall, (*call)->id);

    CGameNpc& aldric = Hero(101);
    const uint32_t id = aldric.GetObjId();
    const CSkillInstance& skill = *aldric.Skills().GetColorSkill(0);
    // The rules are asked for the next level and fill in its gold, which is the price that the
    // request must take.
    int level = skill.level + 1;
    int gold = 0;
    int points = 0;
    ASSERT_TRUE(rules.CheckSkillAddLVS(&User(), &aldric, skill.id, level, gold, points));
    const int owned = User().skillPoints.points;
    Costs(Gold(gold), c2s_hero::kAddSkillLevel, id, uint32_t{skill.id});
    // One point is gone after two requests, so the refused one did not use any.
    EXPECT_EQ(User().skillPoints.points, owned - 1);

    const SEvolution& evolution = *rules.FindEvolution(101);
    // Star levels count from 1 and the tables from 0: a hero with one star pays gold[0]. The index
    // is taken before the request, which raises the star level.
    const size_t star = aldric.data.starLevel - 1;
    Costs({evolution.gold[star], 0, {{evolution.soulId, evolution.souls[star]}}}, c2s_hero::kEvolve, id);
    Costs(Gold(rules.FindHeroAdvanced(aldric.Equipment().GetAdvancedId())->needGold), c2s_hero::kAdvance, id);

    CGameNpc& maribel = Hero(103);
    // The tome and its count are asked for again at each level, as they may change with it. The
    // loop runs until the talent is high enough for the two refreshes below, and reads the talent
    // skill only after a level has been bought.
    do {
        uint32_t tomeId = 0;
        int tomes = 0;
        ASSERT_EQ(rules.CheckTalent(&User(), &maribel, &tomeId, &tomes), kTalentOk);
        Costs(Items(tomeId, tomes), c2s_hero::kTalentLevel, maribel.GetObjId());
    } while (maribel.Skills().GetTalentSkill()->level < CGsCfg::OpenTalentLv);
    Costs(Diamonds(CGsCfg::UpTalentTypeNeed), c2s_hero::kTalentRefresh, U8{kRefreshTalentType}, maribel.GetObjId());
    Costs(Diamonds(CGsCfg::UpTalentValueNeed), c2s_hero::kTalentRefresh, U8{kRefreshTalentValue}, maribel.GetObjId());
}

TEST_P(PricesTest, OfItems) {
    constexpr uint32_t kGreenBlade = 1009;  // made of other items
    constexpr uint8_t kSlot = 0;
    const CGsItem& rules = *ItemSystem_Shared();
    Price price = {};
    int gold = 0;
    // The rules work out the price of two pieces and fill in the items and the gold.
    ASSERT_TRUE(rules.GetSynthesisItem(&User(), kGreenBlade, 2, price.items, gold));
    price.gold = gold;
    Costs(price, c2s_item::kSynthesise, kGreenBlade, 2);

    constexpr uint32_t kFlask = 2001;  // of experience, for a hero who can still rise
    Costs(Items(kFlask, 2), c2s_item::kUseExpItems, SExpItemUse{kFlask, {{106, 2}}});

    constexpr uint32_t kFromShards = 1025;
    const SItemSynthesis& shards = *rules.GetItemSynthesis(kFromShards);
    // One kind of shard is all that this recipe needs, so its first entry is the whole price.
    Costs({shards.needGold, 0, {{shards.itemIds[0], shards.itemCounts[0]}}}, c2s_item::kSynthesise, kFromShards, 1);

    const auto& calls = HeroSystem_Shared()->AllCallHeroes();
    const uint32_t soulId = HeroSystem_Shared()->FindCallHero(101)->soulId;
    ASSERT_FALSE(calls.empty());
    // An exchange that leaves the new hero open, with 0 as the last value, costs souls and
    // diamonds. Naming hero 102 costs another number of souls, and Costs then also checks that no
    // diamonds are taken.
    price = Items(soulId, CGsCfg::RandomCost);
    price.diamonds = CGsCfg::RandomOneDiamond;
    Costs(price, c2s_item::kChangeChip, 1, 101u, 0u);
    Costs(Items(soulId, CGsCfg::costchipnum), c2s_item::kChangeChip, 1, 101u, 102u);

    const int perPlace = 3;
    GroupUserInfo& bond = *CGsGroupMgr::FindGroup(User(), 1);
    const int bondLevel = bond.level;
    bond.luck = 100;  // one level is sure, and uses it up
    // Two of the three places are filled with the same soul and the last stays empty, which makes
    // 2 * 3 = 6 souls.
    Costs(Items(soulId, 2 * perPlace), c2s_group::kLevelUp, bond.id,
          SGroupMaterials{static_cast<int32_t>(soulId), static_cast<int32_t>(soulId), 0});
    EXPECT_EQ(bond.level, bondLevel + 1);
    EXPECT_EQ(bond.luck, 0);

    constexpr int32_t kAldric = 0;
    CGameNpc& hero = *User().GetHeroes().GetHero(kAldric);
    CItemInstance* piece = hero.Equipment().GetEquip(kSlot);
    ASSERT_TRUE(piece);
    SItemPiles dust;
    dust.push_back({4001, 1});
    uint32_t exp = 0;
    // The rules get the same single dust as the request, and fill in the gold for it.
    ASSERT_TRUE(rules.CheckCanSmith(&User(), piece, {{4001, 1}}, &gold, &exp));
    price = Items(4001, 1);
    price.gold = gold;
    Costs(price, c2s_item::kSmith, kSlot, U8{kAldric}, dust);
    int diamonds = 0;
    // Asked only after the dust has been used, so that the price is that of the piece as it is
    // now.
    ASSERT_TRUE(rules.CheckOneKeySmith(&User(), hero.Equipment().GetEquip(kSlot), &diamonds));
    Costs(Diamonds(diamonds), c2s_item::kSmithFully, kSlot, U8{kAldric});
}

TEST_P(PricesTest, OfMarks) {
    using Marks = CGsMarkMgr;
    const uint32_t stone = Marks::Setting("item_id");
    // Turns a price of the mark rules into one for Costs, with the stone as its only item.
    const auto of = [stone](const SMarkPrice& price) {
        return Price{price.gold, price.diamonds, {{stone, price.items}}};
    };
    constexpr U8 kPlace = kLeftMark;
    // The mark must be engraved before it can be found, levelled or washed.
    Ask(c2s_mark::kEngrave, kPlace, U8{1});
    MarkUserInfo& mark = *Marks::FindMark(User(), kPlace);
    Grant(Leona(), {{static_cast<int32_t>(stone), 400}}).clear();
    // Washing and clearing each need a mark of a certain level, so the mark is raised to the
    // higher of the two. Each step is paid at the price of the level it starts from.
    while (mark.level < std::max(Marks::Setting("wash_level"), Marks::Setting("clear_level"))) {
        const int level = mark.level;
        Costs(of(Marks::GetMarkUpCost(level)), c2s_mark::kLevelUp, kPlace);
        // A level that does not rise ends the test here, as the loop would otherwise go on without
        // end.
        ASSERT_GT(mark.level, level);
    }
    for (const uint8_t mode : {kWashForGold, kWashForDiamonds}) {
        // The rules name both currencies for a wash, of which the chosen mode takes one. The other
        // is set to 0, so Costs expects it to be untouched.
        SMarkPrice price = Marks::GetMarkWashCost(mark.level);
        (mode == kWashForGold ? price.diamonds : price.gold) = 0;
        Costs(of(price), c2s_mark::kWash, kPlace, mode);
        // The outcome is dropped, which settles this wash before the next request for the mark.
        Ask(c2s_mark::kSettle, kPlace, U8{kDropWash});
    }
    Costs(Diamonds(Marks::GetMarkClearCost(mark.level)), c2s_mark::kClear, kPlace);
}

// Tickets, further fights and help in them.
TEST_P(PricesTest, OfFights) {
    CGameUser& user = User();
    // The boss can be met only at certain times, so the clock goes on by the hour until he is
    // there.
    const CGsWorldBossMgr& boss = *WorldBossSystem_Shared();
    while (!boss.GetShowTime().isOpen) clock.Pass(3600 * 1000);
    Ask(c2s_world_boss::kOpen);
    Costs(Gold(boss.PowerGold(user)), c2s_world_boss::kUpPower, U8{kPowerForGold});
    // A fight is begun and ended, which leaves a cooling time that can be bought off below.
    Ask(c2s_world_boss::kStartFight, LineUp{0, kNoHero, kNoHero, kNoHero, kNoHero});
    Ask(c2s_world_boss::kEndFight, 1, 1);
    Costs(Diamonds(boss.PowerDiamonds(user)), c2s_world_boss::kUpPower, U8{kPowerForDiamonds});
    Costs(Diamonds(CGsWorldBossMgr::CoolTimePrice(user)), c2s_world_boss::kCoolTime);

    Costs(Diamonds(CGsPveOrvikMgr::Setting("search_cost")), c2s_pve_orvik::kSearch);
    user.pveOrvik.coolDownEnd = clock.Seconds() + 60;
    Costs(Diamonds(CGsPveOrvikMgr::Setting("cool_cost")), c2s_pve_orvik::kEndCoolDown);
    // The boundary: an end equal to the present second counts as passed, so the request takes
    // nothing.
    user.pveOrvik.coolDownEnd = clock.Seconds();  // it has just passed
    const int diamonds = user.data.diamonds;
    Ask(c2s_pve_orvik::kEndCoolDown);
    EXPECT_EQ(user.data.diamonds, diamonds);
    user.pveOrvik.fights = 100;
    Costs(Diamonds(CGsPveOrvikMgr::GetFightPrice(user)), c2s_pve_orvik::kBuyFight);
    Costs(Diamonds(CGsLBSMgr::GetPrice(user)), c2s_lbs::kBuyNum);
    Costs(Diamonds(CGsOrvikMgr::GetBuyPrice(user)), c2s_orvik::kBuyNum);
    Costs(Diamonds(CGsMiningMgr::GetNeedBuyGold(user)), c2s_mining::kBuyPlunders);
    Ask(c2s_tower::kEnter);
    // There must be floors to climb fast, or the rules would name no price; the 0 in its place
    // would fail in Costs.
    user.tower.bestFloor = 20;
    Costs(Diamonds(CGsBabelMgr::FastPrice(user).value_or(0)), c2s_tower::kClimbFast);
    // The tickets are used up before one more is bought.
    FindExploreTickets(user, 0)->count = 0;
    Costs(Diamonds(CGameSystemExplore::TicketPrice(user, 0).value_or(0)), c2s_explore::kBuyTickets, U8{0});
    constexpr int32_t kIsland = 211;
    // Only a stage that has been won can be swept, so the stars are given directly. Two sweeps
    // then cost two tickets besides the items.
    user.GetBattle().AddBattleStar(kIsland, 3);
    const int tickets = FindExploreTickets(user, 0)->count;
    Costs(Items(GetRaidsId(), 2 * GetRaidCount()), c2s_battle::kSweepExplore, kIsland, 2);
    EXPECT_EQ(FindExploreTickets(user, 0)->count, tickets - 2);
    // With a free ticket left there would be nothing to pay.
    user.GetExploreSD()[0].tickets[0].free = 0;
    Costs(Diamonds(CGameSystemExplore::GetSDBuyRmb(&user, 0, 0).price), c2s_explore::kBuySpecial, SSpecialTicket{});

    constexpr uint32_t kEliteStage = 101;
    const SNodeInfo& stage = *BattleSystem_Shared()->FindSubBattleInfo(kEliteStage);
    user.GetBattle().AddBattleStar(kEliteStage, 3);
    // All plays of the stage are used up, so that more can be bought at the first price of the VIP
    // level. The sweep afterwards needs these new plays, so the order matters.
    for (int i = 0; i < stage.fightNum; ++i) user.GetBattle().AddSubBattlePlayCount(kEliteStage, nullptr);
    Costs(Diamonds(user.GetVipInfo()->resetDungeon.at(0)), c2s_battle::kBuyPlays, int32_t{kEliteStage});
    Costs(Items(GetRaidsId(), 2 * GetRaidCount()), c2s_battle::kSweep, int32_t{kEliteStage}, U8{2});
}

TEST_P(PricesTest, OfOffers) {
    CGameUser& user = User();
    Costs(Diamonds(CGsCfg::growDiamond), c2s_shop::kBuyGrowth);
    Costs(Diamonds(CGameSystemShop::GetVipPacksInfo(3)->FullPrice()), c2s_shop::kVipPacks, U8{3});
    Costs(Diamonds(user.GetShops().loginOffer.FullPrice()), c2s_shop::kLoginShop);
    Ask(c2s_shop::kBuyPackage, 0u);  // the first request of all readies the goods, whatever it asks for
    // A copy, so that the price and the id stay the same whatever the purchases do to the list.
    const SPackageInfo package = ShopSystem_Shared()->GetPackageInfo().packages.at(0);
    Costs(Diamonds(package.FullPrice()), c2s_shop::kBuyPackage, package.id);
    for (const bool ten : {true, false}) {
        for (const uint8_t kind : {kGoldLottery, kDiamondLottery}) {
            // A free draw is used up first, and the price is asked for again afterwards.
            if (PriceOfDraw(user, kind, ten) == 0) Ask(c2s_lottery::kDraw, kind, ten);
            const int price = PriceOfDraw(user, kind, ten);
            Costs(kind == kGoldLottery ? Gold(price) : Diamonds(price), c2s_lottery::kDraw, kind, ten);
        }
    }
    Costs(Diamonds(ResFindGoldHand(1)->diamonds), c2s_golden_hand::kUse);
    // The plus turns the literal into a pointer, as the template would otherwise take it for an
    // array of characters. This first change is not checked for a price; RenamePrice is read after
    // it, when the next one is due.
    Ask(c2s_misc::kChangeName, +"Wanda");
    Costs(Diamonds(RenamePrice(user)), c2s_misc::kChangeName, +"Leona");
    Costs(Diamonds(user.GetVipInfo()->buyBp.at(0)), c2s_misc::kBuyBp);
    // Points are bought when none are left.
    user.skillPoints.points = 0;
    Costs(Diamonds(SkillPointPrice(user).value_or(0)), c2s_misc::kBuySp);
    user.data.level = 50;  // she can still rise
    user.absence.exp = 1000;
    Costs(Diamonds(AbsencePrice(user).value_or(0)), c2s_absence::kBuyAgain);
}

TEST_P(PricesTest, OfCompany) {
    Costs(Diamonds(int{GetSpecialSetting("family", "create_diamond")}), c2s_family::kCreate, +"Otters",
          +"emblem_2.png");
    Ask(c2s_family::kChangeName, +"Herons");  // the first time is free
    Costs(Diamonds(int{GetSpecialSetting("family", "change_name_diamond")}), c2s_family::kChangeName, +"Egrets");

    const SCampWarSettings& war = CampWarSystem_Shared()->GetSettings();
    Ask(c2s_camp_war::kOpen);
    // She must belong to a camp before she can give to it.
    Ask(c2s_camp_war::kJoin, U8{1});
    for (int32_t i = 0; i < SCampWarSettings::kDonations; ++i) {
        const int price = war.donationCosts[i];
        // The last kind of donation is paid in diamonds, those before it in gold.
        Costs(i == SCampWarSettings::kDonations - 1 ? Diamonds(price) : Gold(price), c2s_camp_war::kDonate, i);
    }
    Ask(c2s_camp_war::kOpenCourt);  // its head is made up, and opens the banquet
    // With her stamina at 0, a full bar cannot be a reason to refuse the meals.
    User().stamina.points = 0;
    Costs(Gold(war.mealCosts.at(0)), c2s_camp_war::kEat, 0);
    Costs(Diamonds(war.mealCosts.at(3)), c2s_camp_war::kEat, 3);

    constexpr uint32_t kRest = 100;
    Grant(Leona(), {{war.cureItem, 1}}).clear();
    CampWarUserData& record = *GetCampWars().MemberOf(Leona()).record;
    // Each cure heals the hero, so he is enlisted and wounded again for each way of paying.
    for (const ECampCure payment : {kCureForGold, kCureForDiamonds, kCureForItems}) {
        const CampWarUserData::Hero hero = record.Enlist(101);
        hero->state = kCampHeroWounded;
        hero->cureUntil = clock.Seconds() + kRest;
        // Only the price in gold grows with the time that is left: 100 seconds cost 100 *
        // cureGold. The clock stands still until the request, so the amount is exact.
        const Price price = payment == kCureForGold       ? Gold(int64_t{kRest} * war.cureGold)
                            : payment == kCureForDiamonds ? Diamonds(war.cureDiamonds)
                                                          : Items(war.cureItem, 1);
        Costs(price, c2s_camp_war::kCure, SCampCure{payment, {static_cast<int32_t>(hero->heroId)}});
    }
    // One diamond must remain: if leaving costs 500, she is refused with 500 and keeps 1 of 501.
    // This comes last, as she is in no camp afterwards.
    Costs({0, war.treasonDiamonds, {}, 1}, c2s_camp_war::kLeaveCamp);
}

}  // namespace
}  // namespace localserver
