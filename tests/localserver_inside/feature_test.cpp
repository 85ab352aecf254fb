/*
 * Drives a running server through its clients and a test clock, and checks what a feature plugged
 * into it hears, sends and keeps with a role. Probe is that feature: it notes its calls as words,
 * and Heard() hands them out and forgets them, so a bare Heard() cuts off what came before. The
 * later tests turn to Grant, which returns the rewards it could not give, and to reading roles
 * that aren't online.
 */
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/item/item_tables.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "common/systems/hero/roster_bonus.h"
#include "common/systems/item/item_system.h"
#include "tests/localserver_inside/probe.h"

namespace localserver {
namespace {

constexpr uint64_t kDayMs = 24 * 3600'000;

class FeatureTest : public ProbeTest {};

TEST_F(FeatureTest, WhatItSendsOnTheWayInFollowsTheEntry) {
    Probe::running->talks = true;
    const Visit visit = Knock();
    visit.peer->Hear(s2c::kKusoTime);
    const std::string entry = visit.peer->Next();
    const std::string joined = Command(kNote, +"with entry");
    // The note for the way in stands at the tail of the entry message, so the first two bytes and
    // the end are compared and what lies between is passed over. The other three notes follow as
    // messages of their own, in this order.
    EXPECT_EQ(entry.substr(0, 2) + entry.substr(entry.size() - joined.size()), Bytes(s2c::kEnterGame) + joined);
    for (const char* note : {"enter", "day", "whole"}) EXPECT_EQ(visit.peer->Next(), Command(kNote, note));
}

TEST_F(FeatureTest, HearsOfEveryWholeUserAndEveryLostLinkOnce) {
    const Visit visit = Enter();
    Heard();
    Probe::Annika().State<int>() = 7;
    Probe::running->talks = true;

    Peer back(*this, ports.firstGame);  // while the old link seems sound
    back.Say(c2s::kReconnect, visit.secret);
    back.Hear(s2c::kReconnectRet);
    EXPECT_EQ(back.Next(), Command(kNote, +"lost"));
    back.Hear(s2c::kEnterUpdate);
    EXPECT_EQ(back.Next(), Command(kNote, +"whole"));
    EXPECT_EQ(Heard(), "lost whole ");
    Probe::running->talks = false;

    servers.Switch("Annika");
    const auto order = back.Hear<SConnectAcross>(s2c::kConnectAcross);
    // This drop brings no "lost", since the player is on the way across: the next Heard() has one
    // "whole" for the arrival and one for SendWholeUser.
    servers.Drop("Annika");
    Peer across(*this, order.server.port);
    across.Say(c2s::kJoinAcross, SJoinAcross{1, Probe::Annika().roleId, order.key});
    across.Hear(s2c::kEnterUpdate);
    Probe::Annika().SendWholeUser();
    EXPECT_EQ(Heard(), "whole whole ");

    servers.Drop("Annika");
    Tick();
    Tick();
    EXPECT_EQ(Heard(), "lost ");
    // The state outlives the lost link and goes with "leave", which comes only when the player
    // enters anew: 7 before Enter(), 0 after it.
    EXPECT_EQ(Probe::Annika().State<int>(), 7);
    Enter();
    EXPECT_EQ(Heard(), "leave enter whole ");
    EXPECT_EQ(Probe::Annika().State<int>(), 0);
}

TEST_F(FeatureTest, ADayChangesOnceEvenWhileTheServersAreOff) {
    Enter();
    servers.Stop();
    Heard();
    clock.Pass(3 * kDayMs);
    ASSERT_TRUE(Start());
    Enter();
    ASSERT_TRUE(Start());
    const Visit visit = Enter();
    // Three days off make one "midnight" and one "day", not three. The second Start falls on the
    // same day, so the stay after it has no "day".
    EXPECT_EQ(Heard(), "midnight enter day whole lost leave enter whole ");

    // The player stays through the night.
    clock.Pass(kDayMs);
    Tick();
    EXPECT_EQ(Heard(), "midnight day ");
    clock.Pass(1000);
    Tick();
    EXPECT_EQ(Heard().find("day"), std::string::npos);
}

TEST_F(FeatureTest, NoRequestMeetsYesterdaysCounters) {
    const Visit visit = Enter();
    CGameUser& user = *Probe::Annika().user;
    user.stamina.purchases = 1;
    --user.days.lastReset;  // the day has changed, and the player's own timer hasn't noticed it yet
    visit.peer->SayBytes(Command(kPay, 1));
    Until([&] { return Probe::PaidBy(user) == 1; });
    EXPECT_EQ(user.stamina.purchases, 0);
}

TEST_F(FeatureTest, PiecesThatDoNotStackAreGrantedOneByOneOrNotAtAll) {
    std::ostringstream table;
    table << std::ifstream(TOLVARNE_ASSETS "/itemtalbe.csv").rdbuf();
    folder.Write("itemtalbe.csv", table.str() + "9000,Relic,,,,1,1,1,1,0,1,1\n");
    ASSERT_TRUE(Start());
    const Visit visit = Enter();
    Player& player = Probe::Annika();

    // A count of zero or below gives nothing and isn't returned as refused, so the bag gets just
    // the three of the first reward.
    EXPECT_TRUE(Grant(player, {{9000, 3}, {9000, 0}, {9000, INT32_MIN}}).empty());
    // With the three relics this makes exactly kGridCount pieces, which leaves no grid for
    // anything else. The reward comes back whole, and the count stays at 3.
    const std::vector<SReward> tooMany = {{9000, CBag::kGridCount - 3}};
    EXPECT_EQ(Grant(player, tooMany), tooMany);
    EXPECT_EQ(player.user->GetBags().GetItemCount(9000), 3);
}

TEST_F(FeatureTest, HeroesCarryTheBonusOfWhatItKeepsWithTheirRole) {
    constexpr uint8_t kMagicAttack = 4;
    const CRosterBonus bonus("paid", [](const CGameUser& user, const CGameNpc&) {
        return SBonus{{{kMagicAttack, Probe::PaidBy(const_cast<CGameUser&>(user))}}, {}};
    });
    const auto added = [] { return Probe::Annika().user->GetHeroes().GetHero(0)->data[kAttrMagicA].additions; };
    Enter();
    const int without = added();
    Probe::PaidBy(*Probe::Annika().user) = 30;
    Enter();
    EXPECT_EQ(added(), without + 30);
}

TEST_F(FeatureTest, GrantsByCodeAndLosesNothingSilently) {
    const Visit visit = Enter();
    Player& player = Probe::Annika();
    CGameUser& user = *player.user;
    const auto values = [&user] {
        return std::vector<int>{user.data.diamonds, user.data.money, user.data.exp, user.stamina.points,
                                static_cast<int>(user.vip.rewardPoints)};
    };
    std::vector<int> expected = values();
    for (int code = kRewardDiamonds; code <= kRewardVipPoints; ++code) {
        // values() lists its fields in the order of the codes, from 1 on. The amount equals the
        // code, so a reward in the wrong field would show: code 3 must add 3 to exp.
        expected[code - 1] += code;
        EXPECT_TRUE(Grant(player, {{code, code}}).empty());
    }
    EXPECT_EQ(values(), expected);

    Heard();
    const int soul = static_cast<int>(HeroSystem_Shared()->FindCallHero(110)->soulId);
    const int stones = CGameSystemHero::CountSoulsForDuplicate(110);
    // Three copies of one hero: the first becomes the hero, the other two become stones, and one
    // stone comes by itself, hence 2 * stones + 1.
    EXPECT_TRUE(Grant(player, {{HeroRewardCode(110), 2}, {HeroRewardCode(110), 1}, {soul, 1}}).empty());
    EXPECT_TRUE(user.GetHeroes().FindHeroByIndex(110));
    EXPECT_EQ(user.GetBags().GetItemCount(soul), 2 * stones + 1);
    const bool relayed = Probe::running->GetRealm().features.IsRelayed(EVENT_HERO_ADDED);
    EXPECT_EQ(Heard(), relayed ? "" : "whole ");

    const std::vector<SReward> unknown = {{9999, 1}, {HeroRewardCode(9999), 1}, {0, 1}};
    Probe::running->takesOverflow = true;
    // Unknown codes come back in their order even while the probe takes overflow, and it isn't
    // offered them: the next Heard() knows only of the stones.
    EXPECT_EQ(Grant(player, unknown), unknown);
    EXPECT_TRUE(Grant(player, {{soul, INT32_MAX}}).empty());
    EXPECT_EQ(Heard(), "overflow 2147483647 ");
    Probe::running->takesOverflow = false;
    EXPECT_EQ(Grant(player, {{soul, INT32_MAX}, {kRewardGold, 1}}), (std::vector<SReward>{{soul, INT32_MAX}}));
    EXPECT_EQ(user.GetBags().GetItemCount(soul), 2 * stones + 1);

    user.RemoveDiamond(30);
    EXPECT_EQ(Heard(), "spent 30 ");
}

TEST_F(FeatureTest, TheLastFreeGridHasRoomForOneNewKindOfItem) {
    Enter();
    const CGameUser& user = *Probe::Annika().user;
    CBagMgr& bag = Probe::Annika().user->GetBags();
    for (int grid = 0; bag.GetBagSize() < CBag::kGridCount - 1; ++grid) {
        bag.PushItem(ItemSystem_Shared()->CreateItem(1001), grid, kItemLogNone);
    }
    // The two entries of 4003 share one new grid, gold needs none, and the 1001 joins a stack that
    // is there already. Two new kinds would need two grids.
    EXPECT_TRUE(HasRoom(user, {{4003, 1}, {kRewardGold, 1}, {4003, 2}, {1001, 1}}));
    EXPECT_FALSE(HasRoom(user, {{4003, 1}, {4004, 1}}));
}

TEST_F(FeatureTest, ReadsAbsentRolesWithoutTouchingThem) {
    const Visit visit = Enter();
    visit.peer->SayBytes(Command(kPay, 5));
    visit.peer->Next();
    const uint64_t roleId = Probe::Annika().roleId;
    const uint32_t left = TestClock::Seconds();
    Roles& roles = Probe::running->GetRealm().roles;
    EXPECT_EQ(roles.All().at(0).level, 1);
    servers.Give("Annika", Gift::kExp, 500);
    servers.Dismiss("Annika", "");

    clock.Pass(kDayMs);
    Probe::PaidBy(*roles.Read(roleId)) = 99;
    Tick();
    EXPECT_GT(roles.All().at(0).level, 1);
    EXPECT_GT(roles.All().at(0).totalCombat, 0);
    // Read hands out a copy, so the 99 written into the former one is lost and the 5 paid before
    // leaving is still there.
    EXPECT_EQ(Probe::PaidBy(*roles.Read(roleId)), 5);
    EXPECT_EQ(roles.Read(roleId)->absence.leaveTime, left);
    EXPECT_FALSE(roles.Read(roleId + 1));
}

}  // namespace
}  // namespace localserver
