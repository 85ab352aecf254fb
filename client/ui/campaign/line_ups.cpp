// The line-ups of the campaign's stages: the player's heroes, and a hero that is lent for one stage.

#include "client/core/reactions.h"
#include "client/systems/battle_client.h"
#include "client/ui/framework/windows.h"
#include "client/ui/line_up/line_up.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/events.h"

namespace {

// A new player's first heroes stand ready.
LineUp FirstHeroes(const CGameUser& user) {
    LineUp lineUp = kEmptyLineUp;
    // With three heroes the places 0, 1 and 2 get the indexes 0, 1 and 2, and the others stay
    // empty.
    const int heroes = std::min(user.GetHeroes().GetHeroCount(), kLineUpSize);
    for (int index = 0; index < heroes; ++index) lineUp[index] = index;
    return lineUp;
}

void BackToTheStage() {
    // The stage's window was only hidden for the choice, so OpenUI shows it again with fresh
    // numbers.
    if (CGameBaseLayer* stage = FindWindow(kFuncStageInfo)) stage->OpenUI();
}

void Describe(SLineUpKind& kind, UserBattle::ELineUp which) {
    kind.saved = [which](CGameUser& user) {
        const LineUp& saved = user.GetBattle().lineUps[which];
        // An empty first place counts as nothing saved. Only the general line-up is then filled;
        // an elite one stays as it was saved.
        return saved[0] == kNoHero && which == UserBattle::kGeneral ? FirstHeroes(user) : saved;
    };
    kind.lendsHelpHero = true;
    kind.hires = FamilyHires;
    kind.start = [](const SLineUpRequest& request, const SFightTeam& team) {
        BattleSystem()->SenderSaveLineup(request.battleType, team.heroes);
        const EBattleError error = BattleSystem()->EnterBattle(request.target, request.battleType, team);
        // Two listeners need this: the stage's window tells the reason, and the reaction below
        // allows another start.
        if (error) Broadcast(CEV_BATTLE_REFUSED, int{error});
    };
    kind.onClosed = BackToTheStage;
}

// Both kinds differ only in which saved line-up they read; the battle type comes with the request.
const RegisterLineUp general(kLineUpGeneral, [](SLineUpKind& kind) { Describe(kind, UserBattle::kGeneral); });
const RegisterLineUp elite(kLineUpElite, [](SLineUpKind& kind) { Describe(kind, UserBattle::kElite); });

const RegisterReactions reactions("campaign line-ups", [](CReactions& on) {
    on.Event(CEV_BATTLE_REFUSED, [](int) { AllowLineUpStart(); });
});

}  // namespace
