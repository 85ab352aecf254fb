#include "localserver/game/camp_war.h"

#include "common/data/camp_war_tables.h"
#include "common/model/user/user.h"
#include "tests/localserver_inside/probe.h"

namespace localserver {
namespace {

constexpr LineUp kTeam = {0, 1, 2, 3, 4};
constexpr int32_t kAlderFord = 10;  // neutral, beside a city of camp 1

// Leona has joined camp 1 on the veterans' server.
class CampWarServerTest : public ProbeTest {
protected:
    void SetUp() override {
        ProbeTest::SetUp();
        ASSERT_TRUE(servers.AddRole("annika", kVeteransServer, "Leona"));
        m_visit = Enter("annika", kVeteransServer);
        Ask(c2s_camp_war::kOpen);
        Ask(c2s_camp_war::kJoin, uint8_t{1});
    }

    static Player& Leona() { return *Probe::running->GetRealm().players.FindByName("Leona"); }
    static CampWars& Wars() { return Probe::running->GetRealm().features.Get<CampWars>(); }
    static CampWarCityData& City(int32_t id) { return *Wars().WarOf(Leona().area).map.GetCityData(id); }
    static CampWarUserData& Record() { return *Leona().user->campWar.record; }

    template <class Id, class... Fields>
    static void Ask(Id id, const Fields&... fields) {
        std::string bytes = Bytes(fields...);
        QoPacket in;
        in.BeginRead(bytes.data(), static_cast<int>(bytes.size()));
        EXPECT_TRUE(Leona().realm.features.Serve(Leona(), SystemOf(id), id, in)) << id;
    }
    static void Send(int32_t cityId, const LineUp& heroes) {
        SCampWarTeam team;
        team.cityId = cityId;
        team.side = City(cityId).camp == 1 ? SCampWarTeam::kToDefend : SCampWarTeam::kToAttack;
        team.heroes = heroes;
        Ask(c2s_camp_war::kOpenCity, cityId);
        Ask(c2s_camp_war::kSendTeam, team);
    }
    void Pass(uint32_t seconds) {
        for (; seconds > 0; --seconds) {
            clock.Pass(1000);
            static_cast<Feature&>(Wars()).Tick(1000);
        }
    }

    Visit m_visit;
};

TEST_F(CampWarServerTest, ATeamTakesACityAndComesHome) {
    EXPECT_EQ(City(kAlderFord).camp, 0);
    Send(kAlderFord, kTeam);
    EXPECT_EQ(City(kAlderFord).GetUserTeamNum(Leona().roleId), 1);
    EXPECT_EQ(Record().teams.size(), 1u);
    Pass(60);
    EXPECT_EQ(City(kAlderFord).camp, 1);
    EXPECT_GT(Leona().user->campWar.feats, 0);
    EXPECT_GE(Record().fightCount, 2);
    Ask(c2s_camp_war::kCallBackTeam, kAlderFord, int32_t{0});
    EXPECT_TRUE(Record().teams.empty());
    EXPECT_EQ(City(kAlderFord).GetUserTeamNum(Leona().roleId), 0);
    for (const auto& hero : Record().heroes) {
        EXPECT_EQ(hero->state, hero->cureUntil > clock.Seconds() ? kCampHeroWounded : kCampHeroIdle);
    }
}

}  // namespace
}  // namespace localserver
