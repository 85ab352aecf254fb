/*
 * Plays the family features through the client's systems against the local servers and checks what
 * the player's own record then holds. The tests send a request, let it settle or wait for a state,
 * and read the result through Own(), the record's members or the text of the message box. Where a
 * second person is needed, an OtherPlayer on the same server speaks the protocol directly, and her
 * answers are compared byte by byte. Requests need the login that SetUp() completes, and
 * FindMember() needs a family record that has arrived.
 */
#include "client/systems/family_client.h"

#include "client/scene/battle/map_client.h"
#include "client/systems/battle_client.h"
#include "client/systems/garrison_client.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/protocol/family.h"
#include "common/systems/hero/hero_container.h"
#include "localserver/areas.h"
#include "tests/client/online_test.h"
#include "tests/client/other_player.h"

namespace {

using localserver::kVeteransServer;

// A veteran who is accepted by every family.
class FamilyClientTest : public OnlineTest {
protected:
    // Chooses the veterans' server before the login, as the families that the tests join by name
    // are looked up there.
    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(OnlineTest::SetUp());
        ASSERT_TRUE(ChooseServer(kVeteransServer) && BeginLogin() && AwaitGame());
    }

    static const SUserValues::Family& Own() { return GetUser()->family; }
    // Looks in the list of families to join and gives 0 for a name that isn't there. A misspelt
    // name thus becomes a request for family 0, not an error here.
    static uint64_t IdOf(const std::string& name) {
        for (const FamilyBase& family : FamilyMgrSystem()->GetJoinList()) {
            if (family.name == name) return family.id;
        }
        return 0;
    }
    // True means that the exchange has settled, not that the player is a member. Callers check
    // Own() as well, since a refusal and a pending application also return true.
    bool Join(const std::string& name) {
        FamilyMgrSystem()->Send_JoinFamily(IdOf(name));
        return Settle();
    }
    bool CreateFamily() {
        FamilyMgrSystem()->Send_CreateFamily("Otters", "emblem_2.png");
        // The id alone is not enough: the tests go on to read the player's own member entry, so
        // both must be there.
        return Await([] { return Own().id != 0 && FindOwnFamilyMember(*GetUser()); });
    }
    // Gives null when nobody has that name, which lets the tests wait for someone to appear or
    // vanish.
    static FamilyInfo::Member FindMember(const std::string& name) {
        for (const FamilyInfo::Member& member : Own().record->members) {
            if (member->name == name) return member;
        }
        return nullptr;
    }
};

TEST_F(FamilyClientTest, FourFamiliesStandOpenClosedAskingAndFull) {
    ASSERT_EQ(FamilyMgrSystem()->GetJoinList().size(), 4u);
    // Thorns and Crowns leave the player without a family. So does Willows at first, but it
    // accepts the application later, without another request.
    EXPECT_TRUE(Join("Thorns") && Own().id == 0);
    EXPECT_TRUE(Join("Crowns") && Own().id == 0);
    EXPECT_TRUE(Join("Willows") && Own().id == 0);
    EXPECT_TRUE(AwaitOverTime(15, [] { return Own().name == "Willows"; }));
    EXPECT_EQ(Own().record->members.size(), 5u);
    EXPECT_EQ(FindOwnFamilyMember(*GetUser())->job, kFamilyMember);

    FamilyMgrSystem()->Send_LeaveFamily();
    // Waits for the list too, because the next Join() looks its id up there.
    ASSERT_TRUE(Await([] { return Own().id == 0 && FamilyMgrSystem()->GetJoinList().size() == 4; }));
    EXPECT_TRUE(Own().record->members.empty());
    EXPECT_TRUE(Join("Willows") && Own().id == 0);
    // After leaving, Willows doesn't take the player back at once and a waiting time runs. Hearth
    // still accepts immediately.
    EXPECT_GT(Own().waitSeconds, 0u);
    EXPECT_TRUE(Join("Hearth") && Own().name == "Hearth");
}

TEST_F(FamilyClientTest, AnotherPlayerAppliesIsAcceptedAndRemoved) {
    ASSERT_TRUE(CreateFamily());
    EXPECT_EQ(FindOwnFamilyMember(*GetUser())->job, kFamilyLeader);
    const uint64_t familyId = Own().id;

    OtherPlayer bea(servers, "Beatrix", kVeteransServer);
    ASSERT_TRUE(Await([&] { return bea.IsPlaying(); }));
    // Bea has no client systems, so she sends the bare message and the test reads the bare answer.
    bea.Say(c2s_family::kJoin, familyId);
    ASSERT_TRUE(Await([&] { return bea.Has(s2c_family::kJoined); }));
    EXPECT_EQ(bea.Take(s2c_family::kJoined), Bytes(U8{kFamilyApplied}, 0));

    FamilyMgrSystem()->Send_GetApply();
    // The leader's record shows applications after Send_GetApply(); the applicant's id is taken
    // from there.
    ASSERT_TRUE(Await([] { return !Own().record->applications.empty(); }));
    const uint64_t beasId = Own().record->applications[0].id;
    bea.Forget();
    FamilyMgrSystem()->Send_DealApply(beasId, true);
    ASSERT_TRUE(Await([&] { return bea.Has(s2c_family::kMembersTold) && FindMember("Beatrix"); }));
    // The unary plus turns the literal into a pointer, so Bytes() doesn't receive an array type
    // that depends on the text's length.
    EXPECT_EQ(bea.Take(s2c_family::kOwn), Bytes(familyId, +"Otters", U8{0}));
    EXPECT_TRUE(bea.Has(s2c_family::kMembers));

    // She may not do what is the leader's.
    bea.Say(c2s_family::kKickMember, GetUser()->GetDbId());
    ASSERT_TRUE(Await([&] { return bea.Has(s2c_family::kMemberKicked); }));
    EXPECT_EQ(bea.Take(s2c_family::kMemberKicked), Bytes(U8{kFamilyNotAllowed}, GetUser()->GetDbId()));

    FamilyMgrSystem()->Send_KickMember(beasId);
    ASSERT_TRUE(Await([&] { return bea.Has(s2c_family::kJoinList) && !FindMember("Beatrix"); }));
    // After the removal her own family is told as id 0 with an empty name, the counterpart of the
    // message at her acceptance.
    EXPECT_EQ(bea.Take(s2c_family::kOwn), Bytes(U64{0}, +"", U8{0}));
    bea.Say(c2s_family::kJoin, familyId);
    ASSERT_TRUE(Await([&] { return bea.Has(s2c_family::kJoined); }));
    // The same request that was noted as an application before is now refused, because she was
    // removed a moment ago.
    EXPECT_EQ(bea.Take(s2c_family::kJoined).front(), kFamilyKickedLately);
}

TEST_F(FamilyClientTest, AnotherPlayersHeroIsPaidOnceUntilHeHasFought) {
    ASSERT_TRUE(Join("Hearth"));
    OtherPlayer bea(servers, "Beatrix", kVeteransServer);
    ASSERT_TRUE(Await([&] { return bea.IsPlaying(); }));
    bea.Say(c2s_family::kJoin, Own().id);
    bea.Say(c2s_family::kSetHero, U8{1}, 0);
    ASSERT_TRUE(Await([&] { return bea.Has(s2c_family::kHeroSet); }) && Settle());
    // Six bytes are compared: one for the result, one for the garrison slot and four for the int.
    // What follows them is left open.
    EXPECT_EQ(bea.Take(s2c_family::kHeroSet).substr(0, 6), Bytes(U8{kFamilyOk}, U8{1}, 0));

    const FamilyInfo::Member member = FindMember("Beatrix");
    ASSERT_TRUE(member);
    // Index 1 is the slot that Bea filled above.
    const SHire hire{member->id, member->garrison[1].heroId, 0};
    const int price = member->garrison[1].price;
    const int before = GetUser()->data.money;
    ASSERT_GT(price, 0);
    // The first round pays the price. The second puts the same hero into another line-up and must
    // leave the money at before - price, not before - 2 * price.
    for (const EHeroLineUpType kind : {kLineUpGeneral, kLineUpTower}) {
        Garrisons()->Send_GarrisonHero(hire, kind);
        ASSERT_TRUE(Settle());
        EXPECT_TRUE(FindHiredHero(*GetUser(), hire));
        EXPECT_EQ(GetUser()->data.money, before - price);
    }
    // Two line-ups, but one hire.
    EXPECT_EQ(FindGarrison(*GetUser(), hire.memberId, hire.heroId)->hiredCount, 1u);

    // Together with the player's own two heroes the bond would be complete, but this one doesn't belong to the player.
    CGameNpc* own = GetUser()->GetHeroes().FindHeroByIndex(102);
    // Enters a fight with the given team and sums the own hero's health, attack and defence while
    // he is on the map. The sum must be read before Leave(), as the bond is to be seen in the
    // fight. Just comparisons matter, so the mixed sum is enough.
    const auto enter = [&](const SFightTeam& team) {
        BattleSystem()->EnterBattle(1, kMapGeneral, team);
        EXPECT_TRUE(Settle() && own->GetMap());
        const int strength = own->data.Value(kAttrMaxHp) + own->data.Value(kAttrPhyA) + own->data.Value(kAttrMagicA) +
                             own->data.Value(kAttrPhyD) + own->data.Value(kAttrMagicD);
        MapSystem()->Leave();
        return strength;
    };
    EXPECT_EQ(hire.heroId, 101u);
    // The measure for the two below: the hired hero in the third place must not change it, while
    // the player's own hero 0 there must raise it.
    const int alone = enter({{1, 2, kNoHero, kNoHero, kNoHero}, {}});
    EXPECT_EQ(enter({{1, 2, kNoHero, kNoHero, kNoHero}, {hire.memberId, hire.heroId, 2}}), alone);
    EXPECT_GT(enter({{1, 2, 0, kNoHero, kNoHero}, {}}), alone);

    // Neither the player's own hero nor a hero for a fight between players.
    bea.Say(c2s_family::kHire, hire.memberId, hire.heroId, kLineUpGeneral);
    ASSERT_TRUE(Await([&] { return bea.Has(s2c_family::kHired); }));
    EXPECT_EQ(bea.Take(s2c_family::kHired).front(), kFamilyNoMember);
    // The same hire was accepted for the general and tower line-ups; for plunder the player gets a
    // message instead.
    Garrisons()->Send_GarrisonHero(hire, kLineUpPlunder);
    ASSERT_TRUE(Settle());
    EXPECT_EQ(BoxText(), LanStringFind("FAMILYE_INFO_FAIL"));
}

TEST_F(FamilyClientTest, AMemberWorshipsAndVotesAgainstAnAbsentLeader) {
    ASSERT_TRUE(Join("Hearth"));
    const int stamina = GetUser()->stamina.points;
    const FamilyInfo::Member highest = Own().record->members.front();
    FamilyMgrSystem()->Send_Worship(highest->id);
    ASSERT_TRUE(Settle());
    EXPECT_GT(GetUser()->stamina.points, stamina);
    EXPECT_EQ(Own().worships, 1);

    FamilyMgrSystem()->Send_KickLeader();
    ASSERT_TRUE(Settle());
    // The vote is recorded under the id of the member who began it.
    EXPECT_EQ(Own().record->deposition.memberId, GetUser()->GetDbId());
    FamilyMgrSystem()->Send_LeaveFamily();
    ASSERT_TRUE(Settle());
    // While the vote is open, leaving is answered with a message. Cancelling then sets the id back
    // to 0.
    EXPECT_EQ(BoxText(), LanStringFind("FAMILYE_ALLREADY_IN_CHANGE2"));
    FamilyMgrSystem()->Send_CancelKickLeader();
    ASSERT_TRUE(Settle());
    EXPECT_EQ(Own().record->deposition.memberId, 0u);
}

}  // namespace
