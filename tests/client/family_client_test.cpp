#include "client/systems/family_client.h"

#include "common/model/user/user.h"
#include "common/protocol/family.h"
#include "localserver/areas.h"
#include "tests/client/online_test.h"
#include "tests/client/other_player.h"

namespace {

using localserver::kVeteransServer;

// A veteran, whom every family would take.
class FamilyClientTest : public OnlineTest {
protected:
    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(OnlineTest::SetUp());
        ASSERT_TRUE(ChooseServer(kVeteransServer) && BeginLogin() && AwaitGame());
    }

    static const SUserValues::Family& Own() { return GetUser()->family; }
    static uint64_t IdOf(const std::string& name) {
        for (const FamilyBase& family : FamilyMgrSystem()->GetJoinList()) {
            if (family.name == name) return family.id;
        }
        return 0;
    }
    bool Join(const std::string& name) {
        FamilyMgrSystem()->Send_JoinFamily(IdOf(name));
        return Settle();
    }
    bool CreateFamily() {
        FamilyMgrSystem()->Send_CreateFamily("Otters", "emblem_2.png");
        return Await([] { return Own().id != 0 && FindOwnFamilyMember(*GetUser()); });
    }
    static bool HasMember(const std::string& name) {
        for (const FamilyInfo::Member& member : Own().record->members) {
            if (member->name == name) return true;
        }
        return false;
    }
};

TEST_F(FamilyClientTest, FourFamiliesStandOpenClosedAskingAndFull) {
    ASSERT_EQ(FamilyMgrSystem()->GetJoinList().size(), 4u);
    EXPECT_TRUE(Join("Thorns") && Own().id == 0);
    EXPECT_TRUE(Join("Crowns") && Own().id == 0);
    EXPECT_TRUE(Join("Willows") && Own().id == 0);
    EXPECT_TRUE(AwaitOverTime(15, [] { return Own().name == "Willows"; }));
    EXPECT_EQ(Own().record->members.size(), 5u);
    EXPECT_EQ(FindOwnFamilyMember(*GetUser())->job, kFamilyMember);

    FamilyMgrSystem()->Send_LeaveFamily();
    ASSERT_TRUE(Await([] { return Own().id == 0 && FamilyMgrSystem()->GetJoinList().size() == 4; }));
    EXPECT_TRUE(Own().record->members.empty());
    EXPECT_TRUE(Join("Willows") && Own().id == 0);
    EXPECT_GT(Own().waitSeconds, 0u);
    EXPECT_TRUE(Join("Hearth") && Own().name == "Hearth");
}

TEST_F(FamilyClientTest, AnotherPlayerAppliesIsAcceptedAndRemoved) {
    ASSERT_TRUE(CreateFamily());
    EXPECT_EQ(FindOwnFamilyMember(*GetUser())->job, kFamilyLeader);
    const uint64_t familyId = Own().id;

    OtherPlayer bea(servers, "Beatrix", kVeteransServer);
    ASSERT_TRUE(Await([&] { return bea.IsPlaying(); }));
    bea.Say(c2s_family::kJoin, familyId);
    ASSERT_TRUE(Await([&] { return bea.Has(s2c_family::kJoined); }));
    EXPECT_EQ(bea.Take(s2c_family::kJoined), Bytes(U8{kFamilyApplied}, 0));

    FamilyMgrSystem()->Send_GetApply();
    ASSERT_TRUE(Await([] { return !Own().record->applications.empty(); }));
    const uint64_t beasId = Own().record->applications[0].id;
    bea.Forget();
    FamilyMgrSystem()->Send_DealApply(beasId, true);
    ASSERT_TRUE(Await([&] { return bea.Has(s2c_family::kMembersTold) && HasMember("Beatrix"); }));
    EXPECT_EQ(bea.Take(s2c_family::kOwn), Bytes(familyId, +"Otters", U8{0}));
    EXPECT_TRUE(bea.Has(s2c_family::kMembers));

    // She may not do what is the leader's.
    bea.Say(c2s_family::kKickMember, GetUser()->GetDbId());
    ASSERT_TRUE(Await([&] { return bea.Has(s2c_family::kMemberKicked); }));
    EXPECT_EQ(bea.Take(s2c_family::kMemberKicked), Bytes(U8{kFamilyNotAllowed}, GetUser()->GetDbId()));

    FamilyMgrSystem()->Send_KickMember(beasId);
    ASSERT_TRUE(Await([&] { return bea.Has(s2c_family::kJoinList) && !HasMember("Beatrix"); }));
    EXPECT_EQ(bea.Take(s2c_family::kOwn), Bytes(U64{0}, +"", U8{0}));
    bea.Say(c2s_family::kJoin, familyId);
    ASSERT_TRUE(Await([&] { return bea.Has(s2c_family::kJoined); }));
    EXPECT_EQ(bea.Take(s2c_family::kJoined).front(), kFamilyKickedLately);
}

}  // namespace
