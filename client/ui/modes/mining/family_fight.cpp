// The teams for the war over the family mines, and its fights.

#include "client/core/reactions.h"
#include "client/scene/battle/battle_mode.h"
#include "client/scene/battle/map_client.h"
#include "client/systems/family_mines_client.h"
#include "client/systems/mining_client.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/windows.h"
#include "client/ui/line_up/line_up.h"
#include "client/ui/modes/mining/family_mines.h"
#include "common/data/resources.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/systems/mining/user_mining.h"
#include "qo_lib/ini.h"

namespace {

int LowestLevel() {
    return GetSpecialSetting("mining", "familyFightLevel");
}

// The target is the place of the mine. The request to start the fight names that place and the
// heroes, but not the defender.
const RegisterLineUp fight(kLineUpFamilyFight, [](SLineUpKind& kind) {
    kind.saved = [](const CGameUser& user) { return user.GetMining().familyLineUp; };
    kind.lowestLevel = LowestLevel;
    kind.start = [](const SLineUpRequest& request, const SFightTeam& team) {
        FamilyMines()->Send_FamilyStartFight(request.target, team.heroes);
    };
});

// Starts from the team that already defends, not from the saved team for attacks, so the two can
// differ.
const RegisterLineUp defence(kLineUpFamilyDefence, [](SLineUpKind& kind) {
    kind.saved = [](const CGameUser&) { return FamilyMines()->GetOwnDefence(); };
    kind.lowestLevel = LowestLevel;
    kind.startKey = "Lineup_defend";
    kind.start = [](const SLineUpRequest& request, const SFightTeam& team) {
        FamilyMines()->Send_FamilySetHero(request.target, team.heroes);
    };
});

const RegisterReactions reactions("family mine fight", [](CReactions& on) {
    // The line-up stays open until this event comes, so a refused team can still be changed.
    on.Event(CEV_MINE_DEFENCE_SET, [] { CloseLineUp({kLineUpFamilyDefence}); });
    on.Event(CEV_MINING_ERROR, [](int32_t code) {
        if (code == kMiningDefenderBeaten) CloseLineUp({kLineUpFamilyFight});  // it was meant for that defender
    });
});

// How many of the mine's defenders the player's family has beaten.
std::vector<std::string> TellProgress(const CMap& map, bool won) {
    // The family's progress belongs to the mine it applied for, so the first mine with its
    // application is the one to tell of. A lost fight adds no line.
    const uint64_t familyId = map.user->family.id;
    for (const CFamilyMiningInfo& mine : FamilyMines()->GetMines().mines) {
        if (won && mine.HaveSendApply(familyId)) return {FamilyMineProgress(mine, familyId)};
    }
    return {};
}

const RegisterBattleMode mode(kMapFamilyMine, [](SBattleMode& battle) {
    battle.hasPause = false;
    battle.automatic = SBattleMode::kAutomaticAlways;
    battle.reportEnd = [](CMap&) { FamilyMines()->Send_FamilyFightResult(); };
    battle.gains = TellProgress;
    // The map must be left before the hall is entered. Only a return to the window goes on to the
    // mines; for other ways of leaving, the caller decides what comes next.
    battle.leave = [](CMap&, SBattleMode::ELeave how) {
        MapSystem()->Leave();
        if (how != SBattleMode::kLeaveToWindow) return;
        Enter(kFuncMining);
        // The hall may not have opened, so it is looked up instead of taken for granted. The panel
        // of the mines is not a window of its own and has to be opened in it again.
        if (CGameBaseLayer* hall = FindWindow(kFuncMining)) ShowFamilyMines(*hall);
    };
});

}  // namespace
