// The heroes that can go to a city of the camp war.

#include "client/core/reactions.h"
#include "client/systems/camp_war_client.h"
#include "client/ui/line_up/line_up.h"
#include "common/model/creature/npc.h"

namespace {

// Gives the text key of what keeps a hero from going, or null if it is free.
const char* BusyWith(const CGameNpc& hero) {
    CampWarHeroData record = CampWarSystem()->GetRecord().GetHeroData(hero.GetNpcId());
    // Changes just the local copy. Without it a hero whose cure is over could still be barred as
    // wounded.
    record.HealIfCured();
    switch (record.state) {
        case kCampHeroDefending:
            return "UI_LINEUP_CAMP_D";
        case kCampHeroAttacking:
            return "UI_LINEUP_CAMP_A";
        case kCampHeroWounded:
            return "UI_LINEUP_CAMP_C";
        default:
            return nullptr;
    }
}

// Both kinds of line-up share this. The level is asked for when it is needed, not at registration.
void Describe(SLineUpKind& kind) {
    kind.lowestLevel = [] { return CampWarSystem()->GetSettings().heroLevel; };
    kind.beginsEmpty = true;  // the team stays away for long
    kind.barredBy = BusyWith;
    kind.startKey = "CAMP_WAR_SEND";
    kind.start = [](const SLineUpRequest&, const SFightTeam& team) { CampWarSystem()->Send_SendHero(team.heroes); };
}

const RegisterLineUp attack(kLineUpCampWar, Describe);
const RegisterLineUp defence(kLineUpCampWarOwn, Describe);

const RegisterReactions reactions("camp war line-ups", [](CReactions& on) {
    on.Event(CEV_CAMP_WAR, [](int news) {
        // The line-up closes when the news confirms the team; after an error it stays open and can
        // be started again.
        if (news == kCampNewsTeamSent) CloseLineUp({kLineUpCampWar, kLineUpCampWarOwn});
    });
    on.Event(CEV_CAMP_WAR_ERROR, [](int) { AllowLineUpStart(); });
});

}  // namespace
