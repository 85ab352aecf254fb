// The fighters in the tower: heroes who haven't fallen since the last reset, and one hero who is hired for the whole
// climb.

#include "client/ui/line_up/line_up.h"

#include "client/systems/tower_client.h"
#include "common/data/resources.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/game_host.h"
#include "qo_lib/ini.h"

namespace {

constexpr char kFallen[] = "UI_BABEL_DEAD";

// The states are stored by hero slot, so the object id is first translated into a slot. Empty for
// a hero the user doesn't own, and for one without a recorded state.
std::optional<SBabelHeroState> StateOf(const CGameNpc& hero) {
    int slot = -1;
    if (!GetUser() || !GetUser()->GetHeroes().FindHero(hero.GetObjId(), &slot)) return std::nullopt;
    const SBabelHeroState* state = GetUser()->GetBabel().heroStates.Find(slot);
    return state ? std::optional(*state) : std::nullopt;
}

// Returns the text key of the reason, or null when the hero may fight. A hero without a recorded
// state is not barred.
const char* BarredBy(const CGameNpc& hero) {
    const auto state = StateOf(hero);
    return state && state->dead ? kFallen : nullptr;
}

// Works on a copy, so the stored line-up keeps its fallen heroes. Their places are emptied rather
// than closed up, which leaves the others where the player put them.
LineUp SavedLineUp(const CGameUser& user) {
    CBabelHeroInfo& climb = user.GetBabel();
    LineUp lineUp = climb.lineUp;
    for (int32_t& slot : lineUp) {
        const SBabelHeroState* state = climb.heroStates.Find(slot);
        if (state && state->dead) slot = kNoHero;
    }
    return lineUp;
}

// The family's heroes are on offer only until one is hired. After that the stored hire is the
// single offer, rebuilt from the values kept with the climb.
std::vector<SHireOffer> Hires(const CGameUser& user) {
    const CBabelHeroInfo::Hire& kept = user.GetBabel().hire;
    if (!kept.IsSet()) return FamilyHires(user);
    SHireOffer offer;
    offer.hire = {kept.memberId, kept.heroId, kept.position};
    offer.star = kept.star;
    offer.color = kept.color;
    offer.level = kept.level;
    offer.combat = kept.combat;
    offer.stays = true;
    // A fallen hire stays in the list with the reason it can't fight, so no replacement is
    // offered.
    offer.reason = kept.state.dead ? kFallen : nullptr;
    offer.state = kept.state;
    return {offer};
}

const RegisterLineUp lineUp(kLineUpTower, [](SLineUpKind& kind) {
    kind.saved = SavedLineUp;
    kind.lowestLevel = []() -> int { return GetSpecialSetting("babel", "enter_hero_level"); };
    kind.barredBy = BarredBy;
    kind.state = StateOf;
    kind.hires = Hires;
    // The request goes unused because the tower has no choice of target; only the team is sent.
    kind.start = [](const SLineUpRequest&, const SFightTeam& team) { BabelSystem()->Send_SaveInfo(team); };
});

}  // namespace
