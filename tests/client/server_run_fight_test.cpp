// Whole fights that the servers run, as the client follows them.

#include <cstdlib>
#include <map>
#include <random>

#include "client/scene/battle/battle_mode.h"
#include "client/systems/lbs_client.h"
#include "client/systems/map_client.h"
#include "client/systems/orvik_client.h"
#include "client/systems/pve_orvik_client.h"
#include "client/systems/skill_client.h"
#include "common/battle/ai/aim.h"
#include "common/battle/operator/skill_operator.h"
#include "common/battle/skill/skill_container.h"
#include "common/model/creature/action.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/world.h"
#include "localserver/areas.h"
#include "qo_lib/base.h"
#include "tests/client/online_test.h"
#include "tests/common/dice.h"

namespace {

// The servers' luck comes from the second in which they start, and that from the parameter.
class ServerRunFightTest : public OnlineTest, public testing::WithParamInterface<unsigned> {
protected:
    using Fighters = std::vector<localserver::FighterState>;

    void SetUp() override {
        clock.Pass(1000 * GetParam());
        ASSERT_NO_FATAL_FAILURE(OnlineTest::SetUp());
        ASSERT_TRUE(ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame());
    }

    // Those who live, and how they are.
    static std::string Describe(const Fighters& fighters) {
        std::string text;
        for (const auto& fighter : fighters) {
            if (fighter.dead) continue;
            text += FormatText("%u: %d of %d, fury %d\n", fighter.id, fighter.hp, fighter.maxHp, fighter.fury);
        }
        return text;
    }
    static Fighters Shown() {
        Fighters fighters;
        if (!MapSystem()->GetCurMap()) return fighters;
        for (const CGameCreature* creature : MapSystem()->GetCurMap()->GetCreatures()) {
            const SCreData& data = creature->data;
            fighters.push_back({creature->GetObjId(), data.hp, data.Value(kAttrMaxHp), data.fury, creature->IsDead(),
                                creature->GetPosX()});
        }
        return fighters;
    }
    bool AreSame() const { return Describe(Shown()) == Describe(servers.Fighters(kRole)); }

    // Whatever is on its way, while nobody moves.
    void Arrive() {
        constexpr int kFewest = 12;
        constexpr int kMost = 2000;
        for (int frame = 0; frame < kFewest || (frame < kMost && !AreSame()); ++frame) {
            servers.Tick();
            std::this_thread::sleep_for(std::chrono::microseconds(200));
            qo_lib::QoBase::Instance().Tick();
        }
    }
    // A fighter who is struck is seen to give way a moment later.
    void ExpectSame() {
        Arrive();
        const Fighters shown = Shown();
        const Fighters real = servers.Fighters(kRole);
        ASSERT_EQ(Describe(shown), Describe(real));
        for (size_t i = 0; i < shown.size(); ++i) {
            constexpr int kLargestDrift = 100;
            const bool isAstray = !shown[i].dead && std::abs(shown[i].x - real[i].x) > kLargestDrift;
            int& times = m_astray[shown[i].id];
            times = isAstray ? times + 1 : 0;
            ASSERT_LT(times, 3) << shown[i].id << " at " << shown[i].x << " and " << real[i].x;
        }
    }

    // To the end, and back to the city. Every other second some answers are late.
    void Follow(const std::function<void()>& steer) {
        for (int second = 0; !MapSystem()->GetCurMap()->settled; ++second) {
            ASSERT_LT(second, 120);
            const bool isLate = second % 2 == 1;
            if (isLate) servers.AddFault({Step::kSystemMessage, Fault::kDelay, 600});
            for (int i = 0; i < 10; ++i) {
                if (steer) steer();
                Pass(100);
            }
            servers.ClearFaults();
            if (!isLate) ASSERT_NO_FATAL_FAILURE(ExpectSame());
        }
        CMap& map = *MapSystem()->GetCurMap();
        BattleModeOf(map.type).leave(map, SBattleMode::kLeaveToCity);
        ASSERT_TRUE(AwaitOverTime(5, [] { return !MapSystem()->GetCurMap(); }) && AwaitReconnect());
    }

    // He walks to and fro, and strikes without asking whether he can.
    void Steer() {
        CGameNpc* hero = GetOrvikHero();
        if (!hero || hero->IsDead() || m_luck() % 3 == 0) return;
        const int choice = static_cast<int>(m_luck() % (kColorCount + 3));
        if (choice > kColorCount) {
            hero->Action().SetMoveBy(m_luck() % 4 == 0 ? -1 : 1);
            return;
        }
        CSkillContainer& skills = hero->Skills();
        CSkillInstance* skill = choice == kColorCount ? skills.GetDefaultSkill() : skills.GetColorSkill(choice);
        SGameTarget target;
        if (skill && ReturnTarget(hero, skill, target)) {
            SkillSystem()->GetOperator()->UseSkill(hero, skill, target, true);
        }
    }

private:
    std::minstd_rand m_luck{GetParam()};
    std::map<uint32_t, int> m_astray;  // how often in a row, by object
};

TEST_P(ServerRunFightTest, InTheArena) {
    const size_t objects = World()->GetObjectCount();
    const size_t serversObjects = servers.CountObjects();
    for (int fight = 0; fight < 2; ++fight) {
        OrvikSystem()->Send_EnterHall();
        Settle();
        GetUser()->orvik.heroSlot = (GetParam() + fight) % kLineUpSize;
        OrvikSystem()->Send_EnterWait(kOrvikOne);
        Settle();
        OrvikSystem()->Send_StartFight(true);
        ASSERT_TRUE(AwaitOverTime(20, [] { return MapSystem()->GetCurMap() != nullptr; }));
        ASSERT_NO_FATAL_FAILURE(Follow([this] { Steer(); }));
        EXPECT_EQ(World()->GetObjectCount(), objects);
        EXPECT_EQ(servers.CountObjects(), serversObjects);
    }
}

TEST_P(ServerRunFightTest, InADuel) {
    const size_t objects = World()->GetObjectCount();
    const size_t serversObjects = servers.CountObjects();
    LBSSystem()->SetClickUser({uint64_t{30} << localserver::kServerIdBits, "Blackthorn", localserver::kVeteransServer});
    LBSSystem()->Send_FightAsk({0, 1, 2, 3, 4});
    ASSERT_TRUE(AwaitOverTime(20, [] { return MapSystem()->GetCurMap() != nullptr; }));
    ASSERT_NO_FATAL_FAILURE(Follow({}));
    EXPECT_EQ(World()->GetObjectCount(), objects);
    EXPECT_EQ(servers.CountObjects(), serversObjects);
}

TEST_P(ServerRunFightTest, OnTheLadder) {
    PveOrvikSystem()->Send_EnterHall();
    Settle();
    const size_t objects = World()->GetObjectCount();
    const size_t serversObjects = servers.CountObjects();
    PveOrvikSystem()->Send_Fight(GetParam() % 3, {{0, 1, 2, 3, 4}, {}});
    ASSERT_TRUE(Settle() && MapSystem()->GetCurMap());
    ASSERT_NO_FATAL_FAILURE(Follow({}));
    EXPECT_EQ(World()->GetObjectCount(), objects);
    EXPECT_EQ(servers.CountObjects(), serversObjects);
}

INSTANTIATE_TEST_SUITE_P(Seed, ServerRunFightTest, testing::ValuesIn(Seeds(3)), testing::PrintToStringParamName());

}  // namespace
