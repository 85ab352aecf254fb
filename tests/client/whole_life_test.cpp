// A new player's weeks, from the registration to level 30 and the last boss, with everything in the game. What the
// player does with each feature is in the files of life/.

#include <algorithm>
#include <cstdio>

#include "client/scene/battle/screen/current_fight.h"
#include "client/ui/framework/entrances.h"
#include "common/model/user/user.h"
#include "common/model/user/whole_form.h"
#include "common/systems/campaign/user_battle.h"
#include "tests/client/life/life.h"
#include "tests/client/told_at_login.h"

namespace {

using std::chrono::hours;

// An account of its own, because this test registers it instead of using a prepared one.
constexpr char kNewAccount[] = "newcomer";
constexpr int kLastStage = 30;
constexpr int kGrownUp = 30;
#ifdef TOLVARNE_SANITIZE
constexpr int kMostDays = 2;  // it is slow there, so only the first days
#else
constexpr int kMostDays = 40;
#endif

// Keeps one player across all logins of a test. The dice, seeded by the parameter, decide the
// order of the chores and when servers or connection fail, so a failure can be looked into with
// the same seed. m_done and m_seconds add up over all days.
class WholeLifeTest : public Life, public testing::WithParamInterface<unsigned> {
protected:
    void SetUp() override {
        Life::SetUp();
        servers.GuideNewcomers(true);
        dice = Dice(GetParam());
    }

    void Register() {
        ASSERT_TRUE(ChooseServer());
        ASSERT_TRUE(
            StartStage().DoRegister(localserver::kHost, ports.login, kNewAccount, kPassword, SRegistration::kCreate));
        ASSERT_TRUE(Await([] { return !StartStage().IsLoggingIn(); }));
        ASSERT_TRUE(BeginLogin(kPassword, kNewAccount) && AwaitGame());
    }
    void SkipTheFirstHour() {
        ASSERT_TRUE(FightMap());
        Pass(3000);
        ASSERT_TRUE(TapText("BORN_FIGHT_JUMP"));
        ASSERT_TRUE(Await([] { return !FightMap() && Hud(); }));
        CloseWindows();
        Pass(3000);
        ASSERT_TRUE(TapText("GUIDE_JUMP"));
        EXPECT_TRUE(Answered());
    }
    // The servers may have been off in the meantime, and the connection may break soon.
    void ComeBackAfter(hours pause) {
        // Leaves before the clock moves, so that the time passes while the player is logged out.
        ExitApp();
        clock.Pass(std::chrono::milliseconds(pause).count());
        if (dice.OneIn(5)) ASSERT_TRUE(RestartServers());
        ASSERT_TRUE(ChooseServer() && BeginLogin(kPassword, kNewAccount) && AwaitGame());
        if (dice.OneIn(5)) ASSERT_TRUE(DropConnection() && AwaitReconnect());
    }
    void ExpectSameAfterALogin() {
        Wait(2);  // accepts new tasks by the second
        // Read before the logout and compared after a pause of zero hours, so a difference comes
        // from saving or loading and not from the time passed.
        const auto told = ToldAtLogin(User());
        ASSERT_NO_FATAL_FAILURE(ComeBackAfter(hours(0)));
        EXPECT_EQ(ToldAtLogin(User()), told);
    }

    bool HasMadeIt() const { return User().GetLevel() >= kGrownUp && User().GetBattle().IsFinishSubBattle(kLastStage); }
    bool HasDoneAll() const {
        const std::vector<SChore>& chores = RegisterChores::All();
        return std::all_of(chores.begin(), chores.end(), [this](auto& chore) { return m_done.count(chore.name) != 0; });
    }

    static bool IsOpen(EFUNC_TYPE entrance) {
        const SEntrance& rules = EntranceOf(entrance);
        // An entrance without a rule of its own counts as present once its gate is open.
        return IsGateOpen(entrance) && (!rules.isPresent || rules.isPresent(User()));
    }

    // Everything that the player can do now, in any order, until nothing brings further progress.
    void Live() {
        // Ends the day even if some chore reports progress forever.
        constexpr int kMostRounds = 60;
        std::vector<SChore> chores = RegisterChores::All();
        BeginSession();
        bool goesOn = true;
        for (int round = 0; goesOn && round < kMostRounds; ++round) {
            goesOn = false;
            // Shuffles from the back: of 3 chores, the last place gets one of 3, the middle one of
            // the remaining 2, and the first keeps the rest. This is done anew in each round.
            for (size_t left = chores.size(); left > 1; --left) std::swap(chores[left - 1], chores[dice.Below(left)]);
            for (const SChore& chore : chores) {
                if (round > 0 && chore.rhythm == SChore::kOnce) continue;
                if (!IsOpen(chore.entrance)) continue;
                SCOPED_TRACE(chore.name);
                const auto start = std::chrono::steady_clock::now();
                const bool isDone = chore.live(*this);
                // Counts the time of attempts that achieved nothing, too.
                m_seconds[chore.name] +=
                    std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
                if (isDone) ++m_done[chore.name];
                // Compared after each chore that did something, so that a difference is reported
                // under the name of the chore that caused it.
                if (isDone) ExpectSameOnServers();
                CloseBoxes();
                if (HasFailure()) return;
                // Another round needs a success of a chore that can be repeated. Chores of another
                // rhythm don't prolong the day.
                goesOn |= isDone && chore.rhythm == SChore::kAgain;
                ASSERT_TRUE(GetUser());
            }
        }
        CloseWindows();
    }

    void ExpectSameOnServers() {
        std::string here;
        std::string there;
        const auto compare = [&] {
            here = WholeForm(User());
            there = servers.WholeUser(kRole);
            return here == there;
        };
        // Waits just when the first comparison fails, as the servers may still be at work on the
        // last command. Both texts keep the state of the latest comparison for the message below.
        const bool isSame = compare() || AwaitOverTime(3, compare);
        // Stops at the end of the shorter text, so the place is valid in both. The message shows
        // up to 40 bytes from 8 before it: for place 100 from byte 92, for place 3 from byte 0.
        const auto place = std::mismatch(here.begin(), here.end(), there.begin(), there.end()).first - here.begin();
        EXPECT_TRUE(isSame) << "from byte " << place << " of " << here.size() << " and " << there.size() << ":\n"
                            << testing::PrintToString(here.substr(std::max<long>(place - 8, 0), 40)) << "\n"
                            << testing::PrintToString(there.substr(std::max<long>(place - 8, 0), 40));
    }

    void Tell() const {
        // Silent unless the environment asks for the story.
        if (!std::getenv("TOLVARNE_STORY")) return;
        std::printf("day %2d: level %2d, stage %2u, %2d fights won, %2d lost, combat %6d, %7d gold, %5d diamonds", day,
                    User().GetLevel(), User().GetBattle().nextGeneral, wins, defeats, Combat(), User().data.money,
                    User().data.diamonds);
        for (const auto& [what, count] : notes) std::printf(", %s %d", what.c_str(), count);
        std::printf("\n");
        std::fflush(stdout);
    }
    void TellAll() {
        if (!std::getenv("TOLVARNE_STORY")) return;
        for (const auto& [chore, count] : m_done)
            std::printf("%5d %s: %.2f s\n", count, chore.c_str(), m_seconds[chore]);
    }

    std::map<std::string, int> m_done;
    std::map<std::string, double> m_seconds;
};

TEST_P(WholeLifeTest, LeadsToTheLastBossThroughEveryFeature) {
    ASSERT_NO_FATAL_FAILURE(Register());
    ASSERT_NO_FATAL_FAILURE(SkipTheFirstHour());
    // Ends early once the level, the last stage and every chore are reached; a failure ends it as
    // well, since the following days would build on a wrong state.
    for (day = 1; day <= kMostDays && !(HasMadeIt() && HasDoneAll()) && !HasFailure(); ++day) {
        SCOPED_TRACE("day " + std::to_string(day));
        wins = defeats = 0;
        notes.clear();
        ASSERT_NO_FATAL_FAILURE(Live());
        ASSERT_NO_FATAL_FAILURE(ComeBackAfter(hours(10)));
        ASSERT_NO_FATAL_FAILURE(Live());
        ExpectSameOnServers();
        Tell();
        ASSERT_NO_FATAL_FAILURE(ExpectSameAfterALogin());
        // With the 10 hours between the two sessions this makes 24, so each pass of the loop is
        // one day.
        ASSERT_NO_FATAL_FAILURE(ComeBackAfter(hours(14)));
    }
    TellAll();
    ASSERT_TRUE(GetUser());
#ifdef TOLVARNE_SANITIZE
    // Two days are too few for the goals below, so here just the checks along the way count.
    return;
#endif
    EXPECT_TRUE(HasMadeIt());
    // Names each chore that never succeeded, instead of stopping at the first.
    for (const SChore& chore : RegisterChores::All()) EXPECT_TRUE(m_done.count(chore.name)) << chore.name;
}

INSTANTIATE_TEST_SUITE_P(Seed, WholeLifeTest, testing::ValuesIn(Seeds(1)), testing::PrintToStringParamName());

}  // namespace
