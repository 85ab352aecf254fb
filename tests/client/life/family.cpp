// The player's family, the Hearth, which accepts everybody.

#include "common/systems/family/family.h"
#include "client/scene/battle/map_client.h"
#include "client/systems/battle_client.h"
#include "client/systems/family_client.h"
#include "client/systems/family_mines_client.h"
#include "client/systems/garrison_client.h"
#include "client/ui/line_up/line_up.h"
#include "common/data/resources.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/systems/campaign/user_battle.h"
#include "common/systems/hero/hero_container.h"
#include "qo_lib/ini.h"
#include "tests/client/life/life.h"

namespace {

// Takes part in family life: joins, worships, lends and hires heroes, takes over the lead and
// fights for a mine. The chores build on each other: Join gives the player the family that others
// require, TakeTheLead makes him the leader whom ClaimAMine needs, and FightForTheMine goes on
// only with a claim that was sent. The client's checks come before the requests they guard, and
// results are read after the answer.
bool HasFamily() {
    return Life::User().family.id != 0;
}

bool Join(Life& life) {
    if (HasFamily()) return false;
    FamilyMgrSystem()->Send_OpenFamily();
    // The list below is filled by this answer, so it must be awaited first.
    life.Answered();
    for (const FamilyBase& family : FamilyMgrSystem()->GetJoinList()) {
        if (family.joinType != kAdmitsAtOnce) continue;
        FamilyMgrSystem()->Send_JoinFamily(family.id);
        // An answer may also be a refusal; only the family id shows that the player was admitted.
        return life.Answered() && HasFamily();
    }
    return false;
}

bool Worship(Life& life) {
    if (!HasFamily() || !Life::User().CheckCanWorship()) return false;
    const FamilyInfo::Member highest = Life::User().family.record->members.front();
    const int before = Life::User().family.worships;
    FamilyMgrSystem()->Send_Worship(highest->id);
    // The count must have grown, since a refused worship is answered as well.
    return life.Answered() && Life::User().family.worships > before;
}

// A hero that the player doesn't need stays there from one visit to the next.
bool LeaveAHero(Life& life) {
    if (!HasFamily()) return false;
    const LineUp team = Life::BestTeam();
    for (int slot = 0; slot < Life::User().GetHeroes().GetHeroCount(); ++slot) {
        // Heroes of the best team are kept for the player's own fights.
        if (std::find(team.begin(), team.end(), slot) != team.end()) continue;
        if (FamilyMgrSystem()->CheckSetHero(Life::User(), 0, slot) != kFamilyOk) continue;
        // Place 0 is the one that CallAHeroBack empties again.
        Garrisons()->Send_SetHero(0, slot);
        return life.Answered();
    }
    return false;
}

bool CallAHeroBack(Life& life) {
    if (!HasFamily() || FamilyMgrSystem()->CheckCallBackHero(Life::User(), 0) != kFamilyOk) return false;
    Garrisons()->Send_CallBackHero(0);
    return life.Answered();
}

// For the next stage, once a visit.
bool HireAHero(Life& life) {
    const int stage = Life::User().GetBattle().nextGeneral;
    // Checked before the hire, so that no gold is spent for a stage that can't be entered.
    if (BattleSystem()->CheckCanFight(&Life::User(), stage) != kBattleOk) return false;
    SFightTeam team{Life::BestTeam(), {}};
    const auto isInTeam = [&](uint32_t heroId) {
        return std::any_of(team.heroes.begin(), team.heroes.end(), [heroId](int32_t slot) {
            // An empty place has no hero to ask, so kNoHero has to be ruled out before the lookup.
            return slot != kNoHero && Life::User().GetHeroes().GetHero(slot)->GetNpcId() == heroId;
        });
    };
    for (const SHireOffer& offer : FamilyHires(Life::User())) {
        // Passes over a hero who already stands in the team, and a price above a fifth of the
        // purse: one of 1000 needs at least 5000.
        if (isInTeam(offer.hire.heroId) || offer.price * 5 > Life::User().data.money) continue;
        team.hire = offer.hire;
        // The hired hero takes the last place. The player's own hero there gives way, because a
        // place can't hold both.
        team.hire.place = kLineUpSize - 1;
        team.heroes[team.hire.place] = kNoHero;
        Garrisons()->Send_GarrisonHero(offer.hire, kLineUpGeneral);
        life.Answered();
        BattleSystem()->SenderSaveLineup(kMapGeneral, team.heroes);
        if (BattleSystem()->EnterBattle(stage, kMapGeneral, team) != kBattleOk || !life.Answered()) return false;
        // The comma drops the outcome of the fight: the chore counts as done whether it was won or
        // lost.
        return MapSystem()->GetCurMap() && (life.Fight(), true);
    }
    return false;
}

// The family's leader never plays.
bool TakeTheLead(Life& life) {
    const FamilyMemberInfo* self = FindOwnFamilyMember(Life::User());
    // Without a member record the chore ends here, before the family's record is dereferenced
    // below.
    if (!self || self->job == kFamilyLeader) return false;
    if (FamilyMgrSystem()->CheckCanKickLeader(*Life::User().family.record) != kFamilyOk) return false;
    FamilyMgrSystem()->Send_KickLeader();
    return life.Answered();
}

constexpr int kWantedMine = 0;

const CFamilyMiningInfo& WantedMine() {
    return FamilyMines()->GetMines().mines[kWantedMine];
}

bool ClaimAMine(Life& life) {
    const FamilyMemberInfo* self = FindOwnFamilyMember(Life::User());
    if (!self || self->job != kFamilyLeader || FamilyMines()->GetPhase() != kWarApplying) return false;
    // A mine that the family already owns needs no claim.
    if (WantedMine().ownerId == Life::User().family.id) return false;
    if (FamilyMines()->GetMines().CheckCanSendFamilyApply(Life::User()) != kMiningOk) return false;
    FamilyMines()->Send_FamilyApply(kWantedMine);
    // The mine itself must list the family's claim, as FightForTheMine looks for it there later.
    return life.Answered() && WantedMine().HaveSendApply(Life::User().family.id);
}

// On Saturdays.
bool FightForTheMine(Life& life) {
    const uint64_t family = Life::User().family.id;
    if (FamilyMines()->GetPhase() != kWarFighting || !WantedMine().HaveSendApply(family)) return false;
    if (FamilyMines()->GetMines().CheckCanFamilyFight(Life::User()) != kMiningOk) return false;
    const int lowestLevel = GetSpecialSetting("mining", "familyFightLevel");
    // Heroes below the level that the settings demand are left out of the choice.
    const LineUp team = Life::BestTeam([=](int, const CGameNpc& hero) { return hero.GetLevel() >= lowestLevel; });
    // An empty first place means that no hero was high enough.
    if (team[0] == kNoHero) return false;
    // Brings the current defenders, which the loop below goes through, so the answer has to come
    // first.
    FamilyMines()->Send_GetFamilyDefanse(kWantedMine);
    life.Answered();
    for (const CFamilyMiningHeroInfo& guard : WantedMine().defenders) {
        // Guards who can't be attacked now are passed over; the first one left is fought, and the
        // chore ends with him.
        if (!WantedMine().CheckCanFight(family, guard.memberId)) continue;
        FamilyMines()->Send_GetFamilyDefenseHero(kWantedMine, guard.memberId);
        life.Answered();
        FamilyMines()->Send_FamilyStartFight(kWantedMine, team);
        if (!life.Answered() || !MapSystem()->GetCurMap()) return false;
        if (life.Fight()) life.Note("guards beaten");
        return true;
    }
    return false;
}

bool TakeTheMinesYield(Life& life) {
    if (FamilyMines()->GetMines().CheckCanGetDayReward(Life::User()) != kMiningOk) return false;
    FamilyMines()->Send_GetDayReward();
    return life.Answered();
}

const RegisterChores chores({
    {"family: joining one", kFuncFamily, SChore::kOnce, Join},
    {"family: worship", kFuncFamily, SChore::kAgain, Worship},
    {"family: a hero stays in the garrison", kFuncFamily, SChore::kOnce, LeaveAHero},
    {"family: he comes back with gold", kFuncFamily, SChore::kOnce, CallAHeroBack},
    {"family: a hired hero", kFuncFamily, SChore::kOnce, HireAHero},
    {"family: the lead", kFuncFamily, SChore::kOnce, TakeTheLead},
    {"family war: a claim", kFuncFamily, SChore::kOnce, ClaimAMine},
    {"family war: a fight", kFuncFamily, SChore::kOnce, FightForTheMine},
    {"family war: the mine's yield", kFuncFamily, SChore::kOnce, TakeTheMinesYield},
});

}  // namespace
