// How the outcome of a fight leads on.
//
// On the battlefield:
//   1. The mode reports the outcome (SBattleMode::reportEnd).
//   2. The result screen shows it. Then a level-up is shown, if there is one (screen/result_screen.cpp).
//   3. The player leaves, and the mode leads out (LeaveFight, SBattleMode::leave). The servers may take a while to let
//      the player go, and may end their own fights without being asked.
// In the city, which appears as soon as the map is gone:
//   4. After a won stage, a lent hero may come or go and says so (CEV_HELP_HERO). ShowNextStage shows the next stage.
//      Other modes open their own window.
//   5. ShowWhatElse: the message about a fight that went on without the player, calls of other players, and the hall.
//      A dialogue that had to wait for a call follows when the call is over.

#include <memory>
#include <optional>
#include <utility>

#include "client/core/client_events.h"
#include "client/core/deadline.h"
#include "client/core/game_client.h"
#include "client/core/reactions.h"
#include "client/scene/battle/map_client.h"
#include "client/scene/battle/screen/result_screen.h"
#include "client/systems/battle_client.h"
#include "client/systems/lbs_client.h"
#include "client/systems/orvik_client.h"
#include "client/ui/campaign/chapter_map.h"
#include "client/ui/campaign/stage_info.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/windows.h"
#include "common/model/map/map.h"
#include "common/model/user/user_events.h"
#include "common/world/events.h"

namespace {

// Of a fight that the servers run.
struct SServersFight {
    bool isDecided = false;
    bool isLost = false;  // the connection was lost, and the others fight on
    SBattleMode::ELeave way = SBattleMode::kLeaveToWindow;
    EFUNC_TYPE hall = kFuncNone;  // opens in the city
};

// The dialogue before the next stage, while another player's call delays it.
struct SDelayedDialogue {
    std::optional<int> nextStage;
    CDeadline pause;
};

bool IsPlayerCalled() {
    return (OrvikSystem() && OrvikSystem()->HasRoomWaiting()) || (LBSSystem() && LBSSystem()->HasFightAskWaiting());
}

// The chapter map, the stage that is played again, and the dialogue before the next one. A call takes their place. Only
// the dialogue follows later.
void ShowNextStage(SDelayedDialogue& delayed, int shownStage, int openedStage, bool isWon, int nextStage) {
    if (IsPlayerCalled()) {
        if (isWon) delayed.nextStage = nextStage;
        return;
    }
    ShowStageOnMap(shownStage, false);
    if (openedStage != 0) ShowStageInfo(openedStage);
    if (isWon) Broadcast(CEV_STAGE_WON, nextStage);
}

// Invitations and challenges that arrived during any kind of fight.
void OpenWaitingCall() {
    const bool isInvited = OrvikSystem() && OrvikSystem()->HasRoomWaiting();
    const bool isChallenged = LBSSystem() && LBSSystem()->HasPendingFightAsk();
    if (!(isInvited || isChallenged) || FindWindow(kFuncDuelAsk)) return;
    if (OrvikSystem() && OrvikSystem()->EnterWaitRoom()) return;
    if (LBSSystem() && LBSSystem()->OpenFightAsk()) OpenWindow(kFuncDuelAsk);
}

// An accepted call soon leads to the next fight, so the dialogue comes when the city has been quiet for a moment.
void TellDelayed(SDelayedDialogue& delayed) {
    constexpr uint32_t kPauseSeconds = 3;
    if (!delayed.nextStage) return;
    const bool isBusy = FightMap() || !Windows() || !App()->Link().SendsAtOnce() || IsPlayerCalled() ||
                        (LBSSystem() && LBSSystem()->GetChallenger()) || FindWindow(kFuncLineUp) ||
                        FindWindow(kFuncOrvikWait);
    if (isBusy || !delayed.pause.IsSet()) return delayed.pause.Start(kPauseSeconds);
    if (!delayed.pause.IsOver()) return;
    delayed.pause.Stop();
    const int stage = *std::exchange(delayed.nextStage, std::nullopt);
    if (!GetUser()->GetBattle().IsFinishSubBattle(stage)) Broadcast(CEV_STAGE_WON, stage);
}

void ShowWhatElse(SServersFight& fight) {
    if (!Windows()) return;
    if (!FightMap() && std::exchange(fight.isLost, false)) ShowTip(LanStringFind("BATTLE_LINK_LOST"));
    OpenWaitingCall();
    if (fight.hall != kFuncNone) Enter(std::exchange(fight.hall, kFuncNone));
}

const RegisterReactions reactions("after fight", [](CReactions& on) {
    const auto fight = std::make_shared<SServersFight>();
    on.Event(EV_HeroEnterMap, [fight] { fight->isDecided = false; });
    on.Event(CEV_SERVER_FIGHT, [fight](int step) { fight->isDecided |= step != kServerFightRuns; });
    on.Event(EVENT_USER_RECONNECT,
             [fight] { fight->isLost = FightMap() && FightMap()->IsServerWar() && !fight->isDecided; });
    on.Event(CEV_LEAVES_FIGHT, [fight](int way) { fight->way = static_cast<SBattleMode::ELeave>(way); });
    on.Event(EV_HeroLeaveMap, [fight] {
        const bool goesElsewhere =
            std::exchange(fight->way, SBattleMode::kLeaveToWindow) != SBattleMode::kLeaveToWindow;
        fight->hall = FightMap() && !goesElsewhere ? BattleModeOf(FightMap()->type).hall : kFuncNone;
    });
    const auto delayed = std::make_shared<SDelayedDialogue>();
    on.Event(CEV_BATTLE_LEFT, [delayed](int shownStage, int openedStage, bool isWon, int nextStage) {
        ShowNextStage(*delayed, shownStage, openedStage, isWon, nextStage);
    });
    on.EveryTick([fight, delayed] {
        ShowWhatElse(*fight);
        TellDelayed(*delayed);
    });
});

}  // namespace
