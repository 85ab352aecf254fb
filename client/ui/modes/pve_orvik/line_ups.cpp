// The fighters against another player's defence, and the player's own defence.

#include "client/core/reactions.h"
#include "client/systems/pve_orvik_client.h"
#include "client/ui/line_up/line_up.h"
#include "common/model/user/user.h"

namespace {

// Attack and defence share this limit, so both windows accept the same heroes.
int LowestLevel() {
    return CGsPveOrvikMgr::Setting("enter_hero_level");
}

const RegisterLineUp attack(kLineUpPveOrvik, [](SLineUpKind& kind) {
    kind.saved = [](const CGameUser& user) { return user.pveOrvik.attack; };
    kind.lowestLevel = LowestLevel;
    // The target is the index of the card tapped in the hall: the second card arrives here as 1
    // and is sent on with the chosen team.
    kind.start = [](const SLineUpRequest& request, const SFightTeam& team) {
        PveOrvikSystem()->Send_Fight(request.target, team);
    };
});

const RegisterLineUp defence(kLineUpPveOrvikDefence, [](SLineUpKind& kind) {
    kind.saved = [](const CGameUser& user) { return user.pveOrvik.defence; };
    kind.lowestLevel = LowestLevel;
    kind.startKey = "pve_orvik_defend";
    kind.start = [](const SLineUpRequest&, const SFightTeam& team) { PveOrvikSystem()->Send_Defance(team); };
});

const RegisterReactions reactions("pve_orvik line-ups", [](CReactions& on) {
    // The defence window waits for the server's confirmation before it closes, while the attack
    // window is closed here only when the fight is refused. The hall reacts to the same defence
    // news by reloading its figures.
    on.Event(CEV_PVE_ORVIK, [](int news) {
        if (news == kPveOrvikFightRefused) CloseLineUp({kLineUpPveOrvik});
        if (news == kPveOrvikDefenceSet) CloseLineUp({kLineUpPveOrvikDefence});
    });
});

}  // namespace
