// The entrance to the world boss. The window opens with the server's answer.

#include "client/systems/world_boss_client.h"
#include "client/ui/framework/entrances.h"

namespace {

// The same answer gives the seconds and whether the boss is open, so the caption always matches
// the time beside it. Without the system there is no time to show.
std::optional<SEntrance::TimeLeft> TimeLeft(const CGameUser&) {
    if (!WorldBossSystem()) return std::nullopt;
    const auto [isOpen, seconds] = WorldBossSystem()->GetShowTime();
    return SEntrance::TimeLeft{seconds, isOpen ? "UI_WORLDBOSS_LIMIT_TIME1" : "UI_WORLDBOSS_LIMIT_TIME"};
}

const RegisterEntrance entrance(kFuncWorldBoss, [](SEntrance& lair) {
    lair.gate = FromLevel("worldboss", "enter_level", "WORLDBOSS_NOT_LEVEL");
    lair.open = [](EFUNC_TYPE, EFUNC_TYPE) {
        // Does nothing while the system doesn't exist.
        if (WorldBossSystem()) WorldBossSystem()->Send_OpenWorldBoss(true);
    };
    lair.timeLeft = TimeLeft;
});

}  // namespace
