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

// A player who has nothing but what a player has: the client's systems, with the checks that the windows make, and
// time. Each feature says in a file of its own what he does with it:
//
//     // He opens a shell as long as that is free.
//     bool Fish(Life& life) {
//         return CGsPontCltSystem()->Send_Shell(&life.User()) == kPondOk && life.Answered();
//     }
//     const RegisterChores chores({{"pond", kFuncPond, SChore::kAgain, Fish}});
//
// He does all chores whose entrance is open, in any order, twice a day. whole_life_test.cpp leads him through the
// weeks.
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

    // Until the servers have answered all that he has asked for. True, so that a chore can end with it.
    bool Answered();

    // Fights what he has entered to its end, as Auto does, and leaves the result screen. True for a win.
    bool Fight(SBattleMode::ELeave how = SBattleMode::kLeaveToCity);

    // The same on a stage, of which he remembers a defeat. It has no hope until his team has grown.
    bool FightStage(int stageId);
    bool HasHope(int stageId) const;

    // Nobody has all day: what cannot be swept he fights again a few times only.
    bool HasTime() { return m_timeLeft-- > 0; }
    void BeginSession() { m_timeLeft = 4; }

    // Follows a fight that the servers run, and comes home from it.
    bool FollowFight();

    // The five strongest heroes of those who may go, from the front to the back; with fewer, empty places follow.
    static LineUp BestTeam(const std::function<bool(int slot, const CGameNpc& hero)>& mayGo = {});
    static int Combat() { return GetLineUpCombat(User(), BestTeam()); }

    void CloseWindows();  // and the boxes
    void CloseBoxes();    // of which he expects only few

    void Note(const std::string& what) { ++notes[what]; }  // for the day's line in the journal

    Dice dice{1};
    int day = 0;
    int wins = 0;
    int defeats = 0;
    std::map<std::string, int> notes;

private:
    int m_timeLeft = 0;             // in fights
    std::map<int, int> m_lostWith;  // the combat value of the team that has lost a stage last
    // All pictures, for city and battles take turns hundreds of times, and would read theirs anew each time.
    std::vector<engine::Ref<engine::Texture>> m_pictures;
};

struct SChore {
    enum ERhythm {
        kOnce,   // as he comes
        kAgain,  // and then as long as it brings something
    };

    const char* name;
    EFUNC_TYPE entrance;  // kFuncNone for what is always open
    ERhythm rhythm;
    bool (*live)(Life& life);  // true when he has done it
};

// For as long as it lives.
class RegisterChores {
public:
    RegisterChores(std::initializer_list<SChore> chores);

    static const std::vector<SChore>& All();  // by their names
};
