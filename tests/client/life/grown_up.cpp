// What opens from level 30 on: the mine, the marks and the war of the camps.

#include "client/systems/camp_war_client.h"
#include "client/systems/mark_client.h"
#include "client/systems/mining_client.h"
#include "common/data/resources.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/systems/mark/mark_record.h"
#include "common/systems/mining/user_mining.h"
#include "common/world/game_host.h"
#include "qo_lib/ini.h"
#include "tests/client/life/life.h"

namespace {

// Works only with heroes who are free and reach the level from the settings. The hall is opened
// and its answer awaited before the mine is checked, so the check sees what the servers sent.
bool SendMiners(Life& life) {
    constexpr int kTwoHours = 1;
    MiningSystem()->Send_EnterHall();
    life.Answered();
    if (MiningSystem()->CheckOpenMining(Life::User(), CGsMiningInfoOne::kGold, kTwoHours) != kMiningOk) return false;
    const int lowestLevel = GetSpecialSetting("mining", "enter_wait_level");
    const LineUp miners = Life::BestTeam([lowestLevel](int, const CGameNpc& hero) {
        return hero.stayState == kStayFree && hero.GetLevel() >= lowestLevel;
    });
    // BestTeam fills its places from the front, so an empty first place means that no hero
    // qualified.
    if (miners[0] == kNoHero) return false;
    MiningSystem()->Send_OpenMining(CGsMiningInfoOne::kGold, kTwoHours, miners);
    return life.Answered();
}

// Empties one finished mine per call. A mine whose endTime equals the present second already
// counts as finished. Returning after the answer also ends the walk through a list that the reply
// may change.
bool EmptyAMine(Life& life) {
    for (const CGsMiningInfoOne& mine : Life::User().GetMining().mines) {
        if (mine.IsEmpty() || mine.endTime > GetServerTime()) continue;
        MiningSystem()->Send_MiningReward(mine.id);
        return life.Answered();
    }
    return false;
}

bool EngraveAMark(Life& life) {
    const auto isOpen = [] { return CGsMarkMgr::FindMark(Life::User(), kLeftMark)->IsOpen(); };
    if (isOpen()) return false;
    // The dice count from 0, so the added 1 gives the types 1 to kTypes.
    MarkSystem()->Send_MarkKeYin(kLeftMark, static_cast<uint8_t>(1 + life.dice.Below(CGsMarkMgr::kTypes)));
    return life.Answered() && isOpen();
}

// Camp 0 means that none has been joined, so the choice falls on 1, 2 or 3. The camp is read again
// after the reply, because an answer alone doesn't prove that the player was accepted.
bool JoinACamp(Life& life) {
    if (Life::User().campWar.camp != 0) return false;
    CampWarSystem()->Send_OpenPanel();
    life.Answered();
    CampWarSystem()->Send_JoinCamp(static_cast<uint8_t>(1 + life.dice.Below(3)));
    return life.Answered() && Life::User().campWar.camp != 0;
}

const RegisterChores chores({
    {"the mine: heroes at work", kFuncMining, SChore::kOnce, SendMiners},
    {"the mine: what they have found", kFuncMining, SChore::kOnce, EmptyAMine},
    {"the marks: the left one", kFuncMarks, SChore::kOnce, EngraveAMark},
    {"the camps: joining one", kFuncCampWar, SChore::kOnce, JoinACamp},
});

}  // namespace
