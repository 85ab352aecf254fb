// The way to the time-limited challenge, whose building stands only while it lasts.

#include "client/core/game_client.h"
#include "client/ui/framework/countdown.h"
#include "client/ui/framework/entrances.h"

namespace {

std::optional<SEntrance::TimeLeft> ChallengeTimeLeft(const CGameUser&) {
    const uint32_t now = GetServerTime();
    if (now >= App()->kusoEndTime) return std::nullopt;
    return SEntrance::TimeLeft{App()->kusoEndTime - now, kClockFormat};
}

const RegisterEntrance entrance(kFuncChallenge, [](SEntrance& challenge) {
    challenge.isPresent = [](const CGameUser& user) { return ChallengeTimeLeft(user).has_value(); };
    challenge.timeLeft = ChallengeTimeLeft;
});

}  // namespace
