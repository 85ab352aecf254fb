#include "common/model/user/user.h"
#include "localserver/people/best_line_up.h"
#include "tests/localserver_inside/probe.h"

namespace localserver {
namespace {

using PeopleTest = ProbeTest;

TEST_F(PeopleTest, StandInsAndTheRolesOfAnAreaAreTreatedAlike) {
    // Merged lives in Annika's area and must be listed with her, while Elsewhere must not.
    ASSERT_TRUE(servers.AddRole("annika", 3, "Merged") && servers.AddRole("annika", kVeteransServer, "Elsewhere"));
    const Visit visit = Enter();
    Realm& realm = Probe::running->GetRealm();

    std::vector<std::string> realNames;
    const std::vector<RoleSummary> all = realm.people.All(*FindArea(3));
    for (const RoleSummary& other : all) {
        if (!StandIns::HasId(other.id)) realNames.push_back(other.name);
        EXPECT_EQ(realm.people.Find(other.id).value().name, other.name);
        const UserCopy copy = realm.people.Copy(other.id);
        ASSERT_TRUE(copy && copy.get() != Probe::Annika().user);
        EXPECT_EQ(copy->name, other.name);
        EXPECT_GT(GetLineUpCombat(*copy, BestLineUp(*copy)), 0);
        // This gold must stay in the one copy: at the end a new copy of Annika has to show the
        // same money as her live user.
        copy->AddMoney(1);
    }
    EXPECT_EQ(realNames, (std::vector<std::string>{"Annika", "Merged"}));
    EXPECT_EQ(all.size(), realm.standIns.All().size() + 2);
    EXPECT_FALSE(realm.people.Find(1) || realm.people.Copy(1));

    // No copy lives by the clock.
    const UserCopy held = realm.people.Copy(Probe::Annika().roleId);
    held->stamina.points = 0;
    clock.Pass(3600'000);
    Tick();
    EXPECT_EQ(held->stamina.points, 0);

    EXPECT_FALSE(realm.roles.Has(all.front().id));
    EXPECT_EQ(realm.people.Copy(Probe::Annika().roleId)->data.money, Probe::Annika().user->data.money);
}

}  // namespace
}  // namespace localserver
