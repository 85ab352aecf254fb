#include "localserver/people/stand_ins.h"

#include <set>

#include "common/battle/headless/headless_fight.h"
#include "common/data/name_filter.h"
#include "common/data/npc_table.h"
#include "common/model/creature/npc.h"
#include "common/model/item/equipment.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/misc/profile_rules.h"
#include "localserver/areas.h"
#include "localserver/people/best_line_up.h"
#include "tests/common/rules_test.h"

namespace localserver {
namespace {

class StandInsTest : public RulesTest {
protected:
    static std::vector<CGameNpc*> Team(const UserCopy& standIn) {
        std::vector<CGameNpc*> team;
        for (const int32_t slot : BestLineUp(*standIn)) team.push_back(standIn->GetHeroes().GetHero(slot));
        return team;
    }
    static std::string Describe(CGameUser& user) {
        const RoleSummary summary = Summarise(user);
        std::ostringstream text;
        text << summary.name << ", level " << summary.level << ", head " << summary.headId << ", VIP "
             << summary.vipLevel << ", combat " << summary.totalCombat << ":";
        for (const CGameNpc* hero : user.GetHeroes().Heroes()) text << ' ' << hero->GetNpcId() << '#' << hero->dbId;
        return text.str();
    }

    StandIns standIns;
};

TEST_F(StandInsTest, ATeamStandsByItsPlacesAndTheStrongestFirst) {
    const UserCopy veteran = StandIns::Copy(standIns.All().front().id);
    ASSERT_TRUE(veteran);
    const std::vector<CGameNpc*> team = Team(veteran);
    for (size_t i = 1; i < team.size(); ++i) {
        const int before = team[i - 1]->GetNpcInfo()->type;
        const int type = team[i]->GetNpcInfo()->type;
        EXPECT_LE(before, type);
        EXPECT_TRUE(before < type || team[i - 1]->GetHeroCombat() >= team[i]->GetHeroCombat());
    }
}

TEST_F(StandInsTest, EachHasAFreeNameAndIdAndAFullTeamThatIsDressedOnceGrown) {
    CChecker banned;
    banned.AddBannedByCsv("banned_name.csv", "Banned");
    std::set<std::string> names;
    for (const RoleSummary& summary : standIns.All()) {
        SCOPED_TRACE(summary.name);
        EXPECT_TRUE(names.insert(summary.name).second);
        EXPECT_TRUE(CheckNameForm(summary.name) == kNameAllowed && banned.CheckName(summary.name));
        EXPECT_FALSE(FindArea(summary.id % (1 << kServerIdBits)));
        EXPECT_EQ(standIns.Find(summary.id), &summary);

        const UserCopy standIn = StandIns::Copy(summary.id);
        EXPECT_TRUE(CheckChangeHead(standIn.get(), summary.headId, kHeroHead));
        std::string places;
        for (const CGameNpc* hero : Team(standIn)) {
            ASSERT_TRUE(hero);
            EXPECT_EQ(hero->GetLevel(), summary.level);
            places += std::to_string(hero->GetNpcInfo()->type);
        }
        EXPECT_EQ(places, "00122");
        for (const CGameNpc* hero : standIn->GetHeroes().Heroes()) {
            EXPECT_EQ(hero->Equipment().CheckAllEquip(), summary.level >= 17);
        }
    }
    EXPECT_EQ(names.size(), 36u);

    const uint64_t ofAStoredRole = standIns.All().front().id + 1;
    EXPECT_FALSE(StandIns::HasId(ofAStoredRole) || standIns.Find(ofAStoredRole) || StandIns::Copy(ofAStoredRole));
}

TEST_F(StandInsTest, TheyNeitherDependOnTheGamesLuckNorChangeIt) {
    const uint64_t golden = standIns.All().back().id;  // the rules would draw the heroes' talents
    const std::string before = Describe(*StandIns::Copy(golden));

    qo_lib::qoRandomSeed(7);
    const uint32_t next = qo_lib::qoRandomBits();
    qo_lib::qoRandomSeed(7);
    clock.Pass(1000'000);
    EXPECT_EQ(Describe(*StandIns::Copy(golden)), before);
    EXPECT_EQ(qo_lib::qoRandomBits(), next);
}

TEST_F(StandInsTest, WhoeverIsWellAboveAnotherIsWorthMoreAndWins) {
    constexpr size_t kWellAbove = 6;  // some ten levels
    const std::vector<RoleSummary>& all = standIns.All();
    for (size_t i = 0; i + kWellAbove < all.size(); ++i) {
        const RoleSummary& lower = all[i];
        const RoleSummary& higher = all[i + kWellAbove];
        SCOPED_TRACE(lower.name + " against " + higher.name);
        EXPECT_GT(higher.totalCombat, lower.totalCombat);
        const UserCopy loser = StandIns::Copy(lower.id), winner = StandIns::Copy(higher.id);
        EXPECT_EQ(CHeadlessFight(rules, {Team(winner), nullptr, Team(loser)}).Play().outcome, SFightResult::kWon);
    }
}

TEST_F(StandInsTest, HisWholeFormIsReadAsAnyUsersIs) {
    qo_lib::QoPacket form(qo_lib::QoPacket::kMaxBinaryLength);
    std::string written;
    {
        const UserCopy standIn = StandIns::Copy(standIns.All().back().id);
        written = Describe(*standIn);
        standIn->Serialize(form, CGameUser::kFullForm);
    }
    Pass(25);  // the form contains the heroes' object ids

    CGameUser* copy = World()->CreateUser();
    form.BeginRead();
    copy->Serialize(form, CGameUser::kFullForm);
    ASSERT_FALSE(form.IsError());
    EXPECT_EQ(Describe(*copy), written);
}

TEST_F(StandInsTest, HandlesOwnTheirUsersAndLeaveNothingBehind) {
    const size_t objects = World()->GetObjectCount();
    const uint64_t roleId = standIns.All().front().id;
    {
        std::vector<UserCopy> held;
        for (int i = 0; i < 3; ++i) held.push_back(StandIns::Copy(roleId));
        CGameUser* const last = held.back().get();
        EXPECT_NE(held.front().get(), last);
        held.front() = std::move(held.back());

        clock.Pass(3600'000);
        Pass(2000);
        EXPECT_FALSE(held.back().get());
        ASSERT_EQ(held.front().get(), last);
        EXPECT_EQ(World()->FindUserByDbId(roleId), last);
        EXPECT_EQ(last->stamina.points, 0);
    }
    EXPECT_FALSE(World()->FindUserByDbId(roleId));
    Pass(25);
    EXPECT_EQ(World()->GetObjectCount(), objects);
}

}  // namespace
}  // namespace localserver
