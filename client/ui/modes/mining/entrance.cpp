// The entrance to the mines. Players whose family has applied for one see there when the next phase of the war begins.

#include "client/systems/family_mines_client.h"
#include "client/ui/framework/entrances.h"

namespace {

std::optional<SEntrance::TimeLeft> TimeLeft(const CGameUser& user) {
    if (!FamilyMines() || !FamilyMines()->GetMines().CheckHaveSendFamilyApply(user)) return std::nullopt;
    const SWarStep step = FamilyMines()->GetNextStepTime();
    return SEntrance::TimeLeft{step.seconds,
                               step.phase == kWarFighting ? "UI_MINING_LIMIT_TIME1" : "UI_MINING_LIMIT_TIME"};
}

const RegisterEntrance entrance(kFuncMining, [](SEntrance& mines) {
    mines.gate = FromLevel("mining", "enter_hall_level", "MNE_NOT_LEVEL");
    mines.timeLeft = TimeLeft;
});

}  // namespace
