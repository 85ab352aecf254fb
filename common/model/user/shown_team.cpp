/*
 * Describes a line-up for other players, place by place. A place that is empty, or whose slot
 * gives no hero, keeps the defaults of SShownHero, so its npcId stays 0.
 */
#include "common/model/user/shown_team.h"

#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"

ShownTeam DescribeTeam(const CGameUser& user, const LineUp& lineUp) {
    ShownTeam team;
    for (int place = 0; place < kLineUpSize; ++place) {
        const CGameNpc* hero = lineUp[place] == kNoHero ? nullptr : user.GetHeroes().GetHero(lineUp[place]);
        if (!hero) continue;
        team[place] = {static_cast<int16_t>(hero->GetNpcId()), static_cast<int16_t>(hero->GetLevel()),
                       hero->data.colorLevel, hero->data.starLevel};
    }
    return team;
}
