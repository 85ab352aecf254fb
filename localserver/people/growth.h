#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "localserver/complaint.h"

class CGameUser;

namespace localserver {

struct HeroPlan {
    int npcId = 0;
    int level = 1;
    int colorLevel = 0;  // for these two, 0 keeps the initial value
    int stars = 0;
    int skillLevel = 1;  // of each skill that the hero's colour has unlocked
    int pieces = 0;      // that the hero wears, from the first slot on
    uint64_t dbId = 0;   // 0 makes a new one
};

// What a role has without having played for it.
struct RolePlan {
    int level = 1;
    int vipPoints = 0;
    int money = 0;
    int diamonds = 0;
    int stamina = 0;
    int skillPoints = 0;
    int guideSteps = 0;        // of the new-player guide; those up to this one are done
    int doubleExpMinutes = 0;  // from now on
    int stagesWon = 0;         // the id of the campaign's last stage that is won; those before it are won too
    bool tutorialFight = false;
    bool forcedGuide = false;      // its first steps cannot be left out
    std::vector<HeroPlan> heroes;  // in the order of the roster
    std::map<int, int> items;      // pieces by item id
};

// Gives a user who has nothing yet everything in the plan, without random numbers or level-ups. It reports the first
// thing that the shared rules don't allow. The user is then incomplete and must be destroyed.
[[nodiscard]] Complaint Grow(CGameUser& user, const RolePlan& plan);

// the last colour level whose six pieces the hero can wear at that level
int HighestDressedColor(int npcId, int level);

}  // namespace localserver
