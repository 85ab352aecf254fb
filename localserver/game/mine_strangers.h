#pragma once

#include <map>

#include "common/systems/mining/plunder.h"
#include "localserver/realm/realm.h"

namespace localserver {

// The stand-ins in the mines: some work where players can raid them, and some raid the players' mines.
class MineStrangers {
public:
    // A mine whose guards have 70 to 100 percent of the given power, if there is such a team. Without an owner when the
    // settings allow no mines.
    CGsMiningInfoOne MineFor(const StandIns& standIns, int combat);
    // What a visit to this mine has come to, with its report. The more worthy team is the likelier to win.
    CPlunderInfo Visit(const StandIns& standIns, const CGameUser& owner, const CGsMiningInfoOne& mine);

private:
    uint64_t Choose(const StandIns& standIns, int lowest, int highest);

    std::multimap<int, uint64_t> m_teams;  // by combat value
};

}  // namespace localserver
