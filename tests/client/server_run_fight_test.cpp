// Whole fights that the servers run, as the client follows them.

#include <cstdlib>
#include <map>

#include "client/scene/battle/battle_mode.h"
#include "client/scene/battle/map_client.h"
#include "client/systems/lbs_client.h"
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

    // The clock moves before the base set-up, so that the parameter decides the second in which
    // everything starts: parameter 7 begins 7000 ms later than parameter 0.
    void SetUp() override {
        clock.Pass(1000 * GetParam());
        ASSERT_NO_FATAL_FAILURE(OnlineTest::SetUp());
        ASSERT_TRUE(ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame());
    }

    // The living fighters and their state.
    static std::string Describe(const Fighters& fighters) {
        std::string text;
        for (const auto& fighter : fighters) {
            // The dead are skipped because one side may still hold a body that the other has
            // removed. The order of the living counts, since the texts are compared as a whole.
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

    // Lets everything on its way arrive, while nobody moves.
    void Arrive() {
        constexpr int kFewest = 12;
        constexpr int kMost = 2000;
        // At least twelve rounds run even if both sides agree already, as a message under way
        // could still change one of them. After 2000 rounds it returns without a word, and the
        // caller has to compare. The sleep gives the network real time, while the test clock
        // stands still.
        for (int frame = 0; frame < kFewest || (frame < kMost && !AreSame()); ++frame) {
            servers.Tick();
            std::this_thread::sleep_for(std::chrono::microseconds(200));
            qo_lib::QoBase::Instance().Tick();
        }
    }
    // The steered hero is always where the servers have it. Other fighters react to a hit a moment later.
    void ExpectSame() {
        Arrive();
        const Fighters shown = Shown();
        const Fighters real = servers.Fighters(kRole);
        // This must hold before the positions are compared, because the loop below pairs both
        // lists by index.
        ASSERT_EQ(Describe(shown), Describe(real));
        const bool isArena = MapSystem()->GetCurMap() && MapSystem()->GetCurMap()->type == kMapOrvikArena;
        // Outside the arena nobody is steered, and 0 lets each fighter drift for a while.
        const uint32_t steeredId = isArena && GetOrvikHero() ? GetOrvikHero()->GetObjId() : 0;
        for (size_t i = 0; i < shown.size(); ++i) {
            constexpr int kLargestDrift = 100;
            const bool isAstray = !shown[i].dead && std::abs(shown[i].x - real[i].x) > kLargestDrift;
            int& times = m_astray[shown[i].id];
            // One close look resets the count: drifts of 130, 130 and 40 give 1, 2 and 0. A third
            // far one in a row fails, but for the steered hero the first does. A drift of exactly
            // 100 is still close.
            times = isAstray ? times + 1 : 0;
            ASSERT_LT(times, shown[i].id == steeredId ? 1 : 3)
                << shown[i].id << " at " << shown[i].x << " and " << real[i].x;
        }
    }

    // To the end, and back to the city. Every other second some answers are 0.3 to 0.9 seconds late.
    void Follow(const std::function<void()>& steer) {
        // The comparison comes after the even seconds, which add no delay, so late answers of an
        // odd second have had a further second to arrive. A map must be there, and a fight that
        // isn't settled after 120 seconds fails.
        for (int second = 0; !MapSystem()->GetCurMap()->settled; ++second) {
            ASSERT_LT(second, 120);
            const bool isLate = second % 2 == 1;
            if (isLate) servers.AddFault({Step::kSystemMessage, Fault::kDelay, 300 + m_luck.Below(600)});
            // Ten steps of 100 ms make the second, with a chance to act before each. An empty
            // function leaves the fight to itself.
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

    // The left thumb holds, turns and flicks the stick; the right one strikes and casts.
    void Touch() {
        constexpr engine::Vec2 kStick{200, 200};
        constexpr engine::Vec2 kButtons[] = {{-86, 94}, {-86, 94}, {-72, 226}, {-176, 188}, {-220, 90}};
        const engine::Vec2 pushed = kStick + engine::Vec2{m_luck.OneIn(2) ? -50.0f : 50.0f, 0};
        // A new hold is a touch and a move in the same call, and one time in three the finger is
        // lifted at once, which makes the flick. While the stick is held, a move without a new
        // touch turns it, perhaps to the side it is already on.
        if (m_isSteering ? m_luck.OneIn(4) : m_luck.OneIn(2)) {
            if (!m_isSteering) TouchAt(engine::TouchPhase::kBegan, kStick, 0);
            TouchAt(engine::TouchPhase::kMoved, pushed, 0);
            m_isSteering = !m_luck.OneIn(3);
            if (!m_isSteering) TouchAt(engine::TouchPhase::kEnded, pushed, 0);
        } else if (m_isSteering && m_luck.OneIn(4)) {
            TouchAt(engine::TouchPhase::kEnded, pushed, 0);
            m_isSteering = false;
        }
        if (m_luck.OneIn(2)) return;
        // The old button is released where it was pressed, so m_button may change only after this
        // line.
        if (m_isStriking) TouchAt(engine::TouchPhase::kEnded, m_button, 1);
        m_isStriking = !m_isStriking;
        // The offsets count from the lower right corner: on a screen 1280 wide, {-86, 94} becomes
        // {1194, 94}. That button stands twice in the list to come up more often.
        m_button = engine::Vec2{engine::ScreenSize().width, 0} + m_luck.Among(kButtons);
        if (m_isStriking) TouchAt(engine::TouchPhase::kBegan, m_button, 1);
    }
    void LiftThumbs() {
        // Both fingers are lifted whether they are down or not, and the flags follow, so that the
        // next Touch() starts with a fresh press.
        for (const int thumb : {0, 1}) TouchAt(engine::TouchPhase::kEnded, {}, thumb);
        m_isSteering = m_isStriking = false;
    }

    // The player walks back and forth, and attacks without checking whether that is possible.
    void Steer() {
        CGameNpc* hero = GetOrvikHero();
        if (!hero || hero->IsDead() || m_luck.OneIn(3)) return;
        // Values below kColorCount choose a colour skill, kColorCount itself the default one, and
        // the two above it a step, which goes forward three times out of four.
        const int choice = m_luck.Below(kColorCount + 3);
        if (choice > kColorCount) {
            hero->Action().SetMoveBy(m_luck.OneIn(4) ? -1 : 1);
            return;
        }
        CSkillContainer& skills = hero->Skills();
        CSkillInstance* skill = choice == kColorCount ? skills.GetDefaultSkill() : skills.GetColorSkill(choice);
        SGameTarget target;
        // A slot may have no skill, and a skill may find no target; then this turn passes without
        // an attack. The result of the cast is ignored, since a refusal is fine here.
        if (skill && ReturnTarget(hero, skill, target)) {
            SkillSystem()->GetOperator()->UseSkill(hero, skill, target, true);
        }
    }

private:
    // Without a frame of its own: several touches may come in one.
    void TouchAt(engine::TouchPhase phase, engine::Vec2 point, int finger) {
        // Points in this file count from the bottom and the engine's from the top: on a screen 720
        // high, 94 becomes 626.
        host.GetEngine().TouchAt(phase, finger, {point.x, engine::ScreenSize().height - point.y});
    }

    Dice m_luck{GetParam()};
    bool m_isSteering = false;
    bool m_isStriking = false;
    engine::Vec2 m_button;
    std::map<uint32_t, int> m_astray;  // how often in a row, by object
};

// Two fights in a row, the first through touches and the second through the hero's own methods.
// Equal object counts on both sides after each show that a fight leaves nothing behind.
TEST_P(ServerRunFightTest, InTheArena) {
    const size_t objects = World()->GetObjectCount();
    const size_t serversObjects = servers.CountObjects();
    for (int fight = 0; fight < 2; ++fight) {
        OrvikSystem()->Send_EnterHall();
        Settle();
        // The second fight takes the next slot, and the remainder wraps it round to the first.
        GetUser()->orvik.heroSlot = (GetParam() + fight) % kLineUpSize;
        OrvikSystem()->Send_EnterWait(kOrvikOne);
        Settle();
        OrvikSystem()->Send_StartFight(true);
        ASSERT_TRUE(AwaitOverTime(20, [] { return MapSystem()->GetCurMap() != nullptr; }));
        ASSERT_NO_FATAL_FAILURE(Follow([this, fight] { fight == 0 ? Touch() : Steer(); }));
        LiftThumbs();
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
    // Counted after the hall is entered, so that whatever the hall adds belongs to the starting
    // point.
    const size_t objects = World()->GetObjectCount();
    const size_t serversObjects = servers.CountObjects();
    PveOrvikSystem()->Send_Fight(GetParam() % 3, {{0, 1, 2, 3, 4}, {}});
    ASSERT_TRUE(Settle() && MapSystem()->GetCurMap());
    ASSERT_NO_FATAL_FAILURE(Follow({}));
    EXPECT_EQ(World()->GetObjectCount(), objects);
    EXPECT_EQ(servers.CountObjects(), serversObjects);
}

// The parameter becomes part of the test's name, so a failing seed can be run again alone.
INSTANTIATE_TEST_SUITE_P(Seed, ServerRunFightTest, testing::ValuesIn(Seeds(3)), testing::PrintToStringParamName());

}  // namespace
