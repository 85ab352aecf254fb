// How the fight for another player's mine ends, and where it leads.

#include "client/scene/battle/battle_mode.h"
#include "client/scene/battle/map_client.h"
#include "client/systems/mining_client.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/reward_icon.h"
#include "client/ui/modes/mining/hall.h"
#include "common/data/language.h"
#include "common/data/resources.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/systems/mining/user_mining.h"
#include "qo_lib/ini.h"

namespace {

// The loot, which waits in the hall.
std::vector<std::string> TellBooty(const CMap& map, bool won) {
    // The loot is read from the user's data and not worked out from the fight, so it has to be
    // stored there before the gains are told.
    const CSelfPlunderInfo::Reward& booty = map.user->GetMining().plunder.reward;
    std::vector<std::string> gains;
    // An amount of zero adds no line, so a raid without diamonds does not mention them.
    const auto tell = [&gains](int32_t code, int amount) {
        if (amount > 0) gains.push_back(FormatText(LanStringFind("END_POINTS"), RewardName(code), amount));
    };
    if (!won) return gains;
    // Loot of items is named after the one item in the settings; any other kind is told as gold.
    tell(booty.kind == CGsMiningInfoOne::kItems ? static_cast<int>(GetSpecialSetting("mining", "itemID")) : kRewardGold,
         booty.amount);
    tell(kRewardDiamonds, booty.diamonds);
    return gains;
}

const RegisterBattleMode mode(kMapPlunder, [](SBattleMode& plunder) {
    plunder.hasPause = false;  // nobody can leave to avoid a defeat
    plunder.automatic = SBattleMode::kAutomaticAlways;
    plunder.reportEnd = [](CMap&) { MiningSystem()->Send_PlunderFight(); };
    plunder.gains = TellBooty;
    plunder.leave = [](CMap&, SBattleMode::ELeave how) {
        // The map is left in every case, but only kLeaveToWindow goes on to the hall.
        MapSystem()->Leave();
        if (how != SBattleMode::kLeaveToWindow) return;
        Enter(kFuncMining);
        auto* hall = FindWindow<CGamMiningBackUI>(kFuncMining);
        // Entering does not guarantee a window, so the hall is looked up and may be missing.
        if (!hall) return;
        // This has to precede OpenUI, because the wish applies to the next time that the pages are
        // made.
        hall->OpenOnPlunder();
        hall->OpenUI();
    };
});

}  // namespace
