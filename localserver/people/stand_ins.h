#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "localserver/people/role_summary.h"

class CGameUser;

namespace localserver {

// A stand-in as a real user of the world, for as long as this handle lives. He has no link and is never stored: what
// is done to him is forgotten, and nothing happens to him by the clock. The same stand-in may be held several times.
class StandInUser {
public:
    explicit StandInUser(uint64_t roleId);  // empty when the id is no stand-in's
    StandInUser(StandInUser&& other) noexcept;
    StandInUser& operator=(StandInUser&& other) noexcept;
    ~StandInUser();

    CGameUser* Get() const;

private:
    uint32_t m_objId = 0;
};

// The players who stand in for other people, the same on every server and after every start:
//
//     for (const RoleSummary& rival : realm.standIns.All()) ...    // cheap
//     const StandInUser rival(roleId);                             // with his heroes, for a fight or a look
//     const LineUp team = BestLineUp(*rival.Get());
//
// What a feature adds to them (a family, a rank, merit) it keeps itself, by their role ids.
class StandIns {
public:
    static bool HasId(uint64_t roleId);  // no stored role has such an id
    static bool HasName(std::string_view name);

    // By rising level: thirty from 8 to 60, two more, and four of level 80. The first call grows each of them once.
    const std::vector<RoleSummary>& All() const;
    const RoleSummary* Find(uint64_t roleId) const;

private:
    mutable std::vector<RoleSummary> m_all;
};

}  // namespace localserver
