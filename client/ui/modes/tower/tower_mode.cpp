// How the tower's fights end: the wounds stay, and the heroes who have won a floor become stronger.

#include "client/scene/battle/battle_mode.h"
#include "client/scene/battle/map_client.h"
#include "client/systems/tower_client.h"
#include "client/ui/framework/entrances.h"
#include "common/data/language.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"

namespace {

// The result screen of a won floor: the heroes of the line-up share one experience value, worked
// out from the floor in the climb data.
SBattleMode::SResult DescribeWin(const CMap& map) {
    const CGameUser& user = *map.user;
    const CBabelHeroInfo& climb = user.GetBabel();
    const int exp = CGsBabelMgr::GetBabelExp(user, climb.floor);
    SBattleMode::SResult result;
    result.level = result.heroLevelCap = user.GetLevel();
    result.showsItems = false;
    // Walks the slots backwards, so a line-up of 3, 7, 9 is listed as 9, 7, 3. A slot for which
    // the user has no hero is skipped.
    for (auto slot = climb.lineUp.rbegin(); slot != climb.lineUp.rend(); ++slot) {
        const CGameNpc* hero = user.GetHeroes().GetHero(*slot);
        if (hero) result.heroes.push_back({hero, exp, true});
    }
    return result;
}

void Leave(const CMap&, SBattleMode::ELeave how) {
    // The battle map is left first, whatever the player chose; the tower's window is entered after
    // that.
    MapSystem()->Leave();
    if (how == SBattleMode::kLeaveToWindow) Enter(kFuncTower);
}

const RegisterBattleMode tower(kMapTower, [](SBattleMode& mode) {
    mode.reportEnd = [](CMap& map) { BabelSystem()->Send_Result(map); };
    mode.result = DescribeWin;
    mode.gains = [](const CMap& map, bool won) {
        std::vector<std::string> gains;
        // A lost fight returns an empty list.
        if (won) gains.push_back(FormatText(LanStringFind("END_FLOOR"), map.user->GetBabel().floor));
        return gains;
    };
    mode.leave = Leave;
});

}  // namespace
