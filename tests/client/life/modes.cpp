// The other places in the city where the player can fight or find something.

#include "client/scene/battle/map_client.h"
#include "client/systems/battle_client.h"
#include "client/systems/explore_client.h"
#include "client/systems/pond_client.h"
#include "client/systems/tower_client.h"
#include "client/systems/world_boss_client.h"
#include "common/data/resources.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/systems/challenge/challenge_rules.h"
#include "common/systems/pond/user_pond.h"
#include "common/systems/tower/user_tower.h"
#include "qo_lib/ini.h"
#include "tests/client/life/life.h"

namespace {

bool OpenAShell(Life& life) {
    constexpr int kFewGold = 10;  // a share of the player's money
    SShellData shell;
    // CheckRes also fills in the shell, whose price is tested next. At a price of 500 the player
    // needs more than 5,000 gold, and a shell for another currency is left alone.
    if (CGsPondMgr::CheckRes(&Life::User(), Life::User().GetPond().shellIndex, shell) != kPondOk) return false;
    const bool isCheap = shell.currency == SShellData::kGold && shell.price * kFewGold < Life::User().data.money;
    if (!isCheap) return false;
    return CGsPontCltSystem()->Send_Shell(&Life::User()) == kPondOk && life.Answered();
}

bool BeginThePondAnew(Life& life) {
    return CGsPontCltSystem()->Send_Reset(&Life::User()) == kPondOk && life.Answered();
}

// Floor by floor, while there are heroes who aren't too weak.
bool ClimbTheTower(Life& life) {
    // The reward of a finished floor comes first and takes up the whole call. The next floor is
    // fought in a later one.
    if (Life::User().tower.floorDone) {
        BabelSystem()->Send_GetReward();
        return life.Answered();
    }
    const int lowestLevel = GetSpecialSetting("babel", "enter_hero_level");
    const LineUp team = Life::BestTeam([=](int slot, const CGameNpc& hero) {
        // The states are indexed by hero slot, the same number that BestTeam hands to the filter.
        // Heroes marked as dead stay out, so the team can shrink until nobody is left to climb.
        return hero.GetLevel() >= lowestLevel && !Life::User().GetBabel().heroStates.states[slot].dead;
    });
    if (team[0] == kNoHero) return false;
    BabelSystem()->Send_SaveInfo({team, {}});
    // A current map after the answer shows that the fight was granted. Without one there is
    // nothing to fight.
    if (!life.Answered() || !MapSystem()->GetCurMap()) return false;
    if (life.Fight()) life.Note("floors");
    // A defeat counts as done too. Only victories are noted as floors.
    return true;
}

bool BeginTheTowerAnew(Life& life) {
    if (BabelSystem()->CheckReset(Life::User()) != kBabelOk) return false;
    BabelSystem()->Send_Reset();
    return life.Answered();
}

// The special places want a ticket of their own.
bool HasTicket(int stageId) {
    const SNodeInfo* stage = BattleSystem()->FindSubBattleInfo(stageId);
    // Ends here with false for an unknown stage, and with true for one whose type
    // FindExploreTickets knows. Only the remaining types go on to the special tickets.
    if (!stage || FindExploreTickets(Life::User(), stage->type)) return stage != nullptr;
    const int kind = SpecialTicketKind(*stage);
    if (kind < 0) return false;
    // The special types follow each other from kStageFirstSpecial on, so the difference is the
    // index, 0 for the first. A negative kind was turned away before.
    const CExplorSD& tickets = Life::User().GetExploreSD()[stage->type - kStageFirstSpecial];
    return tickets.IsCount(kind) && tickets.lockTime <= GetServerTime();
}

// Each place that is open today.
bool Explore(Life& life) {
    // Takes the first place that lets the player in and leaves the others to later calls.
    for (int tab = 0; tab < CGameSystemExplore::kTabs; ++tab) {
        for (const int areaId : SysExplore_Clt()->AreasOf(tab)) {
            const std::optional<SExploreData> area = CGameSystemExplore::GetExploreData(areaId);
            if (!area || SysExplore_Clt()->CheckOpenExplore(&Life::User(), *area, tab) != kAreaOpen) continue;
            for (const int placeId : area->places) {
                const auto place = CGameSystemExplore::GetExplorePlaceData(placeId);
                if (!place || CGameSystemExplore::CheckEnter(&Life::User(), *place, area->placeType) != kPlaceOk)
                    continue;
                // A place where the team has lost is passed over until HasHope sees it clearly
                // stronger.
                if (!HasTicket(place->stageId) || !life.HasHope(place->stageId)) continue;
                // The sweep is tried first because it costs none of the player's time.
                if (BattleSystem()->SendExploreRaid(place->stageId, 1) == kBattleOk) return life.Answered();
                // Each question uses up one unit, even if EnterBattle then refuses. BeginSession
                // grants 4, so the fifth question in a session ends the search.
                if (!life.HasTime()) return false;
                const LineUp team = Life::BestTeam();
                SysExplore_Clt()->SenderSaveLineup(team);
                if (BattleSystem()->EnterBattle(place->stageId, kMapExplore, {team, {}}) != kBattleOk) continue;
                // The comma drops the result of the fight: a lost one is also a visit, and
                // FightStage has remembered the defeat.
                if (life.Answered() && MapSystem()->GetCurMap()) return life.FightStage(place->stageId), true;
            }
        }
    }
    return false;
}

bool SeeWhatIsOpenOnTheIslands(Life& life) {
    // All tabs are asked for at once, and a single wait covers all the replies.
    for (int tab = 0; tab < CGameSystemExplore::kTabs; ++tab) SysExplore_Clt()->SenderOpen(tab);
    return life.Answered();
}

bool HuntTheBoss(Life& life) {
    CGsWorldBossMgrClt& lair = *WorldBossSystem();
    lair.Send_OpenWorldBoss();
    // What the lair tells about rewards and fights comes with this reply, so the questions below
    // must wait for it.
    life.Answered();
    if (lair.HasReward()) {
        lair.Send_GetReward();
        life.Note("boss rewards");
        life.Answered();
    }
    if (!lair.CanFight() || lair.CheckFight(Life::User()) != kWorldBossOk) return false;
    // The extra power is optional: if the check refuses it, the fight begins without it. Its reply
    // is awaited together with that of the fight.
    if (lair.CheckUpPowerGold(Life::User()) == kWorldBossOk) lair.Send_UpPower(kPowerForGold);
    lair.Send_StartFight({Life::BestTeam(), {}});
    if (!life.Answered() || !MapSystem()->GetCurMap()) return false;
    life.Fight();
    return true;
}

// The targets of the first day, for experience and gold.
bool BeatTheChallenge(Life& life) {
    SKUSO_Info target;
    const int index = CurrentTarget(Life::User());
    // The order matters: the index is checked before it is used, and GetKUSOInfo must fill the
    // target before its stage is read.
    if (index >= kKusoTargets || !GetKUSOInfo(index, target) || !life.HasHope(target.stageId)) return false;
    const LineUp team = Life::BestTeam();
    BattleSystem()->SenderSaveLineup(kMapStageLike, team);
    if (BattleSystem()->EnterBattle(target.stageId, kMapStageLike, {team, {}}) != kBattleOk) return false;
    if (!life.Answered() || !MapSystem()->GetCurMap()) return false;
    // A defeat still counts as done, but it is remembered, so HasHope stops the next try until the
    // team has grown.
    life.FightStage(target.stageId);
    return true;
}

// A chore with kAgain is repeated while it returns true, so each needs an end: Explore runs out of
// time or places, and the tower out of heroes.
const RegisterChores chores({
    {"the pond: a shell", kFuncPond, SChore::kAgain, OpenAShell},
    {"the pond: from the first shell on", kFuncPond, SChore::kAgain, BeginThePondAnew},
    {"the tower: a floor", kFuncTower, SChore::kAgain, ClimbTheTower},
    {"the tower: from the ground on", kFuncTower, SChore::kAgain, BeginTheTowerAnew},
    {"the islands: what is open", kFuncExplore, SChore::kOnce, SeeWhatIsOpenOnTheIslands},
    {"the islands: a place", kFuncExplore, SChore::kAgain, Explore},
    {"the world boss", kFuncWorldBoss, SChore::kOnce, HuntTheBoss},
    {"the challenge", kFuncChallenge, SChore::kAgain, BeatTheChallenge},
});

}  // namespace
