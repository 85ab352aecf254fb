// The fighters in a duel, whichever side has asked for it.

#include "client/core/reactions.h"
#include "client/systems/lbs_client.h"
#include "client/ui/line_up/line_up.h"
#include "common/model/user/user.h"

namespace {

void Describe(SLineUpKind& kind) {
    kind.saved = [](const CGameUser& user) { return user.lbs.lineUp; };
    kind.lowestLevel = CGsLBSMgr::GetLowestHeroLevel;
}

const RegisterLineUp ask(kLineUpDuelAsk, [](SLineUpKind& kind) {
    Describe(kind);
    kind.start = [](const SLineUpRequest&, const SFightTeam& team) { LBSSystem()->Send_FightAsk(PackLineUp(team)); };
});

const RegisterLineUp answer(kLineUpDuelAnswer, [](SLineUpKind& kind) {
    Describe(kind);
    kind.start = [](const SLineUpRequest&, const SFightTeam& team) {
        LBSSystem()->Send_FightAnswer(PackLineUp(team));
        CloseLineUp({kLineUpDuelAnswer});
    };
    // The player has accepted and then changed their mind, unless the answer has already been sent.
    kind.onClosed = [] { LBSSystem()->Send_FightAnswer(std::nullopt); };
});

const RegisterReactions reactions("lbs line-ups", [](CReactions& on) {
    on.Event(CEV_LBS_WAIT, [] { CloseLineUp({kLineUpDuelAsk}); });
    on.Event(CEV_LBS_CANCELLED, [] { CloseLineUp({kLineUpDuelAnswer}); });
    on.Event(CEV_LBS_ERROR, [](int32_t) { AllowLineUpStart(); });
});

}  // namespace
