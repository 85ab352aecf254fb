#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "common/model/reward.h"

class CMap;

// How the fights of one mode differ, by their map type. A mode says so in a file of its own:
//
//     const RegisterBattleMode tower(kMapTower, [](SBattleMode& mode) {
//         mode.showsCounters = false;
//         mode.reportEnd = [](CMap&) { BabelSystem()->Send_Result(); };
//         mode.leave = [](CMap&, SLeave) { MapSystem()->Leave(); Enter(kFuncTower); };
//     });
//
// Every rule may be empty. The battle screen and the result screen ask here; neither knows any mode.
struct SBattleMode {
    // How the player leaves the result: for the city with or without the mode's window, or to play again.
    enum ELeave { kLeaveToWindow, kLeaveToCity, kLeaveToRepeat };

    struct SHeroGain {
        int rosterIndex = 0;
        int exp = 0;  // shown as a bar that fills
    };
    // What the result screen shows of a win.
    struct SResult {
        int level = 0;                  // the player's, with what the fight has given
        const char* lineKey = nullptr;  // of experience or medals, with a placeholder for "line"
        int line = 0;
        int gold = -1;  // no line below 0
        std::vector<SHeroGain> heroes;
        int heroLevelCap = 0;
        std::vector<SReward> items;
        bool showsStars = false;
        bool mayRepeat = false;
    };

    bool showsCounters = false;  // of chests, gold and waves
    bool hasPause = true;
    bool hasAutomatic = true;
    std::function<void(CMap&)> reportEnd;        // the fight is decided; before the result is shown
    std::function<bool(const CMap&)> isWon;      // else the map's stars tell
    std::function<SResult(const CMap&)> result;  // of a won fight
    std::function<void(CMap&)> onResultShown;    // after it has been filled; a win may be reported here
    std::function<void(CMap&, ELeave)> leave;    // else only the map is left
};

const SBattleMode& BattleModeOf(uint8_t mapType);  // the defaults for a type that no mode has named

// For as long as it lives.
class RegisterBattleMode {
public:
    RegisterBattleMode(uint8_t mapType, const std::function<void(SBattleMode&)>& describe);
    ~RegisterBattleMode();
    RegisterBattleMode(const RegisterBattleMode&) = delete;
    RegisterBattleMode& operator=(const RegisterBattleMode&) = delete;

private:
    const uint8_t m_mapType;
};
