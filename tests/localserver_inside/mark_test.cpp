/*
 * Checks the marks of a player on a running server: engraving, raising, washing and clearing, what
 * they cost and what they add to the heroes. SetUp makes a rich player of level 60 with 200
 * stones. The tests then send the client's requests with Ask and read the outcome straight from
 * the user. Many requests are sent twice or against a rule, since a refused one must change
 * nothing and cost nothing.
 */
#include "common/protocol/mark.h"

#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/mark/mark_system.h"
#include "tests/localserver_inside/probe.h"

namespace localserver {
namespace {

constexpr uint8_t kDragon = 7;
constexpr uint8_t kLion = 1;

class MarkServerTest : public ProbeTest {
protected:
    void SetUp() override {
        ProbeTest::SetUp();
        m_visit = Enter();
        User().data.level = 60;
        m_visit = Enter();  // for the other bonuses of that level
        User().data.money = User().data.diamonds = 1'000'000;
        Grant(Probe::Annika(), {{CGsMarkMgr::Setting("item_id"), 200}}).clear();
    }

    static CGameUser& User() { return *Probe::Annika().user; }
    static MarkUserInfo& Mark(int place) { return *CGsMarkMgr::FindMark(User(), place); }
    static int Stones() { return User().GetBags().GetItemCount(CGsMarkMgr::Setting("item_id")); }
    static void Raise(uint8_t place, int level) {
        // One request raises the mark by one level. The assertion also ends the loop when a
        // request is refused, which would otherwise go on forever; it leaves only this method, not
        // the test that called it.
        while (Mark(place).level < level) {
            const int before = Mark(place).level;
            Ask(c2s_mark::kLevelUp, place);
            ASSERT_EQ(Mark(place).level, before + 1);
        }
    }
    static std::vector<int> Added() {
        const SCreData& hero = User().GetHeroes().GetHero(0)->data;
        return {hero[kAttrMaxHp].additions, hero[kAttrPhyA].additions, hero[kAttrMagicA].additions};
    }

    Visit m_visit;
};

TEST_F(MarkServerTest, HeroesCarryAMarkOnceAsItGrowsAndIsStoredAndLoseAllOfItWhenItIsCleared) {
    // Taken after both entries of SetUp, so the other bonuses of level 60 are in it already and
    // the differences below come from the mark alone.
    const std::vector<int> bare = Added();
    Ask(c2s_mark::kEngrave, kLeftMark, kDragon);
    Raise(kLeftMark, 10);  // opens the first step: 20 more attack
    const std::vector<int> strong = {bare[0] + 600, bare[1] + 40 + 20, bare[2] + 50};
    EXPECT_EQ(Added(), strong);

    ASSERT_TRUE(Start());
    m_visit = Enter();
    // Neither loading the stored mark nor working the bonuses out again may add it a second time.
    EXPECT_EQ(Added(), strong);
    User().GetHeroes().RefreshBonuses();
    EXPECT_EQ(Added(), strong);

    const int diamonds = User().data.diamonds;
    for (int i = 0; i < 2; ++i) Ask(c2s_mark::kClear, uint8_t{kLeftMark});
    EXPECT_EQ(Added(), bare);
    // The second kClear finds no mark to clear, so the two together cost ten times clear_cost, for
    // a mark of level 10.
    EXPECT_EQ(User().data.diamonds, diamonds - 10 * CGsMarkMgr::Setting("clear_cost"));
}

TEST_F(MarkServerTest, AWashIsPaidOnceAndKeptOnce) {
    Ask(c2s_mark::kEngrave, kLeftMark, kLion);
    Raise(kLeftMark, CGsMarkMgr::Setting("wash_level"));
    const int stones = Stones();
    // The second request comes while the first result still waits to be kept or dropped, so it is
    // refused and stones are paid once.
    for (int i = 0; i < 2; ++i) Ask(c2s_mark::kWash, kLeftMark, kWashForGold);
    EXPECT_EQ(Stones(), stones - CGsMarkMgr::GetMarkWashCost(1).items);

    MarkUserInfo::Entry* entries = Mark(kLeftMark).entries.data();
    entries[0].washedValue = 20;
    entries[0].washResult = -30;
    entries[1].washResult = 7;
    for (int i = 0; i < 2; ++i) Ask(c2s_mark::kSettle, kLeftMark, kKeepWash);
    // 20 - 30 would be -10, but a value stops at 0. The other goes from 0 to 7, and not to 14,
    // because the second kSettle finds nothing left to keep.
    EXPECT_EQ(entries[0].washedValue, 0);
    EXPECT_EQ(entries[1].washedValue, 7);

    Ask(c2s_mark::kWash, kLeftMark, kWashForGold);
    entries[1].washResult = 7;
    Ask(c2s_mark::kSettle, kLeftMark, kDropWash);
    EXPECT_EQ(entries[1].washedValue, 7);

    // With every entry at its potential, a wash is refused before any stones are taken.
    for (MarkUserInfo::Entry& entry : Mark(kLeftMark).entries) entry.washedValue = entry.potential;
    const int left = Stones();
    Ask(c2s_mark::kWash, kLeftMark, kWashForGold);
    EXPECT_EQ(Stones(), left) << "nothing can be gained any more";
}

TEST_F(MarkServerTest, NothingIsGivenAgainstTheRules) {
    Ask(c2s_mark::kEngrave, kLeftMark, kLion);
    // The left place is taken already, the types 0 and 8 lie just outside the range, and so do the
    // places 0 and 3.
    const std::pair<uint8_t, uint8_t> wrong[] = {{kLeftMark, kDragon}, {kRightMark, kLion}, {kRightMark, 0},
                                                 {kRightMark, 8},      {0, kDragon},        {3, kDragon},
                                                 {255, kDragon}};
    for (const auto& [place, type] : wrong) Ask(c2s_mark::kEngrave, place, type);
    EXPECT_EQ(Mark(kLeftMark).type, kLion);
    EXPECT_EQ(Mark(kRightMark).type, 0);

    User().data.level = static_cast<uint16_t>(CGsMarkMgr::Setting("right_open_level") - 1);
    Ask(c2s_mark::kEngrave, kRightMark, kDragon);
    EXPECT_EQ(Mark(kRightMark).type, 0);

    const int gold = User().data.money;
    Ask(c2s_mark::kWash, kLeftMark, kWashForGold);  // its level is too low, as for clearing
    Ask(c2s_mark::kClear, uint8_t{kLeftMark});
    Ask(c2s_mark::kLevelUp, uint8_t{kRightMark});
    User().data.level = 29;
    Ask(c2s_mark::kLevelUp, uint8_t{kLeftMark});
    User().data.level = 60;
    // Set by hand for two checks: no level can be added, and the level no longer stands in the way
    // of a wash, so the one for diamonds fails for want of VIP rank.
    Mark(kLeftMark).level = static_cast<int16_t>(CGsMarkMgr::Setting("max_level"));
    Ask(c2s_mark::kLevelUp, uint8_t{kLeftMark});
    EXPECT_EQ(Mark(kLeftMark).level, CGsMarkMgr::Setting("max_level"));
    Ask(c2s_mark::kWash, kLeftMark, kWashForDiamonds);  // the player isn't a VIP
    EXPECT_EQ(User().data.money, gold);
    EXPECT_EQ(User().data.diamonds, 1'000'000);
    EXPECT_EQ(Mark(kLeftMark).washPending, 0);
}

}  // namespace
}  // namespace localserver
