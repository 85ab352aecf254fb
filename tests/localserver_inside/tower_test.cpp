#include "common/protocol/tower.h"

#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "localserver/game/hires.h"
#include "tests/localserver_inside/probe.h"

namespace localserver {
namespace {

constexpr LineUp kTeam = {0, 1, kNoHero, kNoHero, kNoHero};

class TowerServerTest : public ProbeTest {
protected:
    void SetUp() override {
        ProbeTest::SetUp();
        m_visit = Enter();
        while (User().GetLevel() < 30) User().AddExp(5000, true, true);
        for (const uint32_t npcId : {102, 103}) {
            if (!User().GetHeroes().FindHeroByIndex(npcId)) servers.Give("Annika", Gift::kHero, 1, npcId);
        }
        for (CGameNpc* hero : User().GetHeroes().Heroes()) hero->data.level = 30;
    }

    static CGameUser& User() { return *Probe::Annika().user; }
    static CBabelHeroInfo& Climb() { return User().GetBabel(); }

    static STowerEnd Outcome(bool won) {
        STowerEnd end;
        end.lineUp = Climb().lineUp;
        end.heroes = {{{0.25f, 500, false}, {0, 0, true}}};
        end.enemies.fill({0.5f, 0, won});
        return end;
    }
    static void Fight(bool won) {
        Ask(c2s_tower::kSaveLineUp, kTeam);
        Ask(c2s_tower::kEnter);
        Ask(c2s_tower::kEnd, Outcome(won));
    }
    static void AskForHire(uint32_t heroId, float hpRate, int32_t place = 2) {
        Ask(c2s_tower::kSaveHire, heroId, uint8_t{99}, uint8_t{99}, uint16_t{99}, uint64_t{7}, place, hpRate, 100,
            false);
    }

private:
    Visit m_visit;
};

TEST_F(TowerServerTest, AFloorIsWonOnceAndItsChestTakenOnce) {
    EXPECT_EQ(Climb().floor, 1);
    Ask(c2s_tower::kEnd, Outcome(true));  // of no fight
    Ask(c2s_tower::kTakeChest);
    EXPECT_EQ(Climb().floor, 1);

    Fight(false);
    EXPECT_EQ(Climb().heroStates.states[0].fury, 500);
    EXPECT_EQ(Climb().lineUp, (LineUp{0, kNoHero, kNoHero, kNoHero, kNoHero}));
    Ask(c2s_tower::kEnd, Outcome(true));
    EXPECT_FALSE(Climb().IsFinishFloor());

    Fight(true);  // the second hero has fallen, and stays at home
    EXPECT_EQ(User().tower.bestFloor, 1);
    const int gold = User().data.money;
    for (int i = 0; i < 2; ++i) Ask(c2s_tower::kTakeChest);
    const STowerReward reward = CGsBabelMgr::GetRewardInfo(User(), 1);
    EXPECT_EQ(User().data.money, gold + reward.gold);
    EXPECT_EQ(User().tower.patches, reward.patches);
    EXPECT_EQ(User().GetBags().GetItemCount(reward.itemId), reward.itemCount);
    EXPECT_EQ(Climb().floor, 2);
    EXPECT_EQ(Climb().heroStates.states[0].hpRate, 0.25f);
}

TEST_F(TowerServerTest, AnImpossibleOutcomeCountsForNothing) {
    const SBabelHeroState kImpossible[] = {{NAN, 0, false}, {1.5f, 0, false}, {1, 1001, false}, {1, -1, false}};
    Ask(c2s_tower::kSaveLineUp, LineUp{0, 0, 99, 500, -5});
    EXPECT_EQ(Climb().lineUp, (LineUp{0, kNoHero, kNoHero, kNoHero, kNoHero}));
    Ask(c2s_tower::kEnter);
    for (const SBabelHeroState& state : kImpossible) {
        STowerEnd end = Outcome(true);
        end.heroes[0] = state;
        Ask(c2s_tower::kEnd, end);
        EXPECT_FALSE(Climb().IsFinishFloor());
    }
}

TEST_F(TowerServerTest, AFastClimbTakesTheChestsUpToTheBestFloor) {
    User().AddRewardVip(20'000);
    User().data.diamonds = 10'000;
    User().tower.bestFloor = 4;
    Ask(c2s_tower::kClimbFast);
    EXPECT_EQ(Climb().floor, 5);
    EXPECT_EQ(Climb().fastFights, 1);
    int patches = 0;
    for (int floor = 1; floor <= 4; ++floor) patches += CGsBabelMgr::GetRewardInfo(User(), floor).patches;
    EXPECT_EQ(User().tower.patches, patches);
    Ask(c2s_tower::kClimbFast);
    EXPECT_EQ(Climb().floor, 5);

    Climb().floor = 28;
    User().tower.bestFloor = 30;
    Ask(c2s_tower::kClimbFast);
    EXPECT_EQ(Climb().floor, 30);
    EXPECT_TRUE(Climb().IsFinishFloor() && !User().tower.floorDone);

    Ask(c2s_tower::kReset);
    EXPECT_EQ(Climb().floor, 1);
    clock.Pass(24 * 3600'000);
    Tick();
    EXPECT_EQ(Climb().fastFights, 0);
    EXPECT_EQ(User().tower.resets, 0);
}

TEST_F(TowerServerTest, AHiredHeroIsTheFamilysAndStaysUntilTheReset) {
    const auto give = [](uint32_t npcId) {
        COwnedNpc hero;
        hero.Reset(HeroSystem_Shared()->CreateNpc(npcId));
        QoPacket form(QoPacket::kMaxCapacity);
        form.BeginWrite();
        CGameSystemHero::WriteNpcDatabase(*hero.Get(), form);
        Probe::running->GetRealm().features.Get<Hires>().Give(
            Probe::Annika().roleId,
            {kLineUpTower, 7, npcId, 1234, {form.GetData(), form.GetData() + form.GetDataSize()}});
    };
    AskForHire(110, 1);
    EXPECT_FALSE(Climb().hire.IsSet());
    give(110);
    AskForHire(110, 1);
    const CBabelHeroInfo::Hire& hire = Climb().hire;
    EXPECT_EQ(hire.level, 1);
    EXPECT_EQ(hire.combat, hire.hero.Get()->GetHeroCombat());
    give(111);
    AskForHire(111, 1);
    EXPECT_EQ(hire.heroId, 110u);

    AskForHire(110, 0.1f);
    EXPECT_EQ(hire.state.hpRate, 1);
    Fight(false);
    AskForHire(110, 0.1f);
    AskForHire(110, 1);
    EXPECT_EQ(hire.state.hpRate, 0.1f);

    Enter();
    EXPECT_EQ(Climb().hire.heroId, 110u);
    EXPECT_EQ(Climb().hire.state.hpRate, 0.1f);
    EXPECT_EQ(Climb().enemyStates[0].hpRate, 0.5f);
    Ask(c2s_tower::kReset);
    EXPECT_FALSE(Climb().hire.IsSet());
}

}  // namespace
}  // namespace localserver
