#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "client/ui/framework/function_ids.h"
#include "common/model/reward.h"
#include "common/model/user/line_up.h"
#include "engine/tree/layer.h"

class CGameNpc;
class CMap;

// How the fights of one mode differ, by their map type. Each mode defines this in its own file:
//
//     const RegisterBattleMode tower(kMapTower, [](SBattleMode& mode) {
//         mode.reportEnd = [](CMap&) { BabelSystem()->Send_Result(); };
//         mode.result = DescribeTowerWin;
//         mode.leave = [](CMap&, SBattleMode::ELeave how) {
//             MapSystem()->Leave();
//             if (how == SBattleMode::kLeaveToWindow) Enter(kFuncTower);
//         };
//     });
//
// A new mode brings a number that no other has, from 100: constexpr uint8_t kMapTraining = 100;
//
// Every rule may be empty. The battle screen and the result screen use these rules, and neither knows any mode. A rule
// may do anything to the map, so the screens search for it again afterwards.
struct SBattleMode {
    // How the player leaves the result screen: to the city with or without the mode's window, or to play again.
    enum ELeave { kLeaveToWindow, kLeaveToCity, kLeaveToRepeat };

    // A hero on the result screen, with a bar that fills up level by level.
    struct SHeroGain {
        const CGameNpc* hero = nullptr;  // used at once, and not kept
        int exp = -1;                    // below 0 there is no bar
        bool isTold = false;             // "EXP +30" rises over the hero
    };
    // What the result screen shows of a win.
    struct SResult {
        int level = 0;                  // the player's, with what the fight has given
        int heroLevelCap = 0;           // where the bars stop
        std::vector<SHeroGain> heroes;  // from left to right
        std::vector<SReward> items;     // equal ones are added up
        bool showsItems = true;         // the strip, though it may be empty
        bool showsRewards = true;       // the plate with the player's level and the gains
        bool showsStars = false;        // the buttons come after the last one
        bool mayRepeat = false;
    };

    // The fight. The clock shows the map's endTime, which a mode may move: once it is reached, the fight is lost.
    bool hasStage = false;  // the encounter comes in waves, and counters show chests, gold and waves
    bool hasClock = true;
    bool hasPause = true;  // the button; a mode may still pause the scene itself
    enum EAutomatic { kAutomaticByButton, kAutomaticNever, kAutomaticAlways };
    EAutomatic automatic = kAutomaticByButton;  // whether the heroes cast their ultimates by themselves
    int goldActivity = -1;                      // the running activity (a kind of drop) that raises the enemies' gold
    std::function<engine::Ref<engine::Layer>(CMap&)> screen;  // in place of the usual one
    // the player's, in a fight on the server that the player only watches
    std::function<LineUp(const CGameUser&)> watchedHeroes;
    std::function<void(CMap&, engine::Node& screen)> addWidgets;         // over the usual one, when it is made
    std::function<std::vector<int>(const CMap&, int wave)> enemyLevels;  // in place of the encounter's

    // Its end.
    std::function<void(CMap&)> reportEnd;        // it is decided, and the map's stars are set; 0 stands for a defeat
    std::function<void(CMap&)> showEnd;          // in place of the result screen
    std::function<bool(const CMap&)> isWon;      // else the map's stars tell
    std::function<SResult(const CMap&)> result;  // for a won fight; otherwise the player's level and fighters
    // What the fight has brought, in words: "Rank 3", or CPointsWon::Tell. There is room for two, also after a defeat.
    // The result screen keeps asking, because the servers may send the values only now.
    std::function<std::vector<std::string>(const CMap&, bool won)> gains;
    bool areLevelsEqual = false;                         // so a higher level would not have helped
    bool mayLastToItsEnd = false;                        // when the time is up, the result doesn't call that a defeat
    std::function<void(CMap&, bool won)> onResultShown;  // once; where a mode reports a win only now
    std::function<void(CMap&, ELeave)> leave;            // once; otherwise the map is simply left
    EFUNC_TYPE hall = kFuncNone;                         // opens in the city after a fight that the servers end
};

const SBattleMode& BattleModeOf(uint8_t mapType);  // the defaults for a type that no mode has named
bool IsFightWon(const CMap& map);

// Valid while this object exists and no newer one names the same type.
class RegisterBattleMode {
public:
    RegisterBattleMode(uint8_t mapType, const std::function<void(SBattleMode&)>& describe);
    ~RegisterBattleMode();
    RegisterBattleMode(const RegisterBattleMode&) = delete;
    RegisterBattleMode& operator=(const RegisterBattleMode&) = delete;

private:
    friend const SBattleMode& BattleModeOf(uint8_t mapType);

    const uint8_t m_mapType;
    SBattleMode m_mode;
};
