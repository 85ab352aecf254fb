/*
 * Plays a veteran through world boss fights against local servers and checks what the client knows
 * afterwards. A request goes out through the boss system or, with figures of the test's own
 * choosing, straight through Ask, and Settle lets the answers arrive before anything is compared.
 * A fight runs from StartFight through real blows or a bare report to leaving the map, and Open
 * fetches the boss's state anew. The tests move the clock themselves to get past rests and days.
 */
#include "client/systems/world_boss_client.h"

#include "client/core/requests.h"
#include "client/scene/battle/map_client.h"
#include "client/systems/family_client.h"
#include "client/systems/garrison_client.h"
#include "client/systems/mail_client.h"
#include "client/ui/framework/windows.h"
#include "client/ui/line_up/line_up.h"
#include "common/data/vip_table.h"
#include "common/data/world_boss_tables.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/systems/family/family.h"
#include "common/systems/hero/hero_container.h"
#include "localserver/areas.h"
#include "tests/client/online_test.h"

namespace {

// A veteran at the lair, at noon.
class WorldBossTest : public OnlineTest {
protected:
    void SetUp() override {
        OnlineTest::SetUp();
        LogIn();
        ASSERT_TRUE(Boss().CanFight());
    }
    // Kept apart from SetUp because a test that has shut the app down has to log in again. It ends
    // with Open, so the boss's state is there for the first check.
    void LogIn() {
        ASSERT_TRUE(ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame());
        Open();
    }

    // Asked for on each call, so that no reference from before ExitApp is used after the next
    // login.
    static CGsWorldBossMgrClt& Boss() { return *WorldBossSystem(); }
    void Open() {
        Boss().Send_OpenWorldBoss();
        Settle();
    }
    // A refused team is not reported here; tests tell it by GetCurMap() staying null.
    void StartFight(const SFightTeam& team = {{0, 1, 2, kNoHero, kNoHero}, {}}) {
        Boss().Send_StartFight(team);
        Settle();
    }
    // The milliseconds are counted in 32 bits, which hold up to 4,294,967 seconds; a day is
    // 86,400,000 ms.
    void Skip(uint32_t seconds) {  // both ends notice that they have heard nothing for long
        clock.Pass(seconds * 1000);
        Wait(2);
        ASSERT_TRUE(AwaitReconnect());
        Open();
    }
    // Goes round Send_EndFight, which takes no figures, so that a test can claim any damage, even
    // a negative one or one with no fight begun.
    void Report(int32_t damage, int32_t lost) {
        Ask(c2s_world_boss::kEndFight, damage, lost);
        Settle();
    }
    // Call it only once a map has been entered. Null means that no creature there has the boss's
    // id.
    static CGameNpc* FindBoss() {
        for (CGameCreature* creature : MapSystem()->GetCurMap()->GetCreatures()) {
            auto* npc = ObjectCast<CGameNpc>(creature);
            if (npc && npc->GetNpcId() == static_cast<uint32_t>(Boss().GetBoss()->bossId)) return npc;
        }
        return nullptr;
    }
    static int Ceiling() { return ResFindWorldBossMaxDmgInfo(GetUser()->GetLevel())->maxDamage; }
};

TEST_F(WorldBossTest, AFightIsReportedAsItHasGone) {
    const int32_t hp = Boss().GetFight().hp;
    const CGameNpc& first = *GetUser()->GetHeroes().GetHero(0);
    Boss().Send_UpPower(kPowerForGold);
    Settle();
    ASSERT_TRUE(Boss().GetFight().hasPower);
    SFightTeam team{{0, kNoHero, 1, kNoHero, kNoHero}, {}};  // a hired hero's place stays free
    StartFight(team);

    CGameNpc* boss = FindBoss();
    ASSERT_TRUE(boss);
    EXPECT_EQ(boss->data.hp, hp);
    EXPECT_EQ(boss->data.Value(kAttrMaxHp), hp);
    // Places keep their index: the team has heroes in places 0 and 2, so place 1 stays empty and
    // the others do not move up.
    CGameNpc* copy = ::App()->selfFightHeroes[0].Get();
    ASSERT_TRUE(copy && !::App()->selfFightHeroes[1].Get() && ::App()->selfFightHeroes[2].Get());
    // The bought power shows in the copy that fights, whose attack is more than one and a half
    // times the hero's own.
    EXPECT_GT(copy->data.Value(kAttrPhyA), first.data.Value(kAttrPhyA) * 3 / 2);

    int32_t blow = 1200;
    boss->ReceiveDamage(blow, copy, 0);
    EXPECT_EQ(Boss().GetFightDamage(), 1200);
    EXPECT_LT(Boss().GetWorldBossHpRate(), 100);
    Boss().Send_EndFight();
    // The second end must add nothing: the damage stays 1200 and does not become 2400.
    Boss().Send_EndFight();
    MapSystem()->Leave();
    Settle();
    EXPECT_EQ(Boss().GetFight().damage, 1200u);
    EXPECT_EQ(Boss().GetFight().rank, 4u);  // three rivals have struck harder
    Open();
    EXPECT_FALSE(Boss().GetFight().hasPower);
    EXPECT_LE(Boss().GetFight().hp, hp - 1200);
}

TEST_F(WorldBossTest, AHiredHeroFightsOnceForWhatHeHasCost) {
    for (const FamilyBase& family : FamilyMgrSystem()->GetJoinList()) {
        if (family.joinType == kAdmitsAtOnce) FamilyMgrSystem()->Send_JoinFamily(family.id);
    }
    ASSERT_TRUE(Await([] { return !FamilyHires(*GetUser()).empty(); }));
    SHireOffer offer = FamilyHires(*GetUser()).front();
    // The hired hero takes place 1, which the accepted team below leaves free.
    offer.hire.place = 1;
    const int gold = GetUser()->data.money;
    const auto hire = [&offer] { Garrisons()->Send_GarrisonHero(offer.hire, kLineUpWorldBoss); };
    hire();
    StartFight({{99, kNoHero, kNoHero, kNoHero, kNoHero}, offer.hire});  // the player has no such hero
    EXPECT_FALSE(MapSystem()->GetCurMap());
    hire();
    Settle();
    // The hire was sent twice, yet its price is taken once.
    EXPECT_EQ(GetUser()->data.money, gold - offer.price);

    StartFight({{0, kNoHero, 1, kNoHero, kNoHero}, offer.hire});
    ASSERT_TRUE(MapSystem()->GetCurMap());
    CGameNpc* hired = FindHiredHero(*GetUser(), offer.hire);
    ASSERT_TRUE(hired && hired->GetMap());
    ASSERT_TRUE(DropConnection() && AwaitReconnect());  // the family is read again
    int32_t blow = 700;
    // The pointer was found before the connection broke, so reading the family again must leave
    // the fighting hero in being.
    FindBoss()->ReceiveDamage(blow, hired, 0);
    ASSERT_TRUE(servers.Drop(kRole));
    Boss().Send_EndFight();  // into a connection that is already gone
    MapSystem()->Leave();
    // The report could not get through when it was sent, so it has to follow after the reconnect.
    ASSERT_TRUE(AwaitOverTime(80, [] { return Boss().GetFight().damage > 0; }) && AwaitReconnect());
    EXPECT_EQ(Boss().GetFight().damage, 700u);
}

TEST_F(WorldBossTest, TheServersBelieveOneReportOfAFightAndNoMoreThanAHeroCanDo) {
    const int32_t hp = Boss().GetFight().hp;
    // No fight has begun, so this report counts for nothing.
    Report(1000, 1000);
    EXPECT_EQ(Boss().GetFight().damage, 0u);
    StartFight();
    // This is cut down to the ceiling for the player's level. The next report is for the same
    // fight and is ignored, or the total would be the ceiling plus 1000.
    Report(INT32_MAX, INT32_MAX);
    Report(1000, 1000);
    const auto ceiling = static_cast<uint32_t>(Ceiling());
    EXPECT_EQ(Boss().GetFight().damage, ceiling);
    MapSystem()->Leave();

    StartFight();  // the player's heroes are still resting
    EXPECT_FALSE(MapSystem()->GetCurMap());
    clock.Pass((CGsWorldBossMgr::GetCoolTime() + 1) * 1000);
    StartFight({{0, 0, kNoHero, kNoHero, kNoHero}, {}});  // one hero, twice
    EXPECT_FALSE(MapSystem()->GetCurMap());
    StartFight();
    EXPECT_TRUE(MapSystem()->GetCurMap());
    // A negative figure must not take anything away from the total.
    Report(-5, INT32_MAX);
    EXPECT_EQ(Boss().GetFight().damage, ceiling);
    Open();
    // INT32_MAX was twice given as the second figure and the boss still lives, so that figure is
    // not believed in full either.
    EXPECT_GT(Boss().GetFight().hp, 0);
    EXPECT_LT(Boss().GetFight().hp, hp - Ceiling());
}

TEST_F(WorldBossTest, WhoBeatsHimIsRewardedOnceAndTheNextOneIsFresh) {
    Boss().Send_UpPower(kPowerForGold);
    Settle();
    // Five is an upper limit: a boss who will not die fails the assertion after the loop and does
    // not keep the test running for ever.
    for (int fight = 0; fight < 5 && Boss().CanFight(); ++fight) {
        StartFight();
        Report(INT32_MAX, INT32_MAX);
        // With fight counted from 0, the total is 2 ceilings after the first, 3 after the second
        // and 4 after the third.
        EXPECT_EQ(Boss().GetFight().damage, (fight + 2u) * Ceiling());  // the first had double power
        MapSystem()->Leave();
        clock.Pass((CGsWorldBossMgr::GetCoolTime() + 1) * 1000);
        Open();
    }
    ASSERT_FALSE(Boss().CanFight());
    EXPECT_EQ(Boss().GetWait().killer, kRole);
    ASSERT_TRUE(Boss().GetUserRank(*GetUser()));
    EXPECT_EQ(Boss().GetUserRank(*GetUser())->rank, 1u);
    EXPECT_TRUE(Boss().HasReward());

    const int diamonds = Player().diamonds;
    for (int i = 0; i < 2; ++i) {
        Boss().Send_GetReward();
        Settle();
    }
    EXPECT_EQ(Player().diamonds, diamonds + 500);  // for the first rank and the last blow
    EXPECT_FALSE(Boss().HasReward());

    // The rank and the fact that the reward was collected must outlive both the client and the
    // servers.
    ExitApp();
    ASSERT_TRUE(RestartServers());
    LogIn();
    EXPECT_EQ(Boss().GetFight().rank, 1u);
    EXPECT_FALSE(Boss().CanFight() || Boss().HasReward());
    Skip(24 * 3600);
    EXPECT_TRUE(Boss().CanFight());
    EXPECT_EQ(Boss().GetFight().damage, 0u);
}

TEST_F(WorldBossTest, AnUncollectedRewardComesByMailWithTheNextLogin) {
    StartFight();
    Report(1000, 1000);
    ExitApp();
    clock.Pass(24 * 3600 * 1000);
    // LogIn would not do here, since it also opens the boss, and the mail has to be there before
    // that.
    ASSERT_TRUE(RestartServers() && ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame());
    ASSERT_TRUE(Settle());
    const auto countRewards = [] {
        const auto& mails = SysMail_Clt()->GetMails().mails;
        return std::count_if(mails.begin(), mails.end(),
                             [](const auto& mail) { return mail.title == "TOLD_MAIL_BOSS" && mail.CheckA(); });
    };
    EXPECT_EQ(countRewards(), 1);
    Open();
    EXPECT_EQ(countRewards(), 1);
}

TEST_F(WorldBossTest, ARestIsBoughtOffAsOftenAsTheVipLevelAllows) {
    const std::vector<int>& prices = GetUser()->GetVipInfo()->worldBossCd;
    int spent = 0;
    const int diamonds = Player().diamonds;
    // This makes one round more than there are prices. With prices of 50 and 100, spent would be
    // 50, then 150, and would stay at 150 in the third round, where the rest can no longer be
    // bought off.
    for (size_t i = 0; i <= prices.size(); ++i) {
        StartFight();
        ASSERT_TRUE(MapSystem()->GetCurMap()) << i;
        Report(0, 0);
        MapSystem()->Leave();
        Open();
        // The second tap finds no rest to buy off, and in the last round neither tap finds a
        // purchase left, so these must cost nothing.
        for (int tap = 0; tap < 2; ++tap) {
            Boss().Send_CoolTime();
            Settle();
        }
        if (i < prices.size()) spent += prices[i];
        EXPECT_EQ(Player().diamonds, diamonds - spent);
        EXPECT_EQ(Boss().CheckFight(*GetUser()), i < prices.size() ? kWorldBossOk : kWorldBossCooling);
    }
    EXPECT_EQ(Boss().CheckCoolTime(*GetUser()), kWorldBossNoMorePurchases);
}

// The boss appears five minutes after midnight and stays until five minutes before the next.
TEST_F(WorldBossTest, HeComesAndGoesByTheClock) {
    // The seconds run to the next change: to his leaving while he is here, to his coming while he
    // is away. From noon to 23:55 that is 42,900.
    Skip(Boss().GetShowTime().seconds + 1);
    ASSERT_FALSE(Boss().GetShowTime().isOpen || Boss().CanFight());
    EXPECT_FALSE(Boss().GetWait().isAboutToStart);
    EXPECT_EQ(Boss().GetWait().nextStart, GetServerTime() + Boss().GetShowTime().seconds);
    EXPECT_TRUE(FindWindow(kFuncWorldBoss) && Shows("UI_WORLDBOSS_REWARD_NONE"));

    Skip(Boss().GetShowTime().seconds - 20);
    EXPECT_TRUE(Boss().GetWait().isAboutToStart && Shows("UI_WORLDBOSS_WAITING"));
    KeepPicture("world-boss-soon");
    // The reference keeps the old node alive after the window has dropped it, so that it can still
    // be asked for its parent.
    const engine::Ref<engine::Node> formerRewards = FindWindow(kFuncWorldBoss)->Find(8)->Children().front();
    EXPECT_TRUE(AwaitOverTime(25, [] { return Boss().CanFight(); }));  // the window has asked by itself
    EXPECT_TRUE(Shows("UI_WORLDBOSS_FIGHT"));
    EXPECT_FALSE(formerRewards->Parent());  // this one has other rewards
}

}  // namespace
