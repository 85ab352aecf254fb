#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "localserver/people/role_summary.h"
#include "localserver/people/user_copy.h"

namespace localserver {

// The stand-ins for other players. They are the same on every server and after every start:
//
//     for (const RoleSummary& rival : realm.standIns.All()) ...    // cheap
//     const UserCopy rival = StandIns::Copy(roleId);               // with the heroes, for a fight or a look
//     const LineUp team = BestLineUp(*rival);
//
// A feature stores what it adds to them (a family, a rank, merit) itself, by their role ids.
class StandIns {
public:
    static bool HasId(uint64_t roleId);  // no stored role has such an id
    static bool HasNameLike(std::string_view visiblePart);
    static uint64_t FindId(std::string_view name);  // 0 when the name is no stand-in's
    // Null when the id isn't a stand-in's. Creating only the first hero, or none, is faster.
    static UserCopy Copy(uint64_t roleId, size_t mostHeroes = SIZE_MAX);

    // By rising level: thirty from 8 to 60, two more, and four of level 80. The first call grows each of them once.
    const std::vector<RoleSummary>& All() const;
    const RoleSummary* Find(uint64_t roleId) const;

private:
    mutable std::vector<RoleSummary> m_all;
};

}  // namespace localserver
