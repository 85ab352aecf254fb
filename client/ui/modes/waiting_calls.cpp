// Invitations and challenges that arrived during a battle. They open as soon as the city is shown, after any kind of
// fight.

#include "client/core/reactions.h"
#include "client/systems/lbs_client.h"
#include "client/systems/orvik_client.h"
#include "client/ui/framework/windows.h"

namespace {

void OpenWaitingCall() {
    if (!Windows() || FindWindow(kFuncDuelAsk)) return;
    if (OrvikSystem() && OrvikSystem()->EnterWaitRoom()) return;
    if (LBSSystem() && LBSSystem()->OpenFightAsk()) OpenWindow(kFuncDuelAsk);
}

const RegisterReactions reactions("waiting calls", [](CReactions& on) { on.EveryTick(OpenWaitingCall); });

}  // namespace
