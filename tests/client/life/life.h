#pragma once

#include <functional>
#include <initializer_list>
#include <map>
#include <string>
#include <vector>

#include "client/core/game_client.h"
#include "client/scene/battle/battle_mode.h"
#include "client/ui/framework/function_ids.h"
#include "common/model/user/line_up.h"
#include "engine/pictures/textures.h"
#include "tests/client/online_test.h"
#include "tests/common/dice.h"

class CGameNpc;

// A simulated player who has only what a real one has: the client's systems, with the checks that the windows make, and
// time. Each feature defines in its own file what the player does with it:
//
//     // Opens a shell while that is free.
//     bool Fish(Life& life) {
//         return CGsPontCltSystem()->Send_Shell(&life.User()) == kPondOk && life.Answered();
//     }
//     const RegisterChores chores({{"pond", kFuncPond, SChore::kAgain, Fish}});
//
// Twice a day the player does all chores whose entrance is open, in any order. whole_life_test.cpp controls the weeks.
class Life : public OnlineTest {
public:
    Life();
    ~Life() override;

    using OnlineTest::clock;
    using OnlineTest::host;
    using OnlineTest::servers;

    using OnlineTest::Await;
    using OnlineTest::AwaitOverTime;
    using OnlineTest::AwaitReconnect;
    using OnlineTest::JoinChat;
    using OnlineTest::Pass;
    using OnlineTest::Player;
    using OnlineTest::Settle;
    using OnlineTest::Wait;

    static CGameUser& User() { return *GetUser(); }

    // Waits until the servers have answered all requests. Returns true, so that a chore can end with it.
    bool Answered();

    // Fights the current fight to its end in automatic mode, and leaves the result screen. True for a victory.
    bool Fight(SBattleMode::ELeave how = SBattleMode::kLeaveToCity);

    // The same on a stage. After a defeat the player doesn't try it again until the team has grown.
    bool FightStage(int stageId);
    bool HasHope(int stageId) const;

    // A player's time is limited: stages that can't be swept are repeated only a few times.
    bool HasTime() { return m_timeLeft-- > 0; }
    void BeginSession() { m_timeLeft = 4; }

    // Follows a fight that the servers run, and comes home from it.
    bool FollowFight();

    // The five strongest available heroes, from front to back. With fewer heroes, empty places follow.
    static LineUp BestTeam(const std::function<bool(int slot, const CGameNpc& hero)>& mayGo = {});
    static int Combat() { return GetLineUpCombat(User(), BestTeam()); }

    void CloseWindows();  // and the boxes
    void CloseBoxes();    // of which the player expects only a few

    void Note(const std::string& what) { ++notes[what]; }  // for the day's line in the journal

    Dice dice{1};
    int day = 0;
    int wins = 0;
    int defeats = 0;
    std::map<std::string, int> notes;

private:
    int m_timeLeft = 0;             // in fights
    std::map<int, int> m_lostWith;  // the combat value of the team that has lost a stage last
    // All pictures, because city and battles alternate hundreds of times and would read theirs again each time.
    std::vector<engine::Ref<engine::Texture>> m_pictures;
};

struct SChore {
    enum ERhythm {
        kOnce,   // when the player arrives
        kAgain,  // and then while it brings something
    };

    const char* name;
    EFUNC_TYPE entrance;  // kFuncNone for what is always open
    ERhythm rhythm;
    bool (*live)(Life& life);  // true when it was done
};

// Valid while this object exists.
class RegisterChores {
public:
    RegisterChores(std::initializer_list<SChore> chores);

    static const std::vector<SChore>& All();  // by their names
};
