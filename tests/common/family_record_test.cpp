#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/systems/family/family.h"
#include "common/systems/hero/hero_system.h"
#include "tests/common/account_test.h"

namespace {

class FamilyRecordTest : public AccountTest {
protected:
    FamilyRecordTest() {
        WriteFile("familylevelup.csv", "ID,needExp,maxmember,perexp,worship\n1,100,3,0,0\n2,100,4,0,2\n");
    }

    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(AccountTest::SetUp());
        family->id = 77;
        family->GetFamilyInfo();
        family->AddMember({1, "Bram", "", 30, 1});
        family->AddMember({2, "Cora", "", 20, 1});
    }

    static FamilyGarrisonInfo& Place(FamilyMemberInfo& member, int slot, uint32_t npcId) {
        member.garrison[slot].hero.Reset(HeroSystem_Shared()->CreateNpc(npcId));
        member.garrison[slot].SetData();
        return member.garrison[slot];
    }

    std::shared_ptr<FamilyInfo> family = std::make_shared<FamilyInfo>();
    qo_lib::QoDict record;
};

TEST_F(FamilyRecordTest, AUserJoinsEarnsWorshipsAndIsKicked) {
    World()->RemoveUser(*user);
    user->account.dbId = 3;
    World()->AddUser(*user);
    family->AddMember(*user);
    EXPECT_EQ(FindOwnFamilyMember(*user)->job, kFamilyMember);
    EXPECT_FALSE(family->CheckCanJoin() || user->CheckCanWorship());
    family->AddExp(200);
    EXPECT_EQ(family->level, 2);
    EXPECT_EQ(user->GetMaxWorship(), 2);

    family->deposition = {3, GetServerTime() + 10};
    family->RemoveMember(3, false);
    EXPECT_EQ(family->deposition.memberId, 0u);
    EXPECT_EQ(family->kicked.size(), 1u);
    EXPECT_EQ(user->family.id, 0u);
    EXPECT_EQ(FindOwnFamilyMember(*user), nullptr);
}

TEST_F(FamilyRecordTest, AGarrisonPlaceAsksForAFamilyLevelAndAVipLevel) {
    Set("family", "garrison_level", "1|2|1|1|1|1");
    Set("family", "garrison_vip", "0|0|1|0|0|0");
    user->UpdateVipInfo();
    family->AddMember(*user);
    const auto& places = FindOwnFamilyMember(*user)->garrison;
    EXPECT_EQ(places[0].CheckCanSetHero(*user), FamilyGarrisonInfo::kOpen);
    EXPECT_EQ(places[1].CheckCanSetHero(*user), FamilyGarrisonInfo::kFamilyTooLow);
    EXPECT_EQ(places[2].CheckCanSetHero(*user), FamilyGarrisonInfo::kVipTooLow);
}

TEST_F(FamilyRecordTest, TheLeadChangesWhenItsTimeHasCome) {
    family->deposition = {2, GetServerTime() + 1};
    EXPECT_FALSE(family->CheckKickLeader());
    clock.Pass(1000);
    EXPECT_TRUE(family->CheckKickLeader());
    EXPECT_EQ(family->GetLeader()->id, 2u);

    family->handOver = {9, 0};
    family->CheckChangeLeader();
    EXPECT_EQ(family->handOver.memberId, 0u);
    family->RemoveMember(2, true);
    EXPECT_EQ(family->FindMember(1)->job, kFamilyLeader);
}

TEST_F(FamilyRecordTest, ItIsStoredWithItsGarrisonsAndWithoutWhatHasExpired) {
    Set("family", "garrison_low", "100");
    Set("family", "garrison_gold", "0|0|0|0|0|0");
    Set("family", "garrison_divide", "0|0|0|0|0|0");
    Place(*family->FindMember(2), 4, 105).hiredCount = 3;
    family->deposition = {2, GetServerTime() + 99};
    family->AddApply(*user).expiryTime = GetServerTime();
    family->AddApply(*user).expiryTime = UINT32_MAX;
    clock.Pass(2 * 3'600'000);
    ASSERT_TRUE(family->Save(record));

    FamilyInfo loaded;
    ASSERT_TRUE(loaded.Load(record));
    const FamilyGarrisonInfo& slot = *loaded.FindMember(2)->FindGarrisonInfo(105);
    EXPECT_EQ(slot.hiredCount, 3u);
    EXPECT_EQ(slot.GetGarrisonMoney(), 200);
    EXPECT_EQ(loaded.deposerName, "Cora");
    EXPECT_EQ(loaded.GetApplySize(), 1);
    EXPECT_EQ(loaded.maxMembers, 3);

    const std::string oldMember =
        Bytes(uint8_t{1}, uint16_t{1}, uint64_t{5}, "Dunn", "", uint16_t{9}, 0, uint8_t{10}, uint8_t{1});
    record.Clear();
    PutBlock(record, "member", oldMember + Bytes(false));
    ASSERT_TRUE(loaded.Load(record));
    EXPECT_EQ(loaded.level, 1);
    EXPECT_EQ(loaded.GetLeader()->lastActiveTime, GetServerTime());
    PutBlock(record, "member", oldMember + Bytes(true, uint16_t{9999}));
    EXPECT_FALSE(loaded.Load(record));
}

TEST_F(FamilyRecordTest, SeenAndHiredHeroesOutliveNewMemberLists) {
    Place(*family->FindMember(2), 0, 105);
    const std::string list = Written(FORM(family->SerializeMembers));
    family->RemoveMember(2, true);
    const std::string shorterList = Written(FORM(family->SerializeMembers));

    FamilyInfo client;
    ASSERT_TRUE(Reads(list, FORM(client.SerializeMembers)));
    EXPECT_FALSE(Reads(list.substr(0, list.size() - 1), FORM(client.SerializeMembers)));
    CGameNpc* hero = Place(*client.FindMember(2), 0, 105).hero.Get();
    for (const bool hired : {false, true}) {
        client.FindMember(2)->garrison[0].hired = hired;
        ASSERT_TRUE(Reads(list, FORM(client.SerializeMembers)));
        EXPECT_EQ(client.FindMember(2)->garrison[0].hero.Get(), hero);
    }

    hero->EnterMap(MapSystem_Shared()->CreateMap(1), 0, 0, 0, false);
    ASSERT_TRUE(Reads(shorterList, FORM(client.SerializeMembers)));
    EXPECT_FALSE(hero->IsDestroyed());
    hero->LeaveMap();
    ASSERT_TRUE(Reads(shorterList, FORM(client.SerializeMembers)));
    EXPECT_TRUE(hero->IsDestroyed());
}

}  // namespace
