#pragma once

#include <string>

#include "common/model/user/shown_team.h"

namespace engine {
class Node;
}

// Another player's heroes, over everything, for as long as a finger rests on the node.
//
//     ShowTeamOnHold(row.Get(kHead), {player.name, player.note, player.heroes});
struct SPlayerTeam {
    std::string player;
    std::string power;
    ShownTeam heroes;
};
void ShowTeamOnHold(engine::Node& node, SPlayerTeam team);
