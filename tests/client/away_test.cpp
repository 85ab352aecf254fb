// The phone may take the game into the background on any screen and for any time, and has a new surface after it.

#include "client/scene/battle/battle_mode.h"
#include "client/scene/battle/map_client.h"
#include "client/scene/battle/screen/current_fight.h"
#include "client/systems/battle_client.h"
#include "client/systems/lbs_client.h"
#include "client/systems/orvik_client.h"
#include "client/systems/pve_orvik_client.h"
#include "common/model/user/whole_form.h"
#include "localserver/areas.h"
#include "tests/client/boot/launch_test.h"

namespace {

constexpr LineUp kFive = {0, 1, 2, 3, 4};
// These count in seconds, as GoAway expects.
constexpr int kMinute = 60;
constexpr int kHour = 60 * kMinute;
constexpr int kDay = 24 * kHour;

// A place in the game where the player may be interrupted. open sends the request, and isOpen
// tells when its result is there.
struct Screen {
    // It becomes part of the test's name, where the test library accepts only letters, digits and
    // underscores.
    const char* name;
    void (*open)();
    bool (*isOpen)();
    void (*prepare)() = nullptr;  // which comes first
};

bool IsInFight() {
    return FightScene() != nullptr;
}

const Screen kScreens[] = {
    {"City", [] {}, [] { return Hud() != nullptr; }},
    {"CampaignFight",
     [] {
         BattleSystem()->SenderSaveLineup(kMapGeneral, kFive);
         BattleSystem()->EnterBattle(1, kMapGeneral, {kFive, {}});
     },
     IsInFight},
    {"ArenaHall", [] { OrvikSystem()->Send_EnterHall(); }, [] { return FindWindow(kFuncOrvik) != nullptr; }},
    {"Duel",
     [] {
         // The user's number is shifted above the bits that hold the server, so 30 doesn't collide
         // with them.
         LBSSystem()->SetClickUser(
             {uint64_t{30} << localserver::kServerIdBits, "Blackthorn", localserver::kVeteransServer});
         LBSSystem()->Send_FightAsk(kFive);
     },
     IsInFight, [] { LBSSystem()->Send_FightAnswer(std::nullopt); }},  // the previous opponent may want a return match
    {"LadderFight",
     [] {
         PveOrvikSystem()->Send_Fight(0, {kFive, {}});
     },
     IsInFight, [] { PveOrvikSystem()->Send_EnterHall(); }},
};

class AwayTest : public LaunchTest, public testing::WithParamInterface<Screen> {
protected:
    bool EnterVeteran() { return ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame(); }

    bool Open(const Screen& screen) {
        if (screen.prepare) screen.prepare();
        // What prepare has asked for must be answered before open builds on it.
        Settle();
        screen.open();
        return AwaitOverTime(20, screen.isOpen);
    }

    // The servers go on meanwhile.
    void GoAway(int seconds) {
        // The time passes in equal steps with a server tick after each: 250 milliseconds for a
        // minute, 360,000 for a day.
        constexpr int kSteps = 240;
        host.GetEngine().Pause();
        for (int step = 0; step < kSteps; ++step) {
            clock.Pass(uint64_t{1000} * seconds / kSteps);
            servers.Tick();
        }
        host.GetEngine().Resume();
        // This follows Resume, so the client is already running again when its surface goes.
        host.LoseSurface();
    }

    // Behaves like a patient player: answers every question, and leaves the fight once it is over.
    bool ComesHome() {
        // The function is called until it returns true. Each call deals with the first obstacle it
        // finds, and the next call looks afresh.
        return AwaitOverTime(200, [this] {
            // This comes first because the later checks need a client, and there is none during a
            // restart.
            if (!App()) return AwaitRestart() && EnterVeteran();
            if (!Boxes().empty()) return TapBox() && false;  // the result of the answer is still to come
            if (StartStage().IsCurrent()) return EnterVeteran();
            if (CMap* map = FightMap()) {
                // Ends the fight now instead of playing it out; it can be left once it has been
                // settled.
                map->endTime = GetLocalMSecond();
                if (map->settled) BattleModeOf(map->type).leave(*map, SBattleMode::kLeaveToCity);
            }
            return Hud() && !FightMap() && App()->IsServerConnected() && !IsMasked() && Boxes().empty();
        });
    }
};

TEST_P(AwayTest, HePlaysOnAfterwards) {
    ASSERT_TRUE(Launch() && EnterVeteran());
    // The same client goes through all three absences, so each round starts from what the last one
    // left.
    for (const int seconds : {kMinute, kHour, kDay}) {
        SCOPED_TRACE(seconds);
        ASSERT_TRUE(Open(GetParam())) << BoxText();
        GoAway(seconds);
        Pass(1000);
        KeepPicture(FormatText("away-%s-%d", GetParam().name, seconds));
        ASSERT_TRUE(ComesHome()) << BoxText();
        // Both ends must hold the same record, but the last messages may still be under way.
        EXPECT_TRUE(AwaitOverTime(5, [this] { return WholeForm(*GetUser()) == servers.WholeUser(kRole); }));
    }
}

INSTANTIATE_TEST_SUITE_P(On, AwayTest, testing::ValuesIn(kScreens),
                         [](const auto& info) { return std::string(info.param.name); });

}  // namespace
