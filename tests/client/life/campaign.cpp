// The campaign: the next stage as long as the player may win it, and then earlier ones that drop what the heroes need.

#include "client/scene/battle/map_client.h"
#include "client/systems/battle_client.h"
#include "common/model/creature/npc.h"
#include "common/model/item/equipment.h"
#include "common/model/item/item_tables.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/systems/campaign/user_battle.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/item/item_system.h"
#include "tests/client/life/life.h"

namespace {

// Plays the campaign in four chores: the next stage, an earlier one, an elite stage and a star
// chest. MayWin guards the stages that are really fought, by the game's own check and by the hope
// of winning. A fight runs through FightOn, which has Enter save the line-up and wait for the map.
// An earlier stage is taken only when the next one is finished or out of reach, so the first two
// chores don't compete.
bool MayWin(Life& life, int stage) {
    return BattleSystem()->CheckCanFight(&Life::User(), stage) == kBattleOk && life.HasHope(stage);
}

bool IsNew(int stage) {
    return !Life::User().GetBattle().IsFinishSubBattle(stage);
}

bool Enter(Life& life, int stage, int mapType) {
    LineUp team = Life::BestTeam();
    // A helping hero takes the front and pushes the last one out: {0, 1, 2, 3, 4} is rotated to
    // {4, 0, 1, 2, 3}, and then the 4 is overwritten.
    if (Life::User().GetHeroes().GetHero(CHeroContainer::kHelpHeroIndex)) {
        std::rotate(team.begin(), team.end() - 1, team.end());
        team[0] = CHeroContainer::kHelpHeroIndex;
    }
    BattleSystem()->SenderSaveLineup(mapType, team);
    return BattleSystem()->EnterBattle(stage, mapType, {team, {}}) == kBattleOk && life.Answered() &&
           MapSystem()->GetCurMap();
}

bool FightOn(Life& life, int stage, int mapType) {
    if (!Enter(life, stage, mapType)) return false;
    life.FightStage(stage);
    // True means that the stage was entered, not that it was won.
    return true;
}

bool FightTheNextStage(Life& life) {
    // A stored 0 counts as stage 1, the lowest that can be fought.
    const int next = std::max<int>(Life::User().GetBattle().nextGeneral, 1);
    return IsNew(next) && MayWin(life, next) && FightOn(life, next, kMapGeneral);
}

// Where the game says that a piece for one of the heroes can be found. 0 for nowhere.
int FindMissingPiece(Life& life, int below) {
    for (const int32_t slot : Life::BestTeam()) {
        const CGameNpc* hero = slot == kNoHero ? nullptr : Life::User().GetHeroes().GetHero(slot);
        for (int place = 0; hero && place < CEquipContainer::kSlotCount; ++place) {
            const CItemBaseClass* piece = ItemSystem_Shared()->GetItemBaseClass(hero->Equipment().GetEquipIndex(place));
            // Skips places that are filled, that have no piece, or whose piece the hero can't wear
            // yet.
            if (hero->Equipment().GetEquip(place) || !piece || piece->minLevel > hero->GetLevel()) continue;
            // Tries the last listed stage first. With stages {2, 7, 12} and below = 10, 12 is
            // passed over and 7 is tried next.
            for (auto stage = piece->battleIds.rbegin(); stage != piece->battleIds.rend(); ++stage) {
                if (*stage < below && MayWin(life, *stage)) return *stage;
            }
        }
    }
    return 0;
}

int FindLostStar(Life& life, int below) {
    // Goes upwards, so the earliest stage that still lacks a star and may be won is chosen.
    for (int stage = 1; stage < below; ++stage) {
        const bool isPerfect = Life::User().GetBattle().GetBattleStar(stage) >= SUserSubBattleInfo::kMaxStars;
        if (!isPerfect && MayWin(life, stage)) return stage;
    }
    return 0;
}

// For what a hero lacks, for its stars or for experience; swept where that is possible.
bool FightOneAgain(Life& life) {
    const int next = std::max<int>(Life::User().GetBattle().nextGeneral, 1);
    if (IsNew(next) && MayWin(life, next)) return false;
    int stage = FindMissingPiece(life, next);
    if (stage == 0) stage = FindLostStar(life, next);
    // Reached with 0 when neither a piece nor a star is to be had: the highest earlier stage that
    // may be won is taken for experience.
    for (int last = next - 1; stage == 0 && last > 0; --last) {
        if (MayWin(life, last)) stage = last;
    }
    if (stage == 0) return false;
    if (BattleSystem()->SenderRaids(stage, 1) == kBattleOk) {
        life.Note("sweeps");
        return life.Answered();
    }
    // A sweep is over with one answer, but a real fight takes a while, so the time left is checked
    // only here.
    return life.HasTime() && FightOn(life, stage, kMapGeneral);
}

bool FightAnEliteStage(Life& life) {
    const SSection* chapter = nullptr;
    // The assignment is the condition: a null chapter ends the loop.
    for (int number = 0; (chapter = BattleSystem()->GetBattleInfo(kDiffElite, number)); ++number) {
        for (const SNodeInfo* stage : chapter->Stages()) {
            const bool isPerfect = Life::User().GetBattle().GetBattleStar(stage->id) >= SUserSubBattleInfo::kMaxStars;
            // Stages with full stars are swept and the others fought. If a sweep is refused, the
            // search goes on.
            if (isPerfect && BattleSystem()->SenderRaids(stage->id, 1) == kBattleOk) return life.Answered();
            if (!isPerfect && MayWin(life, stage->id)) return FightOn(life, stage->id, kMapElite);
        }
    }
    return false;
}

bool OpenAChest(Life& life) {
    for (const EDIFF diff : {kDiffGeneral, kDiffElite}) {
        const SSection* chapter = nullptr;
        for (int number = 0; (chapter = BattleSystem()->GetBattleInfo(diff, number)); ++number) {
            for (unsigned chest = 0; chest < SSection::kChests; ++chest) {
                // kStarChestClosed is the result on which a request is awaited; with any other,
                // the next chest is tried.
                if (BattleSystem()->SenderStarItemGet(chapter->id, chest) == kStarChestClosed) return life.Answered();
            }
        }
    }
    return false;
}

const RegisterChores chores({
    {"campaign: the next stage", kFuncCampaign, SChore::kAgain, FightTheNextStage},
    {"campaign: one again", kFuncCampaign, SChore::kAgain, FightOneAgain},
    {"campaign: an elite stage", kFuncCampaign, SChore::kAgain, FightAnEliteStage},
    {"campaign: a chest", kFuncCampaign, SChore::kAgain, OpenAChest},
});

}  // namespace
