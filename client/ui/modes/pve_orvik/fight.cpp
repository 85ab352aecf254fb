// How the fights on the ladder end, and where they lead.

#include "client/scene/battle/battle_mode.h"
#include "client/systems/pve_orvik_client.h"
#include "client/ui/modes/pve_orvik/new_best.h"
#include "common/data/language.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/pve_orvik/fight_room.h"
#include "common/world/game_host.h"

namespace {

// The room records its result as a side, so winning means that this side equals the side of the
// player's hero. Without a hero, a user or a fight room the fight counts as not won.
bool IsWon(const CMap&) {
    const CGameNpc* hero = GetOrvikHero();
    const PveOrvikFightRoom* room = GetUser() ? GetUser()->pveOrvik.fightRoom.get() : nullptr;
    return hero && room && room->GetResult() == hero->side;
}

// Ranks improve downwards, so a gain is before minus now: from 120 to 95 gives one line with 95
// and a second with 25. An unchanged rank gives just the first line, and a lost fight or a current
// rank of 0 gives none.
std::vector<std::string> TellRank(const CMap&, bool won) {
    const auto [before, now] = PveOrvikSystem()->GetRanksOfWin();
    if (!won || now == 0) return {};
    std::vector<std::string> gains = {FormatText(LanStringFind("END_RANK"), now)};
    if (now < before) gains.push_back(FormatText(LanStringFind("pve_orvik_up_3"), before - now));
    return gains;
}

const RegisterBattleMode mode(kMapPveOrvik, [](SBattleMode& ladder) {
    ladder.watchedHeroes = [](const CGameUser& user) { return user.pveOrvik.attack; };
    ladder.isWon = IsWon;
    ladder.gains = TellRank;
    ladder.onResultShown = [](CMap&, bool) { ShowNewBestRank(PveOrvikSystem()->TakeNewBest()); };
    ladder.hall = kFuncPveOrvik;
    ladder.leave = [](const CMap&, SBattleMode::ELeave) { PveOrvikSystem()->Send_LeaveFight(); };
});

}  // namespace
