// The heroes that can work in a mine, and those that can raid one.

#include "client/core/reactions.h"
#include "client/systems/mining_client.h"
#include "client/ui/line_up/line_up.h"
#include "common/data/resources.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/mining/user_mining.h"
#include "common/world/game_host.h"
#include "qo_lib/ini.h"

namespace {

// The three line-ups in this file share this threshold, and it is read from the settings at each
// call.
int LowestLevel() {
    return GetSpecialSetting("mining", "enter_wait_level");
}

// Gives the key of the text that says why a hero is barred, or nullptr for a hero who is free to
// go.
const char* BusyWith(const CGameNpc& hero) {
    if (hero.stayState == kStayGarrison) return "UI_LINEUP_FAMILY";
    return hero.stayState == kStayMining ? "UI_LINEUP_MINING" : nullptr;
}

// The mine whose heroes are being replaced. ShowMiners stores its id before it opens the line-up.
// The result is null without a user or a mining system, so callers have to test it.
const CGsMiningInfoOne* ChangedMine() {
    return GetUser() && MiningSystem() ? GetUser()->GetMining().GetMining(MiningSystem()->changedMine) : nullptr;
}

// Compares addresses, so the hero has to be the object in the user's own container; a copy would
// never match.
bool WorksInChangedMine(const CGameNpc& hero) {
    const CGsMiningInfoOne* mine = ChangedMine();
    if (!mine) return false;
    for (const int32_t slot : mine->heroSlots) {
        if (GetUser()->GetHeroes().GetHero(slot) == &hero) return true;
    }
    return false;
}

// The states are filed by hero slot, so the object id is first turned into a slot. Null means that
// the hero is not found or has no recorded state.
const SBabelHeroState* StateOf(const CGameNpc& hero) {
    int slot = kNoHero;
    if (!GetUser() || !GetUser()->GetHeroes().FindHero(hero.GetObjId(), &slot)) return nullptr;
    return GetUser()->GetMining().heroStates.Find(slot);
}

const RegisterLineUp open(kLineUpMine, [](SLineUpKind& kind) {
    kind.lowestLevel = LowestLevel;
    kind.barredBy = BusyWith;
    kind.startKey = "UI_MINING_SEND";
    kind.start = [](const SLineUpRequest& request, const SFightTeam& team) {
        MiningSystem()->Send_OpenMining(static_cast<uint8_t>(request.target), static_cast<uint8_t>(request.battleType),
                                        team.heroes);
    };
});

const RegisterLineUp change(kLineUpMineChange, [](SLineUpKind& kind) {
    kind.saved = [](const CGameUser&) { return ChangedMine() ? ChangedMine()->heroSlots : kEmptyLineUp; };
    kind.lowestLevel = LowestLevel;
    // Heroes in this mine count as mining, yet they have to stay available, or the saved line-up
    // could not be kept. One at work in another mine still gets UI_LINEUP_MINING.
    kind.barredBy = [](const CGameNpc& hero) { return WorksInChangedMine(hero) ? nullptr : BusyWith(hero); };
    kind.startKey = "UI_MINING_SEND";
    kind.start = [](const SLineUpRequest& request, const SFightTeam& team) {
        // ShowMiners cast the mine's id to a signed target, and this cast restores it, even for an
        // id above the signed range.
        MiningSystem()->Send_ChangeHero(static_cast<uint32_t>(request.target), team.heroes);
    };
});

const RegisterLineUp plunder(kLineUpPlunder, [](SLineUpKind& kind) {
    kind.saved = [](const CGameUser& user) { return user.GetMining().lineUp; };
    kind.lowestLevel = LowestLevel;
    // Work in a mine or a garrison does not bar a hero from a raid; only a recorded death does.
    kind.barredBy = [](const CGameNpc& hero) {
        const SBabelHeroState* state = StateOf(hero);
        return state && state->dead ? "UI_BABEL_DEAD" : nullptr;
    };
    kind.state = [](const CGameNpc& hero) {
        const SBabelHeroState* state = StateOf(hero);
        return state && state->IsTouched() ? std::optional(*state) : std::nullopt;
    };
    kind.start = [](const SLineUpRequest&, const SFightTeam& team) { MiningSystem()->Send_EnterFight(team.heroes); };
});

const RegisterReactions reactions("mining line-ups", [](CReactions& on) {
    on.Event(CEV_MINING_LINE_UP_DONE, [] { CloseLineUp({kLineUpMine, kLineUpMineChange, kLineUpPlunder}); });
    on.Event(CEV_MINING_ERROR, [](int32_t) { AllowLineUpStart(); });
});

}  // namespace
