#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <vector>

#include "common/model/reward.h"
#include "common/model/user/line_up.h"
#include "common/systems/campaign/user_battle.h"
#include "localserver/realm/deed.h"
#include "localserver/realm/player.h"

struct SNodeInfo;

namespace localserver {

// How the fights that battle.cpp carries differ: those of the campaign's stages, and of the modes with their own
// stages. battle.cpp opens them, trusts the client about the winner, and gives the rewards. A mode defines the rest in
// its own file:
//
//     const RegisterStageFight challenge(kMapStageLike, [](StageFight& fight) {
//         fight.mayEnter = IsCurrentTarget;
//         fight.onWon = FinishTarget;
//     });
//
// All other rules may be empty.
struct StageFight {
    UserBattle::ELineUp lineUp = UserBattle::kGeneral;        // the heroes that fight and gain experience
    EHeroLineUpType hires = kLineUpGeneral;                   // whose hired hero takes part
    bool countsPlays = true;                                  // the stage keeps its stars and the plays of the day,
    Deed deed = Deed::kStageWin;                              // and each counts as this
    std::function<bool(Player&, const SNodeInfo&)> mayEnter;  // beyond CheckCanFight
    std::function<bool(Player&, const SNodeInfo&)> maySweep;
    std::function<std::vector<SReward>(Player&, const SNodeInfo&)> treasure;  // items, beside what the table drops
    std::function<void(Player&, const SNodeInfo&, int plays)> onEntered;      // or swept, as often
    std::function<void(Player&, const SNodeInfo&)> onWon;
};

const StageFight* FindStageFight(int32_t mapType);  // null for a type that is not played on stages

struct RegisterStageFight {
    RegisterStageFight(int32_t mapType, void (*describe)(StageFight&));
};

}  // namespace localserver
