// How the fight for another player's mine ends, and where it leads.

#include "client/scene/battle/mode_fight.h"
#include "client/systems/map_client.h"
#include "client/systems/mining_client.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/windows.h"
#include "client/ui/modes/mining/hall.h"

namespace {

const RegisterBattleMode mode(kMapPlunder, [](SBattleMode& plunder) {
    plunder.hasPause = false;  // nobody gets out of a defeat
    plunder.automatic = SBattleMode::kAutomaticAlways;
    plunder.reportEnd = [](CMap&) { MiningSystem()->Send_PlunderFight(); };
    plunder.result = PlainResult;
    plunder.leave = [](CMap&, SBattleMode::ELeave how) {
        MapSystem()->Leave();
        if (how != SBattleMode::kLeaveToWindow) return;
        Enter(kFuncMining);
        auto* hall = FindWindow<CGamMiningBackUI>(kFuncMining);
        if (!hall) return;
        hall->OpenOnPlunder();
        hall->OpenUI();
    };
});

}  // namespace
