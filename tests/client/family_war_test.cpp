// A family's week at war for a mine, from the leader's claim to the first day's yield.

#include "client/scene/battle/battle_mode.h"
#include "client/scene/battle/map_client.h"
#include "client/systems/family_client.h"
#include "client/systems/family_mines_client.h"
#include "client/systems/mail_client.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/systems/mining/user_mining.h"
#include "localserver/areas.h"
#include "tests/client/online_test.h"

namespace {

using std::chrono::hours;
using std::chrono::minutes;

constexpr int kMine = 0;
constexpr LineUp kTeam = {0, 1, 2, 3, 4};
constexpr int kSaturday = 5;  // days after the first

// The war depends on the day and hour, so the tests move the clock between logins and let the
// servers start anew at each date.
class FamilyWarTest : public OnlineTest {
protected:
    void Enter() { ASSERT_TRUE(ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame()); }
    // The day counts from the first one, and the clock starts at noon, hence the 12 hours taken
    // off. Day 5 at 8:20 is 120 h + 8 h 20 min - 12 h = 116 h 20 min after the start. What has
    // already passed is subtracted, so the target must lie ahead. The servers restart after the
    // clock has moved and before the login.
    void ComeBackOn(int day, minutes timeOfDay) {
        ExitApp();
        const auto target = hours(24) * day + timeOfDay - hours(12);
        clock.Pass(std::chrono::milliseconds(target).count() - static_cast<int64_t>(TestClock::Passed()));
        ASSERT_TRUE(RestartServers());
        ASSERT_NO_FATAL_FAILURE(Enter());
        Wait(2);
    }
    static const CFamilyMiningInfo& Mine() { return FamilyMines()->GetMines().mines[kMine]; }
    static uint64_t Family() { return GetUser()->family.id; }

    // Asks for the defender's heroes first and lets the answer settle, since the fight is against
    // them. False means that no map opened, which the test also uses to expect a refusal.
    bool Start(uint64_t defender) {
        FamilyMines()->Send_GetFamilyDefenseHero(kMine, defender);
        if (!Settle()) return false;
        FamilyMines()->Send_FamilyStartFight(kMine, kTeam);
        return Settle() && MapSystem()->GetCurMap();
    }
    // Kills the enemies directly and reports the end as the battle would. With losesLink the
    // connection breaks between report and leaving, so the win must outlast a reconnect. The
    // assertions only leave this method, so callers wrap it in ASSERT_NO_FATAL_FAILURE.
    void Win(bool losesLink) {
        for (const COwnedNpc& enemy : GetUser()->GetMining().familyEnemies) {
            if (enemy.Get()) enemy.Get()->SetDead(true);
        }
        CMap& map = *MapSystem()->GetCurMap();
        const SBattleMode& mode = BattleModeOf(map.type);
        mode.reportEnd(map);
        mode.reportEnd(map);  // a second report counts nothing
        if (losesLink) ASSERT_TRUE(DropConnection() && AwaitReconnect());
        mode.leave(map, SBattleMode::kLeaveToCity);
        ASSERT_TRUE(Settle());
    }
};

TEST_F(FamilyWarTest, WhoeverBeatsAllGuardsHoldsTheMineAndIsPaidOnceADay) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    FamilyMgrSystem()->Send_CreateFamily("Oaks", "emblem_1.png");
    ASSERT_TRUE(Settle());
    ASSERT_NE(Family(), 0U);
    FamilyMines()->Send_FamilyApply(kMine);
    FamilyMines()->Send_FamilyApply(kMine + 1);  // one is all that a family can have
    ASSERT_TRUE(Settle());
    EXPECT_TRUE(Mine().HaveSendApply(Family()));
    EXPECT_FALSE(FamilyMines()->GetMines().mines[kMine + 1].HaveSendApply(Family()));
    FamilyMines()->Send_FamilyStartFight(kMine, kTeam);  // too early
    ASSERT_TRUE(Settle());
    EXPECT_FALSE(MapSystem()->GetCurMap());

    ASSERT_NO_FATAL_FAILURE(ComeBackOn(kSaturday, hours(8) + minutes(20)));
    EXPECT_EQ(FamilyMines()->GetPhase(), kWarFighting);
    FamilyMines()->Send_GetFamilyDefanse(kMine);
    ASSERT_TRUE(Settle());
    // A copy, because the mine's own list may change during the fights, and the loop recognises
    // the last guard by his address.
    const std::vector<CFamilyMiningHeroInfo> guards = Mine().defenders;
    ASSERT_EQ(guards.size(), 3U);
    for (const CFamilyMiningHeroInfo& guard : guards) {
        // Beating some of the guards is not enough: there is no winner until the third has fallen.
        EXPECT_EQ(Mine().winnerId, 0U);
        ASSERT_TRUE(Start(guard.memberId)) << guard.memberId;
        ASSERT_NO_FATAL_FAILURE(Win(&guard == &guards.back()));
        EXPECT_FALSE(Start(guard.memberId));  // the player rests, and that defender is beaten
        // Lets the player's rest run out before the next guard.
        Wait(31);
    }
    EXPECT_EQ(Mine().winnerId, Family());

    ASSERT_NO_FATAL_FAILURE(ComeBackOn(kSaturday + 1, hours(12)));
    // The winner of Saturday becomes the owner on the next day, and the old guards are gone.
    EXPECT_EQ(Mine().ownerId, Family());
    EXPECT_TRUE(Mine().defenders.empty());
    const auto& mails = SysMail_Clt()->GetMails().mails;
    EXPECT_TRUE(std::any_of(mails.begin(), mails.end(), [](auto& mail) { return mail.title == "TOLD_MAIL_MINE"; }));

    const int gold = GetUser()->data.money;
    // Both requests go out before an answer, yet the money may grow by one day's yield.
    for (int i = 0; i < 2; ++i) FamilyMines()->Send_GetDayReward();
    ASSERT_TRUE(Settle());
    EXPECT_EQ(GetUser()->data.money, gold + MiningSystem_Shared()->GetFamilyMineKinds()[0].dailyMoney);

    FamilyMines()->Send_FamilySetHero(kMine, kTeam);
    ASSERT_TRUE(Settle());
    // The five heroes of the team count as one defender.
    ASSERT_EQ(Mine().defenders.size(), 1U);
    EXPECT_GT(Mine().defenders[0].combat, 0);
}

}  // namespace
