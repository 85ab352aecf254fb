/*
 * Plays ladder fights between a test account and built opponents, and checks the limits on fights
 * and purchases and the stored form of a defence. The fixture puts the account's first five heroes
 * into the user's attack line-up and into own, and Begin opens a room from own and a rival on a
 * fresh map. A fight moves on when a test calls Tick, so each test drives the room to a result and
 * then leaves it or lets it close. User and fixture share the room, and a second Begin replaces it
 * for both.
 */
#include "common/systems/pve_orvik/pve_orvik_system.h"

#include "common/model/map/map.h"
#include "common/protocol/pve_orvik.h"
#include "common/systems/pve_orvik/fight_room.h"
#include "tests/common/account_test.h"
#include "tests/common/full_account.h"

namespace {

constexpr LineUp kFive = {0, 1, 2, 3, 4};

class PveOrvikTest : public AccountTest {
protected:
    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(AccountTest::SetUp());
        rules.runsFights = true;
        FillAccount(*user, 5, 0);
        user->UpdateVipInfo();
        user->pveOrvik.attack = kFive;
        own.SetUser(*user, kFive);
    }

    PveOrvikFightRoom& Begin(const PveOrvikTopInfo& rival) {
        CMap* map = MapSystem_Shared()->CreateMap(7);
        map->type = kMapPveOrvik;
        user->pveOrvik.fightRoom = std::make_shared<PveOrvikFightRoom>(*user, own, rival);
        // The fixture keeps its own share because LeaveFight clears the user's pointer, while the
        // tests still ask the room for its result and state afterwards.
        room = user->pveOrvik.fightRoom;
        room->EnterFight(*map);
        return *room;
    }
    void PlayToTheEnd() {
        constexpr uint32_t kStep = 50;
        // The clock and the room advance by the same step, so neither runs ahead of the other.
        // Nothing bounds the loop except the room's own end of the fight.
        while (room->IsFighting()) {
            Pass(kStep);
            room->Tick(kStep);
        }
    }
    static PveOrvikTopInfo Recruits(int16_t level) {  // known by their ids alone
        PveOrvikTopInfo rival;
        rival.name = "Turnip";
        for (int place = 0; place < kLineUpSize; ++place) {
            // Ids rise with the place, from 106 at place 0 to 110 at place 4, so no two places
            // hold the same hero.
            rival.team[place] = {static_cast<int16_t>(106 + place), level, 1, 1};
        }
        return rival;
    }

    PveOrvikTopInfo own;
    std::shared_ptr<PveOrvikFightRoom> room;
};

TEST_F(PveOrvikTest, FightsAreCountedBoughtAndRestedFrom) {
    Set("pveorvik", "day_number", "5");
    SUserValues::PveOrvik& ladder = user->pveOrvik;
    const auto check = [&](int fights, int bought) {
        ladder.fights = static_cast<int8_t>(fights);
        ladder.boughtFights = static_cast<int8_t>(bought);
        return CGsPveOrvikMgr::CheckCanFight(*user);
    };
    // With a day number of 5 and 2 fights bought, 7 are allowed: after 6 one is left, after 7
    // none.
    EXPECT_EQ(check(6, 2), kPveOrvikOk);
    EXPECT_EQ(check(7, 2), kPveOrvikNoFightLeft);
    // The count is still used up here, yet cooling is what comes back, so the cool-down is looked
    // at before the count.
    ladder.coolDownEnd = GetServerTime() + 1;
    EXPECT_EQ(check(7, 2), kPveOrvikCooling);

    user->data.diamonds = 1'000'000;
    // Called only to set both counters; the result does not matter. The diamonds above keep the
    // price from deciding the purchase checks.
    check(0, 0);
    EXPECT_EQ(CGsPveOrvikMgr::CheckBuyNum(*user), kPveOrvikOk);
    check(0, CGsPveOrvikMgr::GetPurchasesAllowed(*user));
    EXPECT_EQ(CGsPveOrvikMgr::CheckBuyNum(*user), kPveOrvikNoPurchaseLeft);
    // The purchases remain used up, so this also pins that a missing level is reported ahead of
    // them.
    user->data.level = 1;
    EXPECT_EQ(CGsPveOrvikMgr::CheckBuyNum(*user), kPveOrvikLacksLevel);
}

TEST_F(PveOrvikTest, TheHeroesComeBackAsTheyWere) {
    std::vector<std::string> before;
    const auto describe = [this] {
        std::vector<std::string> heroes;
        for (CGameNpc* hero : user->GetHeroes().Heroes()) {
            EXPECT_TRUE(hero->master == user && !hero->GetMap() && !hero->GetAI() && !hero->IsDead());
            heroes.push_back(Written([hero](qo_lib::QoPacket& out) { CGameSystemHero::WriteNpcDatabase(*hero, out); }));
            // These values stand beside the database form so that a fight which left them changed
            // is noticed even if the form does not carry them.
            heroes.push_back(Bytes(hero->data.Value(kAttrPhyA), hero->data.Value(kAttrMaxHp), hero->data.hp));
        }
        return heroes;
    };
    // Both snapshots need the same starting point, so the heroes are reset before the first one is
    // taken.
    for (CGameNpc* hero : user->GetHeroes().Heroes()) hero->ResumeInitState(true);
    before = describe();
    own.vipLevel = 9;  // strikes harder than the opponent
    Begin(Recruits(60));
    EXPECT_EQ(user->GetServerFightHero(), user->GetHeroes().GetHero(0));
    PlayToTheEnd();
    EXPECT_EQ(room->GetAttackersReport().ownHeroes.size(), 5u);
    EXPECT_EQ(room->GetDefendersReport().opponentHeroes.size(), 5u);
    room->LeaveFight();
    EXPECT_TRUE(room->IsClosed() && !user->pveOrvik.fightRoom);
    EXPECT_EQ(describe(), before);
}

TEST_F(PveOrvikTest, TheStrongerWinTimeHelpsTheDefenderAndWhoLeavesHasLost) {
    Begin(Recruits(5));
    PlayToTheEnd();
    EXPECT_TRUE(room->GetResult() == PveOrvikFightRoom::kAttackerWon && room->GetState() == room->kDecided);
    // Leaving after the decision must not overturn it, whereas leaving during the fight, as in the
    // next case, hands the win to the defender.
    room->LeaveFight();
    EXPECT_EQ(room->GetResult(), PveOrvikFightRoom::kAttackerWon);

    Begin(Recruits(60)).LeaveFight();
    EXPECT_EQ(room->GetResult(), PveOrvikFightRoom::kDefenderWon);

    // One huge step runs the time out before the stronger side can win, so even the level 5
    // defenders win.
    Begin(Recruits(5)).Tick(3'600'000);
    EXPECT_TRUE(room->GetResult() == PveOrvikFightRoom::kDefenderWon && room->GetState() == room->kTimeUp);
    // A room that has its result stays open for a while and closes by itself once enough time has
    // passed. LeaveFight must still be accepted after that.
    room->Tick(120'001);
    EXPECT_TRUE(room->IsClosed());
    room->LeaveFight();
}

TEST_F(PveOrvikTest, ADefenceIsStoredWithAllThatMakesItStrong) {
    user->GetMarks()[0].Reset(1);
    user->GetMarks()[0].level = 5;
    // SetUp filled own before the mark was changed, so it has to be filled again to take the mark
    // in.
    own.SetUser(*user, kFive);
    PveOrvikTopInfo stored;
    // One function serves both directions, so writing and reading keep the same order of parts.
    // The chain stops at the first part that fails.
    const auto form = [](PveOrvikTopInfo& info, qo_lib::QoPacket& block) {
        return info._SerializeBaseDB(block) && info._SerializeSelfHero(block) && info._SerializeHeroInfo(block) &&
               info._SerializeMark(block) && info._SerializeGroup(block) && info._SerializeFightInfo(block);
    };
    const std::string bytes = Written([&](qo_lib::QoPacket& out) { form(own, out); });
    ASSERT_TRUE(Reads(bytes, [&](qo_lib::QoPacket& in) { form(stored, in); }));

    const PveOrvikTopInfo::Defenders defenders = stored.MakeDefenders();
    for (int place = 0; place < kLineUpSize; ++place) {
        CGameNpc* hero = user->GetHeroes().GetHero(place);
        ASSERT_TRUE(defenders[place].Get());
        EXPECT_EQ(defenders[place].Get()->GetNpcId(), hero->GetNpcId());
        EXPECT_EQ(defenders[place].Get()->GetLevel(), hero->GetLevel());
    }
}

}  // namespace
