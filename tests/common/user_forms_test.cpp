/*
 * Checks that a user survives being written and read back, both in the forms that go over the wire
 * and in the stored record. The fixture turns each of them into plain bytes, so that two states
 * can be compared as strings. A typical round trip fills the user, takes the bytes, replaces the
 * user, reads the bytes and writes them again. Other tests cut or spoil the bytes, or look at what
 * a new day takes back.
 */
#include "common/model/user/user_events.h"
#include "common/systems/activity/user_activities.h"
#include "common/systems/explore/explore_tickets.h"
#include "common/systems/mining/user_mining.h"
#include "common/world/events.h"
#include "tests/common/account_test.h"
#include "tests/common/full_account.h"

using qo_lib::QoDict;
using qo_lib::QoPacket;

namespace {

class UserFormsTest : public AccountTest {
protected:
    std::string Wire(int32_t mode = CGameUser::kFullForm) { return Written(FORM(user->Serialize, mode)); }
    bool ReadWire(const std::string& bytes, int32_t mode = CGameUser::kFullForm) {
        return Reads(bytes, FORM(user->Serialize, mode));
    }
    std::string Stored() {
        QoDict record;
        EXPECT_TRUE(user->Save(&record));
        return Written([&](QoPacket& out) { out << record; });
    }
    // The same operator writes in Stored() and reads here, depending on the packet. Load() only
    // runs if the bytes could be read as a record, so false can come from either step.
    bool LoadStored(const std::string& bytes) {
        QoDict record;
        return Reads(bytes, [&](QoPacket& in) { in << record; }) && user->Load(&record);
    }

    std::string Block(size_t size, char value) { return AccountTest::Block(std::string(size, value)); }

    // The full form of a user without possessions whose values all differ.
    std::string NumberedForm() {
        const std::string creature = Written(FORM(user->CGameCreature::Serialize, CGameUser::kFullForm));
        // The numbers follow the order and the widths of the fields in the form. One width that
        // differs would shift the values behind it, so a change to the form has to be made here as
        // well.
        std::string values =
            Bytes(I16{1}, 2, U8{3}, 4, U8{5}, 6, U8{7}, 8, 9, 10, 11, 12, 13, 14, U8{15}, U8{16}, 17, 18, 19, U8{20},
                  21, 22, U16{23}, true, 24, 325, 0, U8{26}, U8{27}, 28, uint64_t{29}, 30, 31, U8{32}, I16{33}, I16{34},
                  35, U8{36}, I16{2}, 37, 38, U8{39}, U8{40}, 41, U8{42}, 43, U8{44}, 45);
        // Each block repeats a byte with a single bit set, and each uses another bit: 1 is bit 0,
        // 2 is bit 1, 4 is bit 2, 8 is bit 3 and 16 is bit 4.
        values += Block(1024, 1) + Block(1, 2) + Block(1, 4) + Block(8, 8) + Block(16, 16);
        // The rest comes from the user's own form. The list above, I16{2}, 37, 38, has two entries
        // of four bytes which the user's empty list lacks, so that form is 8 bytes shorter up to
        // this point.
        return creature + values + Wire().substr(creature.size() + values.size() - 2 * sizeof(int32_t));
    }
};

TEST_F(UserFormsTest, EveryValueOfTheFullFormHasItsPlaceAndIsStored) {
    const std::string form = NumberedForm();
    ASSERT_TRUE(ReadWire(form));
    const std::string stored = Stored();
    ReplaceUser();
    ASSERT_TRUE(LoadStored(stored));
    EXPECT_EQ(Wire(), form);

    // Two fields exchanged in reading and writing alike would pass the comparison above, so some
    // values are looked up by name.
    EXPECT_EQ(user->profile.headId, 6u);
    EXPECT_EQ(user->lottery.diamond.nextFreeTime, 9u);
    EXPECT_EQ(user->vip.paid, 12u);
    EXPECT_EQ(user->goldHand.uses, 15);
    EXPECT_EQ(user->vip.rechargeDiamonds, 22u);
    EXPECT_EQ(user->profile.renames, 325u);
    EXPECT_EQ(user->days.lastReset, 31u);
    EXPECT_EQ(user->explore.places[2].coolDownEnd, 45u);
    // Mark n is bit n % 8 of byte n / 8. 8184 is 1023 * 8 + 0, the last byte of its block; 59 is 7
    // * 8 + 3 and 124 is 15 * 8 + 4, again in the last byte.
    EXPECT_TRUE(user->IsGuideFinished(8184) && user->IsKUSOFinished(1) && user->Is7DayGet(2));
    EXPECT_TRUE(user->isBuyVipPacks(59) && user->isGrowth(124));
}

// Saving and loading walk one list of keys, so a round trip would not show two that are exchanged.
TEST_F(UserFormsTest, ValuesAreStoredUnderTheirKeys) {
    ASSERT_TRUE(ReadWire(NumberedForm()));
    QoDict record, inner;
    ASSERT_TRUE(user->Save(&record));
    *record.GetMemPacket("data") << inner;

    // clang-format off
    const char* const keys[] = {  // of the values 1, 2, ...
        "m_Bp", "m_dwLastAddTime", "m_SkillPoint", "m_dwLastAddSPTime", "m_ChangeNameflag", "m_UseHeadId", "m_ggc",
        "m_gold_lastTime", "m_rmb_lastTime", "m_gold_count", "m_rmb_count", "m_dwCostRMB", "m_gold_Ten", "m_rmb_Ten",
        "m_goldhandcount", "m_buyBpCount", "m_GoldLotteryCount", "m_RmbLotteryCount", "m_dwManLastTime",
        "m_byExploreResetCount", "m_dwLastExploreTime", "m_dwRecargeDiamond", "m_wWorldFightNum", "m_dwRewardVip",
        nullptr, "m_byBuySPCount", "m_byWorldBossCD", "m_dwActivityUpdataLastDay", nullptr, "m_7DayLastTime",
        "m_dwLastUpdateDay", "m_bShareMessage", "m_sExploreBaoNum", "m_sExploreMiNum", "m_dwRechargeReturnNum",
        "m_byTodayNum", nullptr, nullptr, nullptr, "ExploreResetCount0", "LastExploreTime0"};
    // clang-format on
    int value = 0;
    // The position in the list is the expected value. A null key skips a number: the 25th value is
    // 325, 29 and 39 lie in the outer record, and 37 and 38 are the entries of the list.
    for (const char* key : keys) {
        ++value;
        EXPECT_TRUE(!key || inner.GetInt(key) == value) << key;
    }
    EXPECT_EQ(record.GetUint64("bindID"), 29u);
    EXPECT_EQ(record.GetByte("growfund"), 39);
    EXPECT_EQ(BytesOf(*inner.GetMemPacket("m_lstRReturnResult")), Bytes(I16{2}, 37, 38));
    EXPECT_EQ(BytesOf(*inner.GetMemPacket("kuso")), Block(1, 2));
}

TEST_F(UserFormsTest, TheDailyFormCarriesTheCountersAndNothingOfTheCreature) {
    const std::string counters =
        Bytes(U8{1}, U8{2}, U8{3}, U8{4}, U8{5}, U16{6}, U8{7}, true, U8{8}, U8{9}, U8{10}, U8{11}, U16{12}, U8{13},
              U8{14}, 15, 16, I16{17}, I16{18}, U8{19}, 20, U8{21}, 22, U8{23}, 24) +
        Block(1, 3);
    // The ticket makes the part behind the counters differ from that of a new user, so that it is
    // tested too.
    user->GetExploreSD()[1].AddExploreSD(2);
    const std::string form = counters + Wire(CGameUser::kDailyForm).substr(counters.size());
    ReplaceUser();
    ASSERT_TRUE(ReadWire(form, CGameUser::kDailyForm));
    EXPECT_EQ(Wire(CGameUser::kDailyForm), form);
    EXPECT_EQ(user->lbs.boughtFights, 3);
    EXPECT_EQ(user->orvik.boughtFights, 4);
    EXPECT_EQ(user->tower.resets, 11);
    EXPECT_EQ(user->Get7DayIdx(), 2);
    EXPECT_EQ(user->GetExploreSD()[1].GetCount(2), 1);
    EXPECT_EQ(Wire(kSerializeWealth).size(), 8u);
}

TEST_F(UserFormsTest, AFullAccountIsReadChangedAndReadBackEqual) {
    FillAccount(*user, 30, 500);
    const std::string entry = Wire();
    ReplaceUser();
    ASSERT_TRUE(ReadWire(entry));
    EXPECT_EQ(Wire(), entry);

    user->AddExp(100000, false, false);
    user->RemoveMoney(1200);
    user->GetHeroes().GetHero(7)->AddExp(100000, false, false);
    user->GetBags().RemoveItem(3, kItemLogNone);
    user->GetBattle().AddStarGetCount(2, 1);
    user->GetShops().GetShop(kTowerShop)->entries[4].sold = 1;
    user->GetActivities().AddActivity(8, 2, UINT32_MAX).AddReceive(3);
    // This id needs more than 32 bits, so it would show if it were cut on the way.
    user->account.dbId = 1ull << 40;
    user->account.createTime = GetServerTime() - 99;
    // The combat value is composed from what the user has, so this is done before the value is
    // noted, and again after loading.
    user->ComposeHeroGS();
    const int combat = user->combat.total;
    const std::string changed = Wire();
    const std::string stored = Stored();
    EXPECT_NE(changed, entry);

    ASSERT_TRUE(ReadWire(changed));  // as after a lost connection, over what is there
    EXPECT_EQ(Wire(), changed);

    ReplaceUser();
    ASSERT_TRUE(LoadStored(stored));
    user->ComposeHeroGS();
    EXPECT_EQ(Stored(), stored);
    EXPECT_EQ(user->combat.total, combat);
    EXPECT_EQ(user->GetDbId(), 1ull << 40);
    EXPECT_EQ(user->data.money, 3800);
    EXPECT_EQ(user->GetHeroes().GetHeroCount(), 30);
    EXPECT_TRUE(user->GetHeroes().GetHero(29)->Equipment().CheckAllEquip());
    EXPECT_EQ(user->GetBags().GetBagSize(), 499);
    EXPECT_EQ(user->GetBattle().CheckStarGet(2, 1), kStarChestTaken);
    EXPECT_EQ(user->GetShops().GetShop(kTowerShop)->entries[4].sold, 1);
    EXPECT_TRUE(user->GetRecharge().IsRechargeOne(3));
    EXPECT_EQ(user->GetPond().gotItems.size(), 1u);
    EXPECT_TRUE(user->GetActivities().GetActivityData(8)->IsReceive(3));
}

TEST_F(UserFormsTest, ANewDayTakesBackAllThatWasUsed) {
    constexpr size_t kCounters = 30;  // bytes of the daily form, before the tickets of the exploration's places
    const auto uncarried = [this] {   // the counters that the form doesn't have
        return std::vector<int>{user->pveOrvik.fights, user->pveOrvik.boughtFights, user->profile.shareState,
                                user->rechargeReturn.spinsToday, user->GetMining().plundersBought};
    };
    user->UpdateVipInfo();  // it decides how often a player may plunder
    user->ResetDailyCounters();
    const SUserValues unused = *user;
    const std::string form = Wire(CGameUser::kDailyForm);
    ASSERT_TRUE(ReadWire(std::string(kCounters, '\1') + form.substr(kCounters), CGameUser::kDailyForm));
    // These two get their earlier values back, so that the comparison below turns on the counters
    // alone.
    user->days = unused.days;
    user->sevenDays = unused.sevenDays;
    user->pveOrvik.fights = user->pveOrvik.boughtFights = 1;
    user->profile.shareState = 1;
    user->rechargeReturn.spinsToday = 1;
    user->GetMining().plundersBought = 1;
    user->ResetDailyCounters();
    EXPECT_EQ(Wire(CGameUser::kDailyForm), form);
    // Comparing the forms cannot reveal these five, so they must be zero one by one.
    EXPECT_EQ(uncarried(), std::vector<int>(5));
}

TEST_F(UserFormsTest, TheSignInsOfTheMonthOutlastTheFirstDayChangeAfterLogin) {
    ASSERT_TRUE(ReadWire(Wire()));
    user->signIn.monthCount = 3;
    user->CheckCrossDay();
    EXPECT_EQ(user->signIn.monthCount, 3);
}

TEST_F(UserFormsTest, CutAndDamagedFormsDoNoHarm) {
    FillAccount(*user, 2, 3);
    const std::string form = Wire();
    const std::string stored = Stored();
    for (size_t length = 0; length < form.size(); ++length) ASSERT_FALSE(ReadWire(form.substr(0, length))) << length;

    for (size_t place = 0; place < form.size(); ++place) {
        std::string damaged = form;
        // An inverted byte may still give a valid value, so the result of reading is not checked,
        // only that the process survives it. The new user each time keeps one damage from adding
        // to the next.
        damaged[place] = static_cast<char>(~damaged[place]);
        ReplaceUser();
        ReadWire(damaged);
    }
    for (size_t place = 0; place < stored.size(); place += 3) {
        std::string damaged = stored;
        damaged[place] = static_cast<char>(~damaged[place]);
        ReplaceUser();
        LoadStored(damaged);
    }
    ReplaceUser();
    // Only the user may be left in the world. An object left behind by a reading that failed
    // halfway would be counted here.
    EXPECT_EQ(World()->GetObjectCount(), 1u);
    ASSERT_TRUE(ReadWire(form));
    EXPECT_EQ(Wire(), form);
}

TEST_F(UserFormsTest, ADamagedStoredAccountIsNoSuccess) {
    QoDict record;
    EXPECT_FALSE(user->Load(nullptr) || user->Load(&record) || user->Save(nullptr));
    PutBlock(record, "data", Stored().substr(0, 40));
    EXPECT_FALSE(user->Load(&record));

    QoDict inner;
    inner.SetInt("m_iServerMailID", 9);
    const auto load = [&] {
        PutBlock(record, "data", Written([&](QoPacket& out) { out << inner; }));
        return user->Load(&record);
    };
    // A record with a single key is enough: what it lacks gets a default, like the head.
    EXPECT_TRUE(load());
    EXPECT_EQ(user->serverMail.lowestId, 9);
    EXPECT_EQ(user->profile.headId, GetDefHead());
    for (const char* key : {"guide", "m_ExploreSD", "battle", "shop", "recharge", "pond", "activity"}) {
        // One byte is no complete block for any of these keys. The key is removed afterwards, so
        // that the next failure has a single cause.
        PutBlock(inner, key, "\1");
        EXPECT_FALSE(load()) << key;
        inner.RemoveValue(key);
    }
}

TEST_F(UserFormsTest, ASystemThatCannotSaveFailsTheWhole) {
    struct Spoiler : qo_lib::QoObject {
        void Fail(CGameUser*, QoDict*, bool* failed) { *failed = true; }
        void Count(CGameUser*) { ++failures; }
        int failures = 0;
    } spoiler;
    // A listener can veto the save through the flag it is handed. The record then gets no "data",
    // and the failure is announced exactly once.
    Listen(EV_UserSave, &spoiler, &Spoiler::Fail);
    Listen(EV_UserSaveFail, &spoiler, &Spoiler::Count);

    QoDict record;
    EXPECT_FALSE(user->Save(&record));
    EXPECT_EQ(record.FindKey("data"), nullptr);
    EXPECT_EQ(spoiler.failures, 1);
}

}  // namespace
