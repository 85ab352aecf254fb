// The requests for heroes, items and groups against the local servers: after each both ends must know the same player.

#include "client/core/requests.h"
#include "client/systems/group_client.h"
#include "client/systems/hero_client.h"
#include "client/systems/item_client.h"
#include "common/battle/skill/skill_container.h"
#include "common/data/group_table.h"
#include "common/data/script_config.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/item/equipment.h"
#include "common/model/user/whole_form.h"
#include "common/protocol/hero.h"
#include "common/protocol/item.h"
#include "common/systems/hero/hero_container.h"
#include "localserver/areas.h"
#include "tests/client/online_test.h"

namespace {

// Sends a veteran player's item, hero and group requests to local servers and compares both ends
// after the answers. SetUp logs in, so a test starts with a loaded user. Requests that should
// succeed go through the client systems and are followed by ExpectSame, which lets the link settle
// before it compares. Requests that should be refused go through Demand, which makes no comparison
// of its own. State carries over within a test, so later steps depend on what earlier ones have
// spent or gained.
class HeroItemTest : public OnlineTest {
protected:
    void SetUp() override {
        OnlineTest::SetUp();
        ASSERT_TRUE(ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame());
    }

    static CHeroContainer& Heroes() { return GetUser()->GetHeroes(); }
    static CBagMgr& Bag() { return GetUser()->GetBags(); }
    // Dereferences what the lookup finds, so the npc id must belong to a hero that is in the
    // roster at that moment.
    static CGameNpc& HeroOf(uint32_t npcId) { return *Heroes().FindHeroByIndex(npcId); }
    // The tests know npc ids while many client calls want a hero's place in the container, so this
    // goes from npc id to object id to place.
    static int IndexOf(uint32_t npcId) {
        int index = -1;
        Heroes().FindHero(HeroOf(npcId).GetObjId(), &index);
        return index;
    }
    static int Count(uint32_t itemId) { return Bag().GetItemCount(itemId); }

    // Purse, heroes and bag as both ends would write them, and no wait that has not ended.
    void ExpectSame(const char* after) {
        SCOPED_TRACE(after);
        // Answers still under way would look like differences, so the link has to be quiet before
        // anything is compared. A failed ASSERT leaves only this method; the test itself goes on
        // with its next line.
        ASSERT_TRUE(Settle());
        EXPECT_TRUE(App()->Link().AwaitedReplies().IsEmpty());
        EXPECT_TRUE(WholeForm(*GetUser()) == servers.WholeUser(kRole));
        EXPECT_EQ(GetUser()->data.money, Player().money);
    }
    // Past the client's own checks.
    template <class Request, class... Fields>
    void Demand(const Request& request, const Fields&... fields) {
        Ask(request, fields...);
        // The result is dropped: whether the servers refused the request shows only when the test
        // compares the player afterwards.
        Settle();
    }
};

TEST_F(HeroItemTest, ItemsAreUsedSoldAndMade) {
    int count = 10;
    int grid = 0;
    ASSERT_TRUE(Bag().GetItemWithIndex(2008, &grid));
    ASSERT_TRUE(ItemSystem()->SendUseItem(2008, grid, count));
    ExpectSame("ten boxes");
    // Rests on the account holding 50 of these boxes at login: 50 - 10 = 40.
    EXPECT_EQ(Count(2008), 40);
    EXPECT_FALSE(ItemSystem()->NewItems().empty());

    const int money = GetUser()->data.money;
    const CItemInstance& sword = *Bag().GetItemWithIndex(1017);
    // Copied before the sale, which may change or remove the stack that sword refers to. With a
    // sell value of 25, three pieces must add 75 to the purse.
    const int price = static_cast<int>(sword.itemClass->sellValue);
    ASSERT_TRUE(ItemSystem()->SendSellItem(sword.objId, 3));
    ExpectSame("a sale");
    EXPECT_EQ(GetUser()->data.money, money + 3 * price);
    // 1018 is listed twice; the repeat must leave both ends with the same purse and neither kind
    // in the bag.
    ASSERT_TRUE(ItemSystem()->SendSellItem({1018, 1018, 1019}));
    ExpectSame("a sale of all");
    EXPECT_EQ(Count(1018) + Count(1019), 0);

    // Counted after the boxes were opened, since they may have brought some of these; the
    // synthesis must add exactly 2 to that.
    const int fromBoxes = Count(1009);
    ASSERT_TRUE(ItemSystem()->OnItemSynthesis(1009, 2));
    ExpectSame("a synthesis");
    EXPECT_EQ(Count(1009), fromBoxes + 2);

    ASSERT_TRUE(ItemSystem()->SendUseExpItem(2001, {{116, 5}, {117, 60}}));
    ExpectSame("potions for two heroes");
    EXPECT_GT(HeroOf(116).GetLevel(), 1);
}

TEST_F(HeroItemTest, EquipmentIsPutOnAndSmithed) {
    const int hazel = IndexOf(109);
    ASSERT_TRUE(ItemSystem()->SendKeyEquip(hazel));
    ExpectSame("all pieces at once");
    EXPECT_TRUE(HeroOf(109).Equipment().CheckAllEquip());

    CGameNpc& pip = HeroOf(116);
    pip.Equipment().loadCanEquipIndex();
    ASSERT_TRUE(ItemSystem()->SendEquip(pip.Equipment().GetEquipIndex(0), 0, IndexOf(116)));
    ExpectSame("one piece");
    EXPECT_TRUE(HeroOf(116).Equipment().GetEquip(0));
    const int combat = HeroOf(116).GetHeroCombat();
    HeroOf(116).data.Recompute();
    EXPECT_EQ(HeroOf(116).GetHeroCombat(), combat) << "all that it adds counts at once, without a window too";

    const int aldric = IndexOf(101);
    // These piles are the 20 * 10 + 3 * 50 = 350 points that kFed counts below, so the two have to
    // be changed together.
    ASSERT_TRUE(ItemSystem()->OnItemSmithing({{4001, 20}, {4002, 3}}, 0, aldric));
    ExpectSame("smithing");
    int bought = 0;
    // Called only for its last argument, the points that would have to be bought. It must be asked
    // before the smithing, because a piece at its highest level leaves nothing to buy.
    ItemSystem()->CheckOneKeySmith(GetUser(), HeroOf(101).Equipment().GetEquip(1), nullptr, &bought);
    ASSERT_TRUE(ItemSystem()->OnItemKeySmithing(1, aldric));
    ExpectSame("smithing to the end");
    const CItemInstance& piece = *HeroOf(101).Equipment().GetEquip(1);
    EXPECT_EQ(piece.equip->level, piece.itemClass->itemMaxLevel);

    // An advance returns half of the points as dust, whether they were paid in dust or in diamonds.
    constexpr int kFed = 20 * 10 + 3 * 50;
    constexpr int kWorth = 200;  // of one 4003
    const int dust = Count(4003);
    ASSERT_TRUE(HeroSystem()->OnHeroAdvanced(aldric));
    ExpectSame("an advance");
    // Both divisions drop their remainder. With 1300 points bought, (350 + 1300) / 2 = 825, and
    // 825 / 200 gives 4 pieces.
    EXPECT_EQ(Count(4003), dust + (kFed + bought) / 2 / kWorth);
}

TEST_F(HeroItemTest, HeroesAreSummonedAndGrow) {
    const int heroes = Heroes().GetHeroCount();
    ASSERT_TRUE(HeroSystem()->OnCallHero(118));
    ExpectSame("a summons");
    ASSERT_EQ(Heroes().GetHeroCount(), heroes + 1);

    const int combat = HeroOf(101).GetHeroCombat();
    ASSERT_TRUE(HeroSystem()->OnHeroAdvanced(IndexOf(101)));
    ExpectSame("an advance");
    EXPECT_GE(HeroOf(101).GetHeroCombat(), combat);
    EXPECT_TRUE(HeroOf(101).Skills().GetTalentSkill());

    ASSERT_TRUE(HeroSystem()->OnHeroEvolution(IndexOf(102)));
    ExpectSame("an evolution");
    EXPECT_EQ(HeroOf(102).data.starLevel, 5);

    const uint32_t skill = HeroOf(113).Skills().GetColorSkill(0)->id;
    const uint8_t level = HeroOf(113).Skills().FindSkill(skill)->level;
    // The request names the level to reach, not the number of steps. The sum of a uint8_t and 4 is
    // an int, which braces don't narrow without the cast.
    ASSERT_TRUE(HeroSystem()->SendSkillsLevel({{skill, static_cast<uint8_t>(level + 4)}}, IndexOf(113)));
    ExpectSame("four skill levels");
    EXPECT_EQ(HeroOf(113).Skills().FindSkill(skill)->level, level + 4);
    // More than there are points: the player gets as many as possible, and sees how many.
    ASSERT_TRUE(HeroSystem()->SendSkillsLevel({{skill, uint8_t{99}}}, IndexOf(113)));
    // Only the agreement of both ends is checked here, not the level that was reached.
    ExpectSame("too many skill levels");

    for (int i = 0; i < 9; ++i) {
        ASSERT_EQ(HeroSystem()->SendTalentLvUp(103), kTalentOk) << i;
        ExpectSame("a talent level");
    }
    ASSERT_EQ(HeroSystem()->SendTalentRefresh(103, kRefreshTalentValue), kTalentOk);
    ExpectSame("a talent's value");
    // Copied because the next refresh overwrites it; that refresh must bring a different type, not
    // merely draw again.
    const uint8_t type = HeroOf(103).talent.type;
    ASSERT_EQ(HeroSystem()->SendTalentRefresh(103, kRefreshTalentType), kTalentOk);
    ExpectSame("a talent's type");
    EXPECT_NE(HeroOf(103).talent.type, type);
}

TEST_F(HeroItemTest, StonesAreExchanged) {
    const int stones = Count(3102);
    ASSERT_TRUE(ItemSystem()->OnChangeChip(5, 101, 102));
    ExpectSame("a directed exchange");
    // Hero 101's stones, 3101, pay for hero 102's, 3102. If getchipnum were 2, five exchanges
    // would bring 10.
    EXPECT_EQ(Count(3102), stones + 5 * CGsCfg::getchipnum);
    // A target of 0 leaves the choice to chance, so no count of a certain stone can be expected
    // afterwards.
    ASSERT_TRUE(ItemSystem()->OnChangeChip(5, 101, 0));
    ExpectSame("a random exchange");

    // A stack that can hold no more: nothing is paid for what would be lost.
    const int most = Bag().GetItemWithIndex(3102)->itemClass->maxCount;
    // Fills the stack to its limit: with a limit of 999 and 20 in the bag, 979 are given.
    ASSERT_TRUE(servers.Give(kRole, localserver::Gift::kItem, most - Count(3102), 3102));
    ExpectSame("a full stack");
    const int price = Count(3101);
    ASSERT_TRUE(ItemSystem()->OnChangeChip(5, 101, 102));
    ExpectSame("an exchange into a full stack");
    EXPECT_EQ(Count(3101), price);
}

// A hero's attributes are in no form: each end works them out, also after a reconnect.
TEST_F(HeroItemTest, GroupsMakeTheirHeroesStronger) {
    const GroupUserInfo* group = CGsGroupMgr::FindGroup(*GetUser(), 1);
    ASSERT_TRUE(group && group->level == 1);
    const int attack = HeroOf(101).data.Value(kAttrPhyA);
    int attempts = 0;
    // An attempt may leave the level at 1, so it is repeated, at most 29 times. The group is
    // looked up afresh each time, since an answer may replace the record that the first pointer
    // names.
    while (CGsGroupMgr::FindGroup(*GetUser(), 1)->level == 1 && ++attempts < 30) {
        ASSERT_TRUE(GroupSystem()->Send_GroupUpLevel(1, {3101, 3102, 3103}));
        ExpectSame("an attempt");
    }
    ASSERT_EQ(CGsGroupMgr::FindGroup(*GetUser(), 1)->level, 2);
    const int raised = HeroOf(101).data.Value(kAttrPhyA);
    EXPECT_GT(raised, attack);

    ASSERT_TRUE(DropConnection() && AwaitReconnect());
    EXPECT_EQ(HeroOf(101).data.Value(kAttrPhyA), raised);
    EXPECT_EQ(CGsGroupMgr::FindGroup(*GetUser(), 1)->level, 2);
    ExitApp();
    // After the restart only what was stored is left, so the same attack value shows that the
    // group's level was saved and its bonus worked out again.
    ASSERT_TRUE(RestartServers() && ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame());
    EXPECT_EQ(HeroOf(101).data.Value(kAttrPhyA), raised);
}

// Each is refused completely, and nobody keeps waiting.
TEST_F(HeroItemTest, WhatTheRulesForbidChangesNothing) {
    const std::string before = servers.WholeUser(kRole);
    // An object id, unlike the place in the roster that the same name holds in the smithing test.
    const uint32_t aldric = HeroOf(101).GetObjId();
    // The fields are item, grid, count and the hero's place, as the potion request below shows.
    Demand(c2s_item::kUse, SItemUse{2008, 1, 5000, 999});
    Demand(c2s_item::kUse, SItemUse{1017, 0, -1, 0});
    int potions = 0;
    ASSERT_TRUE(Bag().GetItemWithIndex(2001, &potions));
    Demand(c2s_item::kUse, SItemUse{2001, potions, 1, IndexOf(117)});
    Demand(c2s_item::kEquip, uint32_t{1040}, int32_t{77}, int32_t{0});
    Demand(c2s_item::kEquip, uint32_t{1040}, int32_t{0}, int32_t{-5});
    // A recipe that takes two of a material would need 4,000,000,000 of it, more than a 32-bit int
    // can hold.
    Demand(c2s_item::kSynthesise, uint32_t{1009}, int32_t{2000000000});
    Demand(c2s_item::kSell, uint32_t{1}, int32_t{-3});
    Demand(c2s_item::kSmith, uint8_t{9}, uint8_t{200}, SItemPiles{{{4001, 1}}});
    // The two piles add up to 1, so a check of the sum alone would accept them; the negative pile
    // has to be refused for itself.
    Demand(c2s_item::kSmith, uint8_t{0}, uint8_t{0}, SItemPiles{{{4001, -1}, {4001, 2}}});
    Demand(c2s_item::kChangeChip, int32_t{3}, uint32_t{101}, uint32_t{0});
    Demand(c2s_item::kChangeChip, int32_t{1}, uint32_t{101}, uint32_t{101});
    Demand(c2s_item::kChangeChip, int32_t{1}, uint32_t{126}, uint32_t{0});  // a hero that the player doesn't have
    Demand(c2s_item::kUseExpItems, SExpItemUse{2001, {{101, -1}}});
    Demand(c2s_hero::kCall, uint32_t{130});
    Demand(c2s_hero::kAdvance, uint32_t{0});
    Demand(c2s_hero::kEvolve, HeroOf(105).GetObjId());
    Demand(c2s_hero::kTalentRefresh, ETalentRefresh{3}, aldric);
    // One comparison covers every request above: a single one that took effect would change the
    // stored user, though this wouldn't tell which it was.
    EXPECT_EQ(servers.WholeUser(kRole), before);
    ExpectSame("all refusals");
}

}  // namespace
