#include "localserver/people/neighbours.h"

#include <algorithm>

namespace localserver {
namespace {

struct Home {
    double latitude;
    double longitude;
    ETemper temper = ETemper::kAccepts;
};

// The nearest first. Twelve in a row by level live at twelve different places.
constexpr Home kHomes[] = {
    {0.004, 0.003},  {-0.011, 0.006, ETemper::kSilent},
    {0.015, -0.018}, {-0.020, -0.022, ETemper::kRefuses},
    {0.034, 0.012},  {-0.031, 0.045},
    {0.052, -0.040}, {-0.066, -0.013},
    {0.071, 0.060},  {-0.090, 0.055},
    {0.120, -0.090}, {-0.150, -0.110},
};
constexpr size_t kHomeCount = std::size(kHomes);

// The index comes from the address, so who must be an element of standIns.All() itself and not a
// copy. Index 14 has home 14 % 12 = 2.
const Home& HomeOf(const StandIns& standIns, const RoleSummary& who) {
    return kHomes[static_cast<size_t>(&who - standIns.All().data()) % kHomeCount];
}

}  // namespace

std::vector<Neighbour> NeighboursOf(const StandIns& standIns, int level, int lowestLevel) {
    const std::vector<RoleSummary>& all = standIns.All();  // by rising level
    const auto first = std::find_if(all.begin(), all.end(),
                                    [lowestLevel](const RoleSummary& one) { return one.level >= lowestLevel; });
    const auto equal = std::find_if(first, all.end(), [level](const RoleSummary& one) { return one.level >= level; });
    // Six from below the level, then upwards to twelve; if the list ends early, the start moves
    // back. With 36 entries, first at 0 and equal at 34, begin is 28, end is 36, and begin becomes
    // 24. Fewer than twelve come out only when fewer reach lowestLevel.
    auto begin = equal - std::min<ptrdiff_t>(equal - first, kHomeCount / 2);
    const auto end = begin + std::min<ptrdiff_t>(all.end() - begin, kHomeCount);
    begin = end - std::min<ptrdiff_t>(end - first, kHomeCount);

    std::vector<Neighbour> neighbours;
    for (auto one = begin; one != end; ++one) {
        const Home& home = HomeOf(standIns, *one);
        neighbours.push_back({&*one, home.latitude, home.longitude});
    }
    return neighbours;
}

ETemper TemperOf(const StandIns& standIns, uint64_t roleId) {
    const RoleSummary* who = standIns.Find(roleId);
    return who ? HomeOf(standIns, *who).temper : ETemper::kSilent;
}

}  // namespace localserver
