#include "localserver/game/family.h"

#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/protocol/ranking.h"
#include "common/systems/hero/hero_container.h"
#include "localserver/game/hires.h"
#include "tests/localserver_inside/probe.h"

namespace localserver {
namespace {

constexpr uint32_t kHour = 3600;

class FamilyServerTest : public ProbeTest {
protected:
    void SetUp() override {
        ProbeTest::SetUp();
        ASSERT_TRUE(servers.AddRole("annika", kVeteransServer, "Leona"));
        m_visit = Enter("annika", kVeteransServer);
    }

    static Player& Leona() { return Find("Leona"); }
    static CGameUser& User() { return *Leona().user; }
    // Points into the live data, so it must be fetched again after a restart or a change of
    // family.
    static FamilyInfo* Own() { return User().family.record.get(); }
    static Families& All() { return Probe::running->GetRealm().features.Get<Families>(); }

    template <class Id, class... Fields>
    static void Ask(Id id, const Fields&... fields) {
        AskAs("Leona", id, fields...);
    }
    // However long the sleep, the servers get one tick. Whatever needs several steps needs several
    // calls.
    void Sleep(uint32_t seconds) {
        clock.Pass(uint64_t{seconds} * 1000);
        Tick();
    }
    void Found() {
        Ask(c2s_family::kCreate, +"Otters", +"emblem_2.png");
        // A failed assertion leaves only this helper, so callers wrap it in a check for fatal
        // failures to stop as well.
        ASSERT_TRUE(Own());
    }
    void AcceptApplicants() {
        for (int i = 0; i < 12; ++i) Sleep(30);
        // The list is copied because each accepted applicant changes the original during the loop.
        const std::vector<FamilyApplyInfo> applications = Own()->applications;
        for (const FamilyApplyInfo& applicant : applications) Ask(c2s_family::kDealApplication, applicant.id, true);
    }

private:
    Visit m_visit;
};

TEST_F(FamilyServerTest, AFoundedFamilyIsAppliedForAndOutlivesTheServers) {
    const int before = User().data.diamonds;
    // None of these names may found a family or cost diamonds: the first two differ just by a
    // space at the end, the third contains a tab, and the last two consist of blanks, ordinary and
    // ideographic.
    Ask(c2s_family::kCreate, +"Hearth", +"emblem_2.png");
    Ask(c2s_family::kCreate, +"Hearth ", +"emblem_2.png");
    Ask(c2s_family::kCreate, +"Ot\tters", +"emblem_2.png");
    Ask(c2s_family::kCreate, +"    ", +"emblem_2.png");
    Ask(c2s_family::kCreate, +"\u3000\u3000", +"emblem_2.png");
    EXPECT_FALSE(Own());
    EXPECT_EQ(User().data.diamonds, before);
    ASSERT_NO_FATAL_FAILURE(Found());
    EXPECT_LT(User().data.diamonds, before);
    AcceptApplicants();
    // The leader can't leave while there are other members, so the family and its nine members
    // remain.
    Ask(c2s_family::kLeave);  // its leader
    ASSERT_TRUE(Own());
    EXPECT_EQ(Own()->members.size(), 9u);
    Ask(c2s_family::kSetHero, U8{0}, 3);
    const uint64_t id = Own()->id;

    ASSERT_TRUE(Start());
    const Visit visit = Enter("annika", kVeteransServer);
    ASSERT_TRUE(Own());
    EXPECT_EQ(Own()->id, id);
    EXPECT_EQ(Own()->members.size(), 9u);
    EXPECT_EQ(User().GetHeroes().GetHero(3)->stayState, kStayGarrison);
    EXPECT_EQ(All().All(Leona().area).size(), 5u);
}

TEST_F(FamilyServerTest, AFamilyEndsWithItsLastMember) {
    const size_t before = All().All(Leona().area).size();
    ASSERT_NO_FATAL_FAILURE(Found());
    Ask(c2s_family::kLeave);
    EXPECT_FALSE(Own());
    EXPECT_EQ(All().All(Leona().area).size(), before);
    // The tick comes before the same name is used again.
    Tick();
    EXPECT_NO_FATAL_FAILURE(Found());  // the name is free
}

TEST_F(FamilyServerTest, SpentStaminaIsExperienceUpToADaysShare) {
    ASSERT_NO_FATAL_FAILURE(Found());
    User().SubUserBp(100);
    EXPECT_EQ(Own()->exp, 100u);
    // The points are set directly so that one payment exceeds the day's share. The first 100 count
    // towards it, so the total stops at perExp.
    User().stamina.points = 5000;
    User().SubUserBp(5000);
    EXPECT_EQ(Own()->exp, Own()->perExp);
    EXPECT_EQ(FindOwnFamilyMember(User())->contribution, Own()->perExp);
}

TEST_F(FamilyServerTest, StandInsHireWorshipAndChallengeALeaderWhoStaysAway) {
    ASSERT_NO_FATAL_FAILURE(Found());
    AcceptApplicants();
    Ask(c2s_family::kSetHero, U8{0}, 3);
    Sleep(kHour);
    EXPECT_EQ(FindOwnFamilyMember(User())->garrison[0].hiredCount, 1u);

    // Leona has to be offline for the eight days, or she would not count as a leader who stays
    // away.
    servers.Dismiss("Leona", "");
    Tick();
    Sleep(8 * 24 * kHour);
    const Visit visit = Enter("annika", kVeteransServer);
    EXPECT_TRUE(StandIns::HasId(Own()->deposition.memberId));
    EXPECT_GT(FindOwnFamilyMember(User())->worshipMoney, 0);
    Ask(c2s_family::kDecideKickLeader, false);
    EXPECT_EQ(Own()->deposition.memberId, 0u);

    const uint64_t heir = Own()->members.back()->id;
    // The first request makes the heir an elder. The handover then takes an hour, during which
    // neither another change of job nor a removal may touch the heir.
    Ask(c2s_family::kChangeJob, heir);
    Ask(c2s_family::kChangeLeader, heir);
    Ask(c2s_family::kChangeJob, heir);  // the heir stays an elder
    Ask(c2s_family::kKickMember, heir);
    ASSERT_TRUE(Own()->FindMember(heir));
    EXPECT_EQ(Own()->FindMember(heir)->job, kFamilyElder);
    Sleep(kHour);
    EXPECT_EQ(Own()->GetLeader()->id, heir);
    // By now the heir leads the family, so Leona can no longer remove him.
    Ask(c2s_family::kKickMember, heir);
    EXPECT_TRUE(Own()->FindMember(heir));
}

TEST_F(FamilyServerTest, AnElderRemovesOnlyMembersOfLowerPosition) {
    ASSERT_NO_FATAL_FAILURE(Found());
    AcceptApplicants();
    // The jobs are set directly in the data, which gives an elder one target of each rank: leader,
    // elder and plain member.
    FindOwnFamilyMember(User())->job = kFamilyElder;
    // The loop runs over its own vector, since a removal changes the family's list.
    const std::vector<FamilyInfo::Member> others(Own()->members.end() - 3, Own()->members.end());
    others[0]->job = kFamilyLeader;
    others[1]->job = kFamilyElder;
    for (const FamilyInfo::Member& other : others) {
        Ask(c2s_family::kKickMember, other->id);
        EXPECT_EQ(Own()->FindMember(other->id) == nullptr, other->job == kFamilyMember) << int{other->job};
    }
}

// Renew must match both the owner, 7, and the hero, so 8 with 101 and 7 with 103 fail. Renewing
// 101 moves it to the tower line-up, which leaves 102 for the general one. Each Take removes what
// it returns, so the last call finds nothing.
TEST(HiresTest, TheOneWhoWasHiredLastGoesAndTheOthersWait) {
    Hires hires;
    hires.Give(1, {kLineUpGeneral, 7, 101, 0, {}});
    hires.Give(1, {kLineUpGeneral, 7, 102, 0, {}});
    EXPECT_FALSE(hires.Take(1, kLineUpTower));
    EXPECT_FALSE(hires.Renew(1, 8, 101, kLineUpTower));
    EXPECT_FALSE(hires.Renew(1, 7, 103, kLineUpTower));
    EXPECT_TRUE(hires.Renew(1, 7, 101, kLineUpTower));
    EXPECT_EQ(hires.Take(1, kLineUpTower)->heroId, 101u);
    EXPECT_EQ(hires.Take(1, kLineUpGeneral)->heroId, 102u);
    EXPECT_FALSE(hires.Take(1, kLineUpGeneral));
}

}  // namespace
}  // namespace localserver
