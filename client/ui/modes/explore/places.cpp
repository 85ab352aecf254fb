// How a place of exploration is played: its stage's window, and the heroes who land there.

#include "client/systems/battle_client.h"
#include "client/systems/explore_client.h"
#include "client/ui/campaign/stage_kind.h"
#include "client/ui/framework/windows.h"
#include "client/ui/line_up/line_up.h"
#include "client/ui/modes/explore/place_window.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/world/events.h"
#include "common/world/game_host.h"

namespace {

// Only the item codes are kept, in the order GetSDItem returns the rewards.
std::vector<int32_t> Treasure(const SNodeInfo& stage) {
    std::vector<int32_t> items;
    for (const SReward& item : CGameSystemExplore::GetSDItem(*GetUser(), stage.id)) items.push_back(item.code);
    return items;
}

// In a special place the table number is an offset on the player's level: 3 in the table makes
// level 43 for a player of level 40. Elsewhere the number is the level itself.
int EnemyLevel(int tableLevel, const SNodeInfo& stage) {
    return IsSpecialPlace(stage.type) ? GetUser()->GetLevel() + tableLevel : tableLevel;
}

// The checks stop at the first failure. CheckLanding tells its own reason, so nothing is added
// here. Success only opens the line-up; the battle is entered from kind.start of the line-up
// below.
bool Start(const SNodeInfo& stage) {
    const auto spot = SysExplore_Clt()->FindSpot(stage.id);
    return spot && CheckLanding(spot->place, stage.type) && ChooseLineUp({kLineUpExplore, stage.id, kMapExplore});
}

const RegisterStageKind places(kDiffExplore, [](SStageKind& kind) {
    kind.drops = Treasure;
    kind.enemyLevel = EnemyLevel;
    kind.playsLeft = [](const SNodeInfo& stage) {
        const SUserValues::Tickets* tickets = FindExploreTickets(*GetUser(), stage.type);
        // -1 marks a type without tickets, as opposed to 0, where they are used up.
        return tickets ? int{tickets->count} : -1;
    };
    kind.sweep = [](int32_t stageId, int count) { return BattleSystem()->SendExploreRaid(stageId, count); };
    kind.start = Start;
});

const RegisterLineUp lineUp(kLineUpExplore, [](SLineUpKind& kind) {
    kind.saved = [](CGameUser& user) { return user.GetBattle().lineUps[UserBattle::kExplore]; };
    kind.hires = FamilyHires;
    kind.start = [](const SLineUpRequest& request, const SFightTeam& team) {
        // The line-up is sent for saving before the battle is requested, so a refused battle
        // doesn't stop it.
        SysExplore_Clt()->SenderSaveLineup(team.heroes);
        const EBattleError error = BattleSystem()->EnterBattle(request.target, request.battleType, team);
        if (error) Broadcast(CEV_BATTLE_REFUSED, int{error});
    };
    kind.onClosed = [] {
        if (CGameBaseLayer* stage = FindWindow(kFuncStageInfo)) stage->OpenUI();
    };
});

}  // namespace
